#pragma once

#include "core/RecordBasics.h"

namespace game {

struct ActorSchema;

/// One player's score for a kind of hero.
struct ActorRatingSchema {
    int32_t type = 0;
    int32_t rating = 0;
    static const RecordType Type;
};

struct ActorTotalRatingSchema {
    int32_t type = 0;
    int32_t totalRating = 0;
    int32_t count = 0;
    static const RecordType Type;
};

struct ActorBattlePowerRankSchema {
    String _id;
    String teamId;
    int32_t race = 0;
    int32_t level = 0;
    int32_t encLevel = 0;
    int32_t grade = 0;
    int32_t awkLevel = 0;
    int32_t costume = 0;
    int32_t hiredCnt = 0;
    int32_t helpCnt = 0;
    int32_t challengeProgress = 0;
    /// As much of the hero as the ranking tells.
    Ptr<ActorSchema> ToActorSchema() const;

    static const RecordType Type;
};

struct ChessRankEntrySchema {
    String teamId = Empty;
    String teamName = Empty;
    int32_t leagueTier = 0;
    int32_t lp = 0;
    int32_t rank = 0;
    int32_t battleCnt = 0;
    int32_t winCnt = 0;
    static const RecordType Type;
};

/// One row of a ranking: a team or a guild, and its score. Ranks and names are worked out by the client and never travel.
struct RankDataSchema {
    String m = NilId;
    int64_t s = 0;
    static const RecordType Type;

    int32_t cachedRank = 0;  // 0: not worked out
    String cachedName;
};

/// A team's place in a ranking.
struct RankData {
    String teamId;
    int32_t rank = 0;
    static const RecordType Type;
};

}  // namespace game
