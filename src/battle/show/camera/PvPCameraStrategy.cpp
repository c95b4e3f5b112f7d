/*
 * Keeps the camera at a home position and moves it for a while towards a target. An area change
 * sets the home, SetTarget chooses where to go and starts the movement, and UpdateCamera carries
 * it out frame by frame. Rotation is set only with the area, from the layout's camera point if
 * there is one.
 */
#include "battle/show/camera/PvPCameraStrategy.h"

#include <algorithm>
#include <limits>

#include "battle/rules/stage/LayoutMarkers.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageLayout.h"
#include "battle/show/camera/CameraController.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

void PvPCameraStrategy::ChangeCameraArea(const CameraConfig& config) {
    ICameraStrategy::ChangeCameraArea(config);
    GameObject& eye = camera.Eye().Object();
    const StageLayout* layout = Stage::Instance() ? Stage::Instance()->Layout() : nullptr;
    if (const CameraPoint* point = layout ? layout->GetCameraPoint(0) : nullptr) {
        eye.SetPosition(point->Object().Position());
        eye.SetRotation(point->Object().Rotation());
    }
    // Read after the placement above; without a camera point, home is wherever the eye stands now.
    _orgCameraPos = eye.Position();
}

void PvPCameraStrategy::SetTarget(GameObject* target) {
    constexpr float Share = 0.2f;
    // The target's position is read once, so later steps of his don't shift the view. From home at
    // 0 and a target at 10 the eye goes to 2.
    _desiredCameraPos = target ? Lerp(_orgCameraPos, target->Position(), Share) : _orgCameraPos;
    _velocity = {};
    _focusTargetState = target ? FocusTargetState::ZoomIn : FocusTargetState::ZoomOut;
}

void PvPCameraStrategy::UpdateCamera() {
    constexpr float SmoothTime = 0.1f, Near = 0.01f;
    const CameraConfig* config = Context().Config();
    if (!config) return;
    if (camera.ShouldUpdateFov()) camera.Eye().fieldOfView = config->GetFov(CameraDistanceModeType::Default);
    camera.PlaceListener(camera.Center);
    GameObject& eye = camera.Eye().Object();
    const WorldClock& clock = camera.GetWorld().Clock();
    if (_focusTargetState != FocusTargetState::None) {
        eye.SetPosition(
            SmoothDamp(eye.Position(), _desiredCameraPos, _velocity, SmoothTime, std::numeric_limits<float>::max(), clock.delta));
        // Only the way back ends by itself; a lean stays in ZoomIn until SetTarget is called
        // again.
        if (_focusTargetState == FocusTargetState::ZoomOut && Length(eye.Position() - _orgCameraPos) <= Near)
            _focusTargetState = FocusTargetState::None;
        return;
    }
    const Vec3 way = _orgCameraPos - eye.Position();
    // The share is capped at 1 so that a long frame can't overshoot: a step of 0.2 with 0.05 to go
    // lands exactly at home. `Near` also keeps the division away from zero.
    if (const float away = Length(way); away > Near)
        eye.SetPosition(eye.Position() + way * std::min(1.0f, CameraConfig::FollowTargetSpeed * clock.unscaledDelta / away));
}

}  // namespace game
