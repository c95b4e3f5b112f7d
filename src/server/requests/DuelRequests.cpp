#include "server/requests/DuelRequests.h"

#include "data/ArenaRecords.h"
#include "data/GuildRecords.h"
#include "data/MessageRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

REQUEST(EnterDominionView, (), (mmr, lp, leagueId, tier, rank, winningStreak, promotionSeries, demotionSeries, recentGames))
REQUEST(RegisterDominionLeague, (), ())
REQUEST(GetDominionLeagueInfo, (), (mmr, lp, leagueId, tier, rank))
RECORD_IN(GetDominionRankingList, RankInfo, rank, teamId, teamName, point, winningStreak, promotionSeries)
REQUEST(GetDominionRankingList, (leagueId), (list, teams))
REQUEST(CheckDominionPenalty, (), (escapePenaltyTime))
REQUEST(GetDuelInfo, (targetId), (teamName, teamNameNo, teamLevel, teamDesc, totalWin, totalLose, todayWin, todayLose, actorInfo, items))
REQUEST(EnterWorldBoss, (actorIds, recommendDegree), (worldBoss, entry, commonRewardCount))
REQUEST(GetWorldBossHuntScore, (season), (score))
REQUEST(GetWorldBossRankingList, (season, rankingType, isTop, page),
        (pageRanks, teams, guilds, repActors, actorRanks, totalRank, myRank, myScore, pageTopRank, page2ndRank, myPageIndex, minPageIndex,
         maxPageIndex, page))
REQUEST(GetWorldBossTopRankerList, (season, rankingType, count), (ranks, teams, guilds, repActors))

}  // namespace game::GameRequest
