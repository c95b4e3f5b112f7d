/*
 * Projects the target's world position through the game camera, turns the result into a place for
 * the interface camera, and moves its object there in the late update. The same pass shows or
 * hides the children, never the object itself, which therefore goes on updating and can show them
 * again. Cameras left empty are looked up on the first pass that has a target.
 */
#include "ui/UIFollowTarget.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"

namespace game {

MEMBERS(UIFollowTarget, target, gameCamera, uiCamera, disableIfInvisible, clampInViewport, viewportMin, viewportMax, zDepth, widthOffset,
        heightOffset)

UIFollowTarget& UIFollowTarget::Attach(GameObject& object, GameObject& parent, float widthOffset, float heightOffset) {
    object.SetParent(&parent, true);
    object.SetLocalPosition({});
    object.SetLocalRotation({});
    object.SetLocalScale(1);
    UIFollowTarget& follower = object.GetOrAdd<UIFollowTarget>();
    follower.target = nullptr;
    follower.gameCamera = nullptr;
    follower.uiCamera = nullptr;
    follower.widthOffset = widthOffset;
    follower.heightOffset = heightOffset;
    return follower;
}

void UIFollowTarget::OnStart() {
    if (!mIsVisible) Show(false);
}

void UIFollowTarget::OnLateUpdate() {
    if (target) UpdatePosition();
    else if (mIsVisible) Show(false);  // it has gone
}

bool UIFollowTarget::UpdatePosition() {
    if (!target) return false;
    if (!gameCamera) gameCamera = GetWorld().Service<SceneSystem>().CameraOf(target->Layer());
    if (!uiCamera) uiCamera = GetWorld().Service<UISystem>().CameraOf(Object().Layer());
    if (!gameCamera) return false;

    const Vec3 right = Rotate(gameCamera->Object().Rotation(), {1, 0, 0});
    Vec3 place = target->Position();
    if (getHeightDelegate) place.y = getHeightDelegate();
    // The right vector's height is left out, so that widthOffset stays level even if the camera is
    // tilted.
    place += Vec3{right.x * widthOffset, heightOffset, right.z * widthOffset};

    float distance = 0;
    Vec2 share = gameCamera->FromWorld(place, &distance);
    // With viewportMin.y 0.1 and viewportMax.y 0.8, y runs from 0.2 to 0.9 here.
    const Vec2 low{viewportMin.x, 1 - viewportMax.y}, high{viewportMax.x, 1 - viewportMin.y};  // as shares go: y down
    if (disableIfInvisible) {
        const bool isInside = share.x > low.x && share.x < high.x && share.y > low.y && share.y < high.y;
        if (!Show(distance > 0 && isInside)) return false;
    } else {
        if (clampInViewport) share = {std::clamp(share.x, low.x, high.x), std::clamp(share.y, low.y, high.y)};
        Show(true);
    }
    if (!uiCamera) return true;
    // The cameras may fill different parts of the window: a share of 0.5 in a game picture that
    // starts at 0 and is 0.5 wide is 0.25 of an interface that fills the window.
    const Rect from = gameCamera->viewport, to = uiCamera->Place();
    Object().SetPosition(
        uiCamera->ToWorld({(from.x + share.x * from.width - to.x) / to.width, (from.y + share.y * from.height - to.y) / to.height}));
    // SetPosition has moved the object in world space, so its local depth is put right afterwards.
    const Vec3 at = Object().LocalPosition();
    Object().SetLocalPosition({at.x, at.y, zDepth});
    return true;
}

bool UIFollowTarget::Show(bool visible) {
    mIsVisible = visible;
    for (const auto& child : Object().Children()) child->SetActive(visible);
    return visible;
}

}  // namespace game
