#pragma once

#include "core/Game.h"

namespace game {

/// For trials on which nobody looks: game time runs a dozen times as fast as the clock, only servers take the time that they take. Called
/// in every frame. `step` comes before each frame that is hurried through, and says how many of these there may be at once; 0: the trial is
/// over, and so is the answer false.
bool Swiftly(const Func<int()>& step);

}  // namespace game
