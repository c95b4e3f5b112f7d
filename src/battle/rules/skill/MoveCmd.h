#pragma once

#include "battle/rules/skill/ActorCmd.h"

namespace game {

class MoveCmd : public PooledCmd<MoveCmd> {
public:
    static MoveCmd& Create(IActor& actor, Vec3 dest, MoveType type, bool userCommand);
    bool IsUserCommand() const override { return _userCommand; }

protected:
    void OnRun() override;

private:
    Vec3 _dest;
    MoveType _type = MoveType::None;
    bool _userCommand = false;
};

class StopCmd : public PooledCmd<StopCmd> {
public:
    static StopCmd& Create(IActor& actor) { return Pop(&actor); }

protected:
    void OnRun() override;
};

/// Somebody is carried: by his own leap or by another's blow.
class NullMoveCmd : public PooledCmd<NullMoveCmd> {
public:
    static NullMoveCmd& Create(IActor& actor, IActor* invoker, NullMoveType type, Vec3 dest, float duration, Ease ease,
                               AnimationStateType state);

protected:
    void OnRun() override;

private:
    Ref<IActor> _invoker;
    NullMoveType _type = NullMoveType::Normal;
    Vec3 _dest;
    float _duration = 0;
    Ease _ease = Ease::Linear;
    AnimationStateType _state = AnimationStateType::None;
};

}  // namespace game
