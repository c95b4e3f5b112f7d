/*
 * Lists the names of the enum values and the fields of the records declared in the header, so that
 * generic record code can work with them by name. Each enum or struct gets one macro entry, and
 * the structs' entries go with the static Type members the header declares. A record that extends
 * another lists only its own fields and names its base, as AdventureSchema does with
 * WorldSchemaBase. Members left out of a list stay outside the record: WorldSchemaBase::worldData
 * is one, and has to be set separately after a record is read.
 */
#include "data/AdventureRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// Only names stand here; the numbers, with gaps such as Reserved = 10, come from the enums in the
// header, so a value added there needs its name added here too. A pair in brackets gives a value a
// text name that differs from its C++ name, as with TeamActionPoint. HOLDS ties a field declared
// as int32_t to the enum its numbers belong to, while WorldPointData::pointType has the enum as
// its own type and is listed plainly. RECORD_NAMED passes the text name separately, because a name
// with a dot in it can't be a C++ identifier.
RECORD_ENUM(AdventureMemberPolicyType, None, AutoSquadMembers, AutoRefActor, AutoRefActorExceptAreas)
RECORD_ENUM(EntityFlag, MainActionDone, Flag1, Flag2, Flag3, Flag4, Flag5, Flag6, Flag7, Flag8, Flag9, Flag10, Flag11, Flag12, Flag13,
            Flag14, Flag15, Flag16, Flag17, Flag18, Flag19, Flag20, Flag21, Flag22, Flag23, Flag24, Flag25, Flag26, Flag27, Flag28, Flag29,
            Flag30, Flag31)
RECORD_ENUM(SpecialQuestMatrixId, None, CategoryLife, Reserved, CategoryBattle, CategoryStory, CategoryEvent, CategoryEventWeekly)
RECORD_ENUM(SpecialQuestMatrixType, Daily, Weekly, Category)
RECORD_ENUM(SpecialQuestPackCategory, None, Daily, Event, Story, Battle)
RECORD_ENUM(SpecialQuestPackCondType, TeamLevel, CompleteQuest, (TeamActionPoint, "__TeamActionPoint"), CompleteAchievement)
RECORD_ENUM(SpecialQuestPackTrait, None, OneWayFlow, Uncancellable, NoAutoPathFindTarget)
RECORD_ENUM(SpecialQuestPackType, None, Pack001, Pack002, Pack003, Pack004, Pack005, Pack006, Pack007, Pack008, Pack100, Pack101, Pack102,
            Pack103, Pack104, Pack105, Pack1000, Pack1001, Pack1002, Pack1003, Pack1004, Pack1005, Pack1006, Pack1007, Pack1008, Pack1009,
            Pack1010, Pack1011, Pack1012, Pack1013, Pack1014, Pack1015, Pack1016, Pack1017, Pack1018, Pack1019, Pack1020, Pack1021,
            Pack1022, Pack1023, Pack1024, Pack1025, Pack2001, Pack2002, Pack2003, Pack2011, Pack2012, Pack2013, Pack2101, Pack2102,
            Pack2103, Pack2111, Pack2112, Pack2113, Pack2201, Pack2202, Pack2203, Pack2204, Pack2211, Pack2212, Pack2213, Pack2214,
            Pack2221, Pack2222, Pack2223, Pack2224, Pack2301, Pack2302, Pack2303, Pack2304, Pack2311, Pack2312, Pack2313, Pack2314,
            Pack2321, Pack2322, Pack2323, Pack2324)
RECORD_ENUM(SpecialQuestRandomPickPolicy, Random, Sequential)
RECORD_ENUM(WorldPointType, None, Field, SubQuest, Repeat)

RECORD_OF(SpecialQuestBalanceData, BalanceData, questPacks, questMatrices, stories)
RECORD(WorldData, width, height, startPointUid, gridWidth, gridWidthSpacing, gridHeight, gridHeightSpacing, backgroundPaths, bossPositions,
       bossScales, useDrag, useFog, points, links, curves)
RECORD(SpecialQuestPackData, HOLDS(questPackType, SpecialQuestPackType), HOLDS(questPackTrait, SpecialQuestPackTrait),
       HOLDS(questPackCategory, SpecialQuestPackCategory), HOLDS(eachQuestRewardPickPolicy, SpecialQuestRandomPickPolicy), questGroups,
       questRewardCandidates, questStepRewards, conds, completeRewards, completeRewardCandidates, plan, acceptDelay, maxCompleteCount,
       clientRaceType, difficulty)
RECORD(SpecialQuestMatrixData, HOLDS(matrixId, SpecialQuestMatrixId), HOLDS(matrixType, SpecialQuestMatrixType), matrixEpoch,
       dailyQuestFilterResetPlan, maxDailyCompletes, dailyCompletesResetPlan, dailyCoolDownReset, dailyCoolDownResetPlan, maxLiveAccepts,
       matrixRows)
RECORD(SpecialQuestStoryData, race, packs, speechKeyIdle, speechKeyComplete)
RECORD(WorldPointData, name, uid, x, y, pointType, isSubPoint, isBossPoint, areaId, stageId, levelSceneName, customLayoutId, locked,
       reqTeamLevel, openOrder, code, randSeed, maxDailyBattleCnt)
RECORD(WorldLinkData, uid, pointUidMin, pointUidMax)
RECORD(WorldCurveData, uid, points)
RECORD(SpecialQuestGroupData, pickNum, HOLDS(pickPolicy, SpecialQuestRandomPickPolicy), candidates)
RECORD(SpecialQuestRewardData, chance, stepQuestName, rewardGens)
RECORD(SpecialQuestPackCondData, HOLDS(condType, SpecialQuestPackCondType), level, questName, achievementId)
RECORD(SpecialQuestMatrixRowData, dailyNumSpawnPacksMin, dailyNumSpawnPacksMax, questPackTypes)
RECORD(SpecialQuestStoryPackData, packType, speechKeyPlaying)
RECORD(WorldSchemaBase, _id, teamId, randSeeds, type, points)
RECORD_OF(AdventureSchema, WorldSchemaBase, play, entities, questGroups, repeatType, repeatPointUid)
RECORD(SpecialQuestPackSchema, teamId, HOLDS(type, SpecialQuestPackType), completedCnt, gids, rewardIdxs, completeRewardIdx, rewardedGids,
       rewardedQids, lastAcceptTime, lastFinishTime, pickTime)
RECORD(SpecialQuestMatrixSchema, teamId, HOLDS(matrixId, SpecialQuestMatrixId), dailyCompletes, currentAccepts, lastCompletedDay,
       questFilterRandSeed)
RECORD(CurvePoint, position, handle1, handle2)
RECORD(SpecialQuestCandidateData, questName, chance)
RECORD_NAMED(AdventureCore_AdventurePlaySchema, "AdventureCore.AdventurePlaySchema", areaId, x, z, rot, memberRaceVars,
             HOLDS(memberPolicyType, AdventureMemberPolicyType), memberPolicyAreaIds)
RECORD_NAMED(AdventureCore_EntitySchema, "AdventureCore.EntitySchema", eid, HOLDS(flag, EntityFlag))
RECORD_NAMED(AdventureCore_QuestGroupSchema, "AdventureCore.QuestGroupSchema", gid, curQid, curStepId, curStepObjProgs, randSeed,
             propagatedQid)
RECORD(WorldPointSchema, pointUid, HOLDS(type, WorldPointType), ranks, dailyBattleCnt, lastBattleTime)

}  // namespace game
