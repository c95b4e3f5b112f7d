/*
 * Ties the inn and support records of the header to the record system, by listing the names of
 * their enum values and fields. Fields are matched by name and need not follow the order in the
 * struct, as InnBalanceData shows. HOLDS marks an int32_t field, or a list of them, whose numbers
 * are values of the given enum. A field added to a struct needs adding to its list here as well to
 * be part of the record.
 */
#include "data/InnRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// Only names are given here; the numbers, which have gaps, come from the enum itself. A pair in
// parentheses, as for TeamActionPoint, gives a value a text that differs from its identifier.
RECORD_ENUM(InnInteractionType, Hello, Talk, Present, Mail, Praise, Cheer, Prank, Touch, Eat, Admob)
RECORD_ENUM(InnRelationCondType, ClearWorldPoint, CompleteQuest, TeamLevel, HasActor, (TeamActionPoint, "__TeamActionPoint"))
RECORD_ENUM(RozoSupportBuffContentsType, None, AdventureChapter, AdventureSubPoint, AdventureHiddenStage, AdventureSubQuest)
RECORD_ENUM(RozoSupportBuffType, ActorBuff, PointRewardBoost)
RECORD_ENUM(RozoSupportType, None, MegapHone, Castanets, Pompom)

RECORD_OF(InnBalanceData, BalanceData, maxRelationNum, closenessGradeCut, interactionCntResetPlan, relationDatas, dialogTransitionDatas,
          admobAdUnit)
RECORD_OF(RozoSupportBalanceData, BalanceData, supportDatas, maxNormalSupportUseCnt, maxEventSupportUseCnt, useCntResetPlan)
RECORD(InnRelationData, race, grade, targetCloseness, conds, costs, scoutCostData, interactionDatas)
RECORD(InnDialogTransitionData, curDialogGrade, nextDialogGrade, nextGradeTransitionRate)
RECORD(RozoSupportData, HOLDS(supportType, RozoSupportType), isEvent, applicableTimePlan, HOLDS(contTypes, RozoSupportBuffContentsType),
       buffDatas, maxBuffApplyCount, accumBonusRewardDatas)
RECORD(InnSchema, teamId, relations)
RECORD(RozoSupportSchema, teamId, HOLDS(lastSupportType, RozoSupportType), applyCnt, dailyUsedCnt, eventDailyUsedCnt, lastUsedTime,
       lastEventUsedTime, histories)
RECORD(InnRelationCondData, HOLDS(type, InnRelationCondType), areaId, openOrder, questName, teamLevel, race)
RECORD(InnScoutCostData, percent, costs)
RECORD(InnInteractionData, HOLDS(type, InnInteractionType), costs, closenessChances, maxCnt, delay, tapOnly)
RECORD(RozoSupportBuffData, HOLDS(buffType, RozoSupportBuffType), actorAbilityType, HOLDS(pointType, GameResourceType), incValue)
RECORD(RozoSupportAccumBonusRewardData, accumCnt, gotchaId)
RECORD(InnRelationSchema, race, closeness, inters)
RECORD(RozoSupportRewardHistorySchema, HOLDS(resType, GameResourceType), itemType, count)
RECORD(InnInteractionClosenessChanceData, chance, deltaRange)

}  // namespace game
