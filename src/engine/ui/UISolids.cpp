#include "engine/ui/UISolids.h"

#include <climits>

#include "engine/object/Members.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UISolids, drawingOrder)

void UISolids::OnEnable() { GetWorld().Service<UISystem>().solids.push_back(this); }
void UISolids::OnDisable() { std::erase(GetWorld().Service<UISystem>().solids, this); }

int UISolids::Order() const { return drawingOrder >= 0 ? drawingOrder : panel ? panel->DrawingOrder() + 100 : INT_MAX; }

const SceneView& UISolids::See(Renderer& renderer, const Rect& part) {
    constexpr float Depth = 20;  // before and behind the interface's plane
    found.clear();
    Object().GetAllInChildren(found);
    const float z = Object().Position().z;
    view.camera.view = Mat4::LookAt({0, 0, z + Depth}, {0, 0, z}, {0, 1, 0});
    view.camera.projection = Mat4::Orthographic(part.x, part.x + part.width, part.y, part.y + part.height, 0.01f, 2 * Depth);
    view.light.sun = true;
    view.light.position = {-0.5f, 1, 1};
    view.light.color = {1, 0.95f, 0.86f, 1};
    view.light.strength = 0.7f;
    view.light.high = {0.62f, 0.6f, 0.62f, 1};
    view.light.low = {0.42f, 0.4f, 0.44f, 1};
    view.items = SceneSystem::Collect(items, renderer, found);
    return view;
}

}  // namespace engine
