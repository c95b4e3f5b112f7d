/*
 * Works out where a camera's picture lies in the window and converts between shares of it and
 * places in the world. Everything rests on `targetSize`, taken from the window in OnEnable or
 * given by SetTargetSize.
 */
#include "engine/ui/UICamera.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UICamera, order, mask, viewport, aspect, blurs, blurRadius)

Rect UICamera::Place() const {
    if (aspect <= 0) return viewport;
    // The viewport's shape in pixels. With room 2 and aspect 1 the width is halved, the height
    // stays, and the rest is split evenly between both sides.
    const float room = targetSize.x * viewport.width / (targetSize.y * viewport.height);
    const float width = viewport.width * std::min(1.0f, aspect / room), height = viewport.height * std::min(1.0f, room / aspect);
    return {viewport.x + (viewport.width - width) / 2, viewport.y + (viewport.height - height) / 2, width, height};
}

Vec2 UICamera::Size() const {
    const Rect place = Place();
    const float shape = targetSize.x * place.width / (targetSize.y * place.height);
    // 1280 by 720 pixels give 1280 by 720 units; 720 by 1440 have shape 0.5 and give 720 by 1440.
    if (shape < 1.2f) return {720, 720 / shape};  // upright
    return {720 * shape, 720};
}

Vec3 UICamera::ToWorld(Vec2 share) const {
    const Vec2 size = Size();
    // Share 0.5 is the camera's own position. Shares run down and the world up, hence the turned
    // y.
    return Object().Position() + Vec3{(share.x - 0.5f) * size.x / UnitsPerWorld, (0.5f - share.y) * size.y / UnitsPerWorld, 0};
}

Vec2 UICamera::FromWorld(Vec3 place) const {
    const Vec2 size = Size();
    const Vec3 from = place - Object().Position();
    return {0.5f + from.x * UnitsPerWorld / size.x, 0.5f - from.y * UnitsPerWorld / size.y};
}

Vec3 UICamera::Under(Vec2 windowShare) const {
    const Rect view = Place();
    return ToWorld({(windowShare.x - view.x) / view.width, (windowShare.y - view.y) / view.height});
}

Vec2 UICamera::InWindow(Vec3 place) const {
    const Rect view = Place();
    const Vec2 share = FromWorld(place);
    return {view.x + share.x * view.width, view.y + share.y * view.height};
}

void UICamera::OnEnable() {
    UISystem& system = GetWorld().Service<UISystem>();
    targetSize = system.WindowSize();
    system.cameras.push_back(this);
    // Appended without regard to `order`, so the list is marked for sorting.
    system.orderStale = true;
}

void UICamera::OnDisable() { std::erase(GetWorld().Service<UISystem>().cameras, this); }

MEMBERS(UIRoot)

void UIRoot::OnCreate() {
    Object().SetLocalScale(1 / UnitsPerWorld);
    if (!Object().Get<UIPanel>()) Object().Add<UIPanel>();
}

}  // namespace engine
