/*
 * Judges single constraints for the skills and picks whom an operation hits. A condition is first
 * turned into a small value and a count, taken from the actor's present state or from his
 * SkillConstraintContext; the operator then judges the value alone, while callers use the count
 * for loops and rage. Once the constraints hold, the targets found are ordered, then cut or
 * filtered by priority. Asking is not always free of effects: ConsumeNormalHit uses up the hits
 * gathered in the context, and a random priority draws from BattleRandom.
 */
#include "battle/rules/skill/SkillConstraint.h"

#include <algorithm>

#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/SkillConstraintContext.h"
#include "engine/base/Sort.h"

namespace game {
namespace {

using Found = SkillConstraintExtension::Found;

Found Compared(double value, int32_t with) {
    const int32_t whole = int32_t(value);
    return {whole > with ? 1 : whole < with ? -1 : 0, 0};
}
int32_t CentimetresToMaster(const IActor& actor) {
    constexpr int32_t Nowhere = 999999872;
    const IActor* master = SummonSlave::MasterOf(actor);
    // An actor without a master counts as very far away, so a greater-than condition holds for
    // him.
    return master ? int32_t(MathHelper::Distance2D(actor.Position(), master->Position()) * 100) : Nowhere;
}

}  // namespace

Found SkillConstraintExtension::CheckSkillConstraintCond(const SkillConstraint& constraint, IActor& target) {
    using enum SkillConstraint_ConditionType;
    // Shared by all who have no context. It stays empty, because the one call below that writes,
    // ConsumeNormalHit, can only set its zero to zero again.
    static SkillConstraintContext nothing;  // has happened to who has no skills
    SkillConstraintContext* own = target.SkillSystem().SkillConstraintContext();
    SkillConstraintContext& context = own ? *own : nothing;
    const int32_t with = constraint.condCompareValue;
    switch (constraint.cond) {
        case Always:
            return {1, 0};
        case HpRate:
            return Compared(target.CurHpRatio() * 100, with);
        case MpRate:
            return Compared(target.CurMpRatio() * 100, with);
        case RpRate:
            return Compared(target.CurRpRatio() * 100, with);
        case NotAnyDamagedTime:
            // The context keeps seconds and the row gives milliseconds: 2.5 seconds are compared
            // as 2500.
            return Compared(double(context.NotAnyDamagedTime()) * 1000, with);
        case Uptime:
            return Compared(double(context.TimeElapsed()) * 1000, with);
        case DistanceToMaster:
            return Compared(CentimetresToMaster(target), with);
        case CurAnimationState:
            return Compared(int32_t(target.AnimationSystem().CurState()), with);
        case Started:
            return {context.LastStarted() ? 1 : 0, 0};
        case ConsumeNormalHit:
            // Gives 0 when enough hits have gathered and -1 when not, for a positive number. With
            // 5 wanted, 7 gathered hits give 5 against 5, so EqualTo and GreaterThanAndEqualTo
            // hold; with 4 gathered it is 0 against 5. The count is 1 either way.
            return {Compared(context.ConsumeNormalHit(with), with).value, 1};
        case SkillHit:
        case SkillUsed:
        case SkillDone: {
            // For these three the compare value is no threshold but the key of the skill, or of
            // one step of it.
            const int32_t count = context.LastOfSkill(constraint.cond, with);
            return {count > 0 ? 1 : 0, count};
        }
        default: {
            // The context has counters only up to CurAnimationState; anything beyond would read
            // past the array, and so counts as not happened.
            if (size_t(constraint.cond) > size_t(CurAnimationState)) return {};
            const int32_t count = context.Last(constraint.cond);
            return {count > 0 ? 1 : 0, count};
        }
    }
}

bool SkillConstraintExtension::WaitsForEvent(const SkillConstraint& constraint) {
    using enum SkillConstraint_ConditionType;
    // Conditions that can hold without a new event. ConsumeNormalHit is among them because its
    // hits gather over several updates. A state left out here would let LearnWhenToAct take its
    // skill for one that waits.
    constexpr SkillConstraint_ConditionType States[] = {Always,           HpRate, MpRate,           RpRate,           NotAnyDamagedTime,
                                                        ConsumeNormalHit, Uptime, DistanceToMaster, CurAnimationState};
    const bool isAskedAlways = constraint.gradationIdx < 0;  // others hold in every step of a combo but their own
    // Other operators are ruled out because they can hold when nothing has happened, as False does
    // with a value of 0.
    return isAskedAlways && constraint.condTarget == TargetType::Self && constraint.condOp == SkillConstraint_OperationType::True &&
           std::ranges::find(States, constraint.cond) == std::end(States);
}

// Works on the sign of the value, as the comparison with the row's number is already done. For
// events, which give 0 or 1, True means it has happened and False that it has not.
bool SkillConstraintExtension::CheckSkillConstraintOp(const SkillConstraint& constraint, int32_t value) {
    switch (constraint.condOp) {
        case SkillConstraint_OperationType::LessThan:
            return value < 0;
        case SkillConstraint_OperationType::LessThanAndEqualTo:
            return value < 1;
        case SkillConstraint_OperationType::GreaterThan:
        case SkillConstraint_OperationType::True:
            return value > 0;
        case SkillConstraint_OperationType::GreaterThanAndEqualTo:
            return value >= 0;
        case SkillConstraint_OperationType::EqualTo:
        case SkillConstraint_OperationType::False:
            return value == 0;
        case SkillConstraint_OperationType::NotEqualTo:
            return value != 0;
    }
    return false;
}

void SkillConstraintExtension::ProcessHitTargets(const SkillConstraint& constraint, const IActor& body, std::vector<IActor*>& targets) {
    using Whom = SkillConstraint_HitPriortyType;
    using Event = SkillConstraint_ConditionType;
    const Whom whom = constraint.hitPriorityType;
    const SkillConstraintContext* own = body.SkillSystem().SkillConstraintContext();
    // The three damage priorities look at what the target itself has suffered; the rest ask
    // whether the skill's owner has met the target in that role. Without a context nobody fits.
    const auto fits = [&](const IActor* target) {
        const SkillConstraintContext* its = target->SkillSystem().SkillConstraintContext();
        if (whom == Whom::AnyDamaged) return its && its->Last(Event::AnyDamaged) > 0;
        if (whom == Whom::PhysDamaged) return its && its->Last(Event::PhysDamaged) > 0;
        if (whom == Whom::MagicDamaged) return its && its->Last(Event::MagicDamaged) > 0;
        return own && own->IsLast(whom, *target);
    };
    // These priorities only set an order, so nobody is dropped for not fitting. Nearest has no
    // branch below and relies on the order in which the targets come in.
    const bool ranks = whom == Whom::Nearest || whom == Whom::Random || whom == Whom::LowHpRate;
    if (whom == Whom::Random) {
        // Shuffles from the back: each round puts a randomly drawn one of the first `left` targets
        // into the last open place. The draw must stay below `left`, or the first round would
        // reach past the end.
        for (size_t left = targets.size(); left >= 1; --left)
            std::swap(targets[size_t(BattleRandom::Range(0, int32_t(left)))], targets[left - 1]);
    } else if (whom == Whom::LowHpRate) {
        Sort(targets, [](const IActor* a, const IActor* b) { return a->CurHpRatio() < b->CurHpRatio(); });
    } else if (!ranks) {
        Sort(targets, [&](const IActor* a, const IActor* b) { return fits(a) && !fits(b); });
    }
    const int32_t most = constraint.maxHitTargetNo;
    // With a limit of 3 and one fitting target among five, that one stays along with two that
    // don't fit. A limit of 0 lets only the fitting ones through, possibly none, and then Passes
    // fails. A negative limit neither cuts nor filters.
    if (most > 0 && targets.size() > size_t(most)) targets.resize(size_t(most));
    if (most == 0 && !ranks) std::erase_if(targets, [&](const IActor* target) { return !fits(target); });
}

}  // namespace game
