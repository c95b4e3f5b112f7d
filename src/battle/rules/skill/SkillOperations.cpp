/*
 * Turns the operation rows of a skill into commands for one target. MakeCommands walks the lists
 * of a group in a fixed order; MakeAll and MakeOne drop the rows that fail CheckRequirements, and
 * the Make overload for a row's type works out the numbers and appends to use.commands. Damage
 * goes another way: DamageCmd gets the list itself, and CalcDamage gives the strength of a hit
 * from attack, skill level and one extra condition.
 */
#include "battle/rules/skill/SkillOperations.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorExtensions.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/StackCmds.h"
#include "battle/rules/actor/SummonMaster.h"
#include "battle/rules/ground/MathHelper.h"
#include "battle/rules/skill/BuffCmds.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/skill/HealCmd.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/StageRecords.h"

namespace game {

// ---- requirements ----

IActor* StackHolder(int32_t stackCheckTarget, const Skill& skill, const IActor& target) {
    // The order must match the numbers in the data: 0, 1, 2. Any other number ends in null, which
    // callers take as nobody.
    enum { Target, Owner, Master };
    return stackCheckTarget == Target   ? const_cast<IActor*>(&target)
           : stackCheckTarget == Owner  ? &skill.Body()
           : stackCheckTarget == Master ? SummonSlave::MasterOf(skill.Body())
                                        : nullptr;
}

static bool Compare(int32_t count, int32_t op, int32_t with) {
    switch (SkillRequireStackOpType(op)) {
        case SkillRequireStackOpType::LessThan:
            return count < with;
        case SkillRequireStackOpType::LessThanAndEqualTo:
            return count <= with;
        case SkillRequireStackOpType::GreaterThan:
            return count > with;
        case SkillRequireStackOpType::GreaterThanAndEqualTo:
            return count >= with;
        case SkillRequireStackOpType::EqualTo:
            return count == with;
        case SkillRequireStackOpType::NotEqualTo:
            return count != with;
    }
    // A number that is no known operator counts as fulfilled and doesn't block the operation.
    return true;
}

// Tests a living target of the right side first, then the combo step, then stacks. A gradationIdx
// below 0 fits every step, and a requireStackType of 0 asks for no stacks. Step 0 also fits a
// skill whose used index is still -1.
bool SkillOpDataExtensions::CheckRequirements(const SkillOpData& op, const Skill& skill, const IActor& target) {
    if (target.IsDead() || !ActorExtensions::CheckTargetType(skill.Body(), target, TargetType(op.requireTargetType))) return false;
    if (op.gradationIdx >= 0 && !CheckGradation(op, skill.GradationUsedIdx())) return false;
    if (op.requireStackType == 0) return true;
    const IActor* holder = StackHolder(op.requireStackCheckTarget, skill, target);
    // Without a holder the answer is no, even for LessThan: an owner without a master doesn't pass
    // as somebody with zero stacks.
    return holder &&
           Compare(holder->Parameter().GetStackCount(ActorStackType(op.requireStackType)), op.requireStackOp, op.requireStackCount);
}

// ---- amounts ----

static float HpBase(const ActorParameterBase& attacker, const ActorParameterBase& defender) {
    const float weight = BattleRows().opponentMaxHPOperationMaxWeightBaseOnSelf;
    // Were the weight 10, an attacker with 1000 health could count at most 10000 of a defender's
    // 50000, while a defender with 8000 counts in full.
    return std::min(std::trunc(float(attacker.MaxHp()) * weight), float(defender.MaxHp()));
}
float CalcDamagePerHp(const ActorParameterBase& attacker, const ActorParameterBase& defender, AmountType amountType, float amount) {
    return amountType == AmountType::POINT ? amount : amount / 100 * HpBase(attacker, defender);
}
float CalcHpDrainAmount(const ActorParameterBase& attacker, const ActorParameterBase& defender, AmountType amountType, float amount) {
    if (amountType != AmountType::POINT) amount = std::min(amount, 100.0f) / 100 * HpBase(attacker, defender);
    // The bonus comes after the cap of 100 percent, so it can go beyond it: 200 points with an
    // HpDrain of 15 become 230.
    return std::trunc(amount + amount * attacker.GetFinalAbility(ActorAbilityType::HpDrain) / 100);
}
float CalcMpDrainAmount(const ActorParameterBase& defender, AmountType amountType, float amount) {
    return std::trunc(amountType == AmountType::POINT ? amount : std::min(amount, 100.0f) / 100 * float(defender.MaxMp()));
}

namespace {

/// What makes a blow stronger: percent of it, and points beside.
struct Extra {
    float weight = 0;
    int32_t points = 0;
    int32_t mark = 0;  // of DamageType, for whoever shows it
};

// At most one condition counts, the one that the row names. Where it doesn't hold, all fields stay
// zero and CalcDamage adds nothing.
Extra ExtraOf(const IActor& attacker, const IActor& target, const SkillDamageOpData& op, float attack, const HitContext& context) {
    using enum AddDamageConditionType;
    constexpr int32_t Attacker = 1;
    const IActor& holder = op.addDamageCheckTarget == Attacker ? attacker : target;
    const float hp = holder.CurHp();
    // addDamageCondition has two meanings: a stack type here, a health limit for HpIsUnder and
    // HpIsOver.
    const auto count = [&] { return holder.Parameter().GetStackCount(ActorStackType(op.addDamageCondition)); };
    const auto perHp = [&] {
        return exact::ToInt(CalcDamagePerHp(attacker.Parameter(), holder.Parameter(), AmountType::PERCENT, op.addDamageWeight));
    };
    switch (AddDamageConditionType(op.addDamageConditionType)) {
        case HpIsUnder:
            if (hp <= float(op.addDamageCondition)) return {op.addDamageWeight, 0, int32_t(DamageType::HpIsUnder)};
            break;
        case HpIsOver:
            if (hp >= float(op.addDamageCondition)) return {op.addDamageWeight, 0, int32_t(DamageType::HpIsOver)};
            break;
        case Stack:
            if (count() > op.addDamageParam1) return {op.addDamageWeight, 0, int32_t(DamageType::Stack)};
            break;
        case AccumPerStack:
            // The first stack gives the bare weight, each further one adds the parameter: weight
            // 20, parameter 5 and 3 stacks make 30 percent.
            return {op.addDamageWeight + float(op.addDamageParam1 * (count() - 1)), 0, int32_t(DamageType::Stack)};
        case Distance:
            // Grows with the distance: a weight of 50 at 3 of 6 gives 25 percent. Without a
            // maxDist there is nothing to divide by, and no extra.
            if (context.maxDist > 0)
                return {std::trunc(op.addDamageWeight * MathHelper::Distance2D(attacker.Position(), target.Position()) / context.maxDist)};
            break;
        case MaxHP:
            return {0, perHp()};
        case StackAndMaxHP:
            if (count() > op.addDamageParam1) return {0, perHp(), int32_t(DamageType::Stack)};
            break;
        case UsableShield: {
            const float given = attacker.Parameter().GetDynamicAbilityNotSubtracted(ActorAbilityType::UsableShield);
            const float left = attacker.Parameter().GetDynamicAbility(ActorAbilityType::UsableShield);
            // The weight is a factor here, not a percentage: 0.5 with 300 of 600 shield left and
            // an attack of 1000 gives 250 points. The check keeps a shield of 0 from being divided
            // by.
            if (given > 0) return {0, exact::ToInt(op.addDamageWeight * (left / given * attack))};
            break;
        }
        default:
            break;
    }
    return {};
}

}  // namespace

SkillDamage CalcDamage(const Skill& skill, const IActor& target, const SkillDamageOpData& op, const HitContext& context) {
    // A share of the target's whole health, without HpBase's cap, the attacker's attack, the
    // skill's level or extras: 10 percent of 5000 is 500.
    if (DamageCalcType(op.damageCalcType) == DamageCalcType::PerMaxHp)
        return {exact::ToInt(target.MaxHp() * op.damageWeight / 100), op.damageType};
    const IActor& attacker = skill.Body();
    float amount =
        float(BattleRows().CalcAttack(attacker.Parameter(), op.damageType, false, true, true, context.hitType, &target.Parameter()));
    // Must come before the weights below, since the shield's extra is reckoned from the plain
    // attack.
    const Extra extra = ExtraOf(attacker, target, op, amount, context);
    // Level 3 with weight 150 and increment 10 makes 170 percent, so 1000 becomes 1700; an extra
    // of 20 percent then makes it 2040. A weight of 0 leaves the attack whole and the increment
    // unused.
    if (op.damageWeight > 0) amount *= (float(skill.Level() - 1) * op.damageInc + op.damageWeight) / 100;
    if (extra.weight > 0) amount += extra.weight / 100 * amount;
    return {exact::ToInt(amount + float(std::max(0, extra.points))), op.damageType | extra.mark};
}

// ---- one a kind of operation ----

namespace {

void Make(const SkillUse& use, const SkillDamageOpData& op) { DamageCmd::Create(use.commands, use.skill, use.target, op, use.context); }

void Make(const SkillUse& use, const SkillDrainOpData& op) {
    // An owner without a master keeps the drain himself. For health, whoever gets it also lends
    // his MaxHp and HpDrain to the amount.
    IActor* master = op.giveToMaster ? SummonSlave::MasterOf(use.Body()) : nullptr;
    IActor& body = master ? *master : use.Body();
    const auto type = SkillDrainType(op.drainType);
    const auto amountType = AmountType(op.amountType);
    const float amount = type == SkillDrainType::Mp ? CalcMpDrainAmount(use.target.Parameter(), amountType, op.amount)
                                                    : CalcHpDrainAmount(body.Parameter(), use.target.Parameter(), amountType, op.amount);
    if (amount > 0) use.commands.push_back(&DrainCmd::Create(body, use.target, type, amount));
}

void Make(const SkillUse& use, const SkillHealOpData& op) {
    const RaceData* race = use.target.Parameter().CachedRaceData();
    if (!race || race->ignoreHeal) return;
    const float levels = float(use.skill.Level() - 1);
    const int32_t gathered = op.refStackType != 0 ? use.Body().Parameter().GetStackCount(ActorStackType(op.refStackType)) : 0;
    const int32_t counted = op.maxStackCount < 0 ? gathered : std::min(gathered, op.maxStackCount);
    // At level 3, an amount of 100 with 10 a level, and 2 stacks worth 5 and 1 more a level, make
    // 100 + 20 + 2 * 7 = 134. The stacks are the owner's, not the target's; a maxStackCount below
    // 0 sets no limit.
    float amount = op.amount + levels * op.amountInc + float(counted) * (op.amountIncByStack + levels * op.amountIncByLvPerStack);
    if (AmountType(op.amountType) == AmountType::PERCENT) amount = std::trunc(use.target.MaxHp() * amount / 100);
    use.commands.push_back(&HealCmd::Create(use.Body(), use.target, amount,
                                            HealCmdFlag::BySkill | (use.skill.IsActiveSlot() ? int32_t(HealCmdFlag::ByActiveSkill) : 0)));
}

void Make(const SkillUse& use, const SkillAddConditionOpData& op) {
    const BattleBalanceData& rules = BattleRows();
    const auto type = ActorConditionType(op.type);
    AddConditionCmd::Param param;
    param.type = type;
    param.value = op.val + float(use.skill.Level() - 1) * op.valInc;
    param.keepType = ConditionKeepType(op.keepType);
    param.keepTime =
        rules.CalcConditionKeepTime(type, op.keepTime, rules.CalcConditionChance(use.Body().Parameter(), use.target.Parameter(), type));
    param.keepGradationIdx = op.keepGradationIdx;
    param.finish = {op.finishStackType, op.finishStackDuration, op.finishStackAddCount, op.finishStackMaxCount};
    IActor* invoker = ConditionInvokerType(op.invokerType) == ConditionInvokerType::Skill ? use.invoker : &use.Body();
    if (AddConditionCmd* command = AddConditionCmd::Create(use.Body(), invoker, use.target, use.skill.Type(), param))
        use.commands.push_back(command);
}
void Make(const SkillUse& use, const SkillRemoveConditionOpData& op) {
    // MakeAll has tested use.target by now, so even with toSelf a target that fails the
    // requirements leaves the owner's condition in place.
    use.commands.push_back(&RemoveConditionCmd::Create(use.Body(), op.toSelf ? use.Body() : use.target, ActorConditionType(op.type), -1));
}

void Make(const SkillUse& use, const SkillAddStackOpData& op) {
    IActor* holder = StackHolder(op.stackCheckTarget, use.skill, use.target);
    if (!holder) return;
    // Range leaves out its upper end, hence the + 1: 1 and 3 give 1, 2 or 3. Where the maximum
    // isn't above the minimum, the minimum counts and no random number is drawn.
    const int32_t count = op.minAddCount < op.maxAddCount ? BattleRandom::Range(op.minAddCount, op.maxAddCount + 1) : op.minAddCount;
    use.commands.push_back(
        &AddStackCmd::Create(use.Body(), *holder, ActorStackType(op.stackType), op.stackTag, count, op.maxCount, op.duration));
}
void Make(const SkillUse& use, const SkillRemoveStackOpData& op) {
    if (IActor* holder = StackHolder(op.stackCheckTarget, use.skill, use.target))
        use.commands.push_back(&RemoveStackCmd::Create(use.Body(), *holder, ActorStackType(op.stackType), op.count));
}

void Make(const SkillUse& use, const SkillReduceCooldownOpData& op) {
    use.commands.push_back(&ReduceCooldownCmd::Create(use.Body(), use.target, op.targetSkill, op.amount));
}

template <class Op>
void MakeAll(const SkillUse& use, const List<Ptr<Op>>& ops) {
    for (const auto& op : ops)
        if (op && SkillOpDataExtensions::CheckRequirements(*op, use.skill, use.target)) Make(use, *op);
}
/// One command for all that apply.
template <class Command, class Op>
void MakeOne(const SkillUse& use, const List<Ptr<Op>>& ops) {
    Command* command = nullptr;
    for (const auto& op : ops) {
        // A side's buffs ask nothing of whoever happens to be hit.
        if (!op || (!std::is_same_v<Op, SkillAddGlobalBuffOpData> && !SkillOpDataExtensions::CheckRequirements(*op, use.skill, use.target)))
            continue;
        // Made with the first row that applies, so a list in which none does leaves no empty
        // command behind.
        if (!command) use.commands.push_back(command = &Command::Create(use));
        command->Add(*op);
    }
}

}  // namespace

// The order here is the order in the command list: damage first, and buffs, conditions and stacks
// are added before any are removed. Since commands are gathered before they run, a stack that this
// group adds can't yet satisfy the requirement of another of its rows.
void MakeCommands(const SkillUse& use, const SkillOpDataGroup& group) {
    MakeAll(use, group.damageOp);
    MakeAll(use, group.drainOp);
    MakeAll(use, group.healOp);
    MakeOne<AddBuffCmd>(use, group.addBuffOp);
    MakeAll(use, group.addConditionOp);
    MakeAll(use, group.addStackOp);
    MakeOne<RemoveBuffCmd>(use, group.removeBuffOp);
    MakeAll(use, group.removeConditionOp);
    MakeAll(use, group.removeStackOp);
    MakeAll(use, group.reduceCooldownOp);
    if (!use.Body().HasTag(BreakIntoActor)) MakeOne<AddGlobalBuffCmd>(use, group.addGlobalBuffOp);
    // Summons come by a step of the animation, or by themselves: SummonCmd.
}

}  // namespace game
