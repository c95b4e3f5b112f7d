#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Ref.h"

namespace engine {
class Collider;
struct CollisionHit;
}  // namespace engine

namespace game {

class IActor;

/// What lies under a finger: a spot of the ground, somebody, or both.
struct PickingResult {
    std::optional<Vec3> groundPos;
    Collider* groundCollider = nullptr;
    IActor* actor = nullptr;
};

struct PickingHelper {
    /// `position` in shares of the window. Nothing when the finger is over the interface, unless forced. Of several under the finger the
    /// one who stands nearest to the touched ground is picked, not the one nearest to the eye.
    static std::optional<PickingResult> ProcessPicking(Vec2 position, const Func<bool(const IActor&)>& filter = nullptr,
                                                       bool force = false);
    /// Whom one sees there: the nearest to the eye. Null: nobody.
    static IActor* Foremost(Vec2 position, const Func<bool(const IActor&)>& filter);
    /// What the finger meets first, the ground included; null: nothing, or the interface.
    static Collider* Nearest(Vec2 position);
    static IActor* GetActor(const CollisionHit& hit);
    /// The next foe to go for: one whom the player sees, or who is near, for the picture may be with others, who fight far away.
    static IActor* NextInSight(const IActor& hero);
};

}  // namespace game
