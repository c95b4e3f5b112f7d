/*
 * Draws grade, rarity, awakening level and level of a rewarded item from weighted lists, and gives
 * the bounds of grade and rarity for previews. The draws advance the caller's generator, so the
 * same seed repeats an item only if they are made in the same order.
 */
#include <algorithm>

#include "account/economy/GotchaSelector.h"
#include "core/MersenneTwister.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"

namespace game {

// ---- draws ----

static int32_t Select(MersenneTwister& random, const List<Ptr<Tuple2>>& chances, int32_t otherwise) {
    // Returns before anything is drawn, so an empty list leaves the generator where it was.
    if (chances.empty()) return otherwise;
    int32_t total = 0;  // weights below 0 lower it, as they do on the server
    for (const auto& chance : chances) total += chance ? chance->y : 0;
    const Tuple2* drawn = GotchaSelector::SelectTuple(random, chances, total);
    return drawn ? drawn->x : otherwise;
}
int32_t ItemRewardGenData::SelectGrade(MersenneTwister& random) const { return Select(random, itemGradeChances, 1); }
int32_t ItemRewardGenData::SelectRarity(MersenneTwister& random) const { return Select(random, itemRarityChances, 1); }
int32_t ItemRewardGenData::SelectAwkLevel(MersenneTwister& random) const { return Select(random, itemAwkLevelChances, 0); }

int32_t ItemRewardGenData::SelectLevel(MersenneTwister& random) const {
    if (itemLevelRanges.empty()) return 0;
    const ItemLevelRangeData* range = itemLevelRanges.front().get();
    if (itemLevelRanges.size() > 1) {
        const int32_t drawn = random.Next(0, 100);  // one more than all weights together: it goes to the first range
        int32_t sum = 0;
        for (const auto& row : itemLevelRanges) {
            // With chances 30 and 70, a draw of 29 takes the first range, 30 to 99 the second, and
            // 100 neither, which leaves the first.
            if (!row || drawn >= (sum += row->chance)) continue;
            range = row.get();
            break;
        }
    }
    return range && range->levelRange ? random.Next(range->levelRange->x, range->levelRange->y) : 0;
}

// ---- previews ----

static int32_t Extreme(const List<Ptr<Tuple2>>& chances, bool largest) {
    // Without chances the answer is 1, the same fallback as in SelectGrade and SelectRarity.
    int32_t extreme = largest || chances.empty() ? 1 : INT32_MAX;
    for (const auto& chance : chances)
        if (chance) extreme = largest ? std::max(extreme, chance->x) : std::min(extreme, chance->x);
    return extreme;
}
static int32_t Clamped(int32_t rarity, int32_t itemType) {
    // The same bounds that CreateDefaultEquipment applies: a rarity of 1 becomes 3 for an item
    // that starts at 3. An unknown item keeps the rarity.
    const ItemData* data = RowOf::Item(itemType);
    return data ? std::min(std::max(rarity, data->minRarity), data->maxRarity) : rarity;
}
int32_t ItemRewardGenData::GetMinGrade() const { return Extreme(itemGradeChances, false); }
int32_t ItemRewardGenData::GetMaxGrade() const { return Extreme(itemGradeChances, true); }
int32_t ItemRewardGenData::GetMinRarity(bool clamp) const {
    const int32_t rarity = Extreme(itemRarityChances, false);
    return clamp ? Clamped(rarity, itemType) : rarity;
}
int32_t ItemRewardGenData::GetMaxRarity(bool clamp) const {
    const int32_t rarity = Extreme(itemRarityChances, true);
    return clamp ? Clamped(rarity, itemType) : rarity;
}

}  // namespace game
