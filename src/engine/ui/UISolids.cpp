#include "engine/ui/UISolids.h"

#include <algorithm>
#include <climits>

#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"

namespace engine {

MEMBERS(UISolids, drawingOrder)

namespace {

/// In the colours of the place behind the interface, so that nobody looks pasted on; but from the front, and never so dark that faces
/// are lost. Where there is no place, a lamp burns in the dusk.
SceneLight LightOf(World& world, Vec3 middle, float reach) {
    constexpr Color Warm{1, 0.82f, 0.6f, 1}, High{0.5f, 0.49f, 0.66f, 1}, Low{0.34f, 0.29f, 0.4f, 1}, Rim{0.54f, 0.63f, 0.91f, 1};
    const SceneLighting* place = world.Service<SceneSystem>().Lighting();
    const auto half = [&](const Color& own, Color SceneLight::* theirs) { return place ? Lerp(own, place->light.*theirs, 0.5f) : own; };
    SceneLight light;
    light.sun = true;
    light.position = {-0.55f, 0.7f, 1};
    light.strength = 0.62f;
    light.color = half(Warm, &SceneLight::color);
    light.high = half(High, &SceneLight::high);
    light.low = half(Low, &SceneLight::low);
    light.rim = half(Rim, &SceneLight::rim);
    light.fogFrom = 1000, light.fogTo = 2000;  // there is no air between the widgets
    light.shadowCenter = middle;
    light.shadowSize = reach;
    return light;
}

}  // namespace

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
    view.light = LightOf(GetWorld(), {part.x + part.width / 2, part.y + part.height / 2, z}, std::max(part.width, part.height));
    view.items = SceneSystem::Collect(items, renderer, found);
    return view;
}

}  // namespace engine
