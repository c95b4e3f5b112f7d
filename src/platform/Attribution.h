#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game::SDK {

/// Tells the maker's statistics of a few milestones, if this build has any and the player has agreed to the terms.
class Attribution {
public:
    static void TrackLogin();
    static void TrackTeamProgress(int32_t progress);
    /// The first time that a point of the world is cleared.
    static void TrackWorldPointClear(int32_t areaId, int32_t openOrder);
    /// At most one event, the lower level's, however far the team has risen.
    static void TrackTeamLevel(int32_t oldLevel, int32_t newLevel);
    static void TrackCdnStart();
    static void TrackCdnDone();

    /// Nothing is told before this: the player has to agree first.
    static void Allow();
};

}  // namespace game::SDK
