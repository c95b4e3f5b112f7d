#pragma once

#include "account/economy/Deal.h"

namespace game {

/// A gift for each day on which the player comes: those of the table in their order, then again from the first.
class DailyRewardUtil {
public:
    static constexpr int32_t DaysOfWeek = 7;  // a page of the table; its last gift is the best

    static bool CanGetTodayReward(const TeamSchema& team, int64_t now);
    /// The number of today's gift, from 1, whether it still waits or was taken. 0: there is none.
    static int32_t GetTodayIdx(const TeamSchema& team, int64_t now);
    static constexpr int32_t GetWeek(int32_t idx) { return idx > 0 ? (idx - 1) / DaysOfWeek + 1 : 1; }
    /// Today's gift is taken; what was in it comes with the answer. It must still wait.
    static Deal ReceiveTodayReward(TeamSchema& team, int64_t now);
};

}  // namespace game
