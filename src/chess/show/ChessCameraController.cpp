/*
 * Sets the camera's position, rotation and field of view in each late update. It first blends from
 * one of the table's start cameras to the usual place, then follows a damped point that leans
 * towards the targets, with a shake added on top. PlayStartAnim, ForceEndAnim and PlayShake only
 * set state that OnLateUpdate reads, so nothing moves until it runs.
 */
#include "chess/show/ChessCameraController.h"

#include <algorithm>

#include "chess/show/ChessBattleScene.h"
#include "core/MersenneTwister.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(ChessCameraController)

namespace Config = ChessBattlePlayerConfig;

static PerWorld<Ref<ChessCameraController>> instance;

void ChessCameraController::OnCreate() { instance = this; }
ChessCameraController* ChessCameraController::Instance() { return instance.Get(); }

void ChessCameraController::PlayStartAnim() {
    _playStartAnim = true;
    _startAnimElapsed = 0;
}
// With the elapsed time full, OnLateUpdate skips the blend and goes to the usual place at its next
// run.
void ChessCameraController::ForceEndAnim() {
    _playStartAnim = false;
    _startAnimElapsed = Config::startAnimDuration;
}
void ChessCameraController::PlayShake() {
    _shakeIntensity = Config::cameraShakeIntensity;
    _shakeLeft = Config::cameraShakeDuration;
}
void ChessCameraController::RemoveTarget(const GameObject& node) {
    // Only the first match goes, and AddTarget accepts duplicates, so a node added twice needs two
    // removals and counts double in the mean until then.
    const auto found = std::ranges::find(_targets, &node, [](const auto& each) { return each.Get(); });
    if (found != _targets.end()) _targets.erase(found);
}

Vec3 ChessCameraController::DefaultCameraPos() const {
    const ChessBattleScene* scene = ChessBattleScene::Instance();
    return scene ? scene->Object().Position() + Vec3{0, scene->height, scene->distance} : Vec3{0, 9, 17.5f};
}

/// A third of the way towards those whose turn it is, as long as the other side stays in sight: it has to be aimed at.
Vec3 ChessCameraController::DesiredCameraPos() const {
    constexpr float Lean = 0.3f, MostAside = 0.6f, Nearest = -0.2f;
    Vec3 middle;
    float count = 0;
    for (const auto& target : _targets)
        if (target) {
            middle += target->Position();
            ++count;
        }
    if (count > 0) middle = middle * (Lean / count);
    // A single target at x -4 and z 2.6 gives -1.2 and 0.78; x is then held at -0.6, while z stays
    // as it is.
    middle.x = std::clamp(middle.x, -MostAside, MostAside);
    middle.z = std::max(middle.z, Nearest);
    return DefaultCameraPos() + middle;
}

void ChessCameraController::OnLateUpdate() {
    SceneCamera* camera = Object().Get<SceneCamera>();
    const ChessBattleScene* scene = ChessBattleScene::Instance();
    if (!camera || !scene) return;
    std::erase_if(_targets, [](const auto& target) { return !target; });
    // The flag is set even if the list is empty, so the choice is made once and not tried again.
    if (!std::exchange(_isChosen, true) && !scene->startCameras.empty())
        _startCamera = scene->startCameras[size_t(MersenneTwister::Range(0, int32_t(scene->startCameras.size()) - 1))];

    const WorldClock& clock = GetWorld().Clock();
    const Vec3 usual = DefaultCameraPos();
    const Quat usualTurn = LookRotation(usual - scene->Object().Position());
    // Until PlayStartAnim is called the elapsed time stays at 0, which holds the view at the start
    // camera.
    if (_startAnimElapsed < Config::startAnimDuration && _startCamera) {
        if (_playStartAnim) _startAnimElapsed += clock.delta;
        const float t = EaseAt(Ease::InOutSine, Clamp01(_startAnimElapsed / Config::startAnimDuration));
        GameObject& from = _startCamera->Object();
        camera->fieldOfView = Lerp(_startCamera->fieldOfView, scene->fov, t);
        Object().SetPosition(Lerp(from.Position(), usual, t));
        Object().SetRotation(Slerp(from.Rotation(), usualTurn, t));
        _isSet = false;
        return;
    }
    // Following starts at the usual place, where the blend ends, and without any speed left from
    // before.
    if (!std::exchange(_isSet, true)) {
        _pos = usual;
        _posVelocity = {};
    }
    _pos = SmoothDamp(_pos, DesiredCameraPos(), _posVelocity, Config::focusSmoothTime, 1e9f, clock.delta);
    Vec3 shake;
    if (_shakeLeft > 0) {
        _shakeLeft -= clock.unscaledDelta;
        const auto part = [this] { return (2 * MersenneTwister::Instance().NextFloat() - 1) * _shakeIntensity; };
        shake = {part(), part(), part()};
        // Losing 0.5 a second for 0.3 seconds takes off 0.15, the whole starting strength, so the
        // shake fades out just as its time ends. The offset goes to the object and not into _pos,
        // or it would build up from frame to frame.
        _shakeIntensity -= Config::cameraShakeDecay * clock.unscaledDelta;
    }
    camera->fieldOfView = scene->fov;
    Object().SetPosition(_pos + shake);
    // The turn comes from the usual place and not from the leaning one, so leaning shifts the view
    // without turning it.
    Object().SetRotation(usualTurn);
}

}  // namespace game
