/*
 * Answers whether a shop is open, is due for a refresh or has an event, by joining the shop's
 * saved state with its registered data. A record in `events` goes before the event plan in the
 * data, and every event question keeps to that order. Nothing is written to the shop: HasEvent
 * returns the counters as they would be after the event is applied, for the caller to store.
 */
#include "economy/ShopSchemaUtil.h"

#include "core/Numbers.h"
#include "core/PlanSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"

namespace game {
namespace {

const ShopData* FindData(int32_t shopType) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    return items ? items->FindShopData(shopType) : nullptr;
}

}  // namespace

bool ShopSchemaUtil::IsShopOpened(const ShopSchema* shop, int64_t now) { return shop && IsShopOpened(shop->type, shop->lastOpenTime, now); }
bool ShopSchemaUtil::IsShopOpened(int32_t shopType, int64_t lastOpenTime, int64_t now) {
    const ShopData* data = FindData(shopType);
    return data && data->IsOpened(lastOpenTime, now);
}
bool ShopSchemaUtil::DoesShopNeedRefresh(int32_t shopType, const ShopSchema* shop, int64_t now) {
    const ShopData* data = FindData(shopType);
    if (!data) return false;
    // A shop without saved state is due at once. Otherwise its last refresh must lie before the
    // start of the current period; one made exactly at the start counts as done.
    return !shop || (data->CanRefreshByPlan() && shop->lastRefreshTime < PlanSchemaUtil::GetPeriodStart(data->resetData->refreshPlan, now));
}

PlanTimeRangeSchema ShopSchemaUtil::GetLastTimeRangeOfEvent(int32_t shopType, const Events& events, int64_t serverTick) {
    if (const auto event = FindRecord(events, &ShopEventSchema::shopType, shopType)) return {event->startDate, event->endDate};
    const ShopData* data = FindData(shopType);
    return data && data->eventPlan ? PlanSchemaUtil::GetLastTimeRangeOfPlan(data->eventPlan.get(), serverTick) : PlanTimeRangeSchema();
}
int32_t ShopSchemaUtil::GetEventBonusRate(int32_t shopType, const Events& events) {
    if (const auto event = FindRecord(events, &ShopEventSchema::shopType, shopType)) return event->eventBonusRate;
    const ShopData* data = FindData(shopType);
    return data && data->eventPlan ? data->eventBonusRate : 0;
}

ShopSchemaUtil::EventUse ShopSchemaUtil::HasEvent(int32_t shopType, const ShopSchema* shop, const Events& events, int32_t buyCnt,
                                                  int64_t serverTick) {
    EventUse use;
    if (!shop) return use;
    use.eventBuyCnt = shop->eventBuyCnt;
    use.lastEventResetTime = shop->lastEventResetTime;
    const auto event = FindRecord(events, &ShopEventSchema::shopType, shopType);
    const ShopData* data = event ? nullptr : FindData(shopType);
    if (!event && (!data || !data->eventPlan)) return use;

    const PlanTimeRangeSchema range = GetLastTimeRangeOfEvent(shopType, events, serverTick);
    const int32_t most = event ? event->maxEventBuyCnt : data->maxEventBuyCnt;  // 0: all
    // A reset before this event's start means that the stored count belongs to an earlier event,
    // so counting begins again at 0.
    const int32_t used = shop->lastEventResetTime >= range.start ? shop->eventBuyCnt : 0;
    // With a limit of 5, 3 used and 4 wanted, min(4, 5 - 3) leaves 2. The difference is taken in
    // 64 bits so that it can't overflow.
    use.eventApplicableCnt = most == 0 ? buyCnt : Saturated(std::min<int64_t>(buyCnt, int64_t(most) - used));
    // Returning here keeps the shop's own count and reset time in the result; they are replaced
    // only when something can still be bought.
    if (use.eventApplicableCnt <= 0) return use;
    use.eventBuyCnt = used;
    use.lastEventResetTime = range.start;
    // The end is exclusive. The applicable count is filled in outside the range too, so it has to
    // be read together with `hasEvent`.
    use.hasEvent = range.start <= serverTick && serverTick < range.end;
    return use;
}

int32_t ShopSchemaUtil::GetOriginalPointAmount(int32_t shopType, int32_t productId) {
    const ShopData* data = FindData(shopType);
    const ShopRewardGroupData* group = data ? data->FindGroupDataByProductId(productId) : nullptr;
    const ShopProductCandidateTableData* table = group ? RowAt(group->productCandidateTables, 0) : nullptr;
    const RewardGenData* product = table ? RowAt(table->products, 0) : nullptr;
    // A maximum of 1200 with a `dispBonusAmount` of 200 gives 1000. Only the first product of the
    // group's first table is looked at, and a missing link anywhere gives 0.
    return product && product->point ? Saturated(int64_t(product->point->max) - group->dispBonusAmount) : 0;
}

}  // namespace game
