/*
 * Describes the manor records to the record system: each RECORD line names a struct and the fields
 * that belong to its record, in the order in which the header declares them. The two constructors
 * stand here because they create the objects that openPlan and sensor point to, and PlanSchema is
 * only forward-declared in the header. A field added to a struct has to be added to its list too,
 * or the record won't know of it.
 */
#include "data/ManorRecords.h"

#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

// Lists the same members in the same order as the enum in the header, so the two have to be
// changed together.
RECORD_ENUM(ManorTagType, None, UnlockAllDegree)
RECORD_ENUM(MercenarySlotUnlockConditionType, None, TeamLevel, MercenaryUpgradeCount)
RECORD_ENUM(TowerSensorType, None, Sector, Rect)
RECORD_ENUM(WaveClearRewardType, None, BattlePoint, Buff, Life)

RECORD_OF(ManorDefenseBalanceData, BalanceData, maxBattleCnt, energyCost, mercenarySlotCount, resetPlan, manors, towers, mercenaries,
          slotUnlockConditions, hpRatioToJudgeAsDangerous, mercenarySpawnCoolTimeByFullAuto)
ManorData::ManorData() : openPlan(std::make_shared<PlanSchema>()) {}
// HOLDS names the enum behind a field that is a plain int32_t in the struct. The constructor gives
// openPlan an object, while resetPlan of the balance data starts out null.
RECORD(ManorData, type, HOLDS(tag, ManorTagType), levelName, degrees, waveClearRewards, openPlan, rewardCandiateCount, achievementBeginId)
TowerData::TowerData() : sensor(std::make_shared<TowerSensorData>()) {}
// A default-built tower already has a sensor, and that sensor's type is 0, which is
// TowerSensorType::None.
RECORD(TowerData, type, raceType, cost, width, height, isNavMeshObstacle, baseType, sensor, angleConstraint, levels, bpBoostInterval,
       bpBoostAmontPerUpgrades)
RECORD(MercenaryData, type, raceType, reqBattlePoint, spawnCoolTime, lifeTime, keepRange, levels, buyCosts, upgradeCosts)
RECORD(MercenarySlotUnlockConditionData, idx, HOLDS(type, MercenarySlotUnlockConditionType), value)
RECORD(ManorDefenseSchema, teamId, battleCnt, battleCntResetTime, manors, mercs)
RECORD(ManorDegreeData, degree, stageId, layoutId, maxCost, life, clearScore, standardClearTime, timeBonusFactor, lifeBonusFactor,
       surviveHeroBonusFactor, bpBonusFactor, towers)
RECORD(WaveClearRewardData, wave, HOLDS(type, WaveClearRewardType), bp, buffType, buffVal, life)
RECORD(TowerSensorData, HOLDS(type, TowerSensorType), sectorAngle, sectorRadius, forwardOffset, rectWidth, rectHeight)
RECORD(ManorSchema, type, resetTime, degree, usedActorIds, mercSlots, layouts)
RECORD(MercenarySchema, type, upgradeCnt)
RECORD(ManorLayoutSchema, degree, towers)
RECORD(TowerLayoutSchema, type, x, z, angle)

}  // namespace game
