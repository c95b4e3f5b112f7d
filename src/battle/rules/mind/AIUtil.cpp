/*
 * Answers questions that the rules of a mind have in common: whom a skill is for, whether using it
 * would lead too far from a post, and where to go next. Nothing is kept between calls; each answer
 * is worked out from the actors, the group and the stage as they are now. CanUseSkillByKeepPoint
 * falls back on GetTargetOfSkill when it is given no target.
 */
#include "battle/rules/mind/AIUtil.h"

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/mind/Brain.h"
#include "battle/rules/skill/ActionData.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/rules/stage/StageObject.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"

namespace game {

IActor* AIUtil::GetTargetOfSkill(IActor& body, const Skill& skill) {
    constexpr float FriendIsWell = 0.8f, SelfIsWell = 0.9f;
    using enum TargetType;
    // With this flag nobody is chosen, not even the actor himself.
    if (body.AISystem().TargetFlag() & DontUseAutoTarget) return nullptr;
    const TargetType type = skill.TargetType();
    const bool forSelf = type == FriendAndSelf || type == Self || type == All || type == FriendAndSelfButNoSlave || type == SameSpawnGroup;
    const bool forFriends = type != Self && type != Enemy && type != CurTarget && type != None;
    // An enemy comes first where both sides are allowed; friends are looked at only if there is
    // none.
    if (type == Enemy || type == All || type == EnemyAndFriend || type == CurTarget)
        if (IActor* enemy = body.AISystem().GetTarget(true)) return enemy;

    const bool heals = skill.HasHealOrShieldOp();
    if (forFriends) {
        IActor* best = nullptr;
        const BattleBalanceData* rules = BalanceManager::GetBattleBalanceData();
        const auto attack = [rules](const IActor& actor) {
            const ActorParameter& parameter = actor.Parameter();
            // Without balance data or valid parameters all count 0, so nobody wins by attack.
            return rules && parameter.IsValid() ? rules->CalcAttackStatic(parameter, parameter.DamageType()) : 0;
        };
        /// Whether one needs it more than another.
        const auto needs = [&](const IActor& a, const IActor& b) {
            if (heals) return a.CurHpRatio() < b.CurHpRatio();
            if (skill.HasDefenceBuffOp()) {
                const bool isMeant = a.AISystem().TargeterCount() > 0;
                // Being targeted outweighs health: somebody at 90% with one targeter goes before
                // somebody at 30% with none. Health decides between equals.
                return isMeant != (b.AISystem().TargeterCount() > 0) ? isMeant : a.CurHpRatio() < b.CurHpRatio();
            }
            // The first friend found is kept, and only the actor himself gives way to another.
            return skill.HasAttackBuffOp() ? attack(a) > attack(b) : &b == &body;  // anybody, rather than himself
        };
        const ActorFinder::Query friends{
            .actor = body,
            .targetType = heals ? (forSelf ? FriendAndSelfButNoSlave : FriendButNoSlave) : (forSelf ? FriendAndSelf : Friend)};
        // A heal passes over whoever has 80% or more, so that it isn't spent on small wounds.
        for (const auto& actor : ActorManager::Instance().Actors())
            if (actor && ActorFinder::IsValidTarget(friends, *actor) && (!heals || actor->CurHpRatio() < FriendIsWell) &&
                (!best || needs(*actor, *best)))
                best = actor.Get();
        if (best) return best;
    }
    // The limit for himself is higher: at 85% the search above leaves him out, but with no friend
    // in need he is still healed here.
    return forSelf && !(heals && body.CurHpRatio() >= SelfIsWell) ? &body : nullptr;
}

bool AIUtil::CanUseSkillByKeepPoint(IActor& body, AnimationStateType state, const IActor* target) {
    if (!body.HasGroup() || !body.Group().HasGroupAI(ActorGroup::AIType::KeepPoint)) return true;
    const Skill* skill = body.SkillSystem().GetBindingSkill(state);
    if (!target && skill) target = GetTargetOfSkill(body, *skill);
    // Somebody who keeps a point doesn't use a skill without a target.
    if (!target) return false;
    const RuntimeActionData* data = body.ActionSystem().ActionData();
    const float range = data ? data->GetMaxActionRange(state) : 0;
    // Either no range is known or he is near enough already, so he needn't leave his place.
    if (range <= 0 || range >= MathHelper::ActorDistanceWithRadius(body.Position(), *target)) return true;
    // Tests the spot from which he would act, on the line to the target: standing at x 0 with
    // range 3 and a target at x 10, that is x 7.
    return body.Group().IsInKeepRange(target->Position() + Normalized(body.Position() - target->Position()) * range);
}

Vec3 AIUtil::GetAdjustSamplePosAtAutoMode(const IActor& actor, Vec3 place) {
    constexpr float On = 0.155f;  // a little more than what counts as being there
    const Vec3 here = actor.Position();
    // Only a hero in an automatic mode who is told to go exactly where he already stands gets
    // another place.
    if (actor.ActorType != ActorType::Hero || MathHelper::Distance2D(here, place) > 0 ||
        Stage::CurrentMode().AutoBattleMode() == AutoBattleModeType::Manual)
        return place;
    const Vec3 ground = PathFinder::SamplePosition(place, PathFinder::Anywhere), way = (ground - here) * Vec3{1, 0, 1};
    // If the nearest ground is right under him there is no direction to take, so he goes ahead the
    // way he faces.
    return ground + (Length(way) > 0 ? Normalized(way) : actor.Forward()) * On;
}

bool AIUtil::CanMoveToNextWave(const IActor& actor) {
    const ActorManager& all = ActorManager::Instance();
    // Hostile switches are checked separately and hold the wave too, until they are dead, unless
    // they are tagged as merely shown.
    return !all.HasEnemy(actor) && std::ranges::none_of(all.Actors(), [&actor](const auto& other) {
        return other && other->IsSwitch() && !other->IsDead() && !other->HasTag(ShownActor) && actor.IsEnemyOf(*other);
    });
}

std::optional<Vec3> AIUtil::GetWayOn(const IActor& actor) {
    const Stage* stage = Stage::Instance();
    if (!stage) return std::nullopt;
    const StageDropManager* drops = stage->Object().Get<StageDropManager>();
    // A potion goes before the next wave. Without a stage or a drop manager there is none to
    // fetch.
    if (const StageObject* potion = drops ? drops->FirstPotion() : nullptr) return potion->Object().Position();
    return stage->NextWavePosition(actor.Position());
}

}  // namespace game
