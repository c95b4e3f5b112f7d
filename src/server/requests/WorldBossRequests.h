#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct GuildSchema;
struct RankData;
struct RankDataSchema;
struct TeamSchema;
struct WorldBossEntrySchema;
struct WorldBossSchema;

namespace GameRequest {

/// Enters the world boss: the world boss's state, the player's entry, and the count of common rewards.
struct EnterWorldBoss {
    struct RequestData {
        List<String> actorIds;
        int32_t recommendDegree = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<WorldBossSchema> worldBoss;
        Ptr<WorldBossEntrySchema> entry;
        int32_t commonRewardCount = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterWorldBoss, GameRequestOption::NoOption)
};

/// The player's hunt score of a world boss season.
struct GetWorldBossHuntScore {
    struct RequestData {
        int32_t season = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t score = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetWorldBossHuntScore, GameRequestOption::NoOption)
};

/// One page of a world boss ranking of a season and type: the ranks with their teams, guilds and representative heroes, hero rank entries,
/// the number of ranked entries, the player's rank and score (int64) and the page bounds.
struct GetWorldBossRankingList {
    struct RequestData {
        int32_t season = 0;
        int32_t rankingType = 0;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<ActorSchema>> repActors;
        List<Ptr<RankData>> actorRanks;
        int32_t totalRank = 0;
        int32_t myRank = 0;
        int64_t myScore = 0;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetWorldBossRankingList, GameRequestOption::NoOption)
};

/// The top count rankers of a season, fetched without blocking.
struct GetWorldBossTopRankerList {
    struct RequestData {
        int32_t season = 0;
        int32_t rankingType = 0;
        int32_t count = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> ranks;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<ActorSchema>> repActors;
        static const RecordType Type;
    };
    GAME_REQUEST(GetWorldBossTopRankerList, GameRequestOption::NonBlock)
};

}  // namespace GameRequest
}  // namespace game
