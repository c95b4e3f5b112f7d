/*
 * Lists, for every survival PvP and tournament request of the header, the fields it sends and the
 * fields its answer brings back. Each line gives the request's name, then the members of
 * RequestData, then those of ResponseData, in the order the structs declare them. No request here
 * has a Request function written by hand, so everything that sets them apart lies in these lists
 * and in the options given in the header. The record headers are included because the request
 * header only declares the schema types.
 */
#include "server/requests/SurvivalPvpRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/GuildRecords.h"
#include "data/PvpRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/TournamentRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Empty parentheses stand where the header says NoData. A member renamed or added in a struct has
// to be changed in its list here too.
REQUEST(EnterSurvivalPvp, (), (entry, totalRank, deadActorNum, prevRank, hasPenalty, prevScore, newScore))
REQUEST(AssignSurvivalPvpTier, (), (tier, tierResetTime, tierAssignedTime, rank, totalRank, defaultScore))
REQUEST(ResetSurvivalPvpTier, (), ())
REQUEST(StartSurvivalPvpBattle, (restart, cycle), (attrTag))
REQUEST(GetCurSurvivalPvpCycle, (),
        (opponentTeams, opponentSquads, opponentActors, opponentItems, actorStates, bonusStates, bonusGold, bonusChestIdxs, extraBuffOps,
         cycle, cycleSeed, score, timeScore))
REQUEST(StartSurvivalPvpCycle, (), ())
REQUEST(GoToNextSurvivalPvpCycle, (changedActorStates, bonusGold, bonusChestIdxs, extraBuffOps, score, timeScore),
        (opponentTeams, opponentSquads, opponentActors, opponentItems, cycle, cycleSeed))
REQUEST(ExitSurvivalPvpCycle, (), (hasPenalty, prevScore, newScore))
REQUEST(EndSurvivalPvpBattle, (bonusGold, bonusChestIdxs, score), (rewards, applyParam, defaultScore, curRank))
REQUEST(GetSurvivalPvpReward, (), (rewards, applyParam))
REQUEST(GetSurvivalPvpRankingPaged, (isTop, page),
        (pageEntries, totalRank, entryTeams, entryGuilds, entryRepActors, myRank, myScore, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(GetSurvivalPvpRankingTrend, (), (trendRanks))
REQUEST(GetSurvivalPvpTopRanking, (startRank, num), (ranks, teams, actors))
REQUEST(EnterTournament, (), (tour, group, matches, teams, myEntry))
REQUEST(RegisterTournamentEntry, (), (myEntry))
REQUEST(GetTournamentMatchEntries, (matchId), (entries))
REQUEST(SetTournamentMatchResult, (matchId, winTeamId), ())

}  // namespace game::GameRequest
