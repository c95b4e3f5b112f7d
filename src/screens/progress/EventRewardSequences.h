#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "screens/parts/flow/RequestSequence.h"

namespace game {

// What events give. The callback hears whether it was done.

/// Today's gift of an attendance event.
struct ReceiveSpecialDailyRewardSequence {
    static void Run(int32_t type, RequestSequence::ResultCallback callback);
};
/// A step of the company's growth.
struct ReceiveSpecialGrowRewardSequence {
    static void Run(int32_t type, int32_t idx, RequestSequence::ResultCallback callback);
};
/// A hero of the player's choice, as far as others have come, and his gear.
struct ReceiveJumpingEventRewardSequence {
    static void Run(int32_t type, int32_t idx, int32_t raceType, RequestSequence::ResultCallback callback);
};
/// For having bought things worth so many points.
struct GetCashShopAccumEventRewardSequence {
    static void Run(int32_t accumPoint, RequestSequence::ResultCallback callback);
};

/// All that waits at events for having come, grown or done something. Nobody is asked or told: the caller shows what came, and tickets wait
/// in the bag. What the server refuses stays where it is.
struct ReceiveEventGiftsSequence {
    struct Gifts {
        GameResources rewards = Empty;
        List<GameResources> draws = Empty;
    };
    static void Run(Func<void(const Gifts& came)> done);
};

struct BuySeasonPassPtSequence {
    static void Run(int32_t type, int32_t pt, RequestSequence::ResultCallback callback);
};
/// The reward at `idx` of the pass's list.
struct GetSeasonPassRewardSequence {
    static void Run(int32_t type, int32_t idx, RequestSequence::ResultCallback callback);
};
/// For so many things done of a festival's list.
struct GetDailyAchievementEventRewardSequence {
    static void Run(int32_t setType, int32_t completedCount, RequestSequence::ResultCallback callback);
};

}  // namespace game
