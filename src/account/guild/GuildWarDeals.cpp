/*
 * Puts a price on towers and mercenaries of a guild war.
 */
#include "account/guild/GuildWarDeals.h"

#include "data/BalanceManager.h"

namespace game {

Deal GuildWarDeals::BuyTower(const GuildFortressUnitData& tower) { return {AnalyticsActionType::None, tower.costs}; }
Deal GuildWarDeals::Hire(int32_t hired) {
    const GuildWarBalanceData& rules = GuildWarRows();
    Deal deal{AnalyticsActionType::None};
    // With mercenaryFreeHireCount 2, hired 0 and 1 cost nothing and hired 2 is the first to pay.
    if (hired >= rules.mercenaryFreeHireCount && !rules.mercenaryHireCosts.empty()) deal.costs = {rules.mercenaryHireCosts[0]};
    return deal;
}

}  // namespace game
