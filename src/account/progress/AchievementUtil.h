#pragma once

#include "account/economy/Deal.h"

namespace game {

struct AchievementData;
struct DailyAchievementEventRewardData;
struct GuildSchema;

/// Taking what achievements are worth. Those of a house are its people's together.
struct AchievementUtil {
    static bool IsOfGuild(const AchievementData& data);
    /// How far the company, or its house, is with one, as AchievementContSchemaUtil packs it.
    static int64_t ValueOf(const TeamSchema& team, const AchievementData& data);
    /// What was reached, and its reward still waits.
    static bool IsClaimable(const TeamSchema& team, const AchievementData& data);
    /// The reward was taken.
    static Deal Complete(TeamSchema& team, const AchievementData& data, int64_t now);
    /// Some are about rewards that a house has taken. Of those that it took before anybody counted.
    static void CountWhatWasTaken(GuildSchema& guild, int64_t now);

    /// What a festival's list gives for so many things done. Null: not yet, or no longer.
    static const DailyAchievementEventRewardData* FindDailyEventReward(const TeamSchema& team, int32_t setType, int32_t completedCount);
    static Deal TakeDailyEventReward(TeamSchema& team, int32_t setType, int32_t completedCount);
};

}  // namespace game
