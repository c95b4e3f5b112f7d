#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace game {

/// Shows where to go. One at a time; gone with its scene.
struct Navigator {
    static void Create(Vec3 destination);
    static void DestroyInstance();
};

}  // namespace game
