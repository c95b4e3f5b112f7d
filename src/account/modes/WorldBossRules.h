#pragma once

#include "core/RecordBasics.h"

namespace game {

struct ActorSchema;
struct RewardGenData;
struct TeamSchema;
struct WorldBossData;
struct WorldBossEntrySchema;

/// What one can be best at. Damage counts by difficulties first.
enum class WorldBossRankingType : int32_t { GuildScore, AccumHuntScore, TotalDamageDealt, DamageTaken };

/// What follows from a great boss's season: what a victory is worth, and how hard one may want him.
struct WorldBossRules {
    static int32_t MaxDegree(const WorldBossData& season);
    /// Of a victory with so many seconds left. `bonuses`: the ids of what was achieved besides.
    static int32_t CalcScore(const WorldBossData& season, int32_t difficulty, float remainTime, const List<int32_t>& bonuses);
    static int32_t GetMaxGainableScore(const WorldBossData& season, int32_t difficulty);
    static int32_t GetMinGainableScore(const WorldBossData& season, int32_t difficulty);
    /// What a victory brings, the best first. Nothing without a row.
    static List<Ptr<RewardGenData>> GetRewardGens(const WorldBossData& season, int32_t difficulty, bool isHelper);

    struct Recommendation {
        List<String> actorIds = Empty;  // who were counted
        int32_t battlePower = 0;        // of them together
        int32_t degree = 0;
    };
    static Recommendation Recommend(const WorldBossData& season, const List<Ptr<ActorSchema>>& heroes);
    /// The hardest that one company's heroes together are up to; otherwise the first.
    static int32_t FindRecommendDegree(const WorldBossData& season, int32_t battlePower);

    /// What the server says of a season is the account's from now on.
    static void TakeEntry(TeamSchema& team, const WorldBossEntrySchema& told);
    /// One more victory, on the day on which its battle began; those of earlier days don't count any more.
    static void CountSuccess(TeamSchema& team, int32_t season, bool isHelper, int64_t begun);
};

}  // namespace game
