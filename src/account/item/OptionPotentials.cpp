/*
 * Widens the range that the tables give for the mean of an item's options into the range for a
 * single option.
 */
#include "account/item/OptionPotentials.h"

#include <algorithm>

#include "data/BalanceManager.h"
#include "data/ItemRecords.h"

namespace game {

Tuple2 PotentialsOfOptions(const ItemSchema& item, int32_t potentialTableType) {
    const ItemBalanceData& items = ItemRows();
    Tuple2 range = items.GetPotentialRange(item.type, item.rarity, potentialTableType);
    const ItemPotentialTableData* table = items.FindPotentialTableData(potentialTableType);
    const ItemData* data = items.FindItemData(item.type);
    if (range.x == -1 || item.ops.size() < 2) return range;  // a single one is its own mean
    int32_t spread = 0;
    // Several rows can match; the largest variance counts.
    for (const auto* row : table->GetChanceDatasByKindTypeAndRarity(data->kindType, item.rarity)) spread = std::max(spread, row->variance);
    // With a range of 400 to 600 and a spread of 50, this gives 350 to 650, cut to the limits of
    // the balance data.
    return {std::max(items.itemPotentialMin, range.x - spread), std::min(items.itemPotentialMax, range.y + spread)};
}

}  // namespace game
