#pragma once

#include "account/economy/Deal.h"
#include "data/EventRecords.h"

namespace game {

struct TeamSchema;

/// Events that reward a team's growth, step by step. All is false for an event that the data don't know.
class SpecialGrowRewardUtil {
public:
    /// The team has come as far as the step asks.
    static bool CheckIfCanGetGrowReward(const TeamSchema& team, const SpecialGrowRewardUnitData& unit);
    static bool CanReceiveReward(const TeamSchema& team, const SpecialGrowRewardSchema& schema, int32_t idx);
    static Deal TakeReward(SpecialGrowRewardSchema& schema, int32_t idx);
    static bool HasRewardsToReceive(const TeamSchema& team, const SpecialGrowRewardSchema& schema);
    static bool IsCompleteAllUnit(const SpecialGrowRewardSchema& schema);
};

}  // namespace game
