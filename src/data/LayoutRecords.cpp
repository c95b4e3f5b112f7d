/*
 * Ties the enums and records of LayoutRecords.h to the record engine by listing their names and
 * fields. The enum lines give enumerators their text names, and the RECORD lines list the fields
 * that belong to a type's static description. A field stored as a plain int32_t is wrapped in
 * HOLDS with the enum its number stands for, so that link exists here and not in the struct. A
 * field added to a struct has to be added to its list as well, or the description won't know it.
 */
#include "data/LayoutRecords.h"

#include "data/CommonRecords.h"
#include "data/StageRecords.h"
#include "engine/record/Record.h"

namespace game {

// The quoted text replaces the C++ identifier as the type's name, since an identifier can't
// contain a dot. In SpawnType below, the pairs in brackets do the same for single enumerators:
// MidBoss goes by "__MidBoss" and Infinity by "__Infinity".
RECORD_ENUM_NAMED(Arena_ScoreRewardType, "Arena.ScoreRewardType", OurTeam, EnemyTeam)
RECORD_ENUM(ChestType, Normal, Rare)
RECORD_ENUM(SpawnMethod, OnAllDead, OnInterval, OnManual, OnStart)
RECORD_ENUM(SpawnPointConditionType, None, Difficulty)
RECORD_ENUM(SpawnSetConstraintType, Role, NumEnemies, SpawnSetId, SpawnSetName)
RECORD_ENUM(SpawnType, Normal, (MidBoss, "__MidBoss"), Boss, DefenseTarget, Wave, Chest, FakeBoss, (Infinity, "__Infinity"), NPC, Supply,
            Slave)
RECORD_ENUM(TeamFlagType, None, Red, Blue, Green, Yellow, Max)

RECORD(LevelData, name, layouts)
RECORD(StageLayoutData, modeType, customLayoutId, startPoints, spawnPoints, capturePoints, damageAreas, triggers, setActorAIPoints,
       strongPoints)
RECORD(KillBuffData, HOLDS(applyTarget, Arena_ActorBuffTargetType), HOLDS(type, ActorAbilityType), val, keepTime, uniqueBuffId)
RECORD(SpawnPointData, guid, activeOnStart, HOLDS(spawnType, SpawnType), HOLDS(spawnMethod, SpawnMethod), HOLDS(teamFlag, TeamFlagType),
       name, HOLDS(chestType, ChestType), x, z, startAngle, spawnUnits, spawnCount, keepRange, startState, hpRecoveryRate,
       HOLDS(aiTargetTactics, AITargetTacticsType), aiAggressionTactics, conditions, rewards, buffs, constraints, extraSkillList,
       difficultyLevels, cantBeTargetPatterns, spawnPhases, spawnInterval, spawnDelay, disableAI, reqHuntScore, exp)
RECORD(StartPointData, index, HOLDS(teamFlag, TeamFlagType), x, z, angle, range, hpRecoveryRate)
RECORD(CapturePointData, name, x, z, scores, reqCount, duration, allowOpponent)
RECORD(WarpPointData, id, x, z, tx, tz, range, activeDelay, prepareDuration)
RECORD(DamageAreaData, name, teamFlag, damageRate)
RECORD(ArenaStrongPointData, line, teamFlag, x, z, guardians, supplies, minions)
RECORD(StageTriggerData, guid, instant, cooltime)
RECORD(SetActorAIPointData, guid)
RECORD(SpawnPointCondition, HOLDS(type, SpawnPointConditionType), val)
RECORD(KillRewardData, buffs, potions, scores, hps, exps)
RECORD(SpawnBuffData, HOLDS(type, ActorAbilityType), val, keepTime)
RECORD(ConstraintInfo, type, intValue, strValue)
RECORD(PotionRewardData, type, val)
RECORD(ScoreRewardData, HOLDS(type, Arena_ScoreRewardType), val)
RECORD(HpRewardData, type, amt, target)
RECORD(ExpRewardData, killAmt, assistAmt)

}  // namespace game
