#pragma once

#include "data/RankRecords.h"

namespace game {

struct TeamSchema;

/// Rankings come as members with scores. This adds the names, and the places: equal scores share one. Lists keep their order.
class RankDataSchemaUtil {
public:
    using Ranks = List<Ptr<RankDataSchema>>;

    static void SetCachedNames(const Ranks& rankDatas, const List<Ptr<TeamSchema>>& teams);

    /// By one member whose place is known. One who isn't in the list stands right behind it.
    static void SetCachedRanksByDescending(const Ranks& rankDatas, std::string_view pivot, int32_t pivotRank);
    static void SetCachedRanksByAscending(const Ranks& rankDatas, std::string_view pivot, int32_t pivotRank);
    /// By the places of the first score and of the second: how many share the first is known to the server alone.
    static void SetCachedRanksWithLeaderRanksByDescending(const Ranks& rankDatas, int32_t firstRank, int32_t secondRank);
    static void SetCachedRanksWithLeaderRanksByAscending(const Ranks& rankDatas, int32_t firstRank, int32_t secondRank);
    /// The same for a list that comes in its order, best first. Scores may be greater than others have them.
    static void SetCachedRanksInOrder(const Ranks& rankDatas, int32_t firstRank, int32_t secondRank);
    /// Before all others with the same score.
    static void PutFirstAmongEquals(Ranks& rankDatas, std::string_view member);
};

}  // namespace game
