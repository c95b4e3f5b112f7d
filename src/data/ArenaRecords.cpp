/*
 * Describes the arena's records and enums to code that handles them by type: the macro calls list
 * members or values by name, and the result is the Type or EnumNames that the header declares.
 * Almanac::Read is one user: it compares the address of ArenaBalanceData::Type, then walks the
 * listed members down to the plans. A member that is declared in the header but not listed here
 * stays out of such walks. The two constructors stand here too, since std::make_shared needs
 * complete types and the header only declares many of them.
 */
#include "data/ArenaRecords.h"

#include "data/ExpRecords.h"
#include "data/ExtraBuffOpUtil.h"
#include "data/LayoutRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Record.h"

namespace game {

// The values repeat the enumerators of the header by name, so a new one has to be added in both
// places, or it has no name here. Enums with an underscore in their C++ name carry a second name
// with a dot, as Arena_TierType has "Arena.TierType". That string is written out by hand, so
// renaming the C++ enum leaves it as it is.
RECORD_ENUM_NAMED(Arena_BonusScoreConditionType, "Arena.BonusScoreConditionType", None, Kill, UseRace, UseRole)
RECORD_ENUM_NAMED(Arena_RevivePositionType, "Arena.RevivePositionType", StartPoint, Current)
RECORD_ENUM_NAMED(Arena_ReviveType, "Arena.ReviveType", None, Auto, Select)
RECORD_ENUM_NAMED(Arena_TierType, "Arena.TierType", Unrank, Bronze5, Bronze4, Bronze3, Bronze2, Bronze1, Silver5, Silver4, Silver3, Silver2,
                  Silver1, Gold5, Gold4, Gold3, Gold2, Gold1, Platinum5, Platinum4, Platinum3, Platinum2, Platinum1, Diamond5, Diamond4,
                  Diamond3, Diamond2, Diamond1, Master5, Master4, Master3, Master2, Master1, Challenger)
RECORD_ENUM_NAMED(RaidRequirementData_Type, "RaidRequirementData.Type", ActorGrade, ActorAwkLevel, TeamLevel, Achievement, HunterLv,
                  HeroBattlePower)
RECORD_ENUM(WorldBossSupplyType, None, Spawn)

ArenaBalanceData::ArenaBalanceData()
    : hireHelpRankResetPlan(std::make_shared<PlanSchema>()),
      dominionCommonData(std::make_shared<DominionCommonData>()),
      raidCardCommon(std::make_shared<RaidCardCommonData>()),
      raidResetPlan(std::make_shared<PlanSchema>()),
      raidOfficeResetPlan(std::make_shared<PlanSchema>()),
      hunterLvExpTable(std::make_shared<ExpTableData>()) {}
// BalanceData is named as the base, and Almanac's walk goes through the base's members before
// these. worldBossDatas has to be in the list: Almanac::Read first replaces its rows by one for
// each season, then collects the times of whatever the listed members reach. The six records made
// in the constructor exist before any data is read, so code that meets an unfilled container finds
// empty records there and not null.
RECORD_OF(ArenaBalanceData, BalanceData, levels, userBotSampleNum, friendBotSampleNum, userBotReuseDelay, userBotCostByGrade,
          friendUserBotCostByGrade, excludeGameResources, excludeGotchaIds, hireHelpRankResetPlan, dominionCommonData, dominionDatas,
          duelDatas, raidCardCommon, raidCards, raidOfficeSlotDatas, raidResetPlan, raidOfficeResetPlan, raidOfficeGoldRewardPerSlot,
          maxHunterLv, hunterLvExpTable, worldBossDatas)
RECORD(DominionCommonData, requireWinCountForPromote, promotionSeriesCount, demotionSeriesCount, requireLeaguePointForPromote, defaultMmr,
       ignoreMmrMatchingTime, useBotMatchingTime, minBonusMmr, bonusMmrTimeInterval, bonusMmrRate, maxProficiency, incProficiencyPerGame,
       requiredMinHeroGrade)
DominionData::DominionData() : actorParameterTable(std::make_shared<ActorParameterTableData>()) {}
// HOLDS ties an int32_t member to the enum whose values it carries, as it ties DominionSchema's
// tier to Arena_TierType; in the struct the member stays a number. reviveType is listed plainly
// here, without an enum. The order of names matters for times: Almanac's Collect pairs the yearly
// int64_t members of one record as it meets them, the first as the start and the next as the end,
// so a start has to be listed before its end.
RECORD(DominionData, type, stageId, startDelay, useMatchmaking, maxLeagueParticipants, gameDuration, reviveLimitTime, maxEntryNum,
       minEntryNum, levelName, killScore, killHpRecoveryRate, multiKillTimeout, prepareDuration, reviveType, reviveDuration, maxReviveCount,
       allowSameHero, allowSameRole, fillBot, escapePenaltyDuration, defaultMmr, winScore, rotationHeroes, heroBuffs, multiKillBonus,
       spawnPoints, startPoints, capturePoints, warpPoints, damageAreas, rewards, strongPoints, actorParameterTable, maxLevel,
       levelUpRecoveryHpRatio, levelUpExpTable, killExp, assistExp, killExpWeightOnLevelDiff, assistExpWeightOnLevelDiff)
RECORD(DuelData, type, levelName, prepareDuration, round, roundStartDelay, roundDuration, startPoints, heroBuffs)
RECORD(RaidCardCommonData, dailyFreeJoinCount, dailyFreeSearchCount, dailyPaidJoinTicketCount, dailyPaidSearchCount, maxCardCount,
       minSweepGapDegree, paidSearchCost, paidJoinCost, friendCommonRewardShareChance, friendCommonRewardKeepTime,
       dailyMaxFriendCommonRewardShareCount)
RECORD(RaidCardData, type, maxEntryNum, keepTime, winScore, gameDuration, HOLDS(revivePosType, Arena_RevivePositionType),
       HOLDS(reviveType, Arena_ReviveType), reviveDuration, botAutoReviveDelay, startDelay, prepareDuration, userBotType, clearScore,
       freeReviveCount, maxReviveCount, reviveCrystal, degrees)
RECORD(RaidOfficeSlotData, slotId, reqHunterLv)
RECORD(WorldBossData, season, bgTextureType, openPlan, roundPlan, resetPlan, gameDuration, prepareDuration, startDelay, maxEntryNum,
       maxSubActorNum, HOLDS(reviveType, Arena_ReviveType), reviveDuration, maxReviveCount, reviveCrystal, freeReviveCount, maxSuccessCnt,
       allowSameHero, allowSameRole, botAutoReviveDelay, friendCommonRewardShareChance, friendCommonRewardKeepTime,
       dailyMaxFriendCommonRewardShareCount, dailyMaxFriendCommonRewardReceiveCount, squadConstraint, difficulties, supplies)
RECORD(RaidSchema, teamId, hunterLv, hunterExp, lastResetTime, cards, officeSlots, lastOfficeResetTime, lastOfficeSlotNum, freeSearchCount,
       paidSearchCount, freeJoinCount, paidJoinTicketCount, paidJoinTicketBuyCount, maxDegree)
RECORD(DuelSchema, teamId, todayWin, todayLose, totalWin, totalLose)
RECORD(DominionSchema, teamId, mmr, lp, HOLDS(tier, Arena_TierType), leagueId, winningStreak, promotionSeries, demotionSeries, recentGames,
       escapePenaltyTime)
RECORD(WorldBossEntrySchema, _id, teamId, season, successCnt, totalHelpCnt, totalSuccessCnt, successCntResetTime)
RECORD(RotationHeroData, race, grade, level, week, maxWeek, baseTime)
RECORD(ActorParameterTableData, datas)
RECORD(RaidCardDegreeData, degree, suggestedBattlePower, bossLevel, slaveLevel, requirements, rewards, bossSet, slaveSet, midBossSet,
       levelSet, slaveSpawnCount, spawnPhaseSet)
RECORD(WorldBossDifficultyData, type, stageId, levelName, suggesstedBpFactor, remainTimeBonusScoreFactor, remainTimeBonusScoreFactorByStep,
       steps, clearScorePerStep, bonusScores, pointRewardIncAmountPerStep, itemRewardIncAmountPerStep, basicRewards, helperRewards,
       exRewardsPerStep)
RECORD(ArenaSupplyData, step, unlockScore, HOLDS(supplyType, WorldBossSupplyType), raceType, levels, spawnPointName, buffType, buffVal,
       buffKeepTime, HOLDS(buffTargetType, Arena_ActorBuffTargetType))
RECORD(RaidCardSchema, id, type, degree, bossType, randSeed, expireTime, done, hasReward, lastUseRace)
RECORD(RaidOfficeSlotSchema, slotId, actorId)
RECORD(ActorParameterTableRaceData, raceType, HOLDS_NULL(abilities))
RECORD(RaidRequirementData, type, actorRaceType, actorGrade, actorAwkLevel, teamLevel, aid, hunterLv, battlePower)
RECORD(RaidLevelData, name, spawnPoints, startPoints)
RECORD(WorldBossDifficultyStepData, customLayoutId, fixedSuggestedBp, enemyLevel, spawnPoints, startPoints, triggers, setActorAIPoints,
       stepBuffOpDatas)
RECORD(ArenaBonusScoreData, id, HOLDS(conditionType, Arena_BonusScoreConditionType), conditionValueInt, conditionValueStr, score,
       incScorePerStep)
RECORD_NAMED(WorldBossDifficultyData_PointAmountPerStep, "WorldBossDifficultyData.PointAmountPerStep",
             HOLDS(resourceType, GameResourceType), step, amount)
RECORD_NAMED(WorldBossDifficultyData_ItemAmountPerStep, "WorldBossDifficultyData.ItemAmountPerStep", itemType, amount, step)
RECORD_NAMED(ArenaSupplyData_LevelData, "ArenaSupplyData.LevelData", type, level)
RECORD_NAMED(ActorParameterTableRaceData_AbilityData, "ActorParameterTableRaceData.AbilityData", maxValue, ratios)
RECORD(WorldBossDifficultyStepBuffOpData, raceType, HOLDS_AMOUNTS(buffOps, ActorAbilityType, &ExtraBuffOpUtil::MakeOpVal))

}  // namespace game
