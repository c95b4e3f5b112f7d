/*
 * Gathers what is reported about one actor into counters and lists, which the skill constraints
 * then read. Between OnBeginLateUpdate and OnEndLateUpdate, counted events and met actors go into
 * a second set, so the numbers being read don't shift while skills act. OnEndLateUpdate drops the
 * set that was read and puts the second in its place. Normal hits are also gathered in a sum that
 * outlasts this change, until ConsumeNormalHit takes them.
 */
#include "battle/rules/skill/SkillConstraintContext.h"

#include <algorithm>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/Condition.h"
#include "battle/rules/actor/HitType.h"
#include "battle/rules/skill/HealCmd.h"
#include "battle/rules/skill/Skill.h"
#include "data/BalanceManager.h"

namespace game {
namespace {

using enum SkillConstraint_ConditionType;

/// Struck or shot, not what burns on or comes back.
bool IsPure(int32_t hitType) {
    // One of these bits is enough to make a hit impure, even if it also carries the Skill bit.
    return !(hitType & (HitTypeDefine::Sacrifice | HitTypeDefine::Bleeding | HitTypeDefine::Poisoning | HitTypeDefine::Reflect |
                        HitTypeDefine::Burning));
}
/// Things don't count; traps only where the rows say so.
bool IsThing(const IActor* actor, bool ignoresTraps) { return actor && actor->IsFixture() && (ignoresTraps || !actor->IsTrap()); }

}  // namespace

void SkillConstraintContext::Reset() {
    // Kept across the reset: if it happens during the late update, later events must still go to
    // the next set, since OnEndLateUpdate overwrites the current one.
    const bool inLateUpdate = _inLateUpdate;
    *this = {};
    _inLateUpdate = inLateUpdate;
}

void SkillConstraintContext::Count(Event event) {
    Counter& counter = _counters[size_t(event)];
    (_inLateUpdate ? _happensNext : _happened) = true;
    if (_inLateUpdate) {
        // Not added to consumableAccum yet; OnEndLateUpdate does that, so hits landed by acting
        // skills can't be consumed in the same round.
        ++counter.next;
    } else {
        ++counter.last;
        ++counter.consumableAccum;
    }
}
void SkillConstraintContext::CountOf(Event event, int32_t key) {
    if (_inLateUpdate) return;
    for (OfSkill& known : _ofSkills)
        if (known.event == event && known.key == key) {
            ++known.count;
            return;
        }
    _ofSkills.push_back({event, key, 1});
}
void SkillConstraintContext::CountSkill(Event all, Event one, const Skill& skill) {
    // Skills that don't start with a skill animation are not counted at all, neither by type nor
    // in the total.
    if (!AnimationStateUtility::IsSkillState(skill.FirstAnimation())) return;
    CountOf(one, skill.Type());
    // A skill with several steps is entered twice, so rows can ask for the skill or for one step.
    // Type 1001 in step 0 gets the keys 1001 and 1001 | 1 << 24 = 16778217. Types have to stay
    // below 1 << 24, or the two kinds of key would mix.
    if (skill.Data().maxGradation > 1) CountOf(one, SkillTypeWithGrad(skill.Type(), skill.GradationUsedIdx()));
    Count(all);
}

int32_t SkillConstraintContext::LastOfSkill(Event event, int32_t key) const {
    for (const OfSkill& known : _ofSkills)
        if (known.event == event && known.key == key) return known.count;
    return 0;
}
bool SkillConstraintContext::IsLast(Whom whom, const IActor& actor) const {
    return std::any_of(_lastMet.begin(), _lastMet.end(), [&](const Met& met) { return met.whom == whom && met.actor.Get() == &actor; });
}
// All or nothing: too few hits stay gathered for a later try, while a success clears them all,
// including those beyond `count`.
int32_t SkillConstraintContext::ConsumeNormalHit(int32_t count) {
    int32_t& gathered = _counters[size_t(NormalHit)].consumableAccum;
    if (gathered < count) return 0;
    gathered = 0;
    return count;
}

// ---- what happens ----

void SkillConstraintContext::OnHit(IActor& target, int32_t skillType, int32_t hitType, bool isCritical) {
    if (target.IsFixture()) return;
    Count(AnyHit);
    if (IsPure(hitType)) Count(AnyPureHit);
    if (target.HasTag(EliteActor)) Count(AnyHitToElite);
    Count(hitType & HitTypeDefine::Skill ? AnySkillHit : NormalHit);
    if (isCritical) Count(CriticalHit);
    if (skillType != 0) CountOf(SkillHit, skillType);
    Meet(Whom::HitTarget, target);
}
void SkillConstraintContext::OnDamaged(IActor* attacker, int32_t hitType, bool isCritical, int32_t damageType) {
    // Damage without an attacker passes this check and counts, though nobody is then remembered as
    // Attacker.
    if (IsThing(attacker, SkillRows().autoUseCondOp_ignoreTrapOnDamaged)) return;
    Count(AnyDamaged);
    if (IsPure(hitType)) Count(AnyPureDamaged);
    Count(hitType & HitTypeDefine::Skill ? SkillDamaged : NormalDamaged);
    if (isCritical) Count(CriticalDamaged);
    if (damageType & int32_t(DamageType::Physical)) Count(PhysDamaged);
    if (damageType & int32_t(DamageType::Magic)) Count(MagicDamaged);
    // Reached only by damage that counts, so a hit from an ignored thing doesn't interrupt the
    // time without damage.
    _notAnyDamagedTime = 0;
    if (attacker) Meet(Whom::Attacker, *attacker);
}
void SkillConstraintContext::OnKill(const IActor& target) {
    if (target.IsFixture()) return;
    Count(AnyKill);
    // Each kill falls into exactly one class, and hero is asked first: a hero who is also tagged
    // elite counts as HeroKill.
    Count(target.Parameter().IsHero() ? HeroKill : target.HasTag(EliteActor) ? EliteKill : NormalKill);
}
void SkillConstraintContext::OnDeadBroadcast(IActor& receiver, const IActor& dead) {
    if (dead.IsFixture()) return;
    // The two checks are independent, so one death can count both as a friend's and as a group
    // member's.
    if (ActorExtensions::CheckTargetType(receiver, dead, TargetType::Friend)) Count(FriendDead);
    if (receiver.HasGroup() && receiver.Group().IsMember(dead)) Count(GroupMemberDead);
}
void SkillConstraintContext::OnSummon(IActor& slave) {
    Count(Summon);
    Meet(Whom::SummonedSlave, slave);
}
void SkillConstraintContext::OnConditionGave(IActor& target, ActorConditionType type) {
    if (target.IsFixture() || !ActorConditionTypeUtil::IsCC(type)) return;
    Count(GiveAnyCC);
    if (ActorConditionTypeUtil::IsPureCC(type)) Count(GivePureCC);
    Meet(Whom::CCTarget, target);
}
void SkillConstraintContext::OnConditionAdded(const IActor* invoker, ActorConditionType type) {
    if (!ActorConditionTypeUtil::IsCC(type) || IsThing(invoker, SkillRows().autoUseCondOp_ignoreTrapOnCCAdded)) return;
    Count(GotAnyCC);
    if (ActorConditionTypeUtil::IsPureCC(type)) Count(GotPureCC);
}
// A heal carrying both flags counts twice, under separate events and roles; one with neither
// leaves no trace.
void SkillConstraintContext::OnHeal(IActor& target, int32_t healCmdFlag) {
    if (target.IsFixture()) return;
    if (healCmdFlag & HealCmdFlag::BySkill) {
        Count(GiveAnySkillHeal);
        Meet(Whom::AnySkillHealTarget, target);
    }
    if (healCmdFlag & HealCmdFlag::ByActiveSkill) {
        Count(GiveActiveSkillHeal);
        Meet(Whom::ActiveSkillHealTarget, target);
    }
}

void SkillConstraintContext::OnUpdateByTime(float seconds) {
    // Must be asked before the time is added, as only an elapsed time of 0 marks the start.
    // OnEndLateUpdate clears the flag, so Started holds for a single round.
    if (_timeElapsed <= 0) _lastStarted = true;
    _notAnyDamagedTime += seconds;
    _timeElapsed += seconds;
}
void SkillConstraintContext::OnEndLateUpdate() {
    // If nothing happened in either set, all `last` and `next` are already 0 and the walk over the
    // counters is spared. _happened alone is reason enough, because the old `last` values must go
    // back to 0.
    if (_happened || _happensNext)
        for (Counter& counter : _counters) {
            // Has to come before the next line, which empties `next`. With last 2 and next 1, the
            // sum grows by 1, last becomes 1 and next 0.
            counter.consumableAccum += counter.next;
            counter.last = std::exchange(counter.next, 0);
        }
    _happened = std::exchange(_happensNext, false);
    _ofSkills.clear();
    _lastStarted = false;
    // Cleared before the swap, so that _nextMet comes out of it empty.
    _lastMet.clear();
    _lastMet.swap(_nextMet);
    _inLateUpdate = false;
}

}  // namespace game
