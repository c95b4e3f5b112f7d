/*
 * Packs a hero's race and costume into one decimal number and takes them apart again, and splits a
 * tag mask into its element bits.
 */
#pragma once

#include <algorithm>

#include "core/RecordBasics.h"

namespace game {

/// A hero and its costume in one number.
struct RaceTypeUtil {
    struct RaceAndCostume {
        int32_t raceType, costumeType;
    };
    // Race 1234 in costume 2 becomes 2001234. A race outside 0 to 999999 would spill into the
    // costume part.
    static constexpr int32_t BuildRaceAndCostumeType(int32_t raceType, int32_t costumeType) {
        return int32_t(uint32_t(raceType) + uint32_t(costumeType) * 1000000u);
    }
    static constexpr int32_t GetRaceType(int32_t raceAndCostumeType) { return raceAndCostumeType % 1000000; }
    // Negative input counts as costume 0.
    static constexpr int32_t GetCostumeType(int32_t raceAndCostumeType) { return std::max(0, raceAndCostumeType) / 1000000; }
    static constexpr RaceAndCostume SplitRaceAndCostumeType(int32_t packed) { return {GetRaceType(packed), GetCostumeType(packed)}; }
};

struct RaceTagUtil {
    /// The elements among tags, one by one.
    static List<int32_t> GetAttrTagList(int32_t targetTag) {
        List<int32_t> tags = Empty;
        // Doubling visits the six bits from 32 to 1024; a mask of 96 yields 32 and 64.
        for (int32_t tag = 32; tag <= 1024; tag *= 2)
            if (targetTag & tag) tags.push_back(tag);
        return tags;
    }
};

}  // namespace game
