#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game {

struct SeasonPassData;

/// Season passes as their schedules have them; times are the server's.
struct SeasonPassUtil {
    /// The first that is open; null when none is.
    static const SeasonPassData* FindOpenedSeasonPassData(int64_t curServerTick);
};

}  // namespace game
