/*
 * Places a camera over a movable point, the sum of `middle` and `moved`. An area change or LookAt
 * sets the middle, Pan shifts `moved`, and UpdateCamera places the camera from both, less what a
 * glide still has to go.
 */
#include "battle/show/camera/LayoutCameraStrategy.h"

#include "battle/show/camera/CameraArea.h"
#include "battle/show/camera/CameraController.h"
#include "engine/object/GameObject.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

void LayoutCameraStrategy::Reset() {
    moved = {};
    left = 0;
}
void LayoutCameraStrategy::ChangeCameraArea(const CameraConfig& config) {
    ICameraStrategy::ChangeCameraArea(config);
    if (const CameraArea* area = CameraArea::FindCameraAreaByLayoutId(CameraLayoutId(config.layoutId))) middle = area->Object().Position();
}
void LayoutCameraStrategy::UpdateCamera() {
    const CameraConfig* config = Context().Config();
    if (!config) return;
    camera.Eye().fieldOfView = config->GetFov(Context().DistanceType());
    left = std::max(0.0f, left - camera.GetWorld().Clock().unscaledDelta);
    // Falls from 1 to 0: with `takes` 2 and `left` 0.5 the eased share is 0.875, so 0.125 of
    // `behind` remains.
    const float rest = 1 - CameraConfig::Ease(1 - left / takes, int32_t(CameraEaseType::easeInOutQuad));
    const Vec3 target = middle + moved - behind * rest;
    camera.Place(Context().GetCameraPos(target), config->GetCameraTargetPos(target));
}

void LayoutCameraStrategy::LookAt(Vec3 point, float seconds) {
    // Taken before `middle` and `moved` change, so that at a `rest` of 1 the target is still the
    // old one.
    behind = point - middle - moved;
    takes = std::max(seconds, 0.01f);
    left = seconds;
    middle = point;
    moved = {};
}

std::optional<Vec3> LayoutCameraStrategy::GroundUnder(Vec2 position) const {
    Vec3 from, direction;
    camera.Eye().Ray(position, from, direction);
    if (direction.y >= -0.01f) return {};
    // The ground is the plane at height 0: from 10 up, with direction.y at -0.5, the ray runs 20
    // times its direction.
    return from + direction * (-from.y / direction.y);
}
void LayoutCameraStrategy::Pan(Vec2 from, Vec2 to) {
    const std::optional<Vec3> before = GroundUnder(from), now = GroundUnder(to);
    // What is stored is the constrained point less `middle`, so a pull beyond the limits doesn't
    // pile up.
    if (before && now) moved = CameraAreaConstraint::MakePositionInContraints(middle + moved + *before - *now, int32_t(type)) - middle;
}

}  // namespace game
