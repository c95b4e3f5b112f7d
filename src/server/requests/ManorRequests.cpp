/*
 * Lists the fields of the requests for manor layouts, mercenaries and defense battles, including
 * the paged defense ranking.
 */
#include "server/requests/ManorRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/ManorRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// A bare type is a manor type in SaveManorLayout and GetManorDefenseRankingList but a mercenary
// type in BuyMercenary and UpgradeMercenary. The ranking's page occurs twice, as separate request
// and response members.
REQUEST(SaveManorLayout, (type, layout), ())
REQUEST(UpdateMercenarySlot, (manorType, mercs), ())
REQUEST(BuyMercenary, (type), (merc, applyParam))
REQUEST(UpgradeMercenary, (type), (upgradeCnt, applyParam))
REQUEST(StartManorDefenseBattle, (manorType, stageId), (battleSeed, manorDefense, manor))
REQUEST(EndManorDefenseBattle, (isCleared, isPerfectCleared, manorType, stageId, battleSeed, score, squadIdx),
        (usedActorIds, rewards, applyParam, battleCnt, newRank, degree, isChallenge))
REQUEST(GetManorDefenseRankingList, (type, isTop, page),
        (pageRanks, teams, repActors, totalRank, myRank, myScore, pageTopRank, page2ndRank, myPageIndex, minPageIndex, maxPageIndex, page))

}  // namespace game::GameRequest
