#pragma once

#include <cstdint>

namespace game {

struct TeamSchema;

/// Steps of events and packages wait for a level of the team (1, the level) or for a point of the road (2, its area and place there).
/// All their rows say it in the same three numbers. False for any other kind.
bool HasGrownTo(const TeamSchema& team, int32_t condType, int32_t var1, int32_t var2);

}  // namespace game
