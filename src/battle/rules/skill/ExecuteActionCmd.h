#pragma once

#include "battle/rules/actor/ActorCmd.h"

namespace game {

/// Begins an action: a blow or a skill, aimed at somebody or somewhere.
class ExecuteActionCmd : public PooledCmd<ExecuteActionCmd, CmdArgType::ExecuteAction> {
public:
    void Travel(CmdArchive& archive) override;
    static ExecuteActionCmd& Create(IActor& actor, AnimationStateType state, const ActionTarget& target);
    static std::optional<Vec3> GetTargetPos(const IActor& actor, const ActionTarget& target);

protected:
    void OnRun() override;

private:
    void AimAsControlled(const IActor& actor, Vec3 point);

    AnimationStateType _state = AnimationStateType::None;
    ActionTarget _target;
    int64_t _time = 0;                         // the battle's, in milliseconds
    std::optional<Vec3> _reservedPos, _flash;  // he leaps out of sight, to there
};

}  // namespace game
