#pragma once

#include "account/economy/Deal.h"
#include "data/EventRecords.h"

namespace game {

/// Attendance events: one reward a day, until all are taken or the player's time is over.
class SpecialDailyRewardUtil {
public:
    static bool IsExpired(const SpecialDailyRewardSchema& record, int64_t now);
    // False without a record.
    static bool CanGetTodayReward(const SpecialDailyRewardSchema* record, int64_t now);
    static bool IsCompleteAllReward(const SpecialDailyRewardSchema* record);
    /// Today's; the answer brings it.
    static Deal TakeToday(SpecialDailyRewardSchema& record, int64_t now);
    /// The last reward was taken on today's date, as the server counts days.
    static bool IsLatestTimeInToday(const SpecialDailyRewardSchema& record);

    /// It is for whoever comes back.
    static bool IsWelcome(const SpecialDailyRewardData& data);
    /// `deltaLoginTime`: how long the player had been away.
    static bool CheckCondition(const SpecialDailyRewardCondData& cond, int64_t teamCreatedAt, int32_t teamLevel, int64_t deltaLoginTime,
                               int64_t now);
    /// The events that begin for a player who has those: of a group only one, ever.
    static List<const SpecialDailyRewardData*> GetCreatableSpecialDailyRewardDatas(const List<int32_t>& existsEventTypes,
                                                                                   int64_t teamCreatedAt, int32_t teamLevel,
                                                                                   int64_t deltaLoginTime, int64_t now);
};

}  // namespace game
