/*
 * Picks at whom a skill is aimed: the present enemy first, then a friend, then the caster himself,
 * as far as the skill's target type allows each.
 */
#include "battle/mind/AIUtil.h"

#include "battle/actor/ActorFinder.h"
#include "battle/actor/ActorManager.h"
#include "battle/skill/Skill.h"

namespace game {

static bool Heals(const Skill& skill) {
    for (const auto& group : skill.Data().opGroups)
        if (group && !group->healOp.empty()) return true;
    return false;
}

IActor* AIUtil::GetTargetOfSkill(IActor& body, const Skill& skill) {
    constexpr float FriendIsWell = 0.8f, SelfIsWell = 0.9f;
    using enum TargetType;
    const TargetType type = skill.TargetType();
    const bool forSelf = type == FriendAndSelf || type == Self || type == All || type == FriendAndSelfButNoSlave || type == SameSpawnGroup;
    const bool forFriends = type != Self && type != Enemy && type != CurTarget && type != None;
    if (type == Enemy || type == All || type == EnemyAndFriend || type == CurTarget)
        if (IActor* enemy = body.AISystem().GetTarget(true)) return enemy;

    const bool heals = Heals(skill);
    if (forFriends) {
        IActor* best = nullptr;
        const ActorFinder::Query friends{.actor = body, .targetType = forSelf ? FriendAndSelf : Friend};
        for (const auto& actor : ActorManager::Instance().Actors()) {
            if (!actor || !ActorFinder::IsValidTarget(friends, *actor)) continue;
            // A healer accepts only somebody below 0.8 and then whoever is lower: of 0.9, 0.7 and
            // 0.5 it passes the first, takes the second and ends with the third. Otherwise the
            // first valid friend will do, and the caster gives way to another.
            const bool better = heals ? actor->CurHpRatio() < (best ? best->CurHpRatio() : FriendIsWell) : !best || best == &body;
            if (better) best = actor.Get();
            if (!heals && best != &body) break;
        }
        if (best) return best;
    }
    // A caster at 0.85 is too well for the loop above but still heals himself here; from 0.9 on he
    // doesn't.
    return forSelf && !(heals && body.CurHpRatio() >= SelfIsWell) ? &body : nullptr;
}

}  // namespace game
