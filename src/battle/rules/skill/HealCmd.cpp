#include "battle/rules/skill/HealCmd.h"

namespace game {

void HealCmd::Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillHealOpData& op) {
    const float amount = op.amount + float(skill.Level() - 1) * op.amountInc;
    const float base = op.amountType == int32_t(AmountType::PERCENT) ? std::floor(target.MaxHp() * amount / 100) : amount;
    const float more = skill.Body().Parameter().GetFinalAbility(ActorAbilityType::GiveHeal) +
                       target.Parameter().GetFinalAbility(ActorAbilityType::RecvHeal);
    HealCmd& command = Pop(&skill.Body());
    command._target = &target;
    command._amount = std::max(1.0f, std::floor(base + base * more / 100));
    commands.push_back(&command);
}
void HealCmd::OnRun() {
    if (!_target) return;
    const float added = _target->IncreaseHp(_amount);
    if (added > 0) _target->Events().Healed(*_target, {_actor.Get(), added, false});
}

void AddBuffCmd::Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillAddBuffOpData& op) {
    const auto ability = ActorAbilityType(op.abilityType);
    // Those two change health at once and are no buffs.
    if (ability == ActorAbilityType::Hp || ability == ActorAbilityType::HpRate || op.abilityType < 0) return;
    float amount = op.fixAmount + float(skill.Level() - 1) * op.amountInc;
    const bool isShield = ability == ActorAbilityType::Shield || ability == ActorAbilityType::UsableShield;
    if (isShield) amount = amount / 100 * target.MaxHp();  // of whoever gets it
    const int32_t keepTime = op.keepTime + (skill.Level() - 1) * op.keepTimeInc;
    AddBuffCmd& command = Pop(&skill.Body());
    command._target = &target;
    command._ability = ability;
    command._flag = BuffFlag(op.buffFlag);
    command._buff.uniqueBuffId = op.uniqueBuffId;
    command._buff.val = amount;
    command._buff.keepType = SkillKeepType(op.keepType);
    command._buff.keepValue = command._buff.keepType == SkillKeepType::OnGradation
                                  ? int32_t(uint32_t(op.keepGradationIdx < 0 ? 255 : op.keepGradationIdx) << 24) + skill.Type()
                                  : keepTime;
    command._buff.invoker = &skill.Body();
    commands.push_back(&command);
}
void AddBuffCmd::OnRun() {
    if (_target && _target->ChangeParameter().AddBuffDebuff(_ability, _buff, _flag))
        _target->EffectSystem().PlayBuffDebuffMarkEffect(_buff.val > 0);
}

}  // namespace game
