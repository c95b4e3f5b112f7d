#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorBattlePowerRankSchema;
struct ActorRatingSchema;
struct ActorSchema;
struct ActorTotalRatingSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct GuildSchema;
struct ItemSchema;
struct RankDataSchema;
struct TeamSchema;

namespace GameRequest {

/// Levels a hero up with experience items: the level-up tab collects the items the player uses while it is open and sends them in one
/// request when it asks, then empties its own list of used items.
struct LevelUpActor {
    struct RequestData {
        String actorId;
        List<Ptr<GameResourceData>> usedItems;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(LevelUpActor, GameRequestOption::NoOption)
};

/// Enchants a hero up to maxEnchantableTimes times.
struct EnchantActor {
    struct RequestData {
        String actorId;
        int32_t maxEnchantableTimes = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t seed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnchantActor, GameRequestOption::NoOption)
};

/// Evolves a hero to its next grade.
struct EvolveActor {
    struct RequestData {
        String actorId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(EvolveActor, GameRequestOption::NoOption)
};

/// Uses a grow ticket (the item type of the ticket) on a hero.
struct UseActorGrowTicket {
    struct RequestData {
        String actorId;
        int32_t itemType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(UseActorGrowTicket, GameRequestOption::NoOption)
};

/// Raises a hero's rune cost level by one.
struct LevelUpActorRuneCostLevel {
    struct RequestData {
        String actorId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(LevelUpActorRuneCostLevel, GameRequestOption::NoOption)
};

/// Raises one attribute (attrType, the attribute kind of the hero's attribute data) of a hero by one level.
struct LevelUpActorAttr {
    struct RequestData {
        String actorId;
        int32_t attrType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(LevelUpActorAttr, GameRequestOption::NoOption)
};

/// Raises a hero's awakening level by one.
struct LevelUpActorAwakeningLevel {
    struct RequestData {
        String actorId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(LevelUpActorAwakeningLevel, GameRequestOption::NoOption)
};

/// Opens the awakening temple of a hero.
struct OpenAwakeningTemple {
    struct RequestData {
        String actorId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(OpenAwakeningTemple, GameRequestOption::NoOption)
};

/// Starts an awakening battle of a hero on a stage.
struct StartAwakeningBattle {
    struct RequestData {
        String actorId;
        int32_t stageId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t battleSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(StartAwakeningBattle, GameRequestOption::NoOption)
};

/// Reports the end of an awakening battle: the seed that StartAwakeningBattle returned, whether the stage was cleared, the hero and its
/// battle power.
struct EndAwakeningBattle {
    struct LogData {
        int32_t actorPower = 0;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t battleSeed = 0;
        bool isCleared = false;
        String actorId;
        Ptr<LogData> logData;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(EndAwakeningBattle, GameRequestOption::NoOption)
};

/// Dresses a hero in a costume (a costume type of the costume data).
struct ChangeCostume {
    struct RequestData {
        String actorId;
        int32_t costumeType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ChangeCostume, GameRequestOption::NoOption)
};

/// Fetches the player's own ratings of a hero kind.
struct GetActorRatings {
    struct RequestData {
        int32_t raceType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ActorRatingSchema>> ratings;
        int64_t updateTime = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetActorRatings, GameRequestOption::NoOption)
};

/// Stores the player's ratings of a hero kind, sent from the rating popup.
struct SetActorRatings {
    struct RequestData {
        int32_t raceType = 0;
        List<Ptr<ActorRatingSchema>> ratings;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetActorRatings, GameRequestOption::NoOption)
};

/// Fetches the totals of all players' ratings of a hero kind.
struct GetActorTotalRatings {
    struct RequestData {
        int32_t raceType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ActorTotalRatingSchema>> ratings;
        static const RecordType Type;
    };
    GAME_REQUEST(GetActorTotalRatings, GameRequestOption::NoOption)
};

/// One page of the battle-power ranking of a hero kind: isTop asks for the top ranking, page for the page index.
struct GetActorBattlePowerRankingPaged {
    struct RequestData {
        int32_t raceType = 0;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t totalRank = 0;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<ActorBattlePowerRankSchema>> actorRanks;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetActorBattlePowerRankingPaged, GameRequestOption::NoOption)
};

/// Fetches another team's hero of a race with its equipped items for the ranking's detail popup.
struct GetActorRankDetailInfo {
    struct RequestData {
        String targetTeamId;
        int32_t race = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<ActorSchema> actor;
        List<Ptr<ItemSchema>> equips;
        static const RecordType Type;
    };
    GAME_REQUEST(GetActorRankDetailInfo, GameRequestOption::NoOption)
};

/// Enters the battle power of the player's hero of a race into the ranking.
struct PostActorBattlePowerOnRanking {
    struct RequestData {
        int32_t raceType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(PostActorBattlePowerOnRanking, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
