/*
 * Lists the fields of the league calls, all of which carry a type in the request. A battle spans
 * two of them: StartFlagPvpBattle answers a battleSeed, and EndFlagPvpBattle sends it back with
 * the result. GiveUpRemainedFlagPvpBattle answers the same opponent fields as
 * FindFlagPvpOpponents, after rank and lpDelta.
 */
#include "server/requests/FlagPvpRequests.h"

#include "data/BattleStatRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// The start and end requests each nest a LogData with different fields, team powers in one and
// battle statistics in the other, so each has its own RECORD_IN qualified by its request struct.
REQUEST(EnterFlagPvp, (type), (entry, totalRank))
REQUEST(AssignFlagPvpTier, (type, atkSquadIdxs), (tier, tierResetTime, tierAssignedTime, tierAssignedBp, rank, totalRank))
REQUEST(ResetFlagPvpTier, (type), ())
REQUEST(GetFlagPvpStat, (type), (stat))
REQUEST(GetFlagPvpReward, (type), (rewards, applyParam))
REQUEST(FindFlagPvpOpponents, (type, reset),
        (entries, teams, squads, actors, items, opponents, opponentsWin, opponentsLose, opponentsBreakInto, opponentResetTime,
         payResetCost))
RECORD_IN(StartFlagPvpBattle, LogData, teamPower, oppPower)
REQUEST(StartFlagPvpBattle, (type, atkSquadIdx, opponentId, opponentRank, recordActors, oppRecordActors, logData), (battleSeed))
RECORD_IN(EndFlagPvpBattle, LogData, battleStats, oppBattleStats)
REQUEST(EndFlagPvpBattle, (type, battleSeed, isWin, logData), (rank, lpDelta))
REQUEST(GiveUpRemainedFlagPvpBattle, (type),
        (rank, lpDelta, entries, teams, squads, actors, items, opponents, opponentsWin, opponentsLose, opponentsBreakInto,
         opponentResetTime, payResetCost))
REQUEST(GetFlagPvpRankingPaged, (type, tier, isTop, page),
        (pageEntries, totalRank, entryTeams, entryRepActors, myRank, myScore, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(GetFlagPvpRankingTrend, (type, tier), (trendRanks))

}  // namespace game::GameRequest
