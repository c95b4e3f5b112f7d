#pragma once

#include "account/progress/AchievementProgressUpdater.h"
#include "data/EventRecords.h"

namespace game {

struct TeamSchema;

/// Events that lift one hero of the player's choice to where others have been for long.
struct JumpingEventUtil {
    static bool CanReceiveReward(const TeamSchema& team, const JumpingEventSchema& schema, int32_t idx);
    static bool HasRewardsToReceive(const TeamSchema& team, const JumpingEventSchema& schema);
    /// Raises the team's hero to the event's grade and levels, as far as he is below them. Returns what that counts for.
    static List<AchievementUpdater> Boost(TeamSchema& team, const JumpingEventData& event, int32_t raceType);
};

}  // namespace game
