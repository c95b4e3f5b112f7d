/*
 * Gives the rows of a partial ranking their places in the whole one. The rows are first numbered
 * among themselves from 1, then shifted by an offset that comes either from one member whose place
 * is known or from the places of the two best scores. Sorting happens on a copy of the list, while
 * the places are written into the shared rows, so the caller sees them in its own order.
 */
#include "account/modes/RankDataSchemaUtil.h"

#include <algorithm>

#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/base/Sort.h"

namespace game {

using Ranks = RankDataSchemaUtil::Ranks;

/// The high half of `s` tells teams of one score apart: it takes no part in the order.
static int32_t Score(const RankDataSchema& row) { return int32_t(row.s); }

/// Places from 1, in the list's order.
static void Number(const Ranks& sorted) {
    // Rows with the same s share a place and the next one skips ahead: 90, 90, 70 become 1, 1, 3.
    // Equal rows must be neighbours and no row may be null.
    for (size_t i = 0; i < sorted.size(); ++i)
        sorted[i]->cachedRank = i > 0 && sorted[i]->s == sorted[i - 1]->s ? sorted[i - 1]->cachedRank : int32_t(i) + 1;
}
/// Sorted, with places from 1.
static Ranks Placed(const Ranks& rankDatas, bool ascending) {
    // Null rows are dropped here, because the comparison and Number read through each pointer.
    Ranks sorted = Empty;
    for (const auto& row : rankDatas)
        if (row) sorted.push_back(row);
    Sort(sorted, [ascending](const auto& a, const auto& b) { return ascending ? Score(*a) < Score(*b) : Score(*a) > Score(*b); });
    Number(sorted);
    return sorted;
}

static void PlaceByPivot(const Ranks& rankDatas, bool ascending, std::string_view pivot, int32_t pivotRank) {
    const Ranks sorted = Placed(rankDatas, ascending);
    if (sorted.empty() || pivot.empty()) return;
    const auto known = FindRecord(sorted, &RankDataSchema::m, pivot);
    // If the known member is 3rd here and 10th in truth, all move by 7. If he is missing, the last
    // row must end right before him: with 5 as the last place and a pivot rank of 20 the offset is
    // 14, and the last row becomes 19th.
    const int32_t offset = known ? pivotRank - known->cachedRank : pivotRank - 1 - sorted.back()->cachedRank;
    for (const auto& row : sorted) row->cachedRank += offset;
}

// Expects rows that are sorted and already numbered.
static void PlaceByLeaders(const Ranks& sorted, int32_t firstRank, int32_t secondRank) {
    if (sorted.empty()) return;
    const int64_t leader = sorted.front()->s;
    const auto second = FirstRecord(sorted, [leader](const RankDataSchema& row) { return row.s != leader; });
    // With two leaders the next row is numbered 3. If its true place is 8, the offset is 5 and a
    // following row at 4 becomes 9. The leaders don't take the offset, they get firstRank.
    const int32_t offset = second ? secondRank - second->cachedRank : 0;
    for (const auto& row : sorted) row->cachedRank = row->s == leader ? firstRank : row->cachedRank + offset;
}

void RankDataSchemaUtil::SetCachedNames(const Ranks& rankDatas, const List<Ptr<TeamSchema>>& teams) {
    // Null rows are passed over, and a row whose team isn't in the list keeps the name it had.
    for (const auto& row : rankDatas)
        if (const auto team = row ? FindRecord(teams, &TeamSchema::_id, row->m) : nullptr) row->cachedName = team->name;
}
void RankDataSchemaUtil::SetCachedRanksByDescending(const Ranks& rankDatas, std::string_view pivot, int32_t pivotRank) {
    PlaceByPivot(rankDatas, false, pivot, pivotRank);
}
void RankDataSchemaUtil::SetCachedRanksByAscending(const Ranks& rankDatas, std::string_view pivot, int32_t pivotRank) {
    PlaceByPivot(rankDatas, true, pivot, pivotRank);
}
void RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByDescending(const Ranks& rankDatas, int32_t firstRank, int32_t secondRank) {
    PlaceByLeaders(Placed(rankDatas, false), firstRank, secondRank);
}
void RankDataSchemaUtil::SetCachedRanksWithLeaderRanksByAscending(const Ranks& rankDatas, int32_t firstRank, int32_t secondRank) {
    PlaceByLeaders(Placed(rankDatas, true), firstRank, secondRank);
}
void RankDataSchemaUtil::SetCachedRanksInOrder(const Ranks& rankDatas, int32_t firstRank, int32_t secondRank) {
    // The order is taken as it comes, without sorting, because Score cuts s down to 32 bits and
    // would misplace greater values. Null rows aren't filtered out either, so the list must have
    // none.
    Number(rankDatas);
    PlaceByLeaders(rankDatas, firstRank, secondRank);
}
void RankDataSchemaUtil::PutFirstAmongEquals(Ranks& rankDatas, std::string_view member) {
    const auto own = std::ranges::find_if(rankDatas, [member](const auto& row) { return row && row->m == member; });
    if (own == rankDatas.end()) return;
    const auto first = std::ranges::find_if(rankDatas, [score = (*own)->s](const auto& row) { return row && row->s == score; });
    // Moves the own row up to the first with its score and shifts those between down by one,
    // keeping their order: A, B, own becomes own, A, B. Places are not touched.
    std::rotate(first, own, own + 1);
}

}  // namespace game
