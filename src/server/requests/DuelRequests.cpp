/*
 * Lists the request and response fields of the dominion league and duel profile calls, as the
 * header declares them.
 */
#include "server/requests/DuelRequests.h"

#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// RECORD_IN handles a record nested in a request struct: RankInfo has a Type of its own, and the
// response's list holds pointers to it.
REQUEST(EnterDominionView, (), (mmr, lp, leagueId, tier, rank, winningStreak, promotionSeries, demotionSeries, recentGames))
REQUEST(RegisterDominionLeague, (), ())
REQUEST(GetDominionLeagueInfo, (), (mmr, lp, leagueId, tier, rank))
RECORD_IN(GetDominionRankingList, RankInfo, rank, teamId, teamName, point, winningStreak, promotionSeries)
REQUEST(GetDominionRankingList, (leagueId), (list, teams))
REQUEST(CheckDominionPenalty, (), (escapePenaltyTime))
REQUEST(GetDuelInfo, (targetId), (teamName, teamNameNo, teamLevel, teamDesc, totalWin, totalLose, todayWin, todayLose, actorInfo, items))

}  // namespace game::GameRequest
