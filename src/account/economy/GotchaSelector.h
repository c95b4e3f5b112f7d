#pragma once

#include "data/CommonRecords.h"

namespace game {

class DistributedTables;
class MersenneTwister;
struct GotchaData;
struct GotchaItemPickUnitSchema;
struct ItemData;
struct RaceData;
struct RewardGenData;

/// Draws by weight. Servers and clients that begin with the same generator draw the same.
class GotchaSelector {
public:
    /// An index, each as likely as its weight; what is below 0 counts as 0. One number is always taken. -1 when there is no weight at all.
    static int32_t SelectIndex(MersenneTwister& random, const List<int32_t>& chances);
    /// One of the pairs, by `y`. `totalChance` may be known already; -1: it isn't. Null when there is nothing to draw.
    static const Tuple2* SelectTuple(MersenneTwister& random, const List<Ptr<Tuple2>>& tuples, int32_t totalChance = -1);
    /// Different ones, drawn one after the other.
    static List<int32_t> SelectIndices(MersenneTwister& random, const List<int32_t>& chances, int32_t selectNum);

    // ---- whole draws ----
    struct Wishes {
        const List<int32_t>* heroCandidates = nullptr;                       // only what one of these heroes can wear
        const List<Ptr<GotchaItemPickUnitSchema>>* itemPickUnits = nullptr;  // items that come more often; not together with heroes
    };
    /// What one draw gives. Units are the data's own; only those that were wished for are copies. Without `tables` each draw stands
    /// alone, wishes for items count for nothing, and tables with weights of whole rarities give nothing.
    static List<Ptr<RewardGenData>> Select(MersenneTwister& random, const GotchaData& gotcha, const Wishes& wishes,
                                           DistributedTables* tables);
    static List<Ptr<RewardGenData>> Select(MersenneTwister& random, int32_t gotchaId, const Wishes& wishes, DistributedTables* tables);
    /// The unit at that place of the normal table; null when there is none.
    static Ptr<RewardGenData> SelectSpecifiedOne(int32_t gotchaId, int32_t packIdx, int32_t groupIdx, int32_t unitIdx);
    /// The draw with only that equipment which the hero can wear; null when nothing needs to be left out.
    /// Whether the hero can wear such a thing, or it is meant for others.
    static bool CanWear(const RaceData& race, const ItemData& item);
    static Ptr<GotchaData> MakeFilteredGotchaDataByRaceType(const GotchaData& gotcha, int32_t raceType);
};

}  // namespace game
