/*
 * Builds the lines that shops show about themselves: names, the time until something changes, the
 * period of their limits, and what goods or package steps wait for. The texts come from Localizer
 * by key, with numbers and names put into them. BuildRemaindTime does the most work: for shops
 * with a refresh plan it asks NextChange, and for shops that come at random it weighs that against
 * their closing time.
 */
#include "account/economy/ShopDescTool.h"

#include <algorithm>
#include <limits>

#include "account/economy/ShopSchemaUtil.h"
#include "account/modes/StageDescTool.h"
#include "account/progress/QuestWords.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"

namespace game {

/// What happens next to a shop that refreshes by plan, and when.
struct Change {
    // A key for Localizer, not the text itself.
    const char* words;
    int64_t time;
};

/// Other goods come only where some are drawn, or when all that there is goes with a festival. What is had once has no use for more of it:
/// there only prices change.
static Change NextChange(const ShopData& shop, int64_t now) {
    constexpr const char *Goods = "code.shopdesctool.1", *Stock = "ui.market.fullagain", *Prices = "ui.market.otherprices";
    // resetData is read unchecked: the caller comes here only after CanRefreshByPlan.
    const int64_t next = PlanSchemaUtil::GetNextTimeRangeOfPlan(shop.resetData->refreshPlan.get(), now).start;
    // The loops can flip each flag one way only. Without groups the last two stay true, but `end`
    // at 0 and `price` at its maximum then keep both early returns from being taken.
    bool isDrawn = false, goesWithFestival = true, isHadOnce = true;
    int64_t end = 0, price = std::numeric_limits<int64_t>::max();
    for (const auto& group : shop.groups) {
        isDrawn |= group->productCandidateTables.size() > 1;
        for (const auto& table : group->productCandidateTables) {
            // A table that offers more than the group takes means a draw, such as 6 products for a
            // count of 4. So do several tables in one group.
            isDrawn |= int32_t(table->products.size()) > group->count;
            for (const auto& product : table->products) isHadOnce &= product->type == int32_t(GameResourceType::Costume);
        }
        // One group without a start or an end is enough to keep the shop from going with the
        // festival.
        goesWithFestival &= group->startTime != 0 && group->endTime != 0;
        // Only groups running now count, and the one that ends last decides.
        if (group->startTime <= now && now < group->endTime) end = std::max(end, group->endTime);
        for (const int64_t time : {group->discountStartTime, group->discountEndTime})
            if (time > now) price = std::min(price, time);
    }
    if (goesWithFestival && end > 0 && end < next) return {Goods, end};
    // A refresh brings nothing to a shop of costumes alone, so its next price change is told even
    // if it comes after `next`.
    if (isHadOnce && price != std::numeric_limits<int64_t>::max()) return {Prices, price};
    return {isDrawn ? Goods : Stock, next};
}

static bool IsOnTheRoad(const ShopData& shop) {
    return shop.openData && shop.openData->cond && ShopOpenCondType(shop.openData->cond->condType) == ShopOpenCondType::Random;
}

String ShopDescTool::BuildShopName(int32_t shopType) { return Localizer::LT(Format("commonstring.word.ShopType_{0}", shopType)); }

String ShopDescTool::BuildRemaindTime(int32_t shopType, int64_t now) {
    const ShopData* shop = RowOf::Shop(shopType);
    if (!shop) return Empty;
    const auto until = [now](const char* key, int64_t time) {
        return Format(Localizer::LT(key), TimeFormatter::GetRemainTimeString(time - now));
    };
    constexpr const char* Closes = "code.shopdesctool.2";

    const PlanSchema* plan = shop->resetData ? shop->resetData->refreshPlan.get() : nullptr;
    const bool isRandom = IsOnTheRoad(*shop);
    // The account's record matters only for shops that come at random; without one there is no
    // visit to tell of.
    const Ptr<ShopSchema> own = isRandom ? Team().FindShopByShopType(shopType) : nullptr;
    if (isRandom && !own) return Empty;
    const int64_t close = ShopSchemaUtil::GetClosingTime(own.get());
    if (isRandom && close <= now) return Empty;  // he is on the road
    if (shop->CanRefreshByPlan()) {
        const Change next = NextChange(*shop, now);
        // Whichever comes first is told; at the same moment the closing wins.
        return isRandom && close <= next.time ? until(Closes, close) : until(next.words, next.time);
    }
    if (isRandom) return until(Closes, close);
    return plan ? until(Closes, plan->endDate) : String(Empty);
}

String ShopDescTool::BuildChoiceName(int32_t shopType, int32_t productId) {
    const ShopData* shop = RowOf::Shop(shopType);
    const ShopRewardGroupData* group = shop ? shop->FindGroupDataByProductId(productId) : nullptr;
    return group && group->canSelectEquipOps ? Localizer::LT(Format("ShopRewardGroupName_{0}", group->groupKey)) : String(Empty);
}

String ShopDescTool::BuildPeriod(const PlanSchema* plan) {
    const char* period = "ever";
    // No plan is treated like one that does not repeat: both keep "ever".
    switch (plan ? PlanRepeatType(plan->repeatType) : PlanRepeatType::None) {
        case PlanRepeatType::Hourly:
            period = "hour";
            break;
        case PlanRepeatType::Daily:
            period = "day";
            break;
        case PlanRepeatType::Weekly:
            period = "week";
            break;
        case PlanRepeatType::Monthly:
            period = "month";
            break;
        case PlanRepeatType::None:
            break;
    }
    return Localizer::LT(Format("ui.market.period.{0}", period));
}
String ShopDescTool::BuildPeriod(int32_t shopType) {
    const ShopData* shop = RowOf::Shop(shopType);
    // Without a refresh plan, goods of a shop that comes at random are counted by the visit; with
    // one, the plan's period is named even there.
    if (shop && !shop->CanRefreshByPlan() && IsOnTheRoad(*shop)) return Localizer::LT("ui.market.period.visit");
    return BuildPeriod(shop && shop->resetData ? shop->resetData->refreshPlan.get() : nullptr);
}

String ShopDescTool::BuildUnlockCondDesc(const ShopRewardGroupUnlockCond& cond) {
    switch (ShopRewardGroupUnlockCondType(cond.condType)) {
        case ShopRewardGroupUnlockCondType::ClearAreaId:
            return Format(Localizer::LT("code.uibuyshopproductcmd.2"), StageDescTool::BuildWorldAreaName(cond.areaId));
        case ShopRewardGroupUnlockCondType::HasActor:
            return Localizer::LT("code.shopdesctool.3");
        case ShopRewardGroupUnlockCondType::GuildLevel:
            return Format(Localizer::LT("code.shopdesctool.5"), cond.level);
        case ShopRewardGroupUnlockCondType::GuildWarRank:
            return Format(Localizer::LT("code.shopdesctool.6"), cond.rank);
        // AlwaysUnlock and ClearGuildRaid land here, too, and get no words.
        default:
            return Empty;
    }
}

String CashShopDescTool::BuildGrowRewardCondDesc(const String& productId, int32_t rewardIdx) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const CashShopProductData* product = items ? items->FindCashShopProductData(productId.View()) : nullptr;
    const Ptr<CashShopGrowRewardData>* step = product ? product->growRewards.At(rewardIdx) : nullptr;
    // `step` points to a stored pointer, so both are checked: there may be no such step, or its
    // entry may be null.
    if (!step || !*step) return Empty;
    // Steps count from 0 in the data and from 1 in the text: index 2 reads as 3.
    String text = Format(Localizer::LT("code.cashshopdesctool.1"), rewardIdx + 1);
    const Ptr<CashShopGrowRewardCondData>& cond = (*step)->condData;
    if (!cond) return text;
    // At most one of the two conditions applies; another kind leaves just the number of the step.
    if (CashShopGrowRewardCondType(cond->condType) == CashShopGrowRewardCondType::TeamLevel)
        text += Format(Localizer::LT("code.cashshopdesctool.2"), cond->var1);
    if (CashShopGrowRewardCondType(cond->condType) == CashShopGrowRewardCondType::WorldPointClear)
        text += Format(Localizer::LT("code.cashshopdesctool.3"), QuestWords::OfPoint(cond->var1, cond->var2).heading);
    return text;
}

}  // namespace game
