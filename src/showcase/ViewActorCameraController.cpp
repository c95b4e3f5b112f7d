/*
 * Keeps one hero framed by a camera, with touches setting the wanted turn, tilt and zoom rate and
 * a loop following them. ChangeActor picks the hero and, the first time, starts that loop, Zoom;
 * until then zooming does nothing. Each pass settles the tilt first, moves the camera with it, and
 * turns the hero last, because his heading is measured from the camera's position. A drag skips
 * the smoothing of camera and tilt, and OnTouchExit brings it back.
 */
#include "showcase/ViewActorCameraController.h"

#include <cmath>

#include "data/HeroRecords.h"
#include "data/tables/LookTables.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "showcase/Reaction.h"
#include "showcase/ViewBackgroundManager.h"

namespace game {

MEMBERS(ViewActorCameraController)

namespace {

constexpr float TopSpeed = 999, Unlimited = 1e9f;

/// The table's cameras look along +z, those of the world along -z.
Vec3 Mirrored(Vec3 v) { return {v.x, v.y, -v.z}; }
float Heading(Vec3 way) { return std::atan2(way.x, way.z) * 180 / Pi; }
int32_t RaceOf(const IActor& actor) { return actor.Parameter().Schema()->race; }

}  // namespace

ViewActorCameraController& ViewActorCameraController::Create(const ViewActorCameraControllerCreatorParam& param) {
    auto& made = Application::Instance()->GetWorld().Create("~ViewActorCameraController").Add<ViewActorCameraController>();
    made._names = param;
    made._mainCamera = param.camera ? param.camera : Ref<SceneCamera>(ViewBackgroundManager::Instance().GetCamera(0));
    return made;
}

void ViewActorCameraController::ChangeActor(IActor& actor) {
    _rotateDest = ActorCameraConfigTable::GetActorAngle(ZoomedOut(), RaceOf(actor));
    _actor = &actor;
    _curZoomRate = 0;
    // True just for the first hero, so it has to be read before the exchange below sets
    // _isStarted.
    _camDestImmediately = !_isStarted;
    actor.Object().SetRotation(AxisAngle({0, 1, 0}, Facing()));
    // One loop serves every hero: later calls just swap _actor under it, as a second loop would
    // smooth everything twice each frame.
    if (!std::exchange(_isStarted, true)) GetWorld().Start(*this, Zoom());
}

void ViewActorCameraController::ZoomTo(float rate, Func<void()> callback) {
    if (!_isStarted) return;
    _curZoomRate = rate;
    _camDestImmediately = false;
    // A zoom without a callback leaves an earlier one waiting, and that one then hears of the new
    // destination.
    if (callback) _zoomCallback = std::move(callback);
}

void ViewActorCameraController::ResetRotate() {
    if (!_actor) return;
    _rotateDest = ActorCameraConfigTable::GetActorAngle(ZoomedOut(), RaceOf(*_actor));
    _camDestImmediately = false;
}

// ---- touches ----

float ViewActorCameraController::PitchOf(float desired, float threshold) { return threshold * std::tanh(desired / 180); }
float ViewActorCameraController::DesiredPitchOf(float pitch, float threshold) {
    // atanh is infinite at 1. With the clamp, the result stays within about 891 degrees either
    // way.
    constexpr float Nearly = 0.9999f;  // rounding may reach the threshold, which no drag does
    return 180 * std::atanh(Clamp(pitch / threshold, -Nearly, Nearly));
}

void ViewActorCameraController::OnDrag(Vec2 delta) {
    if (!_actor || !_mainCamera) return;
    _rotateDest -= delta.x * _names.dragSensitivity;
    if (_names.canControlPitch) {
        // The first move goes on from the tilt that is seen, wherever the last drag had wanted to go.
        if (_immediately) _desiredPitch -= delta.y * _names.dragSensitivity;
        else _desiredPitch = DesiredPitchOf(_curPitch, _names.pitchThreshold);
    }
    _actor->Object().SetRotation(AxisAngle({0, 1, 0}, Facing()));
    _act = _camDestImmediately = false;
    _immediately = true;
}

void ViewActorCameraController::OnZoom(float delta) {
    constexpr float Sensitivity = 0.005f;
    if (!_isStarted) return;
    _curZoomRate = Clamp01(_curZoomRate + delta * Sensitivity);
    _camDestImmediately = true;
    _act = false;
}

void ViewActorCameraController::OnTouchExit() {
    if (_act && _actor) React(*_actor, AnimationStateType::Victory1, true);
    if (_names.canControlPitch) _desiredPitch = 0;
    // The drag set camera and tilt directly, so speeds left from before it would give the
    // smoothing a false push.
    _camVelocity = _camRotVelocity = {};
    _rotateVelocity = _pitchVelocity = 0;
    _immediately = false;
}

// ---- every frame ----

Routine ViewActorCameraController::Zoom() {
    // The wait sits in the loop's header so that continue passes through it as well; without a
    // camera the loop would otherwise never give the frame back.
    for (;; co_await NextFrame()) {
        if (!_mainCamera) continue;
        const float delta = GetWorld().Clock().delta;
        const float smoothTime = _useCustomSmoothTime  ? _customSmoothTime
                                 : _camDestImmediately ? ActorCameraConfigTable::GetCamPinchSmoothTime(ZoomedOut())
                                                       : ActorCameraConfigTable::GetCamSmoothTime(ZoomedOut());
        if (_names.canControlPitch) FollowPitch(smoothTime, delta);
        MoveCamera(smoothTime, delta);
        if (_actor) TurnActor(smoothTime, delta);
    }
}

void ViewActorCameraController::FollowPitch(float smoothTime, float delta) {
    const float target = PitchOf(_desiredPitch, _names.pitchThreshold);
    _curPitch = _immediately ? target : SmoothDamp(_curPitch, target, _pitchVelocity, smoothTime, Unlimited, delta);
}

void ViewActorCameraController::MoveCamera(float smoothTime, float delta) {
    GameObject& camera = _mainCamera->Object();
    Vec3 destination = _lastCamDest, framed;
    if (_actor) {
        const float tilt = std::abs(_curPitch) / _names.pitchThreshold;
        // The cube keeps small tilts from moving the camera much: at rate 0 and a pitchZoomRate of
        // 0.5, half a tilt adds 0.0625 and a full one 0.5. At rate 1 nothing is added.
        const float closer = (1 - _curZoomRate) * _names.pitchZoomRate * tilt * tilt * tilt;
        const auto zoom = ActorCameraConfigTable::GetCamZoomPosition(
            ZoomedIn(), ZoomedOut(), RaceOf(*_actor), Mirrored(_actor->Object().Position()), {0, 0, 1}, _curZoomRate + closer, _curPitch);
        destination = Mirrored(zoom.cameraPosition);
        framed = Mirrored(zoom.characterPosition);
    }
    const Vec3 way = framed - destination;
    // The present view direction, stretched to the length of way, so that the smoothing turns the
    // view without a difference in length to make up.
    const Vec3 ahead = Rotate(camera.Rotation(), {0, 0, -1}) * Length(way);
    camera.SetPosition(_immediately ? destination : SmoothDamp(camera.Position(), destination, _camVelocity, smoothTime, TopSpeed, delta));
    const Vec3 look = _immediately ? way : SmoothDamp(ahead, way, _camRotVelocity, smoothTime, TopSpeed, delta);
    const float roll = _cameraRollOffset * Pi / 180;
    // The camera looks along its own -z, hence -look. A roll of 90 tips its up direction to {-1,
    // 0, 0}.
    if (Length(look) > 0) camera.SetRotation(LookRotation(-look, {-std::sin(roll), std::cos(roll), 0}));
    _lastCamDest = destination;
    constexpr float Arrived = 0.04f;
    // Emptied before the call, so a callback may ask for the next zoom with a callback of its own.
    if (_zoomCallback && Length(camera.Position() - destination) < Arrived) std::exchange(_zoomCallback, nullptr)();
}

float ViewActorCameraController::Facing() const {
    // With the camera at +x of him the heading is 90, and a _rotateDest of 30 leaves 60.
    return _mainCamera && _actor ? Heading(_mainCamera->Object().Position() - _actor->Object().Position()) - _rotateDest : -_rotateDest;
}

void ViewActorCameraController::TurnActor(float smoothTime, float delta) {
    GameObject& hero = _actor->Object();
    const float heading = Heading(Rotate(hero.Rotation(), {0, 0, 1}));
    hero.SetRotation(AxisAngle({0, 1, 0}, SmoothDampAngle(heading, Facing(), _rotateVelocity, smoothTime, TopSpeed, delta)));
}

}  // namespace game
