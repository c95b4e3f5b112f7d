#pragma once

#include <cstdint>

namespace game {

/// The race of whoever struck down the last of the player's heroes in the battle of that seed. 0: nobody did.
int32_t LastBlowBy(int32_t battleSeed);

}  // namespace game
