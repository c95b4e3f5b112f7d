/*
 * Answers whether one actor may be noticed, meant or hit by another, from the state both are in
 * when asked, and changes nothing. CheckTargetType compares sides, masters and spawn groups alone;
 * IsValidHitableTarget puts the tests for life, traps and treasure before it, and IsValidAITarget
 * narrows that to characters. CanBeRecognizedForTargetBy stands apart: it weighs stealth, spawning
 * and sight but no target type, so whoever needs both has to ask both.
 */
#include "battle/rules/actor/ActorExtensions.h"

#include <stdexcept>

#include "battle/rules/actor/BattleServer.h"
#include "battle/rules/actor/IStage.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "data/HeroRecords.h"

namespace game {

bool ActorExtensions::IsOverlap(const IActor& a, const IActor& b) {
    return MathHelper::OverlapTwoCircles(a.Position(), a.Radius(), b.Position(), b.Radius(), 0);
}

bool ActorExtensions::MayOpenTreasures(const IActor& actor) {
    // Where BattleServer::Of finds nothing, IsControllable doesn't matter and everybody but a
    // supply passes.
    return !actor.IsSupply() && (actor.IsControllable || !BattleServer::Of(actor));
}

bool ActorExtensions::CanBeRecognizedForTargetBy(const IActor& target, const IActor& actor, bool recognizeSpawnState) {
    if ((actor.ActorType == ActorType::Guardian || actor.ActorType == ActorType::Minion) && target.ActorType == ActorType::Chest)
        return false;
    if (target.IsTreasureBox() && !MayOpenTreasures(actor)) return false;
    if (target.HasTag(ShownActor) || target.IsTrap() || target.IsDead()) return false;
    // A tower that can't be a target may still mean itself.
    if (target.CantBeTarget && !(target.ActorType == ActorType::Tower && &target == &actor)) return false;
    const AnimationStateType state = target.AnimationSystem().CurState();
    if (target.AISystem().ForbidTargeting() || state == AnimationStateType::Action1) return false;
    // Stealth and hiding work against enemies only; friends still notice him.
    if (actor.IsEnemyOf(target) &&
        (target.ConditionSystem().Has(ActorConditionType::Stealth) || target.ConditionSystem().Has(ActorConditionType::Hide)))
        return false;
    if (!recognizeSpawnState && state == AnimationStateType::Spawn1) return false;
    // Without a stage the team's view is left out, and the actor's own sight decides.
    const IStage* stage = IStage::Current();
    return (!stage || stage->IsVisible(actor.TeamFlag, target)) && actor.IsInSight(target);
}

bool ActorExtensions::IsValidHitableTarget(const IActor* actor, const IActor* target, TargetType targetType) {
    if (!actor || !target || actor->IsDead() || target->IsDead() || target->IsTrap() || target->CantBeTarget) return false;
    if (target->IsTreasureBox() && !MayOpenTreasures(*actor)) return false;  // not by the way either
    return CheckTargetType(*actor, *target, targetType);
}
bool ActorExtensions::IsValidAITarget(const IActor* actor, const IActor* target, TargetType targetType) {
    // The null test comes first because the type is read before IsValidHitableTarget makes its own
    // tests; a null actor is left to that one.
    return target && !ActorTypeUtil::IsNonCharacterType(target->ActorType) && IsValidHitableTarget(actor, target, targetType);
}

bool ActorExtensions::CheckTargetType(const IActor& actor, const IActor& target, TargetType targetType) {
    const bool self = &actor == &target, hostile = target.IsEnemyOf(actor);
    switch (targetType) {
        case TargetType::Enemy:
            return hostile;
        case TargetType::Friend:
            return !self && !hostile;
        case TargetType::FriendButNoSlave:
            return !self && !hostile && !SummonSlave::MasterOf(target);
        case TargetType::FriendAndSelf:
            return !hostile;
        case TargetType::FriendAndSelfButNoSlave:
            return !hostile && !SummonSlave::MasterOf(target);
        case TargetType::Self:
            return self;
        case TargetType::All:
            return true;
        case TargetType::EnemyAndFriend:
            return !self;
        case TargetType::SameSpawnGroup:
            // Two actors without a spawn group don't share one.
            return actor.SpawnGroup && actor.SpawnGroup == target.SpawnGroup;
        case TargetType::MySlave:
            return SummonSlave::MasterOf(target) == &actor;
        case TargetType::MyMaster:
            return SummonSlave::MasterOf(actor) == &target;
        default:
            // None and CurTarget end here, too, so a caller has to turn them into something else
            // first.
            throw std::logic_error("a target type that names nobody by itself");
    }
}

bool ActorExtensions::CheckTargetTagType(const IActor& target, TargetTagType targetTagType) {
    // Only the lowest four bits count: a roleType of 2 matches a tag type of 6, as 2 & 15 & 6 = 2,
    // but higher bits never match.
    constexpr int32_t Roles = 15;
    const RaceData* race = target.Parameter().CachedRaceData();
    return targetTagType == TargetTagType::None || (race && (race->roleType & Roles & int32_t(targetTagType)) != 0);
}

}  // namespace game
