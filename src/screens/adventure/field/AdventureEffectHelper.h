#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace game {

/// Somebody comes or goes: a puff and a sound.
struct AdventureEffectHelper {
    static void Announce(Vec3 place, bool comes);
};

}  // namespace game
