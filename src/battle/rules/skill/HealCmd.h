#pragma once

#include "battle/rules/actor/ActorCmd.h"

namespace game {

/// Why somebody was healed, as bits.
struct HealCmdFlag {
    enum : int32_t { None = 0, BySkill = 1, ByActiveSkill = 2, ByHealMarking = 4 };
};

/// Somebody is healed by another, or by himself.
class HealCmd : public PooledCmd<HealCmd, CmdArgType::Heal> {
public:
    /// The amount grows with the gifts of both; it is a whole number, and at least 1.
    static HealCmd& Create(IActor& invoker, IActor& target, float amount, int32_t flag);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    float _amount = 0;
    int32_t _flag = 0;
};

/// Health or mana goes from one to another, whatever protects him.
class DrainCmd : public PooledCmd<DrainCmd, CmdArgType::Drain> {
public:
    static DrainCmd& Create(IActor& body, IActor& target, SkillDrainType type, float amount);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    /// What somebody has left, by the server that decides.
    struct Result {
        int32_t side = 0;  // 0: who gains, 1: who loses
        Ref<IActor> actor;
        int32_t left = 0;
    };
    void ApplyResults(IActor* body);

    Ref<IActor> _target;
    SkillDrainType _type = SkillDrainType::Hp;
    float _amount = 0;
    std::vector<Result> _results;  // none: this machine works it out
};

class UsePotionCmd : public PooledCmd<UsePotionCmd, CmdArgType::UsePotion> {
public:
    static UsePotionCmd& Create(IActor& actor, float amount);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    float _amount = 0;
};

class SelfDestructCmd : public PooledCmd<SelfDestructCmd, CmdArgType::SelfDestruct> {
public:
    static SelfDestructCmd& Create(IActor& actor, bool noEffectOnDie);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    bool _noEffectOnDie = false;
};

}  // namespace game
