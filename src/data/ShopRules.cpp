/*
 * Answers what a shop row means at a given moment: whether it is open, which product an id stands
 * for, what it costs and which monthly table applies. Product questions go through
 * FindGroupDataByProductId, which splits the id and gives null for ids that lead nowhere, so the
 * callers only test for null. Counts and times come in as arguments, and nothing here writes to
 * the rows. Periods include their start and leave out their end, so neighbouring ones do not
 * overlap. The Create functions build rows with the very defaults these checks rely on.
 */
#include "core/Numbers.h"
#include "data/PlanRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/ShopRecords.h"
#include "engine/record/Copy.h"

// When shops are open, what they sell and for how much. The server asks the same rules before it sells.

namespace game {

// ---- the shop ----

bool ShopData::IsOpened(int64_t lastOpenTime, int64_t now) const {
    // Without a refresh plan there are no dates to check, and the shop counts as closed.
    const PlanSchema* plan = resetData ? resetData->refreshPlan.get() : nullptr;
    if (!plan || now < plan->startDate || now >= plan->endDate || !openData) return false;
    // The last moment is included: opened at 1000 with an openTime of 600, the shop is open up to
    // and including 1600.
    return !openData->cond || openData->cond->condType == int32_t(ShopOpenCondType::Always) || now <= lastOpenTime + openData->openTime;
}
bool ShopData::CanRefreshByPlan() const {
    return resetData && resetData->refreshPlan && resetData->refreshPlan->repeatType != int32_t(PlanRepeatType::None);
}
int32_t ShopData::CalcTotalBuyCount(int32_t count, int64_t lastChange, int64_t now) const {
    if (maxTotalBuyCnt == -1) return 0;
    // Compares the starts of the two periods, so a purchase just before a reset is dropped right
    // after it, while one early in the same period still counts.
    const bool isOver = totalBuyCntResetPlan && PlanSchemaUtil::GetPeriodStart(totalBuyCntResetPlan, lastChange) <
                                                    PlanSchemaUtil::GetPeriodStart(totalBuyCntResetPlan, now);
    return isOver ? 0 : count;
}

bool ShopData::CanResetManually() const { return resetData && !resetData->manuallyResetCosts.empty(); }
bool ShopData::CanResetCntResetByPlan() const { return resetData && resetData->manuallyResetCntResetPlan; }
Ptr<GameResourceData> ShopData::GetManuallyResetCost(int32_t resetCnt) const {
    if (!resetData) return nullptr;
    // ValueNear clamps the index: with three costs, resetCnt 5 gives the third, and an empty list
    // gives null. The cost is the table's own object and not a copy, so callers must not change
    // it.
    return ValueNear(resetData->manuallyResetCosts, resetData->manuallyResetCnt == -1 ? 0 : resetCnt);
}

// ---- its goods ----

const ShopRewardGroupData* ShopData::FindGroupDataByProductId(int32_t productId) const {
    return productId < 0 ? nullptr : RowAt(groups, GetGroupIdx(productId));
}
const RewardGenData* ShopData::GetRewardGenDataByProductId(int32_t productId) const {
    const ShopRewardGroupData* group = FindGroupDataByProductId(productId);
    // Each step is null outside its table, so an outdated id ends in null at whichever level no
    // longer exists.
    const ShopProductCandidateTableData* table = group ? RowAt(group->productCandidateTables, GetTableIdx(productId)) : nullptr;
    return table ? RowAt(table->products, GetProductIdx(productId)) : nullptr;
}
int32_t ShopData::FindShopRewardGroupIdx(std::string_view groupKey) const {
    for (size_t i = 0; i < groups.size(); ++i)
        if (groups[i] && groups[i]->groupKey == groupKey) return int32_t(i);
    return -1;
}
const ShopRewardGroupData* ShopData::FindShopRewardGroupData(std::string_view groupKey) const {
    // An unknown key arrives as -1, for which RowAt gives null.
    return RowAt(groups, FindShopRewardGroupIdx(groupKey));
}

// Takes the listed price, raises it by the pieces already sold, then takes off the discount. The
// order matters for rounding.
Ptr<GameResourceData> ShopData::GetPriceByProductId(int32_t productId, int32_t remainedStock, int64_t timestamp,
                                                    bool excludeDiscountRate) const {
    const RewardGenData* product = GetRewardGenDataByProductId(productId);
    if (!product || !product->price) return nullptr;
    // The amount is written into this object below, so it has to be a copy, or the table's own
    // price would change with each question.
    const Ptr<GameResourceData> price = Clone(product->price);
    int64_t amount = price->point;
    // The first piece costs the listed price; rates apply from the second on. With a stock of 5
    // and 3 left the index is 5 - 3 - 1 = 1, so the second rate counts: at 150, a price of 1050
    // becomes 1575. Past the end of the list the last rate holds.
    if (remainedStock < product->stock && !product->stockPriceIncRate.empty()) {
        amount = amount * ValueNear(product->stockPriceIncRate, int64_t(product->stock) - remainedStock - 1) / 100;
        // Gold prices go down to full hundreds, 1575 to 1500. This comes before the discount, so a
        // discounted price need not be round.
        if (price->type == int32_t(GameResourceType::Gold)) amount = amount / 100 * 100;
    }
    // The group is not null here, since IsValidDiscountTimeRange has found it. 1500 at a rate of
    // 20 gives (150000 - 30000) / 100 = 1200.
    if (!excludeDiscountRate && IsValidDiscountTimeRange(productId, timestamp))
        amount = (amount * 100 - amount * FindGroupDataByProductId(productId)->discountRate) / 100;
    price->point = Saturated(amount);
    return price;
}

// A 0 at either end lifts both limits, so a range needs both times to have an effect.
static bool IsWithin(int64_t start, int64_t end, int64_t time) { return start == 0 || end == 0 || (start <= time && time < end); }
bool ShopData::IsValidTimeRange(int32_t productId, int64_t timestamp) const {
    const ShopRewardGroupData* group = FindGroupDataByProductId(productId);
    return group && IsWithin(group->startTime, group->endTime, timestamp);
}
bool ShopData::IsValidDiscountTimeRange(int32_t productId, int64_t timestamp) const {
    const ShopRewardGroupData* group = FindGroupDataByProductId(productId);
    return group && group->discountRate >= 1 && IsWithin(group->discountStartTime, group->discountEndTime, timestamp);
}
bool ShopData::CanSelectEquipOps(int32_t productId) const {
    const ShopRewardGroupData* group = FindGroupDataByProductId(productId);
    return group && group->canSelectEquipOps;
}

// ---- rows for the kinds of shops ----

Ptr<ShopOpenData> ShopOpenData::CreateNormalShopOpenData() {
    const auto data = std::make_shared<ShopOpenData>();
    // A new condition has condType 0, which is Always.
    data->cond = std::make_shared<ShopOpenCond>();  // always
    return data;
}
Ptr<ShopOpenData> ShopOpenData::CreateWandererShopOpenData(int32_t chance, int64_t openTime, int32_t openCnt,
                                                           const Ptr<PlanSchema>& openCntResetPlan) {
    // Starts from the normal data to have a condition in place, then turns it into a random one.
    const Ptr<ShopOpenData> data = CreateNormalShopOpenData();
    data->cond->condType = int32_t(ShopOpenCondType::Random);
    data->cond->chance = chance;
    data->openTime = openTime;
    data->openCnt = openCnt;
    data->openCntResetPlan = openCntResetPlan;
    return data;
}

Ptr<ShopResetData> ShopResetData::CreateNormalShopResetData(const Ptr<PlanSchema>& refreshPlan, const Ptr<GameResourceData>& resetCost) {
    // The -1 makes the single cost hold for every reset, and the null plan means the number of
    // resets is not reset by plan. A null cost becomes an empty list, since a list holding null
    // would make CanResetManually true.
    return CreateInnShopResetData(refreshPlan, -1, nullptr, resetCost ? List<Ptr<GameResourceData>>{resetCost} : Empty);
}
Ptr<ShopResetData> ShopResetData::CreateInnShopResetData(const Ptr<PlanSchema>& refreshPlan, int32_t resetCnt,
                                                         const Ptr<PlanSchema>& resetCntResetPlan,
                                                         const List<Ptr<GameResourceData>>& resetCosts) {
    const auto data = std::make_shared<ShopResetData>();
    data->refreshPlan = refreshPlan;
    data->manuallyResetCosts = resetCosts;
    data->manuallyResetCnt = resetCnt;
    data->manuallyResetCntResetPlan = resetCntResetPlan;
    return data;
}

List<Ptr<ShopForceOpenCond>> ShopForceOpenCond::CreateCompleteQuestConds(const List<String>& questNames) {
    List<Ptr<ShopForceOpenCond>> conds = Empty;
    for (const String& name : questNames) {
        conds.push_back(std::make_shared<ShopForceOpenCond>());
        conds.back()->questName = name;
    }
    return conds;
}

// ---- the monthly shop ----

const MonthlyShopSlotData* MonthlyShopData::FindSlotDataById(int32_t slotId) const { return RowAt(slotDatas, slotId); }
const MonthlyShopSlotSelectiveCostData* MonthlyShopSlotData::FindSelectiveCostDataByCostId(int32_t costId) const {
    return RowAt(selectiveCosts, costId);
}
const MonthlyShopSlotRewardTableData* MonthlyShopSlotData::FindRewardTableByTick(int64_t now) const {
    for (const auto& table : rewardTables) {
        if (!table) continue;
        // A plan may repeat, so its latest range as of now is the one to test.
        const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(table->plan.get(), now);
        if (range.start <= now && now < range.end) return table.get();
    }
    // May be null if the shop's slot has no tables.
    return rewardTables.empty() ? nullptr : rewardTables.back().get();
}

// ---- offers ----

const PromoData* PromoBalanceData::FindPromoDataById(int32_t id) const { return FindRow(promoDatas, &PromoData::id, id); }
List<const PromoData*> PromoBalanceData::GetPromoDatasByType(int32_t promoType) const {
    List<const PromoData*> found = Empty;
    for (const Ptr<PromoData>& row : promoDatas)
        if (row->promoType == promoType) found.push_back(row.get());
    return found;
}

}  // namespace game
