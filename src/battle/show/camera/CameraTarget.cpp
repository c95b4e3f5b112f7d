#include "battle/show/camera/CameraTarget.h"

#include "battle/rules/actor/IActor.h"
#include "battle/show/camera/CameraController.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(CameraTarget)
MEMBERS(CameraTargetForPlayer)

void CameraTarget::OnEnable() {
    if (CameraController* camera = CameraController::Instance()) camera->AddTarget(*this);
}
void CameraTarget::OnDisable() {
    if (CameraController* camera = CameraController::Instance()) camera->RemoveTarget(*this);
}

bool CameraTargetForPlayer::ShouldFollow() const { return leader && leader() && &leader()->Object() == &Object(); }

void CameraSystem::Init(IActor& actor) {
    _body = &actor;
    actor.Events().Died.Add([this](IActor&, IActor*) { DetachCameraTarget(); });
    actor.Events().Destroyed.Add([this](IActor&) { DetachCameraTarget(); });
    AttachCameraTarget();
}
void CameraSystem::AttachCameraTarget() {
    if (_body->ActorType == ActorType::Hero && !_cameraTarget) _cameraTarget = &_body->Object().Add<CameraTargetForPlayer>();
}
void CameraSystem::DetachCameraTarget() {
    if (_cameraTarget) _body->GetWorld().Destroy(*_cameraTarget);
    _cameraTarget = nullptr;
}

}  // namespace game
