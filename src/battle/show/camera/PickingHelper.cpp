#include "battle/show/camera/PickingHelper.h"

#include <limits>

#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"

namespace game {

IActor* PickingHelper::GetActor(const CollisionHit& hit) {
    const GameObject& object = hit.collider->Object();
    return object.Layer() == LayerPicking && object.Parent() ? object.Parent()->Get<IActor>() : nullptr;
}

std::optional<PickingResult> PickingHelper::ProcessPicking(Vec2 position, const Func<bool(const IActor&)>& filter, bool force) {
    constexpr uint32_t Ground = 1 << LayerGround | 1 << LayerFloor | 1 << LayerNavMesh;
    World& world = Application::Instance()->GetWorld();
    const SceneSystem& scene = world.Service<SceneSystem>();
    const SceneCamera* battle = scene.CameraFor("Battle");
    const SceneCamera* camera = battle ? battle : scene.CameraFor("");
    if (!camera || (!force && world.Service<UISystem>().IsOverWidget(position))) return {};
    Vec3 from, direction;
    camera->Ray(position, from, direction);
    CollisionHit hits[64];
    const size_t count = world.Service<Collisions>().Raycast(from, direction, Collisions::Unlimited, Ground | 1 << LayerPicking, hits);
    if (count == 0) return {};

    PickingResult result;
    for (const CollisionHit& hit : std::span(hits, count)) {
        if (result.groundPos || !(Ground >> hit.collider->Object().Layer() & 1)) continue;
        result.groundPos = hit.point;
        result.groundCollider = hit.collider;
    }
    float best = std::numeric_limits<float>::max();
    for (const CollisionHit& hit : std::span(hits, count)) {
        IActor* actor = GetActor(hit);
        if (!actor || actor->ActorType == ActorType::Prop || actor->ActorType == ActorType::AoE || (filter && !filter(*actor))) continue;
        const float distance = result.groundPos ? MathHelper::Distance2D(actor->Position(), *result.groundPos) : hit.distance;
        if (distance >= best) continue;
        best = distance;
        result.actor = actor;
    }
    return result;
}

}  // namespace game
