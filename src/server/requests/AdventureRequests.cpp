/*
 * Lists the record fields of the requests for adventure battles, alchemy, expeditions and feeding.
 * Records nested in a request, such as its log data or units, have their own entry ahead of the
 * request that holds them. StartAdventureBattle answers with a battleSeed, and EndAdventureBattle
 * has a field of that name in its report.
 */
#include "server/requests/AdventureRequests.h"

#include "data/AdventureRecords.h"
#include "data/AdventureSyncContext.h"
#include "data/BattleStatRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// The requests that start or collect alchemy and expeditions work on lists of units. A
// ResponseUnit carries a reqUnit, so the answer itself tells which slotIdx or uid it is for: the
// result for slot 2 is the one whose reqUnit has slotIdx 2, wherever it stands in the list.
REQUEST(StartAdventureBattle, (pointUid, stageId), (battleSeed, point))
RECORD_IN(EndAdventureBattle, LogData, teamPower, clearGrade, chapterNum, battleStats)
REQUEST(EndAdventureBattle,
        (battleSeed, stageRank, actorIds, actorRaces, enemyKillDescs, extraGoldReward, refStageId, rewardStageId, specialQuestStoryPackType,
         logData),
        (rewards, applyParam, point, repeatType, repeatPointUid))
REQUEST(SyncAdventure, (syncContext), ())
REQUEST(ChangeAlchemyRecipe, (slotIdx, gameResourceType, itemType), ())
REQUEST(RemoveAlchemyRecipe, (slotIdx), ())
REQUEST(ChangeAlchemyActorSlot, (slotIdx, actorSlotIdx, actorId), ())
RECORD_IN(StartAlchemy, RequestUnit, slotIdx, tryCnt)
RECORD_IN(StartAlchemy, ResponseUnit, reqUnit, lastCraftStartTime, applyParam)
REQUEST(StartAlchemy, (units), (units))
REQUEST(ImmediateAlchemy, (slotIdx), (tryCnt, immediateCnt, applyParam))
RECORD_IN(GetAlchemyReward, RequestUnit, slotIdx)
RECORD_IN(GetAlchemyReward, ResponseUnit, reqUnit, tryCnt, lastCraftStartTime, rewards, gotchaRewardsList, applyParam)
REQUEST(GetAlchemyReward, (units), (units))
RECORD_IN(StartExpedition, RequestUnit, uid, squadIdx, degree, repeatCnt)
RECORD_IN(StartExpedition, ResponseUnit, reqUnit, applyParam, missionSet, mission, manorDefense, manor)
REQUEST(StartExpedition, (units), (units))
RECORD_IN(GetExpeditionReward, RequestUnit, uid)
RECORD_IN(GetExpeditionReward, ResponseUnit, reqUnit, rewards, applyParam)
REQUEST(GetExpeditionReward, (units), (units))
REQUEST(EatFood, (race, consumableFoodType), (incAmount, incSatiety))

}  // namespace game::GameRequest
