#pragma once

#include <algorithm>

#include "engine/object/World.h"
#include "engine/ui/UISystem.h"

namespace game {

/// For how many real seconds no finger has touched anything. Whoever has just been fighting strikes on for a while, and a button that comes
/// up under his finger, or a word that he hasn't read, isn't what he means.
inline double FingersRestFor(World& world) {
    const double now = world.Clock().unscaledTime;
    double last = -1e9;
    for (const UITouch& touch : world.Service<UISystem>().Touches()) last = std::max(last, touch.down ? now : touch.downTime);
    return now - last;
}
constexpr double FingersCalm = 1.2;  // longer than between two skills, and less than a line takes to read

}  // namespace game
