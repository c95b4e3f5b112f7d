/*
 * Registers the player-against-player records with the record system: balance rows read from
 * configuration, and the entries, opponents and battle records kept for teams. Each RECORD list
 * turns a struct's fields into named members that generic code can walk, as NeededParts::Complete
 * does to fill in absent parts. It looks some of them up by name, such as resetOpponentCost,
 * cycleRange and numRange, so these must stay both in their struct and in their list. The plan and
 * reward headers are included because the structs only forward-declare those types.
 */
#include "data/PvpRecords.h"

#include "data/ExtraBuffOpUtil.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// Several fields are plain int32_t in the structs and get their meaning from the lists below:
// HOLDS ties a number to an enum, as with the types of FlagPvpEntrySchema and
// SurvivalPvpGimmickWorldBossData, and HOLDS_AMOUNTS ties a list of numbers to ActorAbilityType
// and ExtraBuffOpUtil::MakeOpVal. SurvivalPvpBonusData::bonusType is declared as its enum and
// needs neither. When a field is added, renamed or given another enum, its list must change with
// it, or code that works through the members will not see the field as the struct has it.
RECORD_ENUM(FlagPvpType, Invalid, Normal, Grand)
RECORD_ENUM(SurvivalPvpBonusType, Gold, Item, Buff, Potion)
RECORD_ENUM(SurvivalPvpWorldBossType, TimePanelty, GameOver)

RECORD_OF(TeamGeneratorBalanceData, BalanceData, flagPvpTeamDatas, survivalPvpTeamDatas, degreeDatas)
RECORD(FlagPvpData, resetTierDelay, tierRewardDatas, resetTierPlan, resetTierPreparingDuration, resetRewardPlan, opponentNumUpper,
       opponentNumLower, opponentSearchRange, resetOpponentCost, freeResetOpponentCnt, maxResetOpponentCnt, resetOpponentResetCntPlan,
       HOLDS_AMOUNTS(extraBuffOps, ActorAbilityType, &ExtraBuffOpUtil::MakeOpVal), timeBuffDatas, controlActorNum,
       controlActorCoolDownResetAtStart, rpRechargeRate, battleDuration, tierBpCriterias, battlePowerDatas, challengerRankCriteria,
       lpWinMin, lpWinMax, lpWinMaxDiff, lpLoseMin, lpLoseMax, lpLoseMaxDiff, lpWinMinForBI, lpWinMaxForBI, lpWinMaxDiffForBI,
       lpLoseMinForBI, lpLoseMaxForBI, lpLoseMaxDiffForBI, tierFixedLpCriterias, tierFixedLpWinAmounts, tierFixedLpLoseAmounts,
       tierFixedLpWinAmountsForBI, tierFixedLpLoseAmountsForBI, breakIntoNum, breakIntoDelay,
       HOLDS(breakIntoAiTargetTactics, AITargetTacticsType), maxRetryCnt, damageWeight, shieldWeight)
RECORD(SurvivalPvpData, resetPlan, resetPreparingDuration, rewardResetPlan, tierBpCriterias, maxBattleCnt, rankRewardDatas,
       higherRankRewardDatas, defaultScoreFactor, maxBattleExitCnt, penaltyRate, maxPenaltyRate, attrRotationCriteriaTime, attrTable,
       skipableCycleDatas, maxCycle, opponentNumPerCycle, opponentSearchDatas, squadCntPerCycle, syncWaitTime, timeOutSecOnMyActorsDead,
       oppSpawnInsideRange, oppSpawnOutsideRange, oppHpRateForNextWave, chestDespawnTime, goldWallDespawnTime, mimicMoveSpeed,
       cantBeTargetDelayTime, potionRecoverRatio, bonusDatas, trapDatas, trapSpawnTimeDatas, damageAreaDatas, cannonDatas, cannonLayouts,
       worldBossDatas, penaltyWorldBossSpawnTimeDecFactor, penaltyWorldbossMinimumSpawnTime, gameEndWorldBossSpawnTimeDecFactor,
       gameEndWorldbossMinimumSpawnTime, cycleDegreeDatas, aiHeroExtraBuffOps, oppHeroExtraBuffOps, heroExtraBuffOps, shieldWeight,
       killPlusScoreRate, timeScorePerSec, timeLimitDic, timeLimitDecFactor, minTimeLimitForScoreCalc, oppHeroKillScoreDic,
       oppMonsterKillScoreDic)
RECORD(TournamentData, maxEntryNum, maxMatchPerSimulate, roundRewardDatas, openPlan, dailyReadyPlan, dailySimulatePlan, closePlan)
RECORD(TeamGeneratorTeamData, levelRange, hunterLvRange, actorDegreeRange)
RECORD(TeamGeneratorDegreeData, levelRange, grade, skillLevels)
RECORD(FlagPvpTierRewardData, tier, rankRewardDatas, higherRankRewardDatas)
RECORD(FlagPvpTimeBuffData, time, HOLDS_AMOUNTS(extraBuffOps, ActorAbilityType, &ExtraBuffOpUtil::MakeOpVal))
RECORD(FlagPvpBattlePowerData, criteriaBp, minimumHonor)
RECORD(SurvivalPvpSkipableCycleData, defaultScore, maxCycle, bonusScore)
RECORD(SurvivalPvpSearchData, cycle, tier, upperRange, lowerRange)
RECORD(SurvivalPvpBonusStateSchema, cycle, idx, seed)
RECORD(SurvivalPvpBonusData, bonusType, groupId, cycleRange, numRange, chance, extraBuffDatas, rewardGenDatas)
RECORD(SurvivalPvpGimmickTrapData, race, layout)
RECORD(SurvivalPvpTrapSpawnTimeData, cycle, spawnTimeList)
RECORD(SurvivalPvpGimmickDamageAreaData, cycle, startTime, interval, damageRatePerMaxHp, race)
RECORD(SurvivalPvpGimmickCannonData, cycle, time, race, level)
RECORD(SurvivalPvpGimmickWorldBossData, cycle, time, attackCnt, HOLDS(type, SurvivalPvpWorldBossType), race)
RECORD(SurvivalPvpDegreeData, monsterDatas)
RECORD(TournamentRoundRewardData, round, rewardsForWinner, rewardsForLoser, rewardsForCheering, rewardsForHitCheerer)
RECORD(FlagPvpEntrySchema, teamId, HOLDS(type, FlagPvpType), tier, tierResetTime, tierAssignedTime, tierAssignedBp, rank, lp, rewardTier,
       rewardRank, rewardTotalRank, rewardAssignedBp, rewardResetTime, atkWin, atkLose, defWin, defLose, attacks, defenses, opponents,
       opponentsWin, opponentsLose, opponentsBreakInto, opponentResetCnt, lastOpponentResetCntResetTime, curAtkSquadIdx, lastBattleSeed)
RECORD(SurvivalPvpEntrySchema, teamId, tier, tierResetTime, tierAssignedTime, isBattleStarted, extraBuffOps, initialCycle, attrTag,
       battleCnt, battleCntResetTime, rank, defaultScore, timeScore, score, bestScore, bestCycle, rewardRank, rewardTotalRank,
       rewardResetTime, actorStates, exitCnt, penaltyCnt)
RECORD(SurvivalPvpMonsterData, isBoss, raceType, level, HOLDS_AMOUNTS(buffOps, ActorAbilityType, &ExtraBuffOpUtil::MakeOpVal))
RECORD(FlagPvpRecordSchema, timestamp, oppName, oppNameNo, oppLevel, oppRank, oppSucRate, oppSucRateNum, oppActors, win, breakInto)
RECORD(FlagPvpOpponentSchema, teamId, lpGain, retryCnt)
RECORD(SurvivalPvpActorStateSchema, actorId, hpRate, inSquad)
RECORD(FlagPvpRecordActorSchema, race, costume, slotIdx, bp)

}  // namespace game
