/*
 * Gives the battle's camera the place and settings of a viewpoint in the scene. The viewpoints
 * switch their own objects off when created and serve as stores of values; the manager chooses one
 * of them, and the strategy's Reset copies it over once.
 */
#include "battle/show/camera/FreeCameraStrategy.h"

#include "battle/show/camera/CameraController.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(FreeCamera)
RECORD_IN(FreeCameraManager, CameraDesc, camera, keyCode)
MEMBERS(FreeCameraManager, descs)

void FreeCamera::OnCreate() { Object().SetActive(false); }

void FreeCamera::ApplyToCamera(SceneCamera& camera) const {
    const SceneCamera* own = Object().Get<SceneCamera>();
    // Without a camera of its own not even the place is taken over.
    if (!own) return;
    camera.Object().SetPosition(Object().Position());
    camera.Object().SetRotation(Object().Rotation());
    // All but its usage, by which others find it.
    camera.order = own->order;
    camera.mask = own->mask;
    camera.fieldOfView = own->fieldOfView;
    camera.nearest = own->nearest;
    camera.farthest = own->farthest;
    camera.viewport = own->viewport;
    camera.clears = own->clears;
    camera.clearColor = own->clearColor;
}

void FreeCameraManager::OnCreate() {
    _instance = this;
    if (GameObject* dummy = Object().Find("_dummy_")) dummy->SetActive(false);
}

FreeCamera* FreeCameraManager::SelectedFreeCamera() {
    FreeCameraManager* manager = Instance();
    if (!manager) return nullptr;
    // Chosen at the first request instead of at creation, so the list may be filled in between.
    if (!manager->_selected && !manager->descs.empty()) manager->_selected = manager->descs.front().camera;
    return manager->_selected.Get();
}

void FreeCameraStrategy::Reset() {
    // With no manager or an empty list the camera stays as it is.
    if (const FreeCamera* selected = FreeCameraManager::SelectedFreeCamera()) selected->ApplyToCamera(camera.Eye());
}

}  // namespace game
