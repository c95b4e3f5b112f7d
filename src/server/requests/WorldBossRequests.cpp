/*
 * Lists the fields sent and received by the world boss requests: entering, the hunt score, and the
 * paged and top rankings.
 */
#include "server/requests/WorldBossRequests.h"

#include "data/ArenaRecords.h"
#include "data/GuildRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "data/WorldBossRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Names follow the header's structs; page stands in both lists of GetWorldBossRankingList because
// request and answer each have such a member.
REQUEST(EnterWorldBoss, (actorIds, recommendDegree), (worldBoss, entry, commonRewardCount))
REQUEST(GetWorldBossHuntScore, (season), (score))
REQUEST(GetWorldBossRankingList, (season, rankingType, isTop, page),
        (pageRanks, teams, guilds, repActors, actorRanks, totalRank, myRank, myScore, pageTopRank, page2ndRank, myPageIndex, minPageIndex,
         maxPageIndex, page))
REQUEST(GetWorldBossTopRankerList, (season, rankingType, count), (ranks, teams, guilds, repActors))

}  // namespace game::GameRequest
