/*
 * Describes the enums and structs of the stage header to the record system: each macro names a
 * type and then its values or members. The lists repeat the header by hand, so a change to a field
 * or enumerator there has to be matched here. Members that C++ sees as bare int32_t get their
 * meaning in these lists, through HOLDS with an enum type, or HOLDS_AMOUNTS with an enum type and
 * a function that makes the value. StageData also gets its constructor here, since two of its
 * parts begin as real records.
 */
#include "data/StageRecords.h"

#include "data/ExtraBuffOpUtil.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// In these enum lists a bare name stands for itself, while a bracketed pair gives an enumerator a
// text of its own: StageType::Explorer goes with "__Explorer" and StageType::Infinity with
// "__Infinity". Code that looks for the text "Explorer" would therefore not be using the name
// given here. The lists carry no numbers, so the 99999 of GameObjectiveConditionType::Never stands
// in the header alone.
RECORD_ENUM(ChestDropType, None, Potion, Coin)
RECORD_ENUM(GameObjectiveConditionType, AllSpawnEnemyDead, AllWaveEnemyDead, AllPlayerDead, ActorDead, DefenseTargetDead, EscortTargetDead,
            TimeOver, EscortTargetArrived, WithinTimeLimit, AllPlayerAlived, CriticalCount, ActorKillCount, MaxDamage, ActorIncluded,
            RoleExcluded, PropBroked, AllPropBroked, SkillNotUsed, OnlyDefaultAttackUsed, ObjectivesAllAttained, StageVictory,
            ClearStageSubGoalGroup, FlagPvpTimeOutVictory, FlagPvpTimeOutDefeat, Life, SurvivalPvpAllPlayerDead, SurvivalPvpTimeOut,
            SurvivalPvpForceGameEnd, Never)
RECORD_ENUM(GameObjectiveType, Victory, Defeat, Rank, SpecialRank)
RECORD_ENUM(StageType, Normal, Escort, Conquest, Defense, Solo, Survival, Reflect, (Explorer, "__Explorer"), WorldBoss,
            (Infinity, "__Infinity"), IntroTutorial, Raid, ManorDefense, Dominion)

RECORD_OF(BattleBalanceData, BalanceData, hpPerStamina, atkPerStr, phyDefPerRes, magDefPerInt, mpMax, mpRecoveryPerSec, mpKillRecovery,
          rpMax, rpCostForRage, minDmgStart, guaranteeDmgRateBeforeApplyDef, guaranteeDmgRateAfterApplyDef, tarDefWeight, baseDefRate1,
          baseDefRate2, minDefRate, maxDefRate, maxDefRateBaseVal, defWeight1, defWeight2, defPiercingStartAddDmg_DefDiff,
          defPiercingEndAddDmg_DefDiff, defPiercingEachAddDmg, defPiercingMaxAddDmgWeight, defPiercingEachDefReduce,
          defPiercingMaxDefReduceWeight, minEliteEnemyAtkRate, maxEliteEnemyAtkRate, minNormalEnemyAtkRate, maxNormalEnemyAtkRate,
          minPvPAtkRate, maxPvPAtkRate, minSkillAtkRate, maxSkillAtkRate, minUltimateSkillAtkRate, maxUltimateSkillAtkRate, criDmgRate,
          minCriDmgRate, maxCriDmgRate, criBaseDefaultDmgRate, tarCriWeight, baseCriRate1, baseCriRate2, minCriRate, maxCriRate,
          maxCriRateBaseVal, tarEvdWeight, baseEvdRate1, baseEvdRate2, minEvdRate, maxEvdRate, maxEvdRateBaseVal, minCCKeepTime,
          minAbnormalKeepTime, bleedingInc, bleedingTerm, poisoningTerm, burningTerm, potionRecoverRatio, minMoveSpdRate, maxMoveSpdRate,
          minAtkSpdRate, maxAtkSpdRate, maxCooltimeReductionRate, strongTagWeight, weakTagWeight, minDynamicAtkRate, maxDynamicAtkRate,
          minDynamicDefRate, maxDynamicDefRate, minBornAbilityHpWeight, maxBornAbilityHpWeight, opponentMaxHPOperationMaxWeightBaseOnSelf,
          defRateOfReflect, defaultAttackDefMaxRate, itemBP_OperationPtPerRarity, itemBP_OperationPtIncPerLevel, skillBPPerLevel,
          flagPvpTargetSort_maxTargetForRange, flagPvpTargetSort_maxTargetForMelee, flagPvpTargetSort_maxTargetForAssassin,
          flagPvpTargetSort_distGapForRange, flagPvpTargetSort_distGapForMelee, flagPvpTargetSort_dispGapForAssassin,
          flagPvpTargetSort_nearTargetWeight, flagPvpTargetSort_checkTargeterDistForRange, flagPvpTargetSort_checkTargeterDistForMelee,
          flagPvpTargetSort_checkSlaveTargeterForAssassin, flagPvp_targetingSwitchDelay, flagPvp_targetSwitchCurAtkWeightForMelee,
          flagPvp_targetSwitchCurAtkWeightForRange, buff_lowHpRate, buff_focusedNormalHitAtkRate_hitStackCount,
          buff_focusedNormalHitAtkRate_stackDuration, buff_focusedNormalHitHpToAtkRate_hitStackCount,
          buff_focusedNormalHitHpToAtkRate_stackDuration, buff_criticalDmgRateToAtkRate_maxAtkRate, buff_skillAtkRateToAtkRate_maxAtkRate,
          evadeDelay, maxExploitHpRate, abilityValueLimitInGlobalBuff, anchorBonusDistForArenaWorldBossNpc,
          warriorBonusDistForArenaWorldBossNpc, anchorBonusDistForArenaRaidNpc, warriorBonusDistForArenaRaidNpc)
StageData::StageData() : defenseData(std::make_shared<DefenseData>()), repeatBalanceData(std::make_shared<StageRepeatBalanceData>()) {}
// The constructor above makes defenseData and repeatBalanceData, so a new stage has both, while
// squadConstraint and breakIntoData begin null and need a test before use. In the lists below,
// HOLDS ties a number to its enum: roleTypesFilter is a list of int32_t in C++, but its entries
// are ActorRoleType values. raceTypesFilter has no such mark and stays plain numbers. The same
// goes for SpawnUnitData::buffOps, marked with ActorAbilityType and MakeOpVal, against
// PredefinedActorData::extraOps, which is unmarked.
RECORD(StageData, energyCost, stageType, stageId, squadConstraint, enemies, bosses, fakeBosses, escortTargets, spawnSets, defenseData,
       repeatBalanceData, conquestTime, survivalTime, rewardGens, rewardGensForSweep, rewardGensForPerfectRank, rankObjectives,
       baseEnemyLevelForSuggestedBP, breakIntoData, suggestedBattlePower)
RECORD(ChestDropData, dropType, chance, amount)
RECORD(SquadConstraint, useConstraint, maxActorNum, HOLDS(raceTagFilter, RaceTag), HOLDS(damageTypeFilter, DamageType),
       HOLDS(roleTypesFilter, ActorRoleType), useRoleTypesFilterToExclude, raceTypesFilter, useRaceTypesFilterToExclude, customMainSquadIdx,
       predefinedActorDatas)
RECORD(SpawnUnitData, raceType, costumeType, level, HOLDS_AMOUNTS(buffOps, ActorAbilityType, &ExtraBuffOpUtil::MakeOpVal), actorConditions,
       dropPotionRange, battlePoint, decLifeAmt, spawnCount)
RECORD(SpawnSetData, setId, setName, reqPlayerRaceTypes, unitIdxs)
RECORD(DefenseData, maxWave, waveDelays, targets)
RECORD(StageRepeatBalanceData, weightHexp, weightGold, weightMobLevel, spawnRateHexp, spawnRateGold, spawnRateItem)
RECORD(RankObjectiveData, HOLDS(condition, GameObjectiveConditionType), HOLDS(objective, GameObjectiveType), isSpecialRank, time, count,
       value, actorRaceType, roleType, skillTagType, targetObjective, subGoalGroupLocalKey, subGoalGroupLocalParam, subGoalGroupId)
RECORD(StageBreakIntoData, cooltime, actorKeepTime, canReuseActor, maxActorNum, canAddActorByDead, spawnDist, maxCount)
RECORD(HeroBuffData, type, val, keepTime)
RECORD(PredefinedActorData, actor, extraOps)
RECORD(SpawnUnitActorConditionData, actorConditionType, value, keepTime)

}  // namespace game
