/*
 * Turns a point of the window into what the game has there, by casting a ray from the scene's
 * camera against ground layers and the picking layer. The three queries by finger share that cast
 * and differ in how they choose among its hits: by distance from the eye, or by distance from the
 * touched ground. NextInSight casts no ray; it searches around a hero and uses the camera only to
 * tell who is in the picture.
 */
#include "battle/show/camera/PickingHelper.h"

#include <algorithm>
#include <limits>
#include <span>

#include "battle/rules/actor/ActorFinder.h"
#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/MathHelper.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"

namespace game {

// The collider that is hit sits on a child object of its own layer; the actor is looked up on its
// parent. Ground hits therefore give null.
IActor* PickingHelper::GetActor(const CollisionHit& hit) {
    const GameObject& object = hit.collider->Object();
    return object.Layer() == LayerPicking && object.Parent() ? object.Parent()->Get<IActor>() : nullptr;
}

static constexpr uint32_t Ground = 1 << LayerGround | 1 << LayerFloor | 1 << LayerNavMesh;

/// All that lies under the finger, as far as there is room in `hits`.
static std::span<CollisionHit> HitsAt(Vec2 position, bool force, std::span<CollisionHit> hits) {
    World& world = Application::Instance()->GetWorld();
    const SceneSystem& scene = world.Service<SceneSystem>();
    // A camera for "Battle" goes first; the one under the empty name stands in where there is
    // none.
    const SceneCamera* battle = scene.CameraFor("Battle");
    const SceneCamera* camera = battle ? battle : scene.CameraFor("");
    if (!camera || (!force && world.Service<UISystem>().IsOverWidget(position))) return {};
    Vec3 from, direction;
    camera->Ray(position, from, direction);
    // Raycast fills the caller's array and its count cuts the span, so the result is valid only as
    // long as that array.
    return hits.first(world.Service<Collisions>().Raycast(from, direction, Collisions::Unlimited, Ground | 1 << LayerPicking, hits));
}

Collider* PickingHelper::Nearest(Vec2 position) {
    CollisionHit room[64];
    const auto hits = HitsAt(position, false, room);
    return hits.empty() ? nullptr : std::ranges::min_element(hits, {}, &CollisionHit::distance)->collider;
}

IActor* PickingHelper::Foremost(Vec2 position, const Func<bool(const IActor&)>& filter) {
    CollisionHit room[64];
    IActor* foremost = nullptr;
    float nearest = std::numeric_limits<float>::max();
    for (const CollisionHit& hit : HitsAt(position, true, room)) {
        IActor* actor = GetActor(hit);
        // The filter is called without a check here, so it must be set, unlike in ProcessPicking.
        if (!actor || hit.distance >= nearest || !filter(*actor)) continue;
        nearest = hit.distance;
        foremost = actor;
    }
    return foremost;
}

std::optional<PickingResult> PickingHelper::ProcessPicking(Vec2 position, const Func<bool(const IActor&)>& filter, bool force) {
    CollisionHit room[64];
    const auto hits = HitsAt(position, force, room);
    if (hits.empty()) return {};

    PickingResult result;
    for (const CollisionHit& hit : hits) {
        // The shift binds before the `&`: the mask moves down by the object's layer, and its
        // lowest bit tells whether that layer is ground.
        if (result.groundPos || !(Ground >> hit.collider->Object().Layer() & 1)) continue;
        result.groundPos = hit.point;
        result.groundCollider = hit.collider;
    }
    // A pass of its own, because the ground point must be known before actors can be measured
    // against it.
    float best = std::numeric_limits<float>::max();
    for (const CollisionHit& hit : hits) {
        IActor* actor = GetActor(hit);
        if (!actor || actor->ActorType == ActorType::Prop || actor->ActorType == ActorType::AoE || (filter && !filter(*actor))) continue;
        // With actors 0.5 and 2 from the touched ground, the first wins even if the ray met the
        // other one earlier. Where no ground was hit, the distance along the ray decides.
        const float distance = result.groundPos ? MathHelper::Distance2D(actor->Position(), *result.groundPos) : hit.distance;
        if (distance >= best) continue;
        best = distance;
        result.actor = actor;
    }
    // May hold neither ground nor actor, when all that was hit is actors who were passed over.
    return result;
}

IActor* PickingHelper::NextInSight(const IActor& hero) {
    constexpr float Near = 14, Far = 40;
    const SceneCamera* camera = Application::Instance()->GetWorld().Service<SceneSystem>().CameraFor("");
    const auto isSeen = [&hero, camera](const IActor& foe) {
        if (MathHelper::Distance2D(hero.Position(), foe.Position()) < Near) return true;
        float depth = 0;
        // Without a camera `depth` stays 0, so beyond `Near` nobody counts as seen.
        const Vec2 share = camera ? camera->FromWorld(foe.Position(), &depth) : Vec2();
        return depth > 0 && share.x > 0 && share.x < 1 && share.y > 0 && share.y < 1;
    };
    return ActorFinder::FindNearestActorInRange({.actor = hero, .flag = ActorFinder::RecognizableOnly, .filter = isSeen}, hero.Position(),
                                                Far);
}

}  // namespace game
