/*
 * Answers when the monthly shop and its slots may be renewed, and draws what they offer. The
 * checks compare plan periods of two times and change nothing; storing counts and times is up to
 * the caller. The draws go through Pick, which wraps GotchaSelector for rows that carry their own
 * weight. ShopData::RandomProducts serves other shops and draws goods without repeating one.
 */
#include "account/economy/MonthlyShopUtil.h"

#include <algorithm>

#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"
#include "engine/record/Copy.h"

namespace game {

using Util = MonthlyShopUtil;

namespace {

const MonthlyShopData* Shop() {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    return items ? items->monthlyShopData.get() : nullptr;
}
const MonthlyShopSlotData* Slot(int32_t slotId) { return Shop() ? Shop()->FindSlotDataById(slotId) : nullptr; }

bool AreInOnePeriod(const Ptr<PlanSchema>& plan, int64_t a, int64_t b) {
    return PlanSchemaUtil::GetPeriodStart(plan, a) == PlanSchemaUtil::GetPeriodStart(plan, b);
}
// The member pointer chooses which of the slot's limits applies. Used counts from an earlier
// period are taken as 0: 3 used of 3 refuses within the period and allows once the next has begun.
// An unknown slot can't be reset.
bool CanReset(int32_t slotId, int32_t MonthlyShopSlotData::* most, int32_t used, int64_t lastResetTime, int64_t now) {
    const MonthlyShopSlotData* slot = Slot(slotId);
    return slot && (AreInOnePeriod(slot->resetCountResetPlan, lastResetTime, now) ? used : 0) < slot->*most;
}

// Null rows get weight 0 to keep indexes aligned with rows. Null comes back when no row has
// weight, though the generator has still moved on by one number.
template <class Row>
const Row* Pick(MersenneTwister& random, const List<Ptr<Row>>& rows, int32_t Row::* weight) {
    List<int32_t> chances = Empty;
    for (const auto& row : rows) chances.push_back(row ? std::max(0, (*row).*weight) : 0);
    const int32_t index = GotchaSelector::SelectIndex(random, chances);
    return index >= 0 && chances[size_t(index)] > 0 ? rows[size_t(index)].get() : nullptr;
}

}  // namespace

// Without shop data there is nothing to refresh, so the answer is false.
bool Util::ShouldRefresh(int64_t lastRefreshTime, int64_t now) {
    return Shop() && !AreInOnePeriod(Shop()->monthlyPlan, lastRefreshTime, now);
}
bool Util::CanResetSlotByFree(int32_t slotId, int32_t used, int64_t lastResetTime, int64_t now) {
    return CanReset(slotId, &MonthlyShopSlotData::maxResetCountByFree, used, lastResetTime, now);
}
bool Util::CanResetSlotByAd(int32_t slotId, int32_t used, int64_t lastResetTime, int64_t now) {
    return CanReset(slotId, &MonthlyShopSlotData::maxResetCountByAd, used, lastResetTime, now);
}
bool Util::CanResetSlotByCost(int32_t slotId, int32_t used, int64_t lastResetTime, int64_t now) {
    return CanReset(slotId, &MonthlyShopSlotData::maxResetCountByCost, used, lastResetTime, now);
}
bool Util::ShouldResetSlotResetCount(int32_t slotId, int64_t lastResetTime, int64_t now) {
    const MonthlyShopSlotData* slot = Slot(slotId);
    return slot && !AreInOnePeriod(slot->resetCountResetPlan, lastResetTime, now);
}
bool Util::IsExpiredSlot(int32_t slotId, int64_t lastResetTime, int64_t now) {
    const MonthlyShopSlotData* slot = Slot(slotId);
    // An unknown slot counts as expired, and a known one expires at the very tick its time is up.
    return !slot || now >= lastResetTime + slot->expireTime;
}

Ptr<GameResourceData> Util::MakeDiscountedCost(const MonthlyShopSlotSelectiveCostData& data, int32_t rate) {
    const Ptr<GameResourceData> cost = Clone(data.cost);
    const float left = float(100 - rate) / 100.0f;  // both sides charge what single precision gives: 16 % off 300 is 251
    // A rate above 100 makes the factor negative; the price then stops at 0.
    if (cost) cost->point = std::max(0, exact::ToInt(left * float(cost->point)));
    return cost;
}

// Table by time, then group, then candidate, then the product itself; a step that finds nothing
// makes the result null. The stock comes from the slot, not from the candidate.
Ptr<GameResourceData> Util::GenerateRandomProduct(const MonthlyShopSlotData& slot, int64_t now, MersenneTwister& random) {
    const MonthlyShopSlotRewardTableData* table = slot.FindRewardTableByTick(now);
    const auto* group = table ? Pick(random, table->rewardGroups, &MonthlyShopSlotRewardGroupData::chance) : nullptr;
    const RewardGenData* candidate = group ? Pick(random, group->rewardCandidates, &RewardGenData::chance) : nullptr;
    const Ptr<GameResourceData> product = candidate ? RewardMaker::MakeGameResource(*candidate, {}, random) : nullptr;
    if (product) product->stock = slot.stock;
    return product;
}
List<Ptr<Tuple2>> Util::GenerateRandomCostDisRates(const MonthlyShopSlotData& slot, MersenneTwister& random) {
    List<Ptr<Tuple2>> rates = Empty;
    for (size_t i = 0; i < slot.selectiveCosts.size(); ++i)
        if (const Tuple2* picked = slot.selectiveCosts[i] ? Pick(random, slot.selectiveCosts[i]->discountChances, &Tuple2::x) : nullptr)
            rates.push_back(std::make_shared<Tuple2>(Tuple2{int32_t(i), picked->y}));
    return rates;
}

// ---- other shops ----

List<Ptr<GameResourceData>> ShopData::RandomProducts(MersenneTwister& random) const {
    List<Ptr<GameResourceData>> goods = Empty;
    for (size_t g = 0; g < groups.size(); ++g) {
        if (!groups[g]) continue;
        const auto& tables = groups[g]->productCandidateTables;
        List<int32_t> chances = Empty;
        List<List<int32_t>> left = Empty;  // 1 for each product that isn't taken
        size_t total = 0;
        for (const auto& table : tables) {
            const size_t count = table ? table->products.size() : 0;
            chances.push_back(count > 0 ? std::max(0, table->chance) : 0);
            left.push_back(List<int32_t>(std::vector<int32_t>(count, 1)));
            total += count;
        }
        const auto any = [](const List<int32_t>& weights) {
            return std::any_of(weights.begin(), weights.end(), [](int32_t w) { return w > 0; });
        };
        // No more draws than products: tables of 2 and 3 products with a count of 10 give 5 turns.
        for (int64_t i = 0; i < std::min<int64_t>(groups[g]->count, int64_t(total)); ++i) {
            // Running out of weight ends the whole method with an empty list, not just this group.
            if (!any(chances)) return Empty;
            const size_t t = size_t(GotchaSelector::SelectIndex(random, chances));
            const size_t p = size_t(GotchaSelector::SelectIndex(random, left[t]));
            left[t][p] = 0;
            // A table whose last product is taken loses its weight, so it isn't chosen again and
            // the draw within a table always finds a product.
            if (!any(left[t])) chances[t] = 0;
            const auto& gen = tables[t]->products[p];
            const Ptr<GameResourceData> product = gen ? RewardMaker::MakeGameResource(*gen, {}, random) : nullptr;
            if (!product) continue;
            // The id is built from the places of group, table and product, so reordering the data
            // changes what an id refers to.
            product->tag = MakeProductId(int32_t(g), int32_t(t), int32_t(p));
            product->stock = gen->stock;
            goods.push_back(product);
        }
    }
    return goods;
}

}  // namespace game
