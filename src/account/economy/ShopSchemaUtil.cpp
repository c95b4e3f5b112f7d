/*
 * Works out what a shop allows, costs and adds at a given moment: which counts still hold, which
 * goods are unlocked, which event shelves are open, what pieces cost and what an event gives on
 * top. Nothing is written back: counts from a past period are read as 0, and the stored fields
 * stay as they are until a deal overwrites them. An announced event goes before the one planned in
 * the shop's data. Sums are made in 64 bits and saturated on the way back to 32.
 */
#include "account/economy/ShopSchemaUtil.h"

#include <algorithm>

#include "account/guild/GuildApi.h"
#include "core/Numbers.h"
#include "data/AdventureRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

namespace game {
namespace {

/// What was counted in an earlier period of the plan no longer counts.
int32_t CountOf(const Ptr<PlanSchema>& plan, int32_t count, int64_t lastChange, int64_t now) {
    // Compares the starts of periods, not the time gone by: with a daily plan, a count last
    // changed ten minutes before the day turns is 0 ten minutes after it.
    return PlanSchemaUtil::GetPeriodStart(plan, lastChange) < PlanSchemaUtil::GetPeriodStart(plan, now) ? 0 : count;
}

}  // namespace

// ---- records ----

Ptr<GameResourceData> ShopSchema::GetProductByProductId(int32_t productId) const {
    // The products of a shop carry their product id in `tag`.
    return FindRecord(products, &GameResourceData::tag, productId);
}
int32_t ShopSchema::CalcOpenCnt(int64_t now) const {
    const ShopData* data = RowOf::Shop(type);
    // Only shops that come at random count their openings; for others the answer is 0, whatever is
    // stored.
    const bool isRandom =
        data && data->openData && data->openData->cond && data->openData->cond->condType == int32_t(ShopOpenCondType::Random);
    return isRandom ? CountOf(data->openData->openCntResetPlan, openCnt, lastOpenTime, now) : 0;
}
int32_t ShopSchema::CalcResetCnt(int64_t now) const {
    const ShopData* data = RowOf::Shop(type);
    if (!data) return 0;
    // Without a plan for it, the count of resets never starts over by time.
    return data->CanResetCntResetByPlan() ? CountOf(data->resetData->manuallyResetCntResetPlan, resetCnt, lastResetTime, now) : resetCnt;
}
int32_t ShopSchema::CalcTotalBuyCnt(int64_t now) const {
    const ShopData* data = RowOf::Shop(type);
    return data ? data->CalcTotalBuyCount(totalBuyCnt, lastTotalBuyCntChangeTime, now) : 0;
}

Ptr<MonthlyShopSlotSchema> MonthlyShopSchema::FindSlotById(int32_t slotId) const {
    return FindRecord(slots, &MonthlyShopSlotSchema::slotId, slotId);
}
int32_t MonthlyShopSlotSchema::GetDiscountRateByCostId(int32_t costId) const {
    const Ptr<Tuple2> rate = FindRecord(costDisRates, &Tuple2::x, costId);
    // Pairs hold the cost's id in x and its rate in y. With the single pair (2, 30), cost 2 gets
    // 30 and cost 3 gets 0, no discount.
    return rate ? rate->y : 0;
}

// ---- rules ----

bool ShopData::IsUnlockedProduct(int32_t productId, const TeamSchema& team) const {
    const ShopRewardGroupData* group = FindGroupDataByProductId(productId);
    // A product that belongs to no group counts as locked, one whose group has no condition as
    // open.
    if (!group) return false;
    if (!group->unlockCond) return true;
    const ShopRewardGroupUnlockCond& cond = *group->unlockCond;
    switch (ShopRewardGroupUnlockCondType(cond.condType)) {
        case ShopRewardGroupUnlockCondType::AlwaysUnlock:
            return true;
        case ShopRewardGroupUnlockCondType::ClearAreaId:
            return team.adventure && team.adventure->IsAreaCleared(cond.areaId);
        case ShopRewardGroupUnlockCondType::HasActor:
            return team.FindOwnActorByRaceType(cond.race) != nullptr;
        case ShopRewardGroupUnlockCondType::ClearGuildRaid: {
            const auto raid = team.guild ? FindRecord(team.guild->raidStats, &GuildRaidStatSchema::type, cond.raidType) : nullptr;
            return raid && raid->successCnt > 0;
        }
        case ShopRewardGroupUnlockCondType::GuildLevel:
            // The level is worked out from the guild's experience at each call.
            return team.guild && GuildApi::GetGuildLevel(team.guild->accumExp) >= cond.level;
        case ShopRewardGroupUnlockCondType::GuildWarRank:
            // Ranks count from 1, and smaller is better: a condition of 3 lets ranks 1 to 3 pass.
            // A rank below 1 does not pass, so a guild without one is not taken for the best.
            return team.guild && team.guild->lastSeasonGuildWarRank >= 1 && team.guild->lastSeasonGuildWarRank <= cond.rank;
        default:  // ClearRaid, too
            return false;
    }
}

List<const ShopRewardGroupData*> ShopSchemaUtil::FindEventShelves(int64_t now) {
    const ShopData* shop = RowOf::Shop(int32_t(ShopType::Event));
    List<const ShopRewardGroupData*> shelves = Empty;
    // `i` is the place of the group in the data, and an id made from it stands for the whole shelf
    // in the time check. A missing shop ends the loop at once and leaves the list empty.
    for (int32_t i = 0; shop && i < int32_t(shop->groups.size()); ++i)
        if (shop->IsValidTimeRange(ShopData::MakeProductId(i, 0, 0), now)) shelves.push_back(shop->groups[size_t(i)].get());
    // The shelf that closes first comes first, which FindUrgentEventShelf relies on. Shelves that
    // end together keep the order of the data.
    std::ranges::stable_sort(shelves, {}, &ShopRewardGroupData::endTime);
    return shelves;
}
const ShopRewardGroupData* ShopSchemaUtil::FindEventShelf(int64_t now) {
    const List<const ShopRewardGroupData*> shelves = FindEventShelves(now);
    // Of several that began together max_element takes the first, which by the order of the list
    // is the one that closes soonest.
    const auto newest = std::ranges::max_element(shelves, {}, &ShopRewardGroupData::startTime);
    return newest == shelves.end() ? nullptr : *newest;
}
const ShopRewardGroupData* ShopSchemaUtil::FindUrgentEventShelf(const TeamSchema& team, int64_t now) {
    const List<const ShopRewardGroupData*> shelves = FindEventShelves(now);
    // The list is sorted by end, so the first hit is the shelf closing soonest for which the team
    // still holds money. A team with none of it gets the newest shelf.
    const auto urgent =
        std::ranges::find_if(shelves, [&team](const auto* shelf) { return team.CountItemByItemType(GetMoneyOf(*shelf)) > 0; });
    return urgent == shelves.end() ? FindEventShelf(now) : *urgent;
}
int32_t ShopSchemaUtil::GetMoneyOf(const ShopRewardGroupData& shelf) {
    // The first product of the first table speaks for the shelf: its price item is taken as the
    // money of all the goods there. -1 stands for none, also when the price is not an item.
    if (shelf.productCandidateTables.empty() || shelf.productCandidateTables[0]->products.empty()) return -1;
    const RewardGenData& product = *shelf.productCandidateTables[0]->products[0];
    return product.price && product.price->item ? product.price->item->type : -1;
}
const ShopRewardGroupData* ShopSchemaUtil::FindEventShelfFor(int32_t money) {
    const ShopData* shop = RowOf::Shop(int32_t(ShopType::Event));
    if (!shop) return nullptr;
    // Shelves that are closed now are searched, too; of several with the same money the first in
    // the data is taken.
    const auto found = std::ranges::find_if(shop->groups, [money](const auto& shelf) { return GetMoneyOf(*shelf) == money; });
    return found == shop->groups.end() ? nullptr : found->get();
}
int32_t ShopSchemaUtil::GetEventShopMoney(int64_t now) {
    const ShopRewardGroupData* shelf = FindEventShelf(now);
    return shelf ? GetMoneyOf(*shelf) : -1;
}

GameResources ShopSchemaUtil::GetPrices(const ShopData& shop, int32_t productId, int32_t stock, int32_t buyCount, int64_t timestamp,
                                        bool excludeDiscountRate) {
    const RewardGenData* product = shop.GetRewardGenDataByProductId(productId);
    if (!product) return Empty;
    // `left` is the stock before the piece in question is taken, so each piece of one purchase can
    // have its own price.
    const auto priceAt = [&](int64_t left) { return shop.GetPriceByProductId(productId, Saturated(left), timestamp, excludeDiscountRate); };
    // The row has rates for so many pieces; all after them cost the same, and there may be two thousand million.
    const int64_t rising = std::clamp<int64_t>(int64_t(stock) - product->stock + int64_t(product->stockPriceIncRate.size()), 0, buyCount);
    GameResources prices = Empty;
    for (int64_t i = 0; i < rising; ++i) prices.push_back(priceAt(stock - i));
    if (rising < buyCount)
        for (const auto& rest : GameResourceDataUtil::GetMultipliedResources({priceAt(stock - rising)}, Saturated(buyCount - rising)))
            prices.push_back(rest);
    return GameResourceDataUtil::MergeGameResources(prices);
}

bool ShopSchemaUtil::IsForShow(const GameResourceData& product) {
    return product.item && (ItemTypeUtil::IsEmoticon(product.item->type) || ItemTypeUtil::IsEmblem(product.item->type));
}
bool ShopSchemaUtil::HasForShow(const GameResourceData& product, const TeamSchema& team) {
    // IsForShow has to come first: it also makes sure that there is an item to read the type from.
    return IsForShow(product) && team.FindItemByItemType(product.item->type);
}

bool ShopSchemaUtil::IsShopOpened(const ShopSchema* shop, int64_t now) { return shop && IsShopOpened(shop->type, shop->lastOpenTime, now); }
bool ShopSchemaUtil::IsShopOpened(int32_t shopType, int64_t lastOpenTime, int64_t now) {
    const ShopData* data = RowOf::Shop(shopType);
    return data && data->IsOpened(lastOpenTime, now);
}
int64_t ShopSchemaUtil::GetClosingTime(const ShopSchema* shop) {
    const ShopData* data = shop ? RowOf::Shop(shop->type) : nullptr;
    const bool isOnTheRoad =
        data && data->openData && data->openData->cond && data->openData->cond->condType == int32_t(ShopOpenCondType::Random);
    // 0 means that the shop has no closing time of this kind, not that it closed long ago.
    return isOnTheRoad ? shop->lastOpenTime + data->openData->openTime : 0;
}
bool ShopSchemaUtil::DoesShopNeedRefresh(int32_t shopType, const ShopSchema* shop, int64_t now) {
    const ShopData* data = RowOf::Shop(shopType);
    if (!data) return false;
    // A shop without a record needs its first goods. A refresh at the very start of the period
    // counts as done, hence the strict comparison.
    return !shop || (data->CanRefreshByPlan() && shop->lastRefreshTime < PlanSchemaUtil::GetPeriodStart(data->resetData->refreshPlan, now));
}

PlanTimeRangeSchema ShopSchemaUtil::GetLastTimeRangeOfEvent(int32_t shopType, const Events& events, int64_t serverTick) {
    if (const auto event = FindRecord(events, &ShopEventSchema::shopType, shopType)) return {event->startDate, event->endDate};
    const ShopData* data = RowOf::Shop(shopType);
    // With neither an announced event nor a plan the range is a default one.
    return data && data->eventPlan ? PlanSchemaUtil::GetLastTimeRangeOfPlan(data->eventPlan.get(), serverTick) : PlanTimeRangeSchema();
}
int32_t ShopSchemaUtil::GetEventBonusRate(int32_t shopType, const Events& events) {
    if (const auto event = FindRecord(events, &ShopEventSchema::shopType, shopType)) return event->eventBonusRate;
    const ShopData* data = RowOf::Shop(shopType);
    return data && data->eventPlan ? data->eventBonusRate : 0;
}

ShopSchemaUtil::EventUse ShopSchemaUtil::HasEvent(int32_t shopType, const ShopSchema* shop, const Events& events, int32_t buyCnt,
                                                  int64_t serverTick) {
    EventUse use;
    if (!shop) return use;
    // Copied first, so that the early returns below hand back the counters as they are stored.
    use.eventBuyCnt = shop->eventBuyCnt;
    use.lastEventResetTime = shop->lastEventResetTime;
    const auto event = FindRecord(events, &ShopEventSchema::shopType, shopType);
    const ShopData* data = event ? nullptr : RowOf::Shop(shopType);
    if (!event && (!data || !data->eventPlan)) return use;

    const PlanTimeRangeSchema range = GetLastTimeRangeOfEvent(shopType, events, serverTick);
    const int32_t most = event ? event->maxEventBuyCnt : data->maxEventBuyCnt;  // 0: all
    // Pieces bought in an earlier run of the event don't use up this one.
    const int32_t used = shop->lastEventResetTime >= range.start ? shop->eventBuyCnt : 0;
    // With a limit of 5, 3 used and 4 to buy, the event covers 2 pieces. With all 5 used it covers
    // none, and the next line returns.
    use.eventApplicableCnt = most == 0 ? buyCnt : Saturated(std::min<int64_t>(buyCnt, int64_t(most) - used));
    if (use.eventApplicableCnt <= 0) return use;
    use.eventBuyCnt = used;
    // The start of the range marks the run: once stored in the shop, it lets the next call tell
    // whether the count belongs to the same run. The end itself is no longer part of the event.
    use.lastEventResetTime = range.start;
    use.hasEvent = range.start <= serverTick && serverTick < range.end;
    return use;
}

int32_t ShopSchemaUtil::GetEventBonus(const ShopSchema& shop, int32_t productId, const Events& events, int32_t buyCnt, int64_t serverTick) {
    if (shop.type != int32_t(ShopType::Gold) && shop.type != int32_t(ShopType::Energy)) return 0;
    const EventUse use = HasEvent(shop.type, &shop, events, buyCnt, serverTick);
    // The rate is in percent, and fractions are dropped for each piece before multiplying: 50
    // percent of 25 is 12, so 3 pieces give 36 and not 37.
    const int64_t ofOne = int64_t(GetEventBonusRate(shop.type, events)) * GetOriginalPointAmount(shop.type, productId) / 100;
    return use.hasEvent ? Saturated(ofOne * use.eventApplicableCnt) : 0;
}
int32_t ShopSchemaUtil::GetOriginalPointAmount(int32_t shopType, int32_t productId) {
    const ShopData* data = RowOf::Shop(shopType);
    const ShopRewardGroupData* group = data ? data->FindGroupDataByProductId(productId) : nullptr;
    const ShopProductCandidateTableData* table = group ? RowAt(group->productCandidateTables, 0) : nullptr;
    const RewardGenData* product = table ? RowAt(table->products, 0) : nullptr;
    // `productId` only chooses the group; its first product gives the amount. The part shown as a
    // bonus is taken off, so a maximum of 1200 with 200 shown as bonus yields 1000.
    return product && product->point ? Saturated(int64_t(product->point->max) - group->dispBonusAmount) : 0;
}

}  // namespace game
