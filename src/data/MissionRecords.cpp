/*
 * Describes the records of missions, expeditions and adventures to the record engine and builds
 * the nested parts of StageBalanceData. Its constructor makes the reset plan and the PvP,
 * expedition, adventure and tournament records, so those pointers are not null in a fresh object.
 * Other plans, such as MissionData's plan, start as null and need a check. HOLDS ties a field
 * stored as int32_t to the enum its numbers come from. The data headers included here supply
 * complete types for make_shared, as the records' header only forward-declares several of them.
 */
#include "data/MissionRecords.h"

#include "data/GotchaRecords.h"
#include "data/PlanRecords.h"
#include "data/PvpRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Record.h"

namespace game {

// In MissionType the event bounds are exclusive, as they have numbers of their own: Event_Start is
// 999, Event001 1000, Event015 1014 and Event_End 1015. The corruption events likewise run from
// 2000 to 2007, between 1999 and 2008.
RECORD_ENUM(ExpeditionType, None, NormalMission, AdventMission, ManorDefense)
RECORD_ENUM(MissionSetType, Normal, Advent, Event)
RECORD_ENUM(MissionType, None, Escort, Conquest, Defense, Solo, PhySurvival, MagSurvival, Advent_Din, Advent_Claire, Advent_Corvane,
            Advent_Mavrok, Event_Start, Event001, Event002, Event003, Event004, Event005, Event006, Event007, Event008, Event009, Event010,
            Event011, Event012, Event013, Event014, Event015, Event_End, CorruptionEvent_Start, CorruptionEvent001, CorruptionEvent002,
            CorruptionEvent003, CorruptionEvent004, CorruptionEvent005, CorruptionEvent006, CorruptionEvent007, CorruptionEvent008,
            CorruptionEvent_End)

StageBalanceData::StageBalanceData()
    : missionBattleCntChargeCntResetPlan(std::make_shared<PlanSchema>()),
      flagPvpNormalData(std::make_shared<FlagPvpData>()),
      flagPvpGrandData(std::make_shared<FlagPvpData>()),
      survivalPvpData(std::make_shared<SurvivalPvpData>()),
      expeditionData(std::make_shared<ExpeditionData>()),
      adventureData(std::make_shared<AdventureData>()),
      tournamentData(std::make_shared<TournamentData>()) {}
// repeatStage is not listed: it is set at run time through SetRepeatStage and is no part of the
// described data.
RECORD_OF(StageBalanceData, BalanceData, stageDataMap, missionSetDatas, missionBattleCntChargeCntResetPlan, flagPvpNormalData,
          flagPvpGrandData, survivalPvpData, expeditionData, adventureData, tournamentData, chestNormalDropDatas, chestRareDropDatas)
RECORD(MissionSetData, HOLDS(setType, MissionSetType), maxSetBattleCnt, resetSetBattleCntPlan, missionDatas, hideNotifierIfOneBattleDone)
RECORD(ExpeditionData, expeditions)
RECORD(AdventureData, defaultActorRaceList, adventureAreaDatas, playerSpeedFactor, degreeCount, worldPointResetPlan,
       adventureMaxWildCardActorNum)
RECORD(MissionData, HOLDS(missionType, MissionType), HOLDS(setType, MissionSetType), isLive, plan, lowerDegreeNums, energyCostsByDegree,
       difficultiesByDegree, questName, maxBattleCnt, chargeCosts, chargeAmount, battleWaitDuration, stageIdsByDegree, levelNamesByDegree,
       customLayoutIdsByDegree, suggestedBattlePowersByDegree, gotchaDatasByDegree, forceUnlock, forceUnlockAllDegrees, cantUseUsedActors,
       useMultiSquad, eventImageUrl)
RECORD(ExpeditionTimeData, HOLDS(type, ExpeditionType), time, maxSimultaneousCnt)
RECORD(AdventureAreaData, areaId, sceneName, repeatQuestLeaderRaceTypeHexp, repeatQuestLeaderRaceTypeGold, repeatQuestLeaderRaceTypeItem)
RECORD(MissionSetSchema, teamId, HOLDS(setType, MissionSetType), battleCnt, battleCntResetTime)
RECORD(MissionSchema, HOLDS(type, MissionType), teamId, battleCnt, chargeCnt, battleCntResetTime, lastChargeTime, battleTime, degree, ranks,
       usedActorIds)
RECORD(ExpeditionSchema, teamId, uid, degree, startTime, endTime, repeatCnt, curActorIds)

}  // namespace game
