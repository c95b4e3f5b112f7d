#pragma once

#include "battle/rules/skill/ActorCmd.h"

namespace game {

/// An actor gets back health, or mana, of his own accord: a whole number, and at least 1.
class RecoveryHpCmd : public PooledCmd<RecoveryHpCmd> {
public:
    static RecoveryHpCmd& Create(IActor& actor, float amount);

protected:
    void OnRun() override;

private:
    float _amount = 0;
};

class RecoveryMpCmd : public PooledCmd<RecoveryMpCmd> {
public:
    static RecoveryMpCmd& Create(IActor& actor, float amount);

protected:
    void OnRun() override;

private:
    float _amount = 0;
};

}  // namespace game
