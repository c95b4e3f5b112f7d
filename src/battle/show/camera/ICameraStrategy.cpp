/*
 * Holds what camera strategies share: the way to the controller's context, a default area change
 * that only stores the config there, a preview and a saved view. Saving copies position, rotation
 * and field of view; loading writes them back.
 */
#include "battle/show/camera/ICameraStrategy.h"

#include "battle/show/camera/CameraController.h"
#include "engine/object/GameObject.h"
#include "engine/scene/SceneCamera.h"

namespace game {

CameraContext& ICameraStrategy::Context() const { return camera.Context(); }

void ICameraStrategy::ChangeCameraArea(const CameraConfig& config) { Context().SetCameraConfig(&config); }

void ICameraStrategy::Preview(Vec3 target, const CameraConfig& config) {
    // Set first, since GetCameraPos below is asked of the context, not of `config`.
    Context().SetCameraConfig(&config);
    camera.Eye().fieldOfView = config.fov;
    camera.Place(Context().GetCameraPos(target), config.GetCameraTargetPos(target));
}

void ICameraStrategy::SaveCameraView() {
    const GameObject& object = camera.Eye().Object();
    _savedViewState = ViewState{object.Position(), object.Rotation(), camera.Eye().fieldOfView};
}
void ICameraStrategy::LoadCameraView() {
    if (!_savedViewState) return;
    GameObject& object = camera.Eye().Object();
    object.SetPosition(_savedViewState->pos);
    object.SetRotation(_savedViewState->rot);
    camera.Eye().fieldOfView = _savedViewState->fov;
    _savedViewState.reset();
}

}  // namespace game
