#pragma once

#include "battle/rules/skill/ActorCmd.h"
#include "battle/rules/skill/Skill.h"

namespace game {

class HealCmd : public PooledCmd<HealCmd> {
public:
    static void Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillHealOpData& op);

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    float _amount = 0;
};

/// Raises or lowers an ability for a while.
class AddBuffCmd : public PooledCmd<AddBuffCmd> {
public:
    static void Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillAddBuffOpData& op);

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    ActorAbilityType _ability = ActorAbilityType::None;
    DynamicValue::Buff _buff;
    BuffFlag _flag = BuffFlag::None;
};

}  // namespace game
