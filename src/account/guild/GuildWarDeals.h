#pragma once

#include "account/economy/Deal.h"
#include "data/GuildRecords.h"

namespace game {

/// What the war of the houses does to an account beside what the servers draw.
struct GuildWarDeals {
    static Deal EndAttack() { return {AnalyticsActionType::EndGuildWarOffense}; }
    static Deal TakeOccupied() { return {AnalyticsActionType::GetGuildWarOccupyReward}; }
    static Deal BuyTower(const GuildFortressUnitData& tower);
    /// `hired`: how often today. The first hires are free.
    static Deal Hire(int32_t hired);
};

}  // namespace game
