#pragma once

#include "battle/rules/actor/ActorCmd.h"

namespace game {

/// An actor gets back health, or mana, of his own accord: a whole number, and at least 1.
class RecoveryHpCmd : public PooledCmd<RecoveryHpCmd, CmdArgType::RecoveryHp> {
public:
    void Travel(CmdArchive& archive) override { archive.Field("amount", _amount); }
    static RecoveryHpCmd& Create(IActor& actor, float amount);

protected:
    void OnRun() override;

private:
    float _amount = 0;
};

class RecoveryMpCmd : public PooledCmd<RecoveryMpCmd, CmdArgType::RecoveryMp> {
public:
    void Travel(CmdArchive& archive) override { archive.Field("amount", _amount); }
    static RecoveryMpCmd& Create(IActor& actor, float amount);

protected:
    void OnRun() override;

private:
    float _amount = 0;
};

}  // namespace game
