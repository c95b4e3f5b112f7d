#pragma once

#include "screens/guide/RequestSequence.h"

namespace game {

// What season passes and the lists of festivals give. The callback hears whether it was done.

struct BuySeasonPassPtSequence {
    static void Run(int32_t type, int32_t pt, RequestSequence::ResultCallback callback);
};
/// The reward at `idx` of the pass's list.
struct GetSeasonPassRewardSequence {
    static void Run(int32_t type, int32_t idx, RequestSequence::ResultCallback callback);
};
/// For so many things done of a festival's list. Whoever starts it shows what came.
struct GetDailyAchievementEventRewardSequence {
    static void Run(int32_t setType, int32_t completedCount, RequestSequence::ResultCallback callback);
};

}  // namespace game
