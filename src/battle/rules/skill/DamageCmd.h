#pragma once

#include "battle/rules/actor/ActorCmd.h"
#include "battle/rules/skill/Skill.h"

namespace game {

/// What a hit takes from shields and from health.
struct DamageParts {
    float shieldDmg = 0, hpDmg = 0;
    /// Its shields stay as they are.
    static DamageParts Of(const IActor& target, float amount);
    void Travel(CmdArchive& archive);
    float Sum() const { return shieldDmg + hpDmg; }
};

/// One hit of one actor on another: worked out when it is made, felt when it runs.
class DamageCmd : public PooledCmd<DamageCmd, CmdArgType::Damage> {
public:
    /// What an operation of a skill does to somebody, appended to `commands`: the hit, after all that it causes beside it.
    static void Create(std::vector<ActorCmd*>& commands, Skill& skill, IActor& target, const SkillDamageOpData& op,
                       const HitContext& context);
    /// A plain hit of a fixed amount.
    static DamageCmd& Create(IActor* attacker, IActor& target, int32_t amount, int32_t hitType, int32_t damageType = 0);
    void Travel(CmdArchive& archive) override;
    void Clear();

protected:
    void OnRun() override;

private:
    DamageInfo Info(float dealt) const;
    void React(IActor& target);
    bool IsShoved(const IActor& target) const;
    AnimationStateType Reaction(const IActor& target, bool isShoved) const;
    void ApplyKillBonus(IActor& attacker, const IActor& target) const;

    Ref<IActor> _target;
    int32_t _skillType = 0, _damageType = 0;
    DamageParts _parts;
    float _exploitAmt = 0, _defDmg = 0;
    int32_t _evadeChance = 0;              // of 1000, for a server that draws
    float _hpRet = 0, _attackerHpRet = 0;  // what it has left of both, or 0: this machine works it out
    int32_t _life = 0;                     // the same of those whose blows are counted
    bool _isEvaded = false, _isCritical = false;
    HitContext _context;
    std::vector<KillBonusStack> _killBonusStacks;
    std::vector<KillBonusDrain> _killBonusDrains;
};

/// Damage that nobody strikes for: its actor suffers it, in the name of somebody who may have gone.
template <class T, CmdArgType Kind>
class SufferCmd : public PooledCmd<T, Kind> {
public:
    static T& Create(IActor& victim, IActor* invoker, int32_t amount) {
        T& command = PooledCmd<T, Kind>::Pop(&victim);
        command._invoker = invoker;
        command._parts = DamageParts::Of(victim, float(amount));
        return command;
    }
    void Travel(CmdArchive& archive) override {
        archive.Field("invoker", _invoker);
        _parts.Travel(archive);
        archive.Field("hpRet", _hpRet);
    }

protected:
    Ref<IActor> _invoker;
    DamageParts _parts;
    float _hpRet = 0;  // what is left, by the server that decides
};

class BleedingCmd : public SufferCmd<BleedingCmd, CmdArgType::Bleeding> {
protected:
    void OnRun() override;
};
class PoisoningCmd : public SufferCmd<PoisoningCmd, CmdArgType::Poisoning> {
protected:
    void OnRun() override;
};
class BurningCmd : public SufferCmd<BurningCmd, CmdArgType::Burning> {
protected:
    void OnRun() override;
};
/// A blow comes back to whoever struck it.
class ReflectDmgCmd : public SufferCmd<ReflectDmgCmd, CmdArgType::ReflectDmg> {
public:
    static ReflectDmgCmd& Create(IActor& attacker, IActor& invoker, int32_t damageType, int32_t amount);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    int32_t _dmgType = 0;
};

}  // namespace game
