#pragma once

#include "data/Enums.h"

namespace game {

/// How much of an ability counts in fights against somebody who doesn't resist it: the formulas stop there. Infinite for most.
float MostThatCounts(ActorAbilityType type);

}  // namespace game
