#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct GuildSchema;
struct ItemSchema;
struct RankDataSchema;
struct SquadSchema;
struct SurvivalPvpActorStateSchema;
struct SurvivalPvpBonusStateSchema;
struct SurvivalPvpEntrySchema;
struct TeamSchema;
struct TournamentEntrySchema;
struct TournamentGroupSchema;
struct TournamentMatchSchema;
struct TournamentSchema;

namespace GameRequest {

/// The team's survival PvP entry with the number of ranked entries, the number of fallen heroes, the previous rank, and whether a penalty
/// was applied with the score before and after it.
struct EnterSurvivalPvp {
    using RequestData = NoData;
    struct ResponseData {
        Ptr<SurvivalPvpEntrySchema> entry;
        int32_t totalRank = 0;
        int32_t deadActorNum = 0;
        int32_t prevRank = 0;
        bool hasPenalty = false;
        int32_t prevScore = 0;
        int32_t newScore = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterSurvivalPvp, GameRequestOption::NoOption)
};

/// Has the server assign the team a tier.
struct AssignSurvivalPvpTier {
    using RequestData = NoData;
    struct ResponseData {
        int32_t tier = 0;
        int64_t tierResetTime = 0;
        int64_t tierAssignedTime = 0;
        int32_t rank = 0;
        int32_t totalRank = 0;
        int32_t defaultScore = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(AssignSurvivalPvpTier, GameRequestOption::NoOption)
};

/// Resets the team's tier.
struct ResetSurvivalPvpTier {
    using RequestData = NoData;
    using ResponseData = NoData;
    GAME_REQUEST(ResetSurvivalPvpTier, GameRequestOption::NoOption)
};

/// Starts a survival battle run at cycle cycle.
struct StartSurvivalPvpBattle {
    struct RequestData {
        bool restart = false;
        int32_t cycle = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t attrTag = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(StartSurvivalPvpBattle, GameRequestOption::NoOption)
};

struct GetCurSurvivalPvpCycle {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<TeamSchema>> opponentTeams;
        List<Ptr<SquadSchema>> opponentSquads;
        List<Ptr<ActorSchema>> opponentActors;
        List<Ptr<ItemSchema>> opponentItems;
        List<Ptr<SurvivalPvpActorStateSchema>> actorStates;
        List<Ptr<SurvivalPvpBonusStateSchema>> bonusStates;
        int32_t bonusGold = 0;
        List<int32_t> bonusChestIdxs;
        List<int32_t> extraBuffOps;
        int32_t cycle = 0;
        int32_t cycleSeed = 0;
        int32_t score = 0;
        int32_t timeScore = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetCurSurvivalPvpCycle, GameRequestOption::NoOption)
};

/// Announces that a cycle begins.
struct StartSurvivalPvpCycle {
    using RequestData = NoData;
    using ResponseData = NoData;
    GAME_REQUEST(StartSurvivalPvpCycle, GameRequestOption::NoOption)
};

struct GoToNextSurvivalPvpCycle {
    struct RequestData {
        List<Ptr<SurvivalPvpActorStateSchema>> changedActorStates;
        int32_t bonusGold = 0;
        List<int32_t> bonusChestIdxs;
        List<int32_t> extraBuffOps;
        int32_t score = 0;
        int32_t timeScore = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> opponentTeams;
        List<Ptr<SquadSchema>> opponentSquads;
        List<Ptr<ActorSchema>> opponentActors;
        List<Ptr<ItemSchema>> opponentItems;
        int32_t cycle = 0;
        int32_t cycleSeed = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GoToNextSurvivalPvpCycle, GameRequestOption::NoOption)
};

/// Leaves the run early (exit popup).
struct ExitSurvivalPvpCycle {
    using RequestData = NoData;
    struct ResponseData {
        bool hasPenalty = false;
        int32_t prevScore = 0;
        int32_t newScore = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(ExitSurvivalPvpCycle, GameRequestOption::NoOption)
};

/// Ends a run with the bonus gold and chest indexes collected and the final score.
struct EndSurvivalPvpBattle {
    struct RequestData {
        int32_t bonusGold = 0;
        List<int32_t> bonusChestIdxs;
        int32_t score = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        int32_t defaultScore = 0;
        int32_t curRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndSurvivalPvpBattle, GameRequestOption::NoOption)
};

/// Collects the survival PvP reward that is due.
struct GetSurvivalPvpReward {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetSurvivalPvpReward, GameRequestOption::NoOption)
};

/// One page of the survival PvP ranking in the paged form of the other rankings, with two differences: the rows are whole entries
/// (pageEntries) rather than RankDataSchema rows, and the answer has no pageTopRank and page2ndRank.
struct GetSurvivalPvpRankingPaged {
    struct RequestData {
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<SurvivalPvpEntrySchema>> pageEntries;
        int32_t totalRank = 0;
        List<Ptr<TeamSchema>> entryTeams;
        List<Ptr<GuildSchema>> entryGuilds;
        List<Ptr<ActorSchema>> entryRepActors;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetSurvivalPvpRankingPaged, GameRequestOption::NoOption)
};

/// The team's recent ranks, for the ranking popup's trend tab (asked once and cached).
struct GetSurvivalPvpRankingTrend {
    using RequestData = NoData;
    struct ResponseData {
        List<int32_t> trendRanks;
        static const RecordType Type;
    };
    GAME_REQUEST(GetSurvivalPvpRankingTrend, GameRequestOption::NoOption)
};

/// num top-ranked rows starting at rank startRank, with the ranked teams and their representative heroes.
struct GetSurvivalPvpTopRanking {
    struct RequestData {
        int32_t startRank = 0;
        int32_t num = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> ranks;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        static const RecordType Type;
    };
    GAME_REQUEST(GetSurvivalPvpTopRanking, GameRequestOption::NoOption)
};

/// The current tournament, the team's group, the group's matches, the teams involved and the team's own entry.
struct EnterTournament {
    using RequestData = NoData;
    struct ResponseData {
        Ptr<TournamentSchema> tour;
        Ptr<TournamentGroupSchema> group;
        List<Ptr<TournamentMatchSchema>> matches;
        List<Ptr<TeamSchema>> teams;
        Ptr<TournamentEntrySchema> myEntry;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterTournament, GameRequestOption::NoOption)
};

/// Registers the team for the tournament (registration tab).
struct RegisterTournamentEntry {
    using RequestData = NoData;
    struct ResponseData {
        Ptr<TournamentEntrySchema> myEntry;
        static const RecordType Type;
    };
    GAME_REQUEST(RegisterTournamentEntry, GameRequestOption::NoOption)
};

/// The entries of the two sides of a match, which the match widget needs to replay it.
struct GetTournamentMatchEntries {
    struct RequestData {
        String matchId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TournamentEntrySchema>> entries;
        static const RecordType Type;
    };
    GAME_REQUEST(GetTournamentMatchEntries, GameRequestOption::NoOption)
};

/// Reports the winner of a tournament match that the client played out.
struct SetTournamentMatchResult {
    struct RequestData {
        String matchId;
        String winTeamId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetTournamentMatchResult, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
