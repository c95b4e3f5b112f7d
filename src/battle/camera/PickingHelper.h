#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Ref.h"

namespace game {

class IActor;

/// What lies under a finger: a spot of the ground, somebody, or both.
struct PickingResult {
    std::optional<Vec3> groundPos;
    IActor* actor = nullptr;
};

struct PickingHelper {
    /// `position` in shares of the window. Nothing when the finger is over the interface, unless forced.
    static std::optional<PickingResult> ProcessPicking(Vec2 position, const Func<bool(const IActor&)>& filter = nullptr,
                                                       bool force = false);
};

}  // namespace game
