/*
 * Two commands that change the stacks on a target, one adding and one removing. The invoker is the
 * actor for whom the command is created, the target a reference of its own that may be empty by
 * the time it runs.
 */
#pragma once

#include <limits>

#include "battle/rules/actor/ActorCmd.h"

namespace game {

class AddStackCmd : public PooledCmd<AddStackCmd, CmdArgType::AddStack> {
public:
    // The largest finite float, so it can be passed as a duration like any other number.
    static constexpr float Endless = std::numeric_limits<float>::max();
    static AddStackCmd& Create(IActor& invoker, IActor& target, ActorStackType type, int32_t tag, int32_t addCount, int32_t maxCount,
                               float duration);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    ActorStackType _type = ActorStackType::None;
    int32_t _tag = 0, _addCount = 0, _maxCount = 0;
    float _duration = 0;
};

class RemoveStackCmd : public PooledCmd<RemoveStackCmd, CmdArgType::RemoveStack> {
public:
    static RemoveStackCmd& Create(IActor& invoker, IActor& target, ActorStackType type, int32_t count);
    void Travel(CmdArchive& archive) override;

protected:
    void OnRun() override;

private:
    Ref<IActor> _target;
    ActorStackType _type = ActorStackType::None;
    int32_t _count = 0;
};

}  // namespace game
