#include "account/economy/ShopDescTool.h"

#include <algorithm>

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

/// When a shop has other goods: with its next refresh, or before, when all that it has goes with a festival.
static int64_t NextGoods(const ShopData& shop, int64_t now) {
    const int64_t next = PlanSchemaUtil::GetNextTimeRangeOfPlan(shop.resetData->refreshPlan.get(), now).start;
    int64_t end = 0;
    for (const auto& group : shop.groups) {
        if (group->startTime == 0 || group->endTime == 0) return next;
        if (group->startTime <= now && now < group->endTime) end = std::max(end, group->endTime);
    }
    return end > 0 ? std::min(next, end) : next;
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
    constexpr const char *Changes = "code.shopdesctool.1", *Closes = "code.shopdesctool.2";

    const PlanSchema* plan = shop->resetData ? shop->resetData->refreshPlan.get() : nullptr;
    const bool isRandom = IsOnTheRoad(*shop);
    const Ptr<ShopSchema> own = isRandom ? Session::Instance().Team().FindShopByShopType(shopType) : nullptr;
    if (isRandom && !own) return Empty;
    const int64_t close = own ? own->lastOpenTime + shop->openData->openTime : 0;
    if (isRandom && close <= now) return Empty;  // he is on the road
    if (shop->CanRefreshByPlan()) {
        const int64_t next = NextGoods(*shop, now);
        return isRandom && close <= next ? until(Closes, close) : until(Changes, next);
    }
    if (isRandom) return until(Closes, close);
    return plan ? until(Closes, plan->endDate) : String(Empty);
}

String ShopDescTool::BuildPeriod(int32_t shopType) {
    const ShopData* shop = RowOf::Shop(shopType);
    const char* period = "ever";
    if (shop && shop->CanRefreshByPlan()) switch (PlanRepeatType(shop->resetData->refreshPlan->repeatType)) {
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
            default:
                break;
        }
    else if (shop && IsOnTheRoad(*shop)) period = "visit";
    return Localizer::LT(Format("ui.market.period.{0}", period));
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
        default:
            return Empty;
    }
}

String CashShopDescTool::BuildGrowRewardCondDesc(const String& productId, int32_t rewardIdx) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const CashShopProductData* product = items ? items->FindCashShopProductData(productId.View()) : nullptr;
    const Ptr<CashShopGrowRewardData>* step = product ? product->growRewards.At(rewardIdx) : nullptr;
    if (!step || !*step) return Empty;
    String text = Format(Localizer::LT("code.cashshopdesctool.1"), rewardIdx + 1);
    const Ptr<CashShopGrowRewardCondData>& cond = (*step)->condData;
    if (!cond) return text;
    if (CashShopGrowRewardCondType(cond->condType) == CashShopGrowRewardCondType::TeamLevel)
        text += Format(Localizer::LT("code.cashshopdesctool.2"), cond->var1);
    if (CashShopGrowRewardCondType(cond->condType) == CashShopGrowRewardCondType::WorldPointClear)
        text += Format(Localizer::LT("code.cashshopdesctool.3"), QuestWords::OfPoint(cond->var1, cond->var2).heading);
    return text;
}

}  // namespace game
