/*
 * Ties actors to the battle camera: their shakes reach the controller, and heroes carry a target
 * component while they live. The component enters and leaves the controller's list as it is
 * enabled and disabled, and says whether its owner is the one to follow.
 */
#include "battle/show/camera/CameraTarget.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/skill/ActionArg.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(CameraTarget)
MEMBERS(CameraTargetForPlayer)

namespace {

const FighterPart camera([](IActor& actor) {
    if (actor.ActorType == ActorType::Hero) actor.AddSystem<CameraSystem>();
    // Added for actors of other types too: a forced shake is felt whoever it comes from, any other
    // only from a controlled actor.
    actor.Events().Shook.Add([](IActor& who, const ShakeInfo& shake) {
        CameraController* camera = CameraController::Instance();
        if (camera && (shake.force || who.IsControlled())) camera->Shake(shake.intensity, shake.decay, shake.duration);
    });
});

}  // namespace

void CameraTarget::OnEnable() {
    if (CameraController* camera = CameraController::Instance()) camera->AddTarget(*this);
}
void CameraTarget::OnDisable() {
    if (CameraController* camera = CameraController::Instance()) camera->RemoveTarget(*this);
}

IActor* CameraTargetForPlayer::Leader() {
    const ActorGroup* group = Stage::PlayerGroup();
    return group ? group->Anchor() : nullptr;
}
// Worked out at each call, so a change of leader moves the camera on without any target being
// added or removed.
bool CameraTargetForPlayer::ShouldFollow() const { return Leader() && &Leader()->Object() == &Object(); }

void CameraSystem::Init(IActor& actor) {
    _body = &actor;
    actor.Events().Died.Add([this](IActor&, IActor*) { DetachCameraTarget(); });
    actor.Events().Destroyed.Add([this](IActor&) { DetachCameraTarget(); });
    actor.Events().Revived.Add([this](IActor&) { AttachCameraTarget(); });
    AttachCameraTarget();
}
void CameraSystem::AttachCameraTarget() {
    // The test for _cameraTarget keeps a repeated call from adding a second one.
    if (_body->ActorType == ActorType::Hero && !_cameraTarget) _cameraTarget = &_body->Object().Add<CameraTargetForPlayer>();
}
void CameraSystem::DetachCameraTarget() {
    if (_cameraTarget) _body->GetWorld().Destroy(*_cameraTarget);
    // Cleared so that Destroyed after Died finds nothing left to do, and Revived can attach a new
    // one.
    _cameraTarget = nullptr;
}

}  // namespace game
