/*
 * Cuts a ranking into pages and packs the result of a ranked raid into one sortable number. Both
 * are plain arithmetic without any state.
 */
#include "account/modes/RankUtil.h"

#include <algorithm>

namespace game {

RankPage RankUtil::CalculateRankPageRange(bool isTop, int32_t totalRank, int32_t pageSize, int32_t page, int32_t myRawRank) {
    RankPage shown;
    if (totalRank < 1 || pageSize < 1) return shown;
    int32_t start = 0;  // of the player's page, or of the first
    if (!isTop) {
        // Place 37 of 100 with 10 to a page gives start 31, so his page shows 32 to 41 and has
        // index 4. Near either end the start is held inside the ranking.
        start = std::max(std::min(myRawRank - pageSize / 2 - 1, totalRank - pageSize), 0);
        shown.myPageIndex = (start + pageSize - 1) / pageSize;
        if (page < 0) page = shown.myPageIndex;
    }
    const int32_t fixedPage = std::max(shown.myPageIndex, 0);
    shown.maxPageIndex = fixedPage + (totalRank + pageSize - start - 1) / pageSize - 1;
    shown.page = std::clamp(page, 0, shown.maxPageIndex);
    // Pages are laid out from the player's page in both directions. One that would begin before
    // the first place is moved to it.
    const int32_t first = std::max(start + (shown.page - fixedPage) * pageSize, 0);
    shown.entryStart = first + 1;
    shown.entryCount = std::min(first + pageSize, totalRank) - first;
    return shown;
}

// Smaller is better: difficulty 198 in 12.5 seconds gives 2 * 1,000,000 + 1250 = 2,001,250. Times
// must stay below 10,000 seconds, or they spill into the difficulty when it is read back.
int32_t RankedRaidUtil::CalcLapTime(int32_t difficulty, float playTime) {
    return std::max(0, (MaxDifficulty - difficulty) * DifficultyWeight) + int32_t(playTime * 100);
}

}  // namespace game
