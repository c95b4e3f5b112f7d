/*
 * Carries out purchases, resets and draws on the account's records and returns Deals that say what
 * is to be paid and which achievements move on. The costs are only reported, not taken from the
 * team here. Several steps read old counters and times before overwriting them, so their order
 * matters. In the monthly shop FillSlot puts goods into a slot, BuyFromSlot sells them piece by
 * piece, and BeginMonth throws out or refills what remains.
 */
#include "account/economy/ShopDeals.h"

#include "account/economy/GotchaLastPickTimeUpdater.h"
#include "account/economy/MonthlyShopUtil.h"
#include "account/economy/ShopSchemaUtil.h"
#include "account/progress/AchievementEvents.h"
#include "data/BalanceManager.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"

namespace game {

Deal ShopDeals::Buy(ShopSchema& shop, int32_t productId, int32_t count, const GameResources& rewards,
                    const List<Ptr<ShopEventSchema>>& events, int64_t now) {
    const ShopData* data = RowOf::Shop(shop.type);
    const Ptr<GameResourceData> product = shop.GetProductByProductId(productId);
    if (!data || !product) return {AnalyticsActionType::BuyShopProduct};
    // Priced before the stock goes down, because the price of a piece can depend on how many are
    // left. Whether `count` pieces are there and may be bought is not checked here; it has to be
    // settled before the call.
    const GameResources prices = ShopSchemaUtil::GetPrices(*data, productId, product->stock, count, now);
    const ShopSchemaUtil::EventUse use = ShopSchemaUtil::HasEvent(shop.type, &shop, events, count, now);
    if (use.hasEvent) {
        // HasEvent has already set the old count to 0 if it belongs to an earlier run of the
        // event, so the sum holds only pieces of this run.
        shop.eventBuyCnt = use.eventBuyCnt + use.eventApplicableCnt;
        shop.lastEventResetTime = use.lastEventResetTime;
    }
    // -1 stands for no limit, and then nothing is counted. Otherwise the old total must be worked
    // out before its time is overwritten, as CalcTotalBuyCnt reads that time.
    if (data->maxTotalBuyCnt != -1) {
        shop.totalBuyCnt = shop.CalcTotalBuyCnt(now) + count;
        shop.lastTotalBuyCntChangeTime = now;
    }
    product->stock -= count;
    Deal deal{AnalyticsActionType::BuyShopProduct, prices, AchievementEvents::OfPurchase(shop.type, count, prices, rewards)};
    deal.showsHeroes = true;
    return deal;
}

Deal ShopDeals::Reset(ShopSchema& shop, const GameResources& products, int64_t now) {
    const ShopData* data = RowOf::Shop(shop.type);
    if (!data) return {AnalyticsActionType::ResetShop};
    const int32_t used = shop.CalcResetCnt(now);
    // The cost goes by the resets already used in this period: the first one asks for the cost of
    // 0 and leaves resetCnt at 1.
    const Ptr<GameResourceData> cost = data->GetManuallyResetCost(used);
    shop.products = products;
    shop.resetCnt = used + 1;
    if (data->CanResetCntResetByPlan())
        shop.lastResetTime = PlanSchemaUtil::GetPeriodStart(data->resetData->manuallyResetCntResetPlan, now);
    shop.totalBuyCnt = 0;
    shop.lastTotalBuyCntChangeTime = now;
    return {AnalyticsActionType::ResetShop, {cost}};
}

// ---- draws ----

static const SpecialGotchaBonusData* BonusOf(int32_t gotchaId, int32_t count) {
    const SpecialGotchaBonusGroupData* group = GotchaRows().FindSpecialGotchaBonusGroupByGotchaId(gotchaId);
    return group && count > 0 ? FindRecord(group->bonusDatas, &SpecialGotchaBonusData::count, count).get() : nullptr;
}

Deal ShopDeals::Draw(TeamSchema& team, const GotchaData& gotcha, int32_t bonusCnt, int64_t now) {
    Deal deal{AnalyticsActionType::Gotcha, Empty, {AchievementProgressUpdater::CreateGotchaPick(gotcha.gotchaId, 1)}};
    if (const SpecialGotchaBonusData* bonus = BonusOf(gotcha.gotchaId, bonusCnt))
        deal.counts.push_back(AchievementProgressUpdater::CreateGotchaPick(bonus->gotchaId, 1));
    // A free pick leaves the deal's costs empty and is noted in the team's records instead.
    if (GotchaLastPickTimeUpdater::IsFreePickableNow(team.gotchas, gotcha.gotchaId, now))
        team.gotchas = GotchaLastPickTimeUpdater::UpdateLastFreePick(team.gotchas, gotcha.gotchaId, 1, now);
    else deal.costs = gotcha.costs;
    return deal;
}

Deal ShopDeals::DrawEvent(const GotchaData& gotcha, int32_t count) {
    return {AnalyticsActionType::EventGotcha,
            GameResourceDataUtil::GetMultipliedResources(gotcha.costs, count),
            {AchievementProgressUpdater::CreateGotchaPick(gotcha.gotchaId, count)}};
}

void ShopDeals::Wish(TeamSchema& team, int32_t gotchaId, const List<Ptr<GotchaItemPickUnitSchema>>& units) {
    const auto picks = std::make_shared<GotchaItemPickSchema>();
    picks->teamId = team._id;
    picks->gotchaId = gotchaId;
    picks->units = units;
    // A new record under its gotchaId carries the whole choice; units chosen before are not merged
    // into it.
    PutRecord(team.gotchaPicks, &GotchaItemPickSchema::gotchaId, picks);
}

// ---- the monthly shop ----

static const MonthlyShopSlotData* SlotData(int32_t slotId) {
    const Ptr<MonthlyShopData>& shop = ItemRows().monthlyShopData;
    return shop ? shop->FindSlotDataById(slotId) : nullptr;
}

void ShopDeals::BeginMonth(MonthlyShopSchema& shop, int64_t now) {
    // Empty, sold out and expired slots go first, so the loop below can rely on a product in each
    // slot left. A slot with 1 of 3 pieces is filled up to 3; one with 0 is gone until FillSlot
    // makes it anew.
    std::erase_if(shop.slots, [now](const Ptr<MonthlyShopSlotSchema>& slot) {
        return !slot->product || slot->product->stock < 1 || MonthlyShopUtil::IsExpiredSlot(slot->slotId, slot->lastResetTime, now);
    });
    for (const Ptr<MonthlyShopSlotSchema>& slot : shop.slots)
        if (const MonthlyShopSlotData* data = SlotData(slot->slotId)) slot->product->stock = data->stock;
    shop.lastRefreshTime = now;
}

Deal ShopDeals::BuyFromSlot(MonthlyShopSlotSchema& slot, int32_t costId) {
    Deal deal{AnalyticsActionType::BuyMonthlyShopProduct};
    const MonthlyShopSlotData* data = SlotData(slot.slotId);
    if (const MonthlyShopSlotSelectiveCostData* cost = data ? data->FindSelectiveCostDataByCostId(costId) : nullptr)
        deal.costs = {MonthlyShopUtil::MakeDiscountedCost(*cost, slot.GetDiscountRateByCostId(costId))};
    --slot.product->stock;
    deal.showsHeroes = true;
    return deal;
}

void ShopDeals::FillSlot(MonthlyShopSchema& shop, int32_t slotId, int32_t MonthlyShopSlotSchema::* counter,
                         const Ptr<GameResourceData>& product, const List<Ptr<Tuple2>>& discounts, int64_t now) {
    Ptr<MonthlyShopSlotSchema> slot = shop.FindSlotById(slotId);
    if (!slot) {
        slot = std::make_shared<MonthlyShopSlotSchema>();
        slot->slotId = slotId;
        shop.slots.push_back(slot);
    }
    // This has to see the old lastResetTime and to come before the counter goes up: in a new
    // period the three counts start at 0, and this filling makes its own count 1.
    if (MonthlyShopUtil::ShouldResetSlotResetCount(slotId, slot->lastResetTime, now))
        slot->resetCntByFree = slot->resetCntByAd = slot->resetCntByCost = 0;
    if (counter) ++((*slot).*counter);
    slot->lastResetTime = now;
    slot->product = product;
    slot->costDisRates = discounts;
}

}  // namespace game
