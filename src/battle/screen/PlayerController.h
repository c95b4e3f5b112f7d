#pragma once

#include "battle/actor/ActorGroup.h"
#include "core/Singleton.h"

namespace game {

class Skill;

enum class ControlState : int32_t { Playing, Paused };

/// What the player commands: a group, and the one of it whom he leads by hand. Fingers on the ground become that hero's orders.
class PlayerController : public Component, public Singleton<PlayerController> {
    COMPONENT(PlayerController, Component)
public:
    static constexpr const char* ObjectName = "~PlayerController";
    static constexpr bool DiesWithItsScene = true;

    void Set(std::shared_ptr<ActorGroup> group);
    ActorGroup* ControlGroup() const { return _group.get(); }
    IActor* ControlActor() const { return _group ? _group->ControlActor() : nullptr; }
    void ChangePlayer(IActor& actor);

    bool IsActive() const { return _isActive; }
    void SetIsActive(bool on);
    game::ControlState ControlState() const { return _controlState; }
    void SetControlState(game::ControlState state);

    /// Strikes whom he means, or the nearest enemy; again and again while pressed.
    void PressDefaultAttack() { _attacks = true; }
    void ReleaseDefaultAttack() { _attacks = false; }
    /// Uses a skill at whom its owner means. False: it isn't ready.
    bool UseSkill(Skill& skill);

    Event<game::ControlState> ControlStateChanged;
    Event<IActor*> ControlActorChanged;

protected:
    void OnCreate() override;
    void OnUpdate() override;

private:
    void Steer();
    IActor* Meant(IActor& hero) const;

    std::shared_ptr<ActorGroup> _group;
    bool _isActive = false, _attacks = false, _steers = false;
    game::ControlState _controlState = game::ControlState::Playing;
};

}  // namespace game
