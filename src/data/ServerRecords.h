#pragma once

#include "data/RecordBasics.h"

namespace game {

// Records that travel in messages alone: nothing stores them.

/// How often a team has bought a point resource.
struct ResourceBuySchema {
    int32_t type = 0;
    int32_t cnt = 0;
    int64_t cntResetTime = 0;

    static const RecordType Type;
};

/// Sets aside what the data say of a shop's event while it lasts.
struct ShopEventSchema {
    int32_t shopType = 0;
    String bannerUrl = Empty;
    int64_t startDate = 0;
    int64_t endDate = 0;
    int32_t eventBonusRate = 0;
    int32_t maxEventBuyCnt = 0;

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

/// A team's place among friends or in a world boss's season.
struct RankData {
    String teamId;
    int32_t rank = 0;

    static const RecordType Type;
};

/// A row of any ranking: a member, which may be a team or a guild, and its score. Ranks and names are added here.
struct RankDataSchema {
    String m = NilId;
    int64_t s = 0;

    int32_t cachedRank = 0;  // 0: not ranked yet
    String cachedName;

    static const RecordType Type;
};

}  // namespace game
