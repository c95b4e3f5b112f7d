/*
 * Turns places of the battle's world into places of the interface's world. Look has to succeed
 * first, once a frame: it stores the camera's matrices and three corners of its picture as the
 * interface sees them. Share projects with the matrices, and Place lays that share out between the
 * corners.
 */
#include "battle/show/hud/HudSight.h"

#include <algorithm>

#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UISystem.h"
#include "engine/ui/UIWidget.h"

namespace game {

bool HudSight::Look(World& world, int uiLayer) {
    const SceneSystem& scene = world.Service<SceneSystem>();
    const SceneCamera* battle = scene.CameraFor("Battle");
    const SceneCamera* eye = battle ? battle : scene.CameraFor("");
    const UICamera* screen = world.Service<UISystem>().CameraOf(uiLayer);
    if (!eye || !screen) return false;
    const CameraView seen = eye->View({eye->Aspect() * eye->viewport.height, eye->viewport.width});
    view = seen.view;
    projection = seen.projection;
    const Rect from = eye->viewport, to = screen->Place();
    // From a share of the battle's viewport to one of the whole screen, then to one of the
    // interface camera's own viewport.
    const auto at = [&](float x, float y) {
        return screen->ToWorld({(from.x + x * from.width - to.x) / to.width, (from.y + y * from.height - to.y) / to.height});
    };
    corner = at(0, 0);
    right = at(1, 0) - corner;
    down = at(0, 1) - corner;
    const Vec3 back = Rotate(eye->Object().Rotation(), {0, 0, 1});
    towardsEye = Normalized(Vec3{back.x, 0, back.z});
    return true;
}

Vec2 HudSight::Share(Vec3 world, float* distance) const {
    const Vec3 p = view.Point(world);
    if (distance) *distance = -p.z;
    const Vec4 c = projection.Transform({p.x, p.y, p.z, 1});
    // No division by 0; the distance is already written by then.
    if (c.w == 0) return {};
    // From -1..1 to 0..1, with y turned to count from the top: 0.5 and 0.5 become 0.75 and 0.25.
    return {0.5f + c.x / c.w / 2, 0.5f - c.y / c.w / 2};
}

Vec3 HudSight::Place(Vec3 world, float* distance) const {
    const Vec2 share = Share(world, distance);
    return corner + right * share.x + down * share.y;
}

Vec2 HudSight::Inside(Rect box) const {
    constexpr float Edge = 6 / UnitsPerWorld;
    const Rect all = Picture();
    // The max keeps the upper bound from falling below the lower one when the box is larger than
    // the picture, as clamp requires.
    return {std::clamp(box.x, all.x + Edge, std::max(all.x + Edge, all.x + all.width - box.width - Edge)),
            std::clamp(box.y, all.y + Edge, std::max(all.y + Edge, all.y + all.height - box.height - Edge))};
}

bool HudSight::IsInside(Vec3 world) const {
    float distance = 0;
    const Vec2 share = Share(world, &distance);
    return distance > 0 && share.x >= 0 && share.x <= 1 && share.y >= 0 && share.y <= 1;
}

}  // namespace game
