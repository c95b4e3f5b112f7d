#include "battle/rules/mind/AIUtil.h"

#include "battle/rules/MathHelper.h"
#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/mind/PathFinder.h"
#include "battle/rules/skill/Skill.h"

namespace game {

IActor* AIUtil::GetTargetOfSkill(IActor& body, const Skill& skill) {
    constexpr float FriendIsWell = 0.8f, SelfIsWell = 0.9f;
    using enum TargetType;
    const TargetType type = skill.TargetType();
    const bool forSelf = type == FriendAndSelf || type == Self || type == All || type == FriendAndSelfButNoSlave || type == SameSpawnGroup;
    const bool forFriends = type != Self && type != Enemy && type != CurTarget && type != None;
    if (type == Enemy || type == All || type == EnemyAndFriend || type == CurTarget)
        if (IActor* enemy = body.AISystem().GetTarget(true)) return enemy;

    const bool heals = skill.Heals();
    if (forFriends) {
        IActor* best = nullptr;
        const ActorFinder::Query friends{.actor = body, .targetType = forSelf ? FriendAndSelf : Friend};
        for (const auto& actor : ActorManager::Instance().Actors()) {
            if (!actor || !ActorFinder::IsValidTarget(friends, *actor)) continue;
            const bool better = heals ? actor->CurHpRatio() < (best ? best->CurHpRatio() : FriendIsWell) : !best || best == &body;
            if (better) best = actor.Get();
            if (!heals && best != &body) break;
        }
        if (best) return best;
    }
    return forSelf && !(heals && body.CurHpRatio() >= SelfIsWell) ? &body : nullptr;
}

bool AIUtil::IsOverlappedPos(const IActor& actor, Vec3 place) {
    for (const auto& other : ActorManager::Instance().Actors())
        if (other && other.Get() != &actor && !other->IsDead() && !other->HasTag(ModelViewerActor) &&
            !ActorTypeUtil::IsNonCharacterType(other->ActorType) &&
            MathHelper::OverlapTwoCircles(other->Position(), other->Radius(), place, actor.Radius(), 0))
            return true;
    return false;
}

Vec3 AIUtil::GetNotOverlappedPos(const IActor& actor, Vec3 curPos, Vec3 tarCenter, Vec3 dir, float dist, float unitAngle, float maxAngle) {
    constexpr float Search = 10;
    std::optional<Vec3> first;
    const int steps = int(maxAngle / unitAngle);
    for (int i = 0; i <= 2 * steps; ++i) {
        const float angle = float((i + 1) / 2) * (i % 2 ? -unitAngle : unitAngle);
        if (std::abs(angle) >= 360) break;
        NavPathStatus status;
        const Vec3 place = PathFinder::SamplePositionWithPathValidation(curPos, tarCenter + MathHelper::RotateVector(dir, angle) * dist,
                                                                        std::max(Search, dist), &status);
        if (status != NavPathStatus::Complete) continue;
        if (!IsOverlappedPos(actor, place)) return place;
        if (!first) first = place;
    }
    return first.value_or(curPos);
}

}  // namespace game
