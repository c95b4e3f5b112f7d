#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ChessRankEntrySchema;
struct ChessSchema;
struct GameResourceApplyParam;
struct GameResourceData;

namespace GameRequest {

/// Enters the chess main screen: the team's chess record, the current and next season start times, and the player's tier, league points,
/// rank, battles and wins.
struct EnterChessMainView {
    struct RequestData {
        bool queryRankData = false;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<ChessSchema> chess;
        int64_t curSeasonStartTime = 0;
        int64_t nextSeasonStartTime = 0;
        int32_t myLeagueTier = 0;
        int32_t myLp = 0;
        int32_t myRank = 0;
        int32_t myBattleCnt = 0;
        int32_t myWinCnt = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterChessMainView, GameRequestOption::NoOption)
};

/// num ranking rows from rank startRank.
struct GetChessTopRanking {
    struct RequestData {
        int32_t startRank = 0;
        int32_t num = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ChessRankEntrySchema>> rankEntries;
        static const RecordType Type;
    };
    GAME_REQUEST(GetChessTopRanking, GameRequestOption::NoOption)
};

/// One page of the chess ranking (top ranking when isTop), with the player's own standing, the number of ranked entries and the page
/// bounds.
struct GetChessRankingPaged {
    struct RequestData {
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<ChessRankEntrySchema>> pageEntries;
        String myTeamId;
        int32_t totalRank = 0;
        int32_t myRank = 0;
        int32_t myLp = 0;
        int32_t myBattleCnt = 0;
        int32_t myWinCnt = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetChessRankingPaged, GameRequestOption::NoOption)
};

/// Prepares a chess match: the address of the chess entry server and the team id and token with which the chess client signs in there.
struct PrepareChessBattle {
    using RequestData = NoData;
    struct ResponseData {
        String entryServerIp;
        int32_t entryServerPort = 0;
        String teamId;
        String token;
        static const RecordType Type;
    };
    GAME_REQUEST(PrepareChessBattle, GameRequestOption::NoOption)
};

/// Reports the end of a chess match (won or not, and the number of enemy units killed) from the game-over step.
struct EndChessBattle {
    struct RequestData {
        bool isWin = false;
        int32_t killCount = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t lp = 0;
        int32_t rank = 0;
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        bool isAchievementUpdated = false;
        static const RecordType Type;
    };
    GAME_REQUEST(EndChessBattle, GameRequestOption::NoOption)
};

/// Raises the level of the chess hero of a race by incLevel levels, from the chess hero management screen.
struct LevelUpChessActor {
    struct RequestData {
        int32_t raceType = 0;
        int32_t incLevel = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(LevelUpChessActor, GameRequestOption::NoOption)
};

/// Draws cnt times from the chess gacha id (an id of the chess gacha data).
struct GotchaChess {
    struct RequestData {
        int32_t id = 0;
        int32_t cnt = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GotchaChess, GameRequestOption::NoOption)
};

/// Uses count chess-hero reward tickets of the item type itemType.
struct UseChessActorRewardTicket {
    struct RequestData {
        int32_t itemType = 0;
        int32_t idx = 0;
        int32_t count = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(UseChessActorRewardTicket, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
