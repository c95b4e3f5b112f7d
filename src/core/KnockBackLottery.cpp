/*
 * Draws a place on a scale of weights, where an entry's chance is its weight times a modifier that
 * the caller keeps between draws. Oracle draws on the modified scale, maps the hit back to the
 * plain one, then lowers the drawn entry's modifier and lets those off 1 recover.
 */
#include "core/KnockBackLottery.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <stdexcept>

#include "engine/base/Math.h"

namespace game {

namespace {

/// The weights as the modifiers leave them; what is knocked down to nothing counts as nothing.
float ModifiedSum(const std::vector<float>& weights, const List<float>& mods) {
    float sum = 0;
    for (size_t i = 0; i < weights.size(); ++i)
        if (const float p = weights[i] * mods[i]; p > 0) sum += p;
    return sum;
}

}  // namespace

List<float> KnockBackLottery::GenerateModTable(int numPartitions) { return List<float>(std::vector<float>(size_t(numPartitions), 1.0f)); }

List<float> KnockBackLottery::GenerateModTable(int numPartitions, RandomGenerator& generator) {
    List<float> mods = GenerateModTable(numPartitions);
    for (float& mod : mods) mod = float(generator.NextDouble() * 0.5 + 0.25);
    return mods;
}

float KnockBackLottery::FloatStepping(float value, int step) {
    // For a positive float a step of -1 wraps in unsigned arithmetic to the next smaller one: 1.0f
    // becomes 0.99999994f.
    return std::bit_cast<float>(std::bit_cast<uint32_t>(value) + uint32_t(step));
}

float KnockBackLottery::Oracle(bool srcIsIncremental, int srcCount, const Func<float(int)>& tableValueAt, List<float>& modTable,
                               float modScale, RandomGenerator& generator) {
    if (srcCount < 1) throw std::logic_error("Couldn't handle negative modifiers.");
    const size_t count = size_t(srcCount);
    std::vector<float> weights(count);
    float total = 0;
    for (int i = 0; i < srcCount; ++i) {
        const float value = tableValueAt(i);
        weights[size_t(i)] = srcIsIncremental ? value - total : value;
        total = srcIsIncremental ? value : total + value;
    }
    // An entry regains its share of the total per draw: at scale 1, weight 1 of 4 regains 0.25.
    const auto recovery = [&](size_t i) { return modScale > 1 ? weights[i] / total * modScale : weights[i] / total; };
    if (modTable.size() != count) modTable = GenerateModTable(srcCount, generator);

    float sum = ModifiedSum(weights, modTable);
    if (sum == 0) {  // all are knocked down: let them recover until one can be drawn again
        // The fewest recoveries that lift one entry to about 0.1. Weights 1 and 3 with modifiers
        // of -0.5 need 2.4 and 0.8, rounded up to 3 and 1; one step leaves -0.25 and 0.25.
        int64_t steps = INT64_MAX;
        for (size_t i = 0; i < count; ++i)
            if (weights[i] > 0) steps = std::min(steps, exact::ToInt64(std::ceil((0.1f - modTable[i]) / recovery(i))));
        for (size_t i = 0; i < count; ++i)
            if (weights[i] > 0) modTable[i] = std::min(1.0f, modTable[i] + float(steps) * recovery(i));
        sum = ModifiedSum(weights, modTable);
        if (sum == 0) throw std::logic_error("Couldn't handle negative modifiers.");
    }

    const float target = float(sum * generator.NextDouble());
    size_t drawn = count - 1;
    float result = FloatStepping(total, -1);  // stays when rounding leaves the target above the last entry
    float modified = 0, plain = 0;
    for (size_t i = 0; i < count; ++i) {
        const float p = weights[i] * modTable[i];
        if (p > 0 && target <= modified + p) {
            drawn = i;
            // Weights 2 and 3 with modifiers 0.5 and 1 take up 1 and 3; target 2.5 lies 1.5 into
            // the second, so 2 + 3 * 1.5 / 3 = 3.5.
            result = plain + weights[i] * (target - modified) / p;
            break;
        }
        if (p > 0) modified += p;
        plain += weights[i];
    }

    // The drawn entry also takes part in the recovery below: with a quarter of the weight at scale
    // 1 it goes from 1 to 0.25.
    modTable[drawn] -= std::min(modScale, 1.0f);
    for (size_t i = 0; i < count; ++i)
        if (modTable[i] != 1.0f) modTable[i] = std::min(1.0f, modTable[i] + recovery(i));
    return result;
}

}  // namespace game
