#pragma once

#include <memory>
#include <vector>

#include "battle/rules/actor/IActor.h"

namespace game {

/// One change of a battle's state: a blow that arrives, a walk that begins. Given to IActor::Exec, which owns it from then on.
///
/// Commands come from pools (Pooled::Pop) and go back there when they have run, so battles allocate none.
class ActorCmd {
public:
    virtual ~ActorCmd() = default;
    void Run() {
        OnRun();
        Release();
    }
    /// Back to its pool. Nobody may touch it any more.
    virtual void Release() = 0;
    virtual bool IsUserCommand() const { return false; }

    Ref<IActor> _actor;  // who acts

protected:
    virtual void OnRun() = 0;
};

/// Base of a concrete command: class MoveCmd : public PooledCmd<MoveCmd>.
template <class T>
class PooledCmd : public ActorCmd {
public:
    static T& Pop(IActor* actor) {
        auto& idle = Idle();
        if (idle.empty()) idle.push_back(std::make_unique<T>());
        T* command = idle.back().release();
        idle.pop_back();
        command->_actor = actor;
        return *command;
    }
    void Release() override {
        T* self = static_cast<T*>(this);
        *self = T();  // an idle command holds on to nobody
        Idle().push_back(std::unique_ptr<T>(self));
    }

private:
    static std::vector<std::unique_ptr<T>>& Idle() {
        static std::vector<std::unique_ptr<T>> idle;
        return idle;
    }
};

}  // namespace game
