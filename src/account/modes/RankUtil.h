#pragma once

#include "core/Game.h"

namespace game {

/// A page of a ranking. Pages count from 0, places from 1.
struct RankPage {
    int32_t page = 0;  // the one that is shown: never outside the ranking
    int32_t myPageIndex = -1, minPageIndex = 0, maxPageIndex = 0;
    int32_t entryStart = 0, entryCount = 0;
};

struct RankUtil {
    /// From the top, or with pages cut so that the player stands in the middle of one; a negative page then means his own. Without
    /// places there is no page: nothing starts, and nothing is counted.
    static RankPage CalculateRankPageRange(bool isTop, int32_t totalRank, int32_t pageSize, int32_t page, int32_t myRawRank);
};

/// A hunt's result in one number that sorts by difficulty, the harder first, then by time.
struct RankedRaidUtil {
    static constexpr int32_t DifficultyWeight = 1'000'000, MaxDifficulty = 200;
    static int32_t CalcLapTime(int32_t difficulty, float playTime);
    static int32_t GetDifficulty(int32_t lapTime) { return MaxDifficulty - lapTime / DifficultyWeight; }
    static float GetPlayTime(int32_t lapTime) { return float(lapTime % DifficultyWeight) / 100; }
};

}  // namespace game
