/*
 * Compares who touches a box now with who did at the previous Update and derives from that who
 * came and who left. Entered and Left therefore hold for one step only.
 */
#include "battle/rules/stage/StageVolume.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/actor/ActorManager.h"
#include "engine/physics/Collider.h"

namespace game {

/// Seen from above, and round as they all are.
static bool Touches(const Shape& box, const IActor& actor) {
    const Vec3 way = actor.Position() - box.center;
    // Distance from the circle to the box along each of its axes, 0 within its extent. With half.x
    // 2 and an actor 3 away along x, x is 1.
    const float x = std::max(0.0f, std::abs(Dot(way, box.x)) - box.half.x), z = std::max(0.0f, std::abs(Dot(way, box.z)) - box.half.z);
    const float reach = actor.Radius() + box.radius;
    return x * x + z * z <= reach * reach;
}

void StageVolume::Update(const Collider& box) {
    // The swap must come before the clearing, or the previous step would be lost.
    std::swap(_inside, _before);
    _inside.clear();
    _entered.clear();
    _left.clear();
    const Shape& shape = box.GetShape();
    const auto has = [](const auto& list, const IActor* actor) { return std::ranges::find(list, actor, &Ref<IActor>::Get) != list.end(); };
    for (const auto& actor : ActorManager::Instance().Actors()) {
        if (!actor || actor->HasTag(ShownActor) || !Touches(shape, *actor)) continue;
        _inside.push_back(actor);
        if (!has(_before, actor.Get())) _entered.push_back(actor);
    }
    // References that have become null are passed over, so they are not reported as having left.
    for (const auto& actor : _before)
        if (actor && !has(_inside, actor.Get())) _left.push_back(actor);
}

}  // namespace game
