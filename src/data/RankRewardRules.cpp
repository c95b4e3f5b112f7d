/*
 * Picks the first reward row, in list order, that holds a rank, either by rank bounds or by
 * relative place.
 */
#include "data/RewardRecords.h"

namespace game {

bool RankRewardData::IsInRank(int32_t rank, int32_t total) const {
    if (rank == 0) return false;
    // Percentages count only if a bound is 0; a to of -1 has no end.
    if (from != 0 && to != 0) return from <= rank && (to == -1 || rank <= to);
    // Runs from 0 to 1: rank 3 of 5 gives 0.5. The test avoids dividing by zero.
    const float place = total > 1 ? float(rank - 1) / float(total - 1) : 0;
    return fromPercent <= place && (toPercent == -1 || place <= toPercent);
}
const RankRewardData* RankRewardData::Find(const List<Ptr<RankRewardData>>& datas, int32_t rank, int32_t total) {
    for (const Ptr<RankRewardData>& row : datas)
        if (row->IsInRank(rank, total)) return row.get();
    return nullptr;
}

}  // namespace game
