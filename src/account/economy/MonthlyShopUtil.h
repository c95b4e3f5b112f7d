#pragma once

#include "data/ShopRecords.h"

namespace game {

/// The shop whose slots the player fills anew, for free, for watching an advert, or for a price.
class MonthlyShopUtil {
public:
    static bool ShouldRefresh(int64_t lastRefreshTime, int64_t curServerTick);
    static bool CanResetSlotByFree(int32_t slotId, int32_t resetCntByFree, int64_t lastResetTime, int64_t curServerTick);
    static bool CanResetSlotByAd(int32_t slotId, int32_t resetCntByAd, int64_t lastResetTime, int64_t curServerTick);
    static bool CanResetSlotByCost(int32_t slotId, int32_t resetCntByCost, int64_t lastResetTime, int64_t curServerTick);
    /// The counts of the last period no longer matter.
    static bool ShouldResetSlotResetCount(int32_t slotId, int64_t lastResetTime, int64_t curServerTick);
    static bool IsExpiredSlot(int32_t slotId, int64_t lastResetTime, int64_t curServerTick);
    static Ptr<GameResourceData> MakeDiscountedCost(const MonthlyShopSlotSelectiveCostData& costData, int32_t rate);

    // What the server draws. Null, or a pair less, where nothing has a chance.
    static Ptr<GameResourceData> GenerateRandomProduct(const MonthlyShopSlotData& slotData, int64_t curServerTick, MersenneTwister& random);
    static List<Ptr<Tuple2>> GenerateRandomCostDisRates(const MonthlyShopSlotData& slotData, MersenneTwister& random);
};

}  // namespace game
