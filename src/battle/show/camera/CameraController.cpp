/*
 * Runs the battle camera: late in the frame it takes off the last shake, lets either an actor's
 * animation or the current strategy place the eye, and then shakes it anew. The strategies are
 * made in OnCreate and swapped by ChangeType. The first camera area may be reached through a start
 * flight, and an area that comes during it waits for StartDone. A camera animation changes the
 * strategy, the HUD, layers and focus time together, and EndAnimation is where all of that is
 * taken back.
 */
#include "battle/show/camera/CameraController.h"

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/BattleTime.h"
#include "battle/rules/actor/GameOptionExtension.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/ActionEditorCameraStrategy.h"
#include "battle/show/camera/AdventureCameraStrategy.h"
#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CutsceneCameraStrategy.h"
#include "battle/show/camera/FlagPvpCameraStrategy.h"
#include "battle/show/camera/FocusCamera.h"
#include "battle/show/camera/FreeCameraStrategy.h"
#include "battle/show/camera/GameCameraStrategy.h"
#include "battle/show/camera/LayoutCameraStrategy.h"
#include "battle/show/camera/PvPCameraStrategy.h"
#include "battle/show/camera/VictoryCameraStrategy.h"
#include "battle/show/screen/BattleViewController.h"
#include "core/MersenneTwister.h"
#include "core/VantorHelper.h"
#include "engine/audio/AudioListener.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"
#include "sound/Ambience3D.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIPopupBase.h"
#include "ui/ViewRoot.h"

namespace game {

MEMBERS(CameraController)
RECORD_ENUM(CameraAnimationType, Default, Boss, FlagPvp)

namespace {

/// From -1 to 1. What only shows draws from no battle's random numbers.
float Either() { return MersenneTwister::Instance().NextFloat() * 2 - 1; }

/// Of the player's heroes only those whose moments he wants to see.
bool MayCarry(const IActor& actor, CameraAnimationType type) {
    if (type == CameraAnimationType::Boss && ViewRoot::Instance() && ViewRoot::Instance()->IsRecodingMode()) return false;
    if (CameraController::isSceneTold() || !UIPopupBase::Popups().empty() || BattleManualUpdator::IsActivating()) return false;
    // Boss and FlagPvp need no more than the tests above. Default goes on: a controlled actor
    // passes even while the player aims, another only while he doesn't, and both need the option's
    // consent.
    if (type != CameraAnimationType::Default) return true;
    return (actor.IsControlled() || !CameraController::isPlayerAiming()) &&
           GameOptionExtension::ShouldDoCameraAnimation(Stage::CurrentMode().AiFocusTimeMode(), actor);
}

}  // namespace

SceneCamera& CameraController::Eye() const {
    // Found or added at the first call and then kept; _eye is mutable so that this const method
    // can fill it.
    if (!_eye) _eye = &Object().GetOrAdd<SceneCamera>();
    return *_eye;
}

void CameraController::OnCreate() {
    instance = this;
    // ChangeType calls straight through the slot, so a type needs its strategy here before anybody
    // switches to it.
    _cameraStrategies[size_t(CameraType::Game)] = std::make_unique<GameCameraStrategy>(*this);
    _cameraStrategies[size_t(CameraType::ActionEditor)] = std::make_unique<ActionEditorCameraStrategy>(*this);
    _cameraStrategies[size_t(CameraType::Victory)] = std::make_unique<VictoryCameraStrategy>(*this);
    _cameraStrategies[size_t(CameraType::Adventure)] = std::make_unique<AdventureCameraStrategy>(*this);
    _cameraStrategies[size_t(CameraType::Cutscene)] = std::make_unique<CutsceneCameraStrategy>(*this);
    _cameraStrategies[size_t(CameraType::PvP)] = std::make_unique<PvPCameraStrategy>(*this);
    _cameraStrategies[size_t(CameraType::Free)] = std::make_unique<FreeCameraStrategy>(*this);
    _cameraStrategies[size_t(CameraType::FlagPvp)] = std::make_unique<FlagPvpCameraStrategy>(*this);
    for (const CameraType type : {CameraType::ManorTowerLayout, CameraType::GuildFortressLayout})
        _cameraStrategies[size_t(type)] = std::make_unique<LayoutCameraStrategy>(*this, type);
    // Without a listener on this object a separate one is made, which PlaceListener moves.
    // Otherwise _listener stays null and PlaceListener does nothing.
    if (!Object().Get<AudioListener>()) {
        _listener = &GetWorld().Create("~AudioListener");
        _listener->Add<AudioListener>();
    }
    // Only after the slots are filled: from here on _currentStrategy is set, and the other methods
    // use it without asking.
    ChangeType(CameraType::Game);
    // It captures nothing and asks for Instance() at each call, so it isn't tied to this
    // controller. The one static Hearer is overwritten by the next successful call.
    Ambience3D::findHearer = [] {
        static Ambience3D::Hearer hearer;
        const CameraController* camera = Instance();
        const IActor* hero = Stage::PlayerActor();
        if (camera && hero) hearer = {camera->Center, Rotate(camera->Eye().Object().Rotation(), {1, 0, 0}), hero->Position()};
        return camera && hero ? &hearer : nullptr;
    };
    ActorManager::FocusTimeBegan.Add(this, [this](IActor& actor) {
        if (GameOptionExtension::ShouldDoCameraFocus(Stage::CurrentMode().AiFocusTimeMode(), actor)) ForcedCameraTarget = &actor.Object();
    });
    ActorManager::FocusTimeEnded.Add(this, [this](IActor& actor) {
        // Only his own end lets go: if A begins, then B, and A ends, B is still followed.
        if (ForcedCameraTarget == &actor.Object()) ForcedCameraTarget = nullptr;
    });
    ActorManager::Darkened.Add(this, [this](bool dark) {
        constexpr Color Night{0.035f, 0.05f, 0.14f, 0.84f};
        if (dark) FocusCamera::Instance().TurnOn(*this, Night);
        else FocusCamera::Instance().TurnOff(*this);
    });
}

void CameraController::ChangeType(CameraType type) {
    // Max is the size of the array, so it has no slot.
    if (type == CameraType::Max) return;
    if (_currentStrategy) _currentStrategy->Enabled = false;
    _currentStrategy = _cameraStrategies[size_t(type)].get();
    _currentStrategy->Enabled = true;
    _currentStrategy->Reset();
}
void CameraController::Invalidate() { _currentStrategy->Invalidate(); }

void CameraController::AddTarget(CameraTarget& target) {
    // Only the first target resets the strategy. AddTarget is false for one already there, so
    // adding the sole target twice doesn't reset it again.
    if (_context.AddTarget(target) && _context.Targets().size() == 1) _currentStrategy->Reset();
}

// ---- areas ----

void CameraController::Apply(const CameraConfig& config) {
    _currentStrategy->ChangeCameraArea(config);
    CameraConfigChanged(config);
}

void CameraController::ChangeCameraArea(const CameraConfig& config, Vec3 center, bool canPlayStartAnim) {
    if (_startCameraState == StartCameraStateType::Playing) {
        // There is room for one: a later area replaces the one that waits.
        _reserved = {&config, center};
        return;
    }
    if (_startCameraState == StartCameraStateType::Done) return Apply(config);

    Center = center;
    // Listeners hear Init here, then Playing if there is a start area to fly to, and Done at the
    // end in both cases.
    StartCameraStateChanged(_startCameraState);
    const CameraArea* start = canPlayStartAnim ? CameraArea::StartCameraArea() : nullptr;
    if (!start) {
        Apply(config);
        return StartDone();
    }
    // Two flights: into the start area's framing, and on to the first real one.
    _currentStrategy->SetMoveEndCallback([this, &config] {
        // Replaced before Apply, so that the end of the second flight reaches StartDone and not
        // this callback again. The config is captured by reference and has to live until the first
        // flight is over.
        _currentStrategy->SetMoveEndCallback([this] { StartDone(); });
        Apply(config);
    });
    Apply(start->config);
    _startCameraState = StartCameraStateType::Playing;
    StartCameraStateChanged(_startCameraState);
}

void CameraController::StartDone() {
    _startCameraState = StartCameraStateType::Done;
    _currentStrategy->SetMoveEndCallback(nullptr);
    StartCameraStateChanged(_startCameraState);
    // The state is already Done, so this call applies the area instead of reserving it again; the
    // exchange has emptied _reserved before that.
    if (const Area reserved = std::exchange(_reserved, {}); reserved.config) ChangeCameraArea(*reserved.config, reserved.center, false);
}

// ---- the frame ----

void CameraController::OnLateUpdate() {
    if (ForcedCameraTarget && !ForcedCameraTarget->IsActive()) ForcedCameraTarget = nullptr;
    const IActor* star = ForcedCameraTarget && isPlayerAiming() ? ForcedCameraTarget->Get<IActor>() : nullptr;
    // While the player aims, a focus time that isn't forced gives up the picture. A target without
    // an IActor leaves star null and stays.
    if (star && ActorManager::Instance().IsInFocusTime(*star) && !ActorManager::Instance().IsFocusTimeForced())
        ForcedCameraTarget = nullptr;
    // The shake is added to the position itself, so it comes off before anything reads or moves
    // the eye; otherwise the offsets would pile up. An eye at x = 5 shaken by 0.1 stands at 5.1,
    // and returns to 5 here. The exchange sees to it that an offset is taken off once.
    Eye().Object().SetPosition(Eye().Object().Position() - std::exchange(_shake.offset, {}));
    // Catches up on an end that came during a scene, or on an actor who has gone. It comes before
    // the placing, so the strategy has the eye back in this same frame.
    if (_animation.runs && (_animation.endMissed || !_animation.target) && !isSceneTold()) EndAnimation();
    if (!UpdateAnimation()) _currentStrategy->UpdateCamera();
    UpdateShake();
}

void CameraController::Place(Vec3 position, Vec3 lookAt) {
    GameObject& object = Eye().Object();
    object.SetPosition(position);
    // Two equal points give no direction, so the eye then keeps its rotation.
    if (lookAt != position) object.SetRotation(LookRotation(position - lookAt));  // it looks along its own -z
}
void CameraController::PlaceListener(Vec3 position) {
    if (_listener) _listener->SetPosition(position);
}

void CameraController::Shake(float intensity, float decay, float duration) {
    // A new shake replaces the running one. The offset is left alone, because OnLateUpdate still
    // has to take it off.
    _shake.intensity = intensity;
    _shake.decay = decay;
    _shake.duration = duration;
}

void CameraController::UpdateShake() {
    if (_shake.duration <= 0) return;
    // Unscaled, so slowed or stopped game time doesn't stretch the shake.
    const float seconds = GetWorld().Clock().unscaledDelta;
    _shake.duration -= seconds;
    GameObject& object = Eye().Object();
    _shake.offset = Vec3{Either(), Either(), 0} * _shake.intensity;
    object.SetPosition(object.Position() + _shake.offset);
    // With intensity 0.5 and decay 1, a frame of 0.02 seconds leaves 0.48. After half a second it
    // is 0 and stays there, even if the duration runs on.
    _shake.intensity = std::max(0.0f, _shake.intensity - _shake.decay * seconds);
}

void CameraController::SetFoVCurve(float from, float to, float duration, Ease ease) {
    // The first curve wins: another is dropped, not queued, while one runs.
    if (!ShouldUpdateFov()) return;
    TweenOptions options;
    options.seconds = duration;
    options.ease = ease;
    _fov = GetWorld().GetTweens().Run(this, from, to, options, [this](float fov) { Eye().fieldOfView = fov; });
}
void CameraController::SetFoVCurve(const IActor& actor, Curve degrees) {
    if (!ShouldUpdateFov() || !MayCarry(actor, CameraAnimationType::Default)) return;
    TweenOptions options;
    // The tween runs from 0 to the curve's last time in just as many seconds, so the number it
    // hands over is the time at which the curve is read.
    options.seconds = degrees.LastTime();
    // Taken before the tween starts; as no other curve is running then, it isn't a value from the
    // middle of one.
    options.done = [this, before = Eye().fieldOfView] { Eye().fieldOfView = before; };
    _fov = GetWorld().GetTweens().Run(this, 0, options.seconds, options,
                                      [this, degrees = std::move(degrees)](float time) { Eye().fieldOfView = degrees.At(time); });
}
bool CameraController::ShouldUpdateFov() const { return !GetWorld().GetTweens().IsRunning(_fov); }

// ---- a skill carries the camera ----

bool CameraController::UpdateAnimation() {
    // So it is with FlagPvp, which has no animator: the animation counts as running, yet the
    // strategy goes on placing the eye.
    if (!_animation.animator) return false;
    GameObject& object = Eye().Object();
    object.SetPosition(_animation.animator->Position());
    object.SetRotation(_animation.animator->Rotation());
    if (_animation.type == CameraAnimationType::Boss && _animation.target) {
        // All of him, right of the middle: the left is for his name.
        constexpr float Aside = 0.2f, Back = 0.35f;
        // From 10 away the eye moves 2 to its left and 3.5 back, +z being behind it. The position
        // was set anew from the animator above, so the shift doesn't add up over frames.
        const float distance = Length(object.Position() - _animation.target->Position());
        object.SetPosition(object.Position() + Rotate(object.Rotation(), {-Aside * distance, 0, Back * distance}));
    }
    Eye().fieldOfView = _animation.fov;
    return true;
}

void CameraController::StartCameraAnimation(IActor& actor, CameraAnimationType type, GameObject* animator, float fov, bool autoStop) {
    // Before MayCarry, so that in such a mode a Default or Boss request is judged as FlagPvp: it
    // is recorded and announced, but doesn't carry the camera.
    if (!Stage::CurrentMode().IsSupportedController()) type = CameraAnimationType::FlagPvp;
    if (!MayCarry(actor, type)) return;
    // Null ends whoever's runs. MayCarry has ruled out a told scene, so it ends at once, and its
    // flags are given back before new ones are taken.
    StopCameraAnimation(nullptr);
    const bool carries = type != CameraAnimationType::FlagPvp;
    _animation = {.runs = true, .target = &actor, .animator = carries ? animator : nullptr, .type = type, .fov = fov, .autoStop = autoStop};
    _animation.stateChanged = actor.Events().AnimationStateChanged.Add(this, [this](IActor& who, AnimationStateType, AnimationStateType) {
        if (_animation.autoStop) StopCameraAnimation(&who);
    });
    if (carries) {
        _currentStrategy->Enabled = false;
        _currentStrategy->Reset();
        BattleViewController::IncFlag(BattleViewController::DisableHudRoot | BattleViewController::DisableOffscreenIndicator);
    }
    if (type == CameraAnimationType::Boss) {
        // Everybody stands still and out of sight; he has the stage, and turns to the house: behind him lies what places are painted for.
        _animation.turn = actor.Object().Rotation();
        // The eye looks along its -z, so its +z points from the picture towards whoever looks. His
        // old rotation is stored first, for EndAnimation to restore.
        actor.LookAt(actor.Position() + Rotate(Eye().Object().Rotation(), {0, 0, 1}), true);
        UIBlockerManager::HoldFor(*this);
        BattleViewController::IncFlag(BattleViewController::DisablePlayerController);
        // Whoever felled the last one before him has had his moment: its night would stay behind.
        for (const auto& other : ActorManager::Instance().Actors())
            if (other) ActorManager::Instance().EndFocusTime(*other);
        // After the loop, which would have ended his focus time too.
        ActorManager::Instance().AddFocusTimeState(actor, true);
        // He leaves LayerActor before its bit is cleared from the mask, so he is still drawn while
        // those who stay on it are not.
        actor.SetLayer(LayerFocus);
        Eye().mask &= ~(1 << LayerActor);
    }
    CameraAnimationStarted(actor, type);
}

void CameraController::StopCameraAnimation(const IActor* actor) {
    // Null stops anybody's animation; an actor can stop only his own.
    if (!_animation.runs || (actor && actor != _animation.target.Get())) return;
    if (!isSceneTold()) return EndAnimation();
    _animation.endMissed = true;          // the rest once it is over
    UIBlockerManager::ReleaseFor(*this);  // its lines wait for a touch
}

/// Undoes all that its beginning did, whatever has become of its actor.
void CameraController::EndAnimation() {
    // Emptied first, so whatever is called from here on finds no animation running, and a listener
    // of CameraAnimationStopped can start the next.
    const auto ended = std::exchange(_animation, {});
    IActor* target = ended.target.Get();
    if (target) target->Events().AnimationStateChanged.Remove(ended.stateChanged);
    // The tests of the type mirror those in StartCameraAnimation, so that each IncFlag meets its
    // DecFlag. Only what touches the actor himself depends on his still being there.
    if (ended.type == CameraAnimationType::Boss) {
        UIBlockerManager::ReleaseFor(*this);
        BattleViewController::DecFlag(BattleViewController::DisablePlayerController);
        if (target) {
            ActorManager::Instance().EndFocusTime(*target);  // and of whomever he has struck in it
            target->Object().SetRotation(ended.turn);
            target->SetLayer(LayerActor);
        }
        Eye().mask |= 1 << LayerActor;
    }
    if (ended.type != CameraAnimationType::FlagPvp) {
        BattleViewController::DecFlag(BattleViewController::DisableHudRoot | BattleViewController::DisableOffscreenIndicator);
        _currentStrategy->Enabled = true;
        _currentStrategy->Reset();
    }
    CameraAnimationStopped(target, ended.type);
}

}  // namespace game
