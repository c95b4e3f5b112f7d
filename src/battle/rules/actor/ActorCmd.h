#pragma once

#include <memory>
#include <span>
#include <vector>

#include "battle/rules/actor/IActor.h"

namespace game {

/// What travels when a server decides a battle. The numbers are the servers' own.
enum class CmdArgType : int32_t {
    None,
    Move,
    AddBuff,
    AddCondition,
    AddStack,
    Damage,
    CreateAoe,
    AttachAoe,
    Bleeding,
    Poisoning,
    ReflectDmg,
    Drain,
    FireProjectile,
    Heal,
    NullMove,
    RecoveryHp,
    RecoveryMp,
    ReduceCooldown,
    RemoveBuff,
    RemoveCondition,
    RemoveStack,
    Stop,
    UsePotion,
    Summon,
    Unsummon,
    ExecuteAction,
    CancelAction,
    FlashFrag,
    SelfDestruct,
    IgnoreCondition,
    ShowWarningMark,
    ShowEffect,
    DestroyAoe,
    Burning,
    ReturnProjectile,
    AddGlobalBuff
};

/// Writes a command's fields, or reads them, by the names that both sides of a network know: one list serves both.
class CmdArchive {
public:
    virtual ~CmdArchive() = default;
    virtual void Field(std::string_view name, int32_t& value) = 0;
    virtual void Field(std::string_view name, int64_t& value) = 0;
    virtual void Field(std::string_view name, float& value) = 0;
    virtual void Field(std::string_view name, bool& value) = 0;
    virtual void Field(std::string_view name, String& value) = 0;
    virtual void Field(std::string_view name, Ref<IActor>& value) = 0;
    /// Whom only a server can name. Where none reads it, nobody does.
    virtual void Field(std::string_view /*name*/, std::vector<Ref<IActor>>& /*value*/) {}
    template <class E>
        requires std::is_enum_v<E>
    void Field(std::string_view name, E& value) {
        auto number = int32_t(value);
        Field(name, number);
        value = E(number);
    }
    /// On the ground.
    void Point(std::string_view x, std::string_view z, Vec3& value) {
        Field(x, value.x);
        Field(z, value.z);
    }

    /// How many there are in a list of parts: what was read, or `count`.
    virtual size_t Count(std::string_view name, size_t count) = 0;
    virtual void Enter(std::string_view name, size_t index) = 0;
    virtual void Leave() = 0;
    template <class Container, class Fields>
    void Each(std::string_view name, Container& list, Fields fields) {
        list.resize(Count(name, list.size()));
        for (size_t i = 0; i < list.size(); ++i) {
            Enter(name, i);
            fields(list[i]);
            Leave();
        }
    }
};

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

    virtual CmdArgType Order() const = 0;
    virtual void Travel(CmdArchive& archive) = 0;

    Ref<IActor> _actor;  // who acts

protected:
    virtual void OnRun() = 0;
};

/// Where a battle is decided elsewhere: takes what an actor has done in a step.
struct BattleLink {
    virtual ~BattleLink() = default;
    virtual bool HasControl(const IActor& actor) const = 0;
    /// The commands stay the actor's.
    virtual void Send(IActor& actor, std::span<ActorCmd* const> commands) = 0;
};

/// Base of a concrete command: class MoveCmd : public PooledCmd<MoveCmd, CmdArgType::Move>.
template <class T, CmdArgType Kind>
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
        self->Clear();
        Idle().push_back(std::unique_ptr<T>(self));
    }
    CmdArgType Order() const override { return Kind; }

protected:
    /// An idle command holds on to nobody. Those with lists keep their room.
    void Clear() { *static_cast<T*>(this) = T(); }

private:
    static std::vector<std::unique_ptr<T>>& Idle() {
        static std::vector<std::unique_ptr<T>> idle;
        return idle;
    }
};

}  // namespace game
