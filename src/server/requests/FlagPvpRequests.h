#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct BattleStat;
struct FlagPvpEntrySchema;
struct FlagPvpOpponentSchema;
struct FlagPvpRecordActorSchema;
struct FlagPvpStatSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct ItemSchema;
struct SquadSchema;
struct TeamSchema;

namespace GameRequest {

/// The player's league entry and the number of ranked entries, on entering the league screen.
struct EnterFlagPvp {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<FlagPvpEntrySchema> entry;
        int32_t totalRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterFlagPvp, GameRequestOption::NoOption)
};

/// Places the player into a tier by the battle power of the attack squads: for Normal the screen sends the one squad index curAtkSquadIdx
/// of the player's entry, for Grand the three squad indexes 20, 21 and 22.
struct AssignFlagPvpTier {
    struct RequestData {
        int32_t type = 0;
        List<int32_t> atkSquadIdxs;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t tier = 0;
        int64_t tierResetTime = 0;
        int64_t tierAssignedTime = 0;
        int32_t tierAssignedBp = 0;
        int32_t rank = 0;
        int32_t totalRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(AssignFlagPvpTier, GameRequestOption::NoOption)
};

/// Resets the player's tier of a league.
struct ResetFlagPvpTier {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(ResetFlagPvpTier, GameRequestOption::NoOption)
};

/// The player's league statistics, for the statistics popup.
struct GetFlagPvpStat {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<FlagPvpStatSchema> stat;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFlagPvpStat, GameRequestOption::NoOption)
};

/// Collects the league reward.
struct GetFlagPvpReward {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFlagPvpReward, GameRequestOption::NoOption)
};

/// Fetches the current opponents, or draws new ones when reset is true.
struct FindFlagPvpOpponents {
    struct RequestData {
        int32_t type = 0;
        bool reset = false;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<FlagPvpEntrySchema>> entries;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<SquadSchema>> squads;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<ItemSchema>> items;
        List<Ptr<FlagPvpOpponentSchema>> opponents;
        List<String> opponentsWin;
        List<String> opponentsLose;
        List<String> opponentsBreakInto;
        int64_t opponentResetTime = 0;
        bool payResetCost = false;
        static const RecordType Type;
    };
    GAME_REQUEST(FindFlagPvpOpponents, GameRequestOption::NoOption)
};

/// Starts a battle with a squad against an opponent and its rank, with the heroes recorded for both sides.
struct StartFlagPvpBattle {
    struct LogData {
        int32_t teamPower = 0;
        int32_t oppPower = 0;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t type = 0;
        int32_t atkSquadIdx = 0;
        String opponentId;
        int32_t opponentRank = 0;
        List<Ptr<FlagPvpRecordActorSchema>> recordActors = {};
        List<Ptr<FlagPvpRecordActorSchema>> oppRecordActors = {};
        Ptr<LogData> logData = {};
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t battleSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(StartFlagPvpBattle, GameRequestOption::NoOption)
};

/// Reports the end of a battle with the seed that StartFlagPvpBattle returned and both sides' battle statistics.
struct EndFlagPvpBattle {
    struct LogData {
        List<Ptr<BattleStat>> battleStats;
        List<Ptr<BattleStat>> oppBattleStats;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t type = 0;
        int32_t battleSeed = 0;
        bool isWin = false;
        Ptr<LogData> logData = {};
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t rank = 0;
        int32_t lpDelta = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndFlagPvpBattle, GameRequestOption::NoOption)
};

/// Gives up the battles that remain against the current opponents.
struct GiveUpRemainedFlagPvpBattle {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t rank = 0;
        int32_t lpDelta = 0;
        List<Ptr<FlagPvpEntrySchema>> entries;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<SquadSchema>> squads;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<ItemSchema>> items;
        List<Ptr<FlagPvpOpponentSchema>> opponents;
        List<String> opponentsWin;
        List<String> opponentsLose;
        List<String> opponentsBreakInto;
        int64_t opponentResetTime = 0;
        bool payResetCost = false;
        static const RecordType Type;
    };
    GAME_REQUEST(GiveUpRemainedFlagPvpBattle, GameRequestOption::NoOption)
};

/// One page of a tier's ranking, with the entries' teams and representative heroes, the player's rank and score and the page bounds.
struct GetFlagPvpRankingPaged {
    struct RequestData {
        int32_t type = 0;
        int32_t tier = 0;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<FlagPvpEntrySchema>> pageEntries;
        int32_t totalRank = 0;
        List<Ptr<TeamSchema>> entryTeams;
        List<Ptr<ActorSchema>> entryRepActors;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFlagPvpRankingPaged, GameRequestOption::NoOption)
};

/// The ranking trend of the player in a tier, for the ranking popup.
struct GetFlagPvpRankingTrend {
    struct RequestData {
        int32_t type = 0;
        int32_t tier = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<int32_t> trendRanks;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFlagPvpRankingTrend, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
