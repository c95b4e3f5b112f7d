/*
 * Glides the camera from where it stands to a framing in front of one anchor actor. Reset works
 * out both ends, _from out of the present eye and _to out of the config table and the anchor's
 * rotation; UpdateCamera then blends between them frame by frame. Until a Reset has found an
 * anchor, _duration is 0 and UpdateCamera leaves the camera alone.
 */
#include "battle/show/camera/VictoryCameraStrategy.h"

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/camera/CameraController.h"
#include "battle/show/camera/CameraTarget.h"
#include "battle/show/screen/ModeLook.h"
#include "data/tables/LookTables.h"
#include "engine/object/Ease.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "ui/ViewRoot.h"

namespace game {

static bool IsRecording() { return ViewRoot::Instance() && ViewRoot::Instance()->IsRecodingMode(); }

void VictoryCameraStrategy::SetOverrideTarget(IActor* actor) { _overrideTarget = actor; }

void VictoryCameraStrategy::Reset() {
    constexpr size_t ManyTargets = 4;
    constexpr float EyeHeight = 0.7f, Nearer = 0.9f, Aside = 0.05f, Seconds = 2;
    constexpr Vec3 Down = {0, -0.42f, 0};  // behind the winners lies the ground: woods are made to be seen from above
    const IActor* anchor = _overrideTarget ? _overrideTarget.Get() : CameraTargetForPlayer::Leader();
    if (!anchor) return;
    _duration = Seconds;
    _elapsed = 0;

    const String config = ModeLook::Current().VictoryCameraConfigName();
    const int32_t race = anchor->Parameter().RaceType();
    const Vec2 offset = ActorCameraConfigTable::GetCameraOffset(config, race);
    const ActorGroup* group = Stage::PlayerGroup();
    // From four actors on, the camera stands one unit further back.
    float distance =
        ActorCameraConfigTable::GetCameraDist(config, race) + ((group ? group->Actors().size() : 0) < ManyTargets ? 0.0f : 1.0f);

    const GameObject& eye = camera.Eye().Object();
    const Quat turned = anchor->Object().Rotation();
    Vec3 middle = anchor->Position();
    if (IsRecording() && group) {
        constexpr float Wider = 1.3f;
        distance *= Wider;
        middle = {};
        for (const auto& hero : group->Actors())
            if (hero) middle += hero->Position() * (1 / float(group->Actors().size()));
    }
    const Vec3 focus = middle + Vec3{0, offset.y * EyeHeight, 0};
    _from.direction = Rotate(eye.Rotation(), {0, 0, -1});
    _from.distance = Length(focus - eye.Position());
    // Puts the start target on the present line of sight, so that target minus direction times
    // distance gives the eye's own position and the glide starts without a jump.
    _from.target = eye.Position() + _from.direction * _from.distance;
    // Looks against the anchor's z axis and down by 0.42 for one unit along it, which is a tilt of
    // about 23 degrees.
    _to.direction = Normalized(Down - Rotate(turned, {0, 0, 1}));
    _to.distance = distance * Nearer;
    _to.target = focus - Rotate(turned, {1, 0, 0}) * (offset.x + distance * Aside);
}

void VictoryCameraStrategy::UpdateCamera() {
    if (_duration <= 0) return;
    _elapsed = std::min(_elapsed + camera.GetWorld().Clock().unscaledDelta, _duration);
    const float share = EaseAt(Ease::InOutExpo, _elapsed / _duration);
    const Vec3 target = Lerp(_from.target, _to.target, share);
    if (_circles) {
        constexpr float Degrees = -10;  // a second
        const Vec3 away = camera.Eye().Object().Position() - target;
        // Turning the eye's present offset keeps its distance and height; ten degrees a second
        // make a full round in 36 seconds.
        const Quat turn = AxisAngle({0, 1, 0}, Degrees * camera.GetWorld().Clock().unscaledDelta);
        camera.Place(target + Rotate(turn, away), target);
        return camera.PlaceListener(target);
    }
    // Takes effect from the next frame on: the last step of the glide is still placed below, and
    // the circling starts from there.
    _circles = share >= 1 && IsRecording();
    camera.Place(target - Swing(_from.direction, _to.direction, share) * Lerp(_from.distance, _to.distance, share), target);
    camera.PlaceListener(target);
}

}  // namespace game
