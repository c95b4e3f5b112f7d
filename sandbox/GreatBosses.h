#pragma once

#include "data/RankRecords.h"
#include "data/WorldBossRecords.h"
#include "engine/base/List.h"

namespace game {

class Accounts;
class Caller;

/// What the servers remember of great bosses: each company's scores by weeks, and who is best at what.
struct GreatBosses {
    /// A game as it ended for the caller's company. Only those that were won are told.
    struct Won {
        int32_t gameType = 0, score = 0;
        bool isHelper = false;
        int64_t damageDealt = 0, damageTaken = 0;
    };
    static void Count(Caller& caller, const Won& won);
    /// Refuses whom the client wouldn't let go there either: the season is over, the day's victories are won, he hasn't come so far.
    static void DemandWay(const Caller& caller, int32_t gameType, bool isHelper);

    static Ptr<WorldBossSchema> ScoresOf(const Caller& caller, int32_t season);
    static Ptr<WorldBossSchema> ScoresOf(const Accounts& accounts, const String& teamId, int32_t season);
    /// By WorldBossRankingType, the best first, with their places. The road's companies are among them.
    static List<Ptr<RankDataSchema>> Ranking(const Caller& caller, int32_t season, int32_t type);
    /// Letters and medals for the week before this one.
    static void DeliverPrizes(Caller& caller);
};

}  // namespace game
