#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/PerWorld.h"

namespace game {

/// For trials on which nobody looks: game time runs a dozen times as fast as the clock, only servers take the time that they take. Called
/// in every frame. `step` comes before each frame that is hurried through, and says how many of these there may be at once; 0: the trial is
/// over, and so is the answer false.
bool Swiftly(const Func<int()>& step);

/// A driver's step that ends with its trial, which `begin` makes in the first frame. Whoever ends the client in the middle ends it with
/// what it listens to.
template <class Trial, class Begin>
bool HasEnded(Begin begin) {
    static PerWorld<std::optional<Trial>> trial;
    std::optional<Trial>& current = *trial;
    if (!current) begin(current);
    if (current->GoesOn()) return false;
    current.reset();
    return true;
}

}  // namespace game
