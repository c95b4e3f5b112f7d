#pragma once

#include <optional>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/GameMode.h"
#include "battle/show/screen/PlayerControllerTrait.h"
#include "core/GameOption.h"
#include "core/Singleton.h"
#include "engine/base/Hook.h"

namespace game {

class Stage;

/// Steers the group that the Stage has for the player, and the one of it whom he leads by hand. How his fingers lead is the trait's, which
/// follows his option and rests while he may not lead.
class PlayerController : public Component, public Singleton<PlayerController> {
    COMPONENT(PlayerController, Component)
public:
    static constexpr const char* ObjectName = "~PlayerController";
    static constexpr bool DiesWithItsScene = true;

    /// From now on the group of this stage, whoever it will be.
    void Follow(Stage& stage);
    const std::shared_ptr<ActorGroup>& ControlGroup() const { return context.group; }
    IActor* ControlActor() const { return context.Actor(); }
    TeamFlagType ControlTeamFlag() const { return context.group ? context.group->TeamFlag() : TeamFlagType::None; }
    void ChangePlayer(IActor& actor);
    game::ControlMode ControlMode() const { return context.mode; }
    void SetControlMode(game::ControlMode mode) { context.mode = mode; }

    bool IsActive() const { return _isActive; }
    void SetIsActive(bool on);
    game::ControlState ControlState() const { return _controlState; }
    void SetControlState(game::ControlState state);

    PlayerControllerTraitType TraitType() const { return trait ? trait->TraitType() : PlayerControllerTraitType::None; }
    /// The way that he is being led; zero while he isn't.
    Vec3 ControlDirection() const { return trait ? trait->GetControlDirection() : Vec3{}; }
    bool IsTryingMove() const { return trait && trait->IsTryingMove(); }

    /// Shows how far he reaches, until the button is let go.
    void PressDefaultAttack();
    /// One blow, at whom he means or at the nearest enemy.
    void ReleaseDefaultAttack();
    /// The finger on the skill's button doesn't lead.
    void PrepareSkill(Skill& skill, int touchId);
    void CancelPreparingSkill();
    bool IsPreparingSkill(const Skill& skill) const { return trait && trait->IsPreparingSkill(skill); }
    /// From the finger on the button until the skill is used or let be; and while it rests on the sword.
    bool IsAiming() const { return _isAiming || (trait && trait->HoldsAttack()); }
    /// While it is set, letting go of an aimed skill doesn't use it: the mouse's other button.
    bool ForceCancelSkill = false;

    /// Everybody comes to a place, or to the one who leads. False: nobody can.
    bool Assemble(std::optional<Vec3> place = {});
    /// All strike one enemy, or each his own again.
    void ConcentratedAttack();

    /// Where people only walk about (ControlMode::Plaza), a touch on one of them is a wish to know more. Heroes and figures that stand for
    /// something; never the player's own camp.
    static inline Hook<void(IActor&)> touched{"PlayerController::touched", "people in yards"};

    Event<game::ControlState> ControlStateChanged;
    Event<ActorGroup*> ControlGroupChanged;
    Event<IActor*> ControlActorChanged;

protected:
    void OnCreate() override;
    void OnDestroy() override;
    void OnUpdate() override;

private:
    void Invalidate();
    void Take(std::shared_ptr<ActorGroup> group);
    void ChangeControlActor(IActor* previous, IActor* next);

    ControlContext context;
    std::unique_ptr<PlayerControllerTrait> trait;
    bool _isActive = false, _isAiming = false;
    game::ControlState _controlState = game::ControlState::Playing;
};

}  // namespace game
