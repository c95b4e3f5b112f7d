#pragma once

#include "account/economy/Deal.h"

namespace game {

struct GotchaData;
struct GotchaItemPickUnitSchema;
struct MonthlyShopSchema;
struct MonthlyShopSlotSchema;
struct ShopEventSchema;
struct Tuple2;

/// What buying and drawing do to an account. The client calls these when the server has agreed, the server to agree.
struct ShopDeals {
    /// Pays, takes the pieces from the shelf and counts them. `events`: those that the server has announced.
    static Deal Buy(ShopSchema& shop, int32_t productId, int32_t count, const GameResources& rewards,
                    const List<Ptr<ShopEventSchema>>& events, int64_t now);
    /// New goods, by hand.
    static Deal Reset(ShopSchema& shop, const GameResources& products, int64_t now);

    /// One draw: the free one if it is due. `bonusCnt` tells which other draw came along.
    static Deal Draw(TeamSchema& team, const GotchaData& gotcha, int32_t bonusCnt, int64_t now);
    static Deal DrawEvent(const GotchaData& gotcha, int32_t count);
    static void Wish(TeamSchema& team, int32_t gotchaId, const List<Ptr<GotchaItemPickUnitSchema>>& units);

    // ---- the monthly shop ----
    static void BeginMonth(MonthlyShopSchema& shop, int64_t now);
    static Deal BuyFromSlot(MonthlyShopSlotSchema& slot, int32_t costId);
    /// `counter` says in which way it was filled anew; null: in none that is counted.
    static void FillSlot(MonthlyShopSchema& shop, int32_t slotId, int32_t MonthlyShopSlotSchema::* counter,
                         const Ptr<GameResourceData>& product, const List<Ptr<Tuple2>>& discounts, int64_t now);
};

}  // namespace game
