#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct ManorDefenseSchema;
struct ManorLayoutSchema;
struct ManorSchema;
struct MercenarySchema;
struct RankDataSchema;
struct TeamSchema;

namespace GameRequest {

/// Stores the tower layout of the manor of type type (type of its ManorSchema).
struct SaveManorLayout {
    struct RequestData {
        int32_t type = 0;
        Ptr<ManorLayoutSchema> layout;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SaveManorLayout, GameRequestOption::NoOption)
};

/// Stores which mercenary types fill the mercenary slots of the manor of type manorType.
struct UpdateMercenarySlot {
    struct RequestData {
        int32_t manorType = 0;
        List<int32_t> mercs;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(UpdateMercenarySlot, GameRequestOption::NoOption)
};

/// Buys a mercenary of type type that the team does not own yet.
struct BuyMercenary {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<MercenarySchema> merc;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(BuyMercenary, GameRequestOption::NoOption)
};

/// Upgrades the owned mercenary of type type once.
struct UpgradeMercenary {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t upgradeCnt = 0;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(UpgradeMercenary, GameRequestOption::NoOption)
};

/// Starts a defense battle of the stage stageId in the manor of type manorType.
struct StartManorDefenseBattle {
    struct RequestData {
        int32_t manorType = 0;
        int32_t stageId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t battleSeed = 0;
        Ptr<ManorDefenseSchema> manorDefense;
        Ptr<ManorSchema> manor;
        static const RecordType Type;
    };
    GAME_REQUEST(StartManorDefenseBattle, GameRequestOption::NoOption)
};

/// Reports a defense battle: whether it was cleared and cleared perfectly, the manor type, stage, the battle seed from
/// StartManorDefenseBattle, the score and the squad used.
struct EndManorDefenseBattle {
    struct RequestData {
        bool isCleared = false;
        bool isPerfectCleared = false;
        int32_t manorType = 0;
        int32_t stageId = 0;
        int32_t battleSeed = 0;
        int32_t score = 0;
        int32_t squadIdx = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<String> usedActorIds;
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        int32_t battleCnt = 0;
        int32_t newRank = 0;
        int32_t degree = 0;
        bool isChallenge = false;
        static const RecordType Type;
    };
    GAME_REQUEST(EndManorDefenseBattle, GameRequestOption::NoOption)
};

/// One page of the manor defense ranking of the manor type type, with the ranked teams and their representative heroes.
struct GetManorDefenseRankingList {
    struct RequestData {
        int32_t type = 0;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> repActors;
        int32_t totalRank = 0;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetManorDefenseRankingList, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
