#pragma once

#include "core/RecordBasics.h"

namespace game {

enum class MedalCategoryType : int32_t;

/// A medal in one number: category, what it was won in or by whom, grade.
struct MedalUtil {
    static constexpr int32_t Make(int32_t category, int32_t subType, int32_t grade) {
        return int32_t(uint32_t(category) << 24 | (uint32_t(subType) << 8 & 0xFFFF00) | (uint32_t(grade) & 0xFF));
    }
    static constexpr int32_t GetCategory(int32_t medalType) { return medalType >> 24; }
    static constexpr int32_t GetSubType(int32_t medalType) { return medalType >> 8 & 0xFFFF; }
    static constexpr int32_t GetGrade(int32_t medalType) { return medalType & 0xFF; }

    /// The best grades first; of equal ones the medal of the hero `raceType` (-1: no hero), then flag battles, then survival.
    static void Sort(List<int32_t>& medals, int32_t raceType = -1);
};

}  // namespace game
