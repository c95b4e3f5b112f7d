/*
 * Passes the player's commands to one trait, the object that carries out the present way of
 * steering, and keeps track of whom he leads. Invalidate replaces the trait whenever the option,
 * the activity or the control state changes. Follow ties the controller to a stage: its group
 * comes in through Take, and a new leader, from either a new group or the same one, goes through
 * ChangeControlActor. That ends an aim in progress, tells the listeners and then the trait.
 * Commands do nothing while the trait, group or leader they need is missing.
 */
#include "battle/show/screen/PlayerController.h"

#include <algorithm>

#include "account/team/GameOptionManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/skill/Skill.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/screen/DestinationIndicator.h"
#include "battle/show/screen/TouchManager.h"
#include "battle/show/screen/UISkillControlGuide.h"
#include "core/TimeController.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(PlayerController)

static const Fills tellsCamera([] {
    // The camera asks through this hook instead of knowing this class. While there is no
    // controller the answer is false, and Instance isn't called.
    CameraController::isPlayerAiming = [] { return PlayerController::HasInstance() && PlayerController::Instance().IsAiming(); };
});

void PlayerController::OnCreate() {
    GameOptionManager::Instance().PlayerControllerChanged.Add(this, [this](PlayerControllerType) { Invalidate(); });
    // Chooses a trait at once, without waiting for the first change of the option.
    Invalidate();
}
void PlayerController::OnDestroy() {
    // The trait's cleanup is left out once the TouchManager is gone, as can happen when a scene is
    // torn down.
    if (trait && TouchManager::HasInstance()) trait->Cleanup();
    trait = nullptr;
}

void PlayerController::Invalidate() {
    // The old trait cleans up before the new one is made and started, so the two never run side by
    // side.
    if (trait && TouchManager::HasInstance()) trait->Cleanup();
    using enum PlayerControllerTraitType;
    const auto chosen = [] {
        switch (GameOptionManager::Instance().PlayerControllerType()) {
            case PlayerControllerType::Joystick:
                return Joystick;
            case PlayerControllerType::Drag:
                return Drag;
            default:
                return Touch;
        }
    };
    // The order decides: inactive gives None even while paused, and a pause gives Pause even in a
    // mode that supports no controller. The player's option counts only after these.
    const PlayerControllerTraitType type = !_isActive                                      ? None
                                           : _controlState == game::ControlState::Paused   ? Pause
                                           : !Stage::CurrentMode().IsSupportedController() ? None
                                                                                           : chosen();
    trait = PlayerControllerTrait::Make(type, context);
    trait->Startup();
}

void PlayerController::Follow(Stage& stage) {
    // Removed first, so that following the same stage again doesn't subscribe twice.
    stage.ControlGroupChanged.RemoveAllOf(this);
    stage.ControlGroupChanged.Add(this, [this, &stage](ActorGroup*) { Take(stage.ControlGroup()); });
    // The group may have been set before anybody listened, so it is taken right away too.
    Take(stage.ControlGroup());
}
void PlayerController::Take(std::shared_ptr<ActorGroup> group) {
    if (context.group == group) return;
    // Asked before the group is exchanged and again after it, so that ChangeControlActor gets both
    // the old leader and the new.
    IActor* previous = ControlActor();
    if (context.group) context.group->ControlActorChanged.RemoveAllOf(this);
    context.group = std::move(group);
    if (context.group) context.group->ControlActorChanged.Add(this, [this](IActor* from, IActor* to) { ChangeControlActor(from, to); });
    // Listeners hear of the group before they hear of its leader.
    ControlGroupChanged(context.group.get());
    ChangeControlActor(previous, ControlActor());
}

// Either side may be null: previous when the first leader comes, next when nobody is led any more.
void PlayerController::ChangeControlActor(IActor* previous, IActor* next) {
    // Who leads has fallen: a moment to see it, and who leads now. What goes in fixed steps, or for others too, is never slowed.
    constexpr float Slow = 0.2f, Moment = 2;
    using enum GameModeType;
    constexpr GameModeType Unslowed[] = {GuildWarOffense, AdventureField, Plaza, GuildSquare};
    const GameModeType mode = Stage::CurrentMode().Type;
    const bool goesOn = BattleManualUpdator::IsActivating() || GameModeUtility::IsArenaMode(mode) || GameModeUtility::IsFlagPvp(mode) ||
                        std::ranges::find(Unslowed, mode) != std::end(Unslowed);
    if (previous && next && previous->IsDead() && !goesOn) {
        // Only if somebody takes over from a dead leader; when nobody is left, time isn't slowed
        // here. The fallen one blinks for the same moment.
        TimeController::Instance().SetTimeScale(TimeLayerType::Die, Slow, 0.05f, 0.3f, Moment);
        previous->RenderingSystem().Blink(Moment, nullptr);
    }
    const Stage* stage = Stage::Instance();
    // The new leader speaks when the change came from a living one, thus not for the first leader,
    // nor after a death, nor in an arena.
    if (previous && next && !previous->IsDead() && stage && !GameModeUtility::IsArenaMode(stage->Mode().Type))
        ActorVoiceTable::Instance().PlayActorVoice(next->Parameter().RaceType(), ActorVoiceType::SelectActorOfBattle);
    // Only the present leader's lock-on is to be heard, so the former one is let go before the
    // next is listened to.
    if (previous) previous->Events().LockOn.RemoveAllOf(this);
    if (next)
        next->Events().LockOn.Add(this, [](IActor&, IActor* target) {
            if (target) UISoundTable::PlaySound(UISoundType::EnemyLockOn);
        });
    // An aim belongs to the former leader and must end before anybody hears of the new one.
    CancelPreparingSkill();
    ControlActorChanged(next);
    if (trait) trait->OnControlActorChanged(previous, next);
}
void PlayerController::ChangePlayer(IActor& actor) {
    // Only asks the group; if the leader does change, the group's event brings it back to
    // ChangeControlActor.
    if (context.group) context.group->ChangeControlActor(&actor);
}

void PlayerController::SetIsActive(bool on) {
    if (_isActive == on) return;
    _isActive = on;
    Invalidate();
}
void PlayerController::SetControlState(game::ControlState state) {
    if (_controlState == state) return;
    _controlState = state;
    // The new trait is in place before the listeners and the mode hear of the state, so they
    // already find it.
    Invalidate();
    ControlStateChanged(state);
    Stage::CurrentMode().OnControlStateChanged(state);
}

void PlayerController::PressDefaultAttack() {
    if (trait && ControlActor()) trait->PressDefaultAttack();
}
void PlayerController::ReleaseDefaultAttack() {
    // Needs no leader, unlike the press: a button held while the leader is lost must still be
    // released.
    if (trait) trait->ReleaseDefaultAttack();
}
void PlayerController::PrepareSkill(Skill& skill, int touchId) {
    if (!trait || !ControlActor()) return;
    _isAiming = true;
    trait->PrepareSkill(skill, touchId);
    UISkillControlGuide* guide = UISkillControlGuide::Instance();
    // The guide is shown only for the Touch trait, while CancelPreparingSkill hides it whatever
    // the trait is.
    if (guide && TraitType() == PlayerControllerTraitType::Touch) guide->Show(skill.TargetType());
}
void PlayerController::CancelPreparingSkill() {
    _isAiming = false;
    if (trait) trait->CancelPreparingSkill();
    if (UISkillControlGuide* guide = UISkillControlGuide::Instance()) guide->Hide();
}

bool PlayerController::Assemble(std::optional<Vec3> place) {
    const IActor* leader = ControlActor();
    // Without a place the group gathers where its leader stands. That there is a leader also
    // vouches for the group, which isn't tested by itself.
    if (!leader || !context.group->Assemble(place.value_or(leader->Position()), true)) return false;
    // Shows the place that the group has settled on, not the one asked for; it is read only after
    // Assemble has succeeded.
    DestinationIndicator::Instance().Show(*context.group->AssemblePos, context.group);
    return true;
}
void PlayerController::ConcentratedAttack() {
    if (context.group) context.group->ToggleAttackType();
}

void PlayerController::OnUpdate() {
    const IActor* hero = ControlActor();
    // The trait rests while the leader is dead, until another one takes over.
    if (trait && hero && !hero->IsDead()) trait->Update();
}

}  // namespace game
