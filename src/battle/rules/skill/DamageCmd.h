#pragma once

#include "battle/rules/skill/ActorCmd.h"
#include "battle/rules/skill/Skill.h"

namespace game {

/// One hit of one actor on another: worked out when it is made, felt when it runs.
class DamageCmd : public PooledCmd<DamageCmd> {
public:
    /// What an operation of a skill does to somebody, appended to `commands`.
    static void Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillDamageOpData& op,
                       const HitContext& context);
    /// A plain hit of a fixed amount.
    static DamageCmd& Create(IActor* attacker, IActor& target, int32_t amount, int32_t hitType);

protected:
    void OnRun() override;

private:
    void Split(float amount);
    DamageInfo Info(float dealt) const;
    void React(IActor& target);
    bool IsShoved(const IActor& target) const;
    AnimationStateType Reaction(const IActor& target, bool isShoved) const;

    Ref<IActor> _target;
    int32_t _skillType = 0, _damageType = 0;
    float _shieldDmg = 0, _hpDmg = 0, _defDmg = 0;
    bool _isEvaded = false, _isCritical = false;
    HitContext _context;
};

}  // namespace game
