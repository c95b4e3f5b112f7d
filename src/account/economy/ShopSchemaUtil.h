#pragma once

#include "account/economy/GameResourceDataUtil.h"
#include "data/LiveEventRecords.h"
#include "data/ShopRecords.h"

namespace game {

struct ShopTypeUtil {
    /// The buyer's wishes decide for whom the shop's equipment is made.
    static constexpr bool HasRandomEquipmentReward(int32_t shopType) {
        return shopType != int32_t(ShopType::Wanderer) && shopType != int32_t(ShopType::Raid);
    }
};

/// What a team's record of a shop means now. Events that servers announce go before those in the shop's data.
class ShopSchemaUtil {
public:
    static constexpr int32_t InfinityStockThreshold = 10000;  // more than that is without limit

    static constexpr bool IsGuildShop(int32_t shopType) { return shopType == int32_t(ShopType::GuildPub); }
    static constexpr bool IsPrivateShop(int32_t shopType) { return !IsGuildShop(shopType); }

    static bool IsShopOpened(const ShopSchema* shop, int64_t curServerTick);
    static bool IsShopOpened(int32_t shopType, int64_t lastOpenTime, int64_t curServerTick);
    /// When its keeper goes on along the road; 0: he stays.
    static int64_t GetClosingTime(const ShopSchema* shop);
    /// Its goods are those of an earlier period, or the team hasn't seen it yet.
    static bool DoesShopNeedRefresh(int32_t shopType, const ShopSchema* shop, int64_t curServerTick);

    /// What so many pieces cost while so many are left: each may cost more than the one before. Each kind of price once.
    static GameResources GetPrices(const ShopData& shop, int32_t productId, int32_t stock, int32_t buyCount, int64_t timestamp,
                                   bool excludeDiscountRate = false);

    /// Emblems and emoticons: a second one is of no use.
    static bool IsForShow(const GameResourceData& product);
    static bool HasForShow(const GameResourceData& product, const TeamSchema& team);

    /// What is on sale in the festivals' stall. Shelves of the festivals before stay as long as their lists and cards go on; whichever is
    /// cleared first comes first.
    static List<const ShopRewardGroupData*> FindEventShelves(int64_t curServerTick);
    /// The newest of them. Null: there is no stall.
    static const ShopRewardGroupData* FindEventShelf(int64_t curServerTick);
    /// The first to be cleared of those whose money the team has; who has none is told of the newest. Null: there is no stall.
    static const ShopRewardGroupData* FindUrgentEventShelf(const TeamSchema& team, int64_t curServerTick);
    /// Each shelf asks for its own festival's money. -1: for none.
    static int32_t GetMoneyOf(const ShopRewardGroupData& shelf);
    /// The shelf that asks for this money, also while it isn't out. Null: nobody takes it.
    static const ShopRewardGroupData* FindEventShelfFor(int32_t money);
    /// What the newest one asks for. -1: there is no stall.
    static int32_t GetEventShopMoney(int64_t curServerTick);

    using Events = List<Ptr<ShopEventSchema>>;
    /// {0, 0} without an event.
    static PlanTimeRangeSchema GetLastTimeRangeOfEvent(int32_t shopType, const Events& events, int64_t serverTick);
    static int32_t GetEventBonusRate(int32_t shopType, const Events& events);  // in percent

    struct EventUse {
        bool hasEvent = false;           // the purchase falls under an event
        int32_t eventBuyCnt = 0;         // pieces that it covered before
        int32_t eventApplicableCnt = 0;  // pieces of this purchase that it covers
        int64_t lastEventResetTime = 0;  // when its period began
    };
    static EventUse HasEvent(int32_t shopType, const ShopSchema* shop, const Events& events, int32_t buyCnt, int64_t serverTick);
    /// What an event adds to so many pieces of a product: it covers only the first of them. Buttons and lamp oil alone are more then.
    static int32_t GetEventBonus(const ShopSchema& shop, int32_t productId, const Events& events, int32_t buyCnt, int64_t serverTick);
    /// What a product gives without the bonus that is shown with it.
    static int32_t GetOriginalPointAmount(int32_t shopType, int32_t productId);
};

}  // namespace game
