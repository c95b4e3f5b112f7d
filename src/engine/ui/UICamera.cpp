#include "engine/ui/UICamera.h"

#include <algorithm>

#include "engine/object/Members.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UICamera, order, mask, viewport, blurs, blurRadius)

Vec2 UICamera::Size() const {
    const float aspect = windowSize.x * viewport.width / (windowSize.y * viewport.height);
    if (aspect < 1.2f) return {720, 720 / aspect};  // upright
    return {720 * aspect, 720};
}

Vec3 UICamera::ToWorld(Vec2 share) const {
    const Vec2 size = Size();
    return Object().Position() + Vec3{(share.x - 0.5f) * size.x / UnitsPerWorld, (0.5f - share.y) * size.y / UnitsPerWorld, 0};
}

Vec2 UICamera::FromWorld(Vec3 place) const {
    const Vec2 size = Size();
    const Vec3 from = place - Object().Position();
    return {0.5f + from.x * UnitsPerWorld / size.x, 0.5f - from.y * UnitsPerWorld / size.y};
}

void UICamera::OnEnable() {
    UISystem& system = GetWorld().Service<UISystem>();
    windowSize = system.WindowSize();
    system.cameras.push_back(this);
    system.orderStale = true;
}

void UICamera::OnDisable() { std::erase(GetWorld().Service<UISystem>().cameras, this); }

MEMBERS(UIRoot)

void UIRoot::OnCreate() {
    Object().SetLocalScale(1 / UnitsPerWorld);
    if (!Object().Get<UIPanel>()) Object().Add<UIPanel>();
}

}  // namespace engine
