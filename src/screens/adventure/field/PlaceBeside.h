#pragma once

#include <optional>

#include "core/Game.h"

namespace game {

/// Where somebody stands who has to do with something on the field: beside it and a little nearer to us, where most room is for whoever
/// follows him. So he looks at it, and neither hides the other.
struct PlaceBeside {
    Vec3 place, ahead;  // he looks ahead

    /// Nothing: there is no room around it. Whoever comes `from` somewhere doesn't walk round it for a little more room.
    static std::optional<PlaceBeside> Find(Vec3 thing, std::optional<Vec3> from = {});
    /// One is before the other, as we see them.
    static bool Hides(Vec3 somebody, Vec3 thing);
};

}  // namespace game
