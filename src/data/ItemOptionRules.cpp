/*
 * Works out option counts, strength weights and potential for items. Counts come from the enchant
 * row of a rarity and type, step weights from lists addressed by position, and potential from a
 * chance table filtered by kind and rarity. The level and rank rules walk their lists once from
 * the front and stop early, so they rely on ascending rows.
 */
#include <cmath>

#include "core/Numbers.h"
#include "data/ForgeRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Rows.h"

// How many options an item has and how strong they can be.

namespace game {

int32_t ItemBalanceData::GetBuffOpCount(int32_t itemType, int32_t rarity) const {
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    if (!row) return 0;
    int32_t count = row->initialNumBuffOp;
    // Each comparison adds 0 or 1. An initial 2 with extra levels 3, 6, 9 and 12 and a highest
    // level of 9 gives 5.
    for (const int32_t level : itemExtraBuffOpCountAtLevels) count += level <= row->enchantMaxLevel;
    return count;
}
int32_t ItemBalanceData::FindHeroBonusBuffOpCount(int32_t itemType, int32_t rarity) const {
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    return row ? row->initialNumHeroBuffOp : 0;
}
int32_t ItemBalanceData::FindElStoneBonusBuffOpCount(int32_t itemType, int32_t rarity) const {
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    return row ? row->initialNumElStoneBuffOp : 0;
}

const ItemBuffStepData* ItemBalanceData::FindBuffStepData(int32_t stepType) const { return RowAt(itemBuffStepDatas, stepType); }
const ItemRarityStepData* ItemBalanceData::FindRarityStepData(int32_t itemType, int32_t stepType) const {
    if (ItemTypeUtil::IsPet(itemType)) return RowAt(petItemRarityStepDatas, stepType);
    const ItemData* data = FindItemData(itemType);
    // A type without a template uses the ordinary list. Pets were dealt with before, so an
    // exclusive bonus on a pet doesn't change its list.
    return RowAt(data && data->exclusiveBonusType != 0 ? exclusiveItemRarityStepDatas : itemRarityStepDatas, stepType);
}

float ItemBalanceData::GetTotalAbilityWeightByLevel(int32_t level) const {
    float sum = 0;
    int64_t lower = 1;
    for (const Ptr<ItemLevelStepData>& row : itemLevelStepDatas) {
        if (lower >= level) break;
        if (!row) continue;
        // Each row weighs the levels between the previous cap and its own. With caps 10 and 20,
        // weights 1 and 0.5 and level 15, the sum is 9 * 1 + 5 * 0.5 = 11.5. Levels beyond the
        // last cap add nothing, and a cap below the previous one would subtract.
        sum += float(std::min(level - lower, row->levelCap - lower)) * row->weight;
        lower = row->levelCap;
    }
    return sum;
}

const ItemPotentialTableData* ItemBalanceData::FindPotentialTableData(int32_t potentialTableType) const {
    return FindRow(itemPotentialTableDatas, &ItemPotentialTableData::type, potentialTableType);
}

// Keeps the order of the table and leaves out null rows. The list is new, but its pointers lead to
// rows that the table owns.
List<const ItemPotentialTableChanceData*> ItemPotentialTableData::GetChanceDatasByKindTypeAndRarity(int32_t kindType,
                                                                                                    int32_t rarity) const {
    List<const ItemPotentialTableChanceData*> found = Empty;
    for (const auto& row : chanceDatas)
        if (row && row->kindType == kindType && row->rarity == rarity) found.push_back(row.get());
    return found;
}

Tuple2 ItemBalanceData::GetPotentialRange(int32_t itemType, int32_t itemRarity, int32_t potentialTableType) const {
    Tuple2 result{-1, -1};
    const ItemPotentialTableData* table = FindPotentialTableData(potentialTableType);
    const ItemData* data = FindItemData(itemType);
    if (!table || !data) return result;
    for (const ItemPotentialTableChanceData* row : table->GetChanceDatasByKindTypeAndRarity(data->kindType, itemRarity)) {
        if (!row->range) continue;
        // Each row is cut to the global limits before it widens the result. With limits 100 and
        // 900, the rows 50 to 300 and 400 to 950 give 100 to 900, including the gap between them.
        const int32_t low = std::max(itemPotentialMin, row->range->x), high = std::min(itemPotentialMax, row->range->y);
        // -1 marks an end not set yet.
        if (result.x == -1 || low < result.x) result.x = low;
        if (result.y == -1 || high > result.y) result.y = high;
    }
    return result;
}

int32_t ItemBalanceData::CalcItemBuffOpPotentialRank(float rate) const {
    const int32_t percent = exact::ToInt(std::round(double(rate * 100) * 10) / 10);  // to one decimal, then cut: 0.9996 is 100
    int32_t rank = 0;
    for (const Ptr<ItemBuffOpPotentialRankData>& row : itemBuffOpPotentialRankDatas) {
        if (!row) continue;
        rank = row->rank;
        // Stops at the first row whose rate lies above the percentage and keeps that row's rank.
        // With ranks 1, 2 and 3 at rates 50, 80 and 100, 60 percent gives 2 and 80 percent gives
        // 3. At 100 no row stops the loop, so the last rank stays.
        if (row->rate > percent) break;
    }
    return rank;
}

}  // namespace game
