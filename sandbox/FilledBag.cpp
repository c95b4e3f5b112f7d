/*
 * Builds a bag from the item rows: a stack of each stackable type, then the wanted number of
 * equipment pieces, dealt in rounds over all pairs of kind and rarity. A fixed seed and sorted
 * lists make the choice of types and levels repeatable; only the ids are new.
 */
#include "sandbox/FilledBag.h"

#include <algorithm>
#include <map>

#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"

namespace game {

List<Ptr<ItemSchema>> MakeFilledBag(int pieces, const String& teamId) {
    constexpr int32_t PiecesInStack = 500;
    const ItemBalanceData& rules = ItemRows();
    List<Ptr<ItemSchema>> bag = Empty;
    const auto put = [&](const Ptr<ItemSchema>& item) {
        if (!item) return;
        item->_id = Global::CreateObjectId();
        item->teamId = teamId;
        bag.push_back(item);
    };

    // A type with rarities 1 to 3 stands in three of these lists. The map is ordered, so each
    // round visits the pairs in the same order.
    std::map<std::pair<int32_t, int32_t>, std::vector<int32_t>> equipment;  // types, by kind and rarity
    for (const auto& [type, data] : rules.itemDataMap) {
        if (ItemTypeUtil::IsStackable(type))
            put(ItemSchemaUtil::CreateMaterial(type, std::min(PiecesInStack, rules.GetMaxStackableCnt(type))));
        if (!ItemTypeUtil::IsEquipment(type)) continue;
        for (int32_t rarity = data->minRarity; rarity <= data->maxRarity; ++rarity) equipment[{data->kindType, rarity}].push_back(type);
    }
    // Without this the loop below would not end: with no pairs to visit, nothing counts the pieces
    // down.
    if (equipment.empty()) return bag;
    for (auto& [kind, types] : equipment) std::ranges::sort(types);
    MersenneTwister random(1);  // the same for everybody: what was seen once can be seen again
    constexpr size_t Twins = 2;
    for (size_t round = 0; pieces > 0; ++round)
        for (const auto& [kind, types] : equipment) {
            if (pieces-- <= 0) break;
            // Each type serves two rounds: rounds 0 and 1 take the first, 2 and 3 the second, and
            // with three types round 6 is back at the first.
            EquipmentParam param{.itemType = types[round / Twins % types.size()], .rarity = kind.second};
            constexpr int32_t Highest = 99;
            // Levels by round: 1, 2, 99, 4, 5, 99.
            param.level = round % 3 == 2 ? Highest : 1 + int32_t(round % 5);  // some are grown up
            param.awkLevel = round % 3 == 2 ? Highest : 0;
            put(ItemSchemaUtil::CreateDefaultEquipment(param, random));
        }
    return bag;
}

}  // namespace game
