/*
 * Slides the camera so that the ground point in its view travels to a target, while its rotation
 * is left alone. SetTarget gives the goal, Invalidate measures the start and sets off, and
 * UpdateCamera moves on until the point is within 0.01 of the goal.
 */
#include "battle/show/camera/CutsceneCameraStrategy.h"

#include "battle/show/camera/CameraController.h"
#include "core/VantorHelper.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneCamera.h"

namespace game {

void CutsceneCameraStrategy::SetTarget(GameObject* target) {
    // Copies the place: if the object moves on, SetTarget has to be called again.
    if (target) _cameraTarget = target->Position();
}

void CutsceneCameraStrategy::Invalidate() {
    const GameObject& eye = camera.Eye().Object();
    CollisionHit ground;
    if (camera.GetWorld().Service<Collisions>().Raycast(eye.Position(), Rotate(eye.Rotation(), {0, 0, -1}), Collisions::Unlimited,
                                                        1 << LayerFloor, ground)) {
        _prevCameraTargetPos = ground.point;
        _cameraPosOffset = eye.Position() - ground.point;
    }
    _isMoving = true;
}

void CutsceneCameraStrategy::UpdateCamera() {
    constexpr float Near = 0.01f;
    if (camera.ShouldUpdateFov()) camera.Eye().fieldOfView = _defaultConfig.GetFov(CameraDistanceModeType::Default);
    if (!_isMoving || !Context().Config()) return;
    // A share of the way that is left; the clamp keeps a long frame from overshooting.
    const float share = Clamp01(CameraConfig::FollowTargetSpeed * camera.GetWorld().Clock().unscaledDelta);
    _prevCameraTargetPos = Swing(_prevCameraTargetPos, _cameraTarget, share);
    camera.Eye().Object().SetPosition(_prevCameraTargetPos + _cameraPosOffset);
    if (Length(_prevCameraTargetPos - _cameraTarget) >= Near) return;
    // Before the callback, so that a move started in there isn't stopped again.
    Reset();
    const Func<void()> told = _callback;  // it may set another one
    if (told) told();
}

}  // namespace game
