#pragma once

#include "core/Game.h"

namespace game {

struct TeamSchema;

/// What was earned in a festival, a season or a month and not taken comes by letter when that is over. The company's records of it go, so
/// that it begins like a new one when the same row runs again, a year later; and whoever comes back a second time is welcomed again.
void SettlePastEvents(TeamSchema& team, int64_t now);

}  // namespace game
