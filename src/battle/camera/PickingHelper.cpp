/*
 * Turns a point of the window into a ray from the scene camera, then finds where it meets the
 * ground and which actor it passes through. Actors are tested one by one as cylinders, and the
 * ground spot, worked out first, decides between several that are hit.
 */
#include "battle/camera/PickingHelper.h"

#include <limits>

#include "battle/actor/ActorManager.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"

namespace game {

/// A body is picked as an upright cylinder, a little wider than it is: fingers are.
static bool Meets(const IActor& actor, Vec3 from, Vec3 direction) {
    constexpr float Wider = 1.2f;
    const Vec3 foot = actor.Position();
    const Vec2 d{direction.x, direction.z}, away{from.x - foot.x, from.z - foot.z};
    const float square = d.x * d.x + d.y * d.y;
    // A ray straight up or down has no horizontal part to divide by, so it meets nobody.
    if (square <= 0) return false;
    // How far along the ray, seen from above, it comes closest to the actor's axis. With away.x =
    // -10 and d.x = 0.5 that is 5 / 0.25 = 20. A negative value lies behind the start.
    const float nearest = -(away.x * d.x + away.y * d.y) / square;
    if (nearest < 0) return false;
    const float x = away.x + d.x * nearest, z = away.y + d.y * nearest;
    const float height = from.y + direction.y * nearest - foot.y, radius = actor.Radius() * Wider;
    return x * x + z * z <= radius * radius && height >= 0 && height <= actor.Height() * Wider;
}

std::optional<PickingResult> PickingHelper::ProcessPicking(Vec2 position, const Func<bool(const IActor&)>& filter, bool force) {
    World& world = Application::Instance()->GetWorld();
    const SceneCamera* camera = world.Service<SceneSystem>().CameraFor("");
    if (!camera || (!force && world.Service<UISystem>().IsOverWidget(position))) return {};
    Vec3 from, direction;
    camera->Ray(position, from, direction);

    PickingResult result;
    // The ground is the plane y = 0, met only from above: from height 10 with direction.y = -0.5
    // it is 20 steps along the ray.
    if (direction.y < 0 && from.y > 0) result.groundPos = from + direction * (-from.y / direction.y);
    float best = std::numeric_limits<float>::max();
    for (const auto& ref : ActorManager::Instance().Actors()) {
        IActor* actor = ref.Get();
        if (!actor || actor->ActorType == ActorType::Prop || actor->ActorType == ActorType::AoE) continue;
        if (!Meets(*actor, from, direction) || (filter && !filter(*actor))) continue;
        // Who stands nearest to where the finger met the ground, not who is nearest to the eye.
        const Vec3 away = actor->Position() - result.groundPos.value_or(from);
        // Height doesn't count. Without a ground spot the distance is taken from the start of the
        // ray.
        const float distance = away.x * away.x + away.z * away.z;
        if (distance >= best) continue;
        best = distance;
        result.actor = actor;
    }
    if (!result.groundPos && !result.actor) return {};
    return result;
}

}  // namespace game
