#pragma once

#include "data/StageRecords.h"

namespace game {

/// How well a battle went, as its mark says.
enum class ClearGradeType : int32_t { NoRank, A, S, SS };

/// A rank has bit i for the stage's i-th objective that was reached; 0: never won.
struct StageRank {
    static int32_t GetPerfectRank(const StageData& stage);
    static ClearGradeType GetClearGrade(const StageData& stage, int32_t rank);
    static String GetGradeLetter(const StageData& stage, int32_t rank);  // empty: never won
    static int32_t CountReached(const StageData& stage, int32_t rank);
};

}  // namespace game
