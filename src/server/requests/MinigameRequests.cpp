/*
 * Lists the fields of the minigame requests. Each Start request returns a minigameSeed that the
 * matching End request sends back with the score, and the End responses share one shape:
 * bestScore, oldRank and newRank.
 */
#include "server/requests/MinigameRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Only the defense and mob division End requests carry actionData. Their ActionData records are
// separate types with different lists, so each has its own RECORD_IN before its REQUEST.
REQUEST(StartMiniGameMobDivision, (type), (minigameSeed))
REQUEST(StartMiniGameEllaDefense, (type), (minigameSeed))
REQUEST(StartMiniGameCookingRecipe, (type), (minigameSeed))
REQUEST(StartMiniGameKnifeHit, (type), (minigameSeed))
REQUEST(EndMiniGameCookingRecipe, (type, minigameSeed, curScore), (bestScore, oldRank, newRank))
REQUEST(EndMiniGameKnifeHit, (type, minigameSeed, curScore), (bestScore, oldRank, newRank))
RECORD_IN(EndMiniGameEllaDefense, ActionData, actType, pinRate)
REQUEST(EndMiniGameEllaDefense, (type, minigameSeed, curScore, actionData), (bestScore, oldRank, newRank))
RECORD_IN(EndMiniGameMobDivision, ActionData, btnType, actTime, right, combo)
REQUEST(EndMiniGameMobDivision, (type, minigameSeed, curScore, actionData), (bestScore, oldRank, newRank))
REQUEST(GetMiniGameRankingPaged, (type, isTop, page),
        (pageRanks, teams, repActors, totalRank, myRank, myScore, pageTopRank, page2ndRank, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(GetMyMiniGameRanking, (type), (totalRank, myRank, myScore))
REQUEST(GetMiniGameDailyJoinRewards, (type), (rewards, applyParam))

}  // namespace game::GameRequest
