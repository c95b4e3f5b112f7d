#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct RankDataSchema;
struct TeamSchema;

namespace GameRequest {

/// Starts a play of mob division (sent with 10).
struct StartMiniGameMobDivision {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t minigameSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(StartMiniGameMobDivision, GameRequestOption::NoOption)
};

/// The same for the defense minigame (11).
struct StartMiniGameEllaDefense {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t minigameSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(StartMiniGameEllaDefense, GameRequestOption::NoOption)
};

/// The same for the cooking minigame (12).
struct StartMiniGameCookingRecipe {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t minigameSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(StartMiniGameCookingRecipe, GameRequestOption::NoOption)
};

/// The same for knife hit (13).
struct StartMiniGameKnifeHit {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t minigameSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(StartMiniGameKnifeHit, GameRequestOption::NoOption)
};

/// Reports the final score of a cooking play with the seed it was played with.
struct EndMiniGameCookingRecipe {
    struct RequestData {
        int32_t type = 0;
        int32_t minigameSeed = 0;
        int32_t curScore = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t bestScore = 0;
        int32_t oldRank = 0;
        int32_t newRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndMiniGameCookingRecipe, GameRequestOption::NoOption)
};

/// The same for knife hit.
struct EndMiniGameKnifeHit {
    struct RequestData {
        int32_t type = 0;
        int32_t minigameSeed = 0;
        int32_t curScore = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t bestScore = 0;
        int32_t oldRank = 0;
        int32_t newRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndMiniGameKnifeHit, GameRequestOption::NoOption)
};

/// The same for the defense minigame, with the play's input log.
struct EndMiniGameEllaDefense {
    struct ActionData {
        List<int32_t> actType;
        List<float> pinRate;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t type = 0;
        int32_t minigameSeed = 0;
        int32_t curScore = 0;
        Ptr<ActionData> actionData;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t bestScore = 0;
        int32_t oldRank = 0;
        int32_t newRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndMiniGameEllaDefense, GameRequestOption::NoOption)
};

/// The same for mob division, with its input log.
struct EndMiniGameMobDivision {
    struct ActionData {
        List<int32_t> btnType;
        List<int64_t> actTime;
        List<bool> right;
        List<int32_t> combo;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t type = 0;
        int32_t minigameSeed = 0;
        int32_t curScore = 0;
        Ptr<ActionData> actionData;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t bestScore = 0;
        int32_t oldRank = 0;
        int32_t newRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndMiniGameMobDivision, GameRequestOption::NoOption)
};

/// One page of a minigame's ranking with the ranked teams and their representative heroes.
struct GetMiniGameRankingPaged {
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
    GAME_REQUEST(GetMiniGameRankingPaged, GameRequestOption::NoOption)
};

/// The team's own rank and score in a minigame and the number of ranked teams.
struct GetMyMiniGameRanking {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t totalRank = 0;
        int32_t myRank = 0;
        int32_t myScore = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetMyMiniGameRanking, GameRequestOption::NoOption)
};

/// Collects the day's participation reward of a minigame (type of its MiniGameSchema), after the player confirms in the event tab.
struct GetMiniGameDailyJoinRewards {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetMiniGameDailyJoinRewards, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
