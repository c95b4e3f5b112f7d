#pragma once

#include <vector>

#include "battle/rules/skill/Skill.h"

namespace game {

class ActorCmd;
class ActorParameterBase;

/// A skill that meets somebody.
struct SkillUse {
    Skill& skill;
    IActor* invoker;  // who or what brings it: the skill's owner, or something that he has made
    IActor& target;
    const HitContext& context;
    std::vector<ActorCmd*>& commands;  // all are worked out before the first one changes anything

    IActor& Body() const { return skill.Body(); }
};

/// Makes the commands of one group of a skill's operations.
void MakeCommands(const SkillUse& use, const SkillOpDataGroup& group);

/// Whether an operation applies to that target now: who he is, the step of the combo, and what somebody has gathered.
struct SkillOpDataExtensions {
    static bool CheckRequirements(const SkillOpData& opData, const Skill& skill, const IActor& target);
    /// -1: before the first step.
    static bool CheckGradation(const SkillOpData& opData, int32_t idx) { return opData.gradationIdx == std::max(0, idx); }
};

/// Who gives or has the stacks that an operation names: its target, the skill's owner, or the owner's master. Null: nobody.
IActor* StackHolder(int32_t stackCheckTarget, const Skill& skill, const IActor& target);

// ---- amounts ----

struct SkillDamage {
    int32_t damage = 0;
    int32_t damageType = 0;  // DamageType bits, with what made it stronger
};
/// What a hit does before chance and defence have their say.
SkillDamage CalcDamage(const Skill& skill, const IActor& target, const SkillDamageOpData& op, const HitContext& context);
/// A share of the defender's health, but not of a giant's.
float CalcDamagePerHp(const ActorParameterBase& attacker, const ActorParameterBase& defender, AmountType amountType, float amount);
float CalcHpDrainAmount(const ActorParameterBase& attacker, const ActorParameterBase& defender, AmountType amountType, float amount);
float CalcMpDrainAmount(const ActorParameterBase& defender, AmountType amountType, float amount);

}  // namespace game
