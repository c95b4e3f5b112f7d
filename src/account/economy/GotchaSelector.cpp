/*
 * Picks by weight: one number is rolled below the sum of weights, and the entry whose weight takes
 * it below zero wins. SelectIndices repeats this through SelectIndex.
 */
#include "account/economy/GotchaSelector.h"

#include <algorithm>

#include "core/MersenneTwister.h"
#include "core/Numbers.h"

namespace game {

int32_t GotchaSelector::SelectIndex(MersenneTwister& random, const List<int32_t>& chances) {
    int64_t total = 0;
    for (const int32_t chance : chances) total += std::max(0, chance);
    // Rolled before the check for no weight, so the generator moves on either way. With weights
    // 10, 0 and 30, a roll of 12 leaves 2, 2, then -28: index 2.
    int64_t drawn = random.Next(0, Saturated(total - 1));
    if (total < 1) return -1;
    for (size_t i = 0; i < chances.size(); ++i)
        if ((drawn -= std::max(0, chances[i])) < 0) return int32_t(i);
    return -1;
}

const Tuple2* GotchaSelector::SelectTuple(MersenneTwister& random, const List<Ptr<Tuple2>>& tuples, int32_t totalChance) {
    int64_t total = totalChance;
    if (totalChance == -1) {
        total = 0;
        for (const auto& tuple : tuples) total += tuple ? std::max(0, tuple->y) : 0;
    }
    int64_t drawn = random.Next(0, Saturated(total - 1));
    for (const auto& tuple : tuples)
        if (tuple && (drawn -= tuple->y) < 0) return tuple.get();
    return nullptr;
}

List<int32_t> GotchaSelector::SelectIndices(MersenneTwister& random, const List<int32_t>& chances, int32_t selectNum) {
    List<int32_t> left(chances.begin(), chances.end()), selected = Empty;
    for (int32_t i = 0; i < std::min(selectNum, int32_t(chances.size())); ++i) {
        const int32_t index = SelectIndex(random, left);
        if (index < 0) continue;
        selected.push_back(index);
        // Weight 0 keeps an index from coming twice; once no weight is left the result stays
        // shorter than selectNum.
        left[size_t(index)] = 0;
    }
    return selected;
}

}  // namespace game
