#pragma once

#include "battle/rules/actor/ActorCmd.h"

namespace game {

class MoveCmd : public PooledCmd<MoveCmd, CmdArgType::Move> {
public:
    void Travel(CmdArchive& archive) override;
    static MoveCmd& Create(IActor& actor, Vec3 dest, MoveType type, bool userCommand);
    bool IsUserCommand() const override { return _userCommand; }

protected:
    void OnRun() override;

private:
    Vec3 _from, _dest;
    MoveType _type = MoveType::None;
    float _speed = -1;  // below 0: his own
    bool _userCommand = false;
};

class StopCmd : public PooledCmd<StopCmd, CmdArgType::Stop> {
public:
    void Travel(CmdArchive&) override {}
    static StopCmd& Create(IActor& actor) { return Pop(&actor); }

protected:
    void OnRun() override;
};

/// Somebody is carried: by his own leap or by another's blow.
class NullMoveCmd : public PooledCmd<NullMoveCmd, CmdArgType::NullMove> {
public:
    void Travel(CmdArchive& archive) override;
    static NullMoveCmd& Create(IActor& actor, IActor* invoker, NullMoveType type, Vec3 dest, float duration, Ease ease,
                               AnimationStateType state);
    /// Nobody pushes him now.
    static bool IsImmune(const IActor& target);
    /// In the middle of a blow or a skill that nobody's push can end.
    static bool HoldsOut(const IActor& target);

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

/// A leap out of sight: he stands there, looks that way and strikes.
class FlashFragCmd : public PooledCmd<FlashFragCmd, CmdArgType::FlashFrag> {
public:
    static FlashFragCmd& Create(IActor& actor, Vec3 flashPos, Vec3 lookPos, AnimationStateType state);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    Vec3 _flashPos, _lookPos;
    AnimationStateType _state = AnimationStateType::None;
};

/// Breaks off the skill that a state belongs to.
class CancelActionCmd : public PooledCmd<CancelActionCmd, CmdArgType::CancelAction> {
public:
    static CancelActionCmd& Create(IActor& actor, AnimationStateType state, bool changeToNextAIPattern);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    AnimationStateType _state = AnimationStateType::None;
    bool _changeToNextAIPattern = false;
};

}  // namespace game
