/*
 * Lists the fields of the requests for ordinary shops, the monthly shop, item sales, exchanges,
 * coins and cash products. Purchases that grant goods directly answer with rewards and an
 * applyParam, while the coin charges answer with no data. The three monthly slot resets share
 * newProduct and newCostDisRates, and the one by ad adds shouldIncreaseCnt.
 */
#include "server/requests/ShopRequests.h"

#include "data/CommonRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/LiveEventRecords.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// The first list is what the client sends and the second what it gets back, so GetShopEvents has
// an empty first list.
REQUEST(OpenShop, (guildId, shopType), (newShop))
REQUEST(RefreshShop, (guildId, shopType), (newShop, refreshed))
REQUEST(ResetShop, (guildId, shopType), (products))
REQUEST(BuyShopProduct,
        (guildId, shopType, productId, buyCnt, selectedHeroBonusType, selectedRaceType, lastResetTime, lastRefreshTime, lastOpenTime,
         isDiscountFlag),
        (rewards, gotchaRewardsList, applyParam))
REQUEST(GetShopEvents, (), (shopEvents))
REQUEST(SellItem, (itemIds, count), ())
REQUEST(Exchange, (exchangeId, count), (rewards, applyParam))
REQUEST(RefreshMonthlyShop, (), (refreshed))
REQUEST(BuyMonthlyShopProduct, (slotId, costId), (rewards, applyParam))
REQUEST(ResetMonthlyShopSlotByCost, (slotId), (newProduct, newCostDisRates))
REQUEST(ResetMonthlyShopSlotByFree, (slotId), (newProduct, newCostDisRates))
REQUEST(StartWatchingMonthlyShopSlotAd, (slotId), ())
REQUEST(ResetMonthlyShopSlotByAd, (slotId), (shouldIncreaseCnt, newProduct, newCostDisRates))
REQUEST(ChargeGotchaCoin, (amount), ())
REQUEST(ChargePetCoin, (count), ())
REQUEST(ChargeChessPaidCoin, (id, amount), ())
REQUEST(BuyCashShopProduct, (receipt, actorCardRaceType), (cashShopProduct, accumPoint, newMails))
REQUEST(BuyAtStandInStore, (productId), (receipt))

}  // namespace game::GameRequest
