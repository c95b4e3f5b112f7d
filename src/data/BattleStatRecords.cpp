/*
 * Lists the fields of the battle statistics structs for RECORD, which ties them to each struct's
 * Type.
 */
#include "data/BattleStatRecords.h"

#include "engine/record/Record.h"

namespace game {

// The names stand in the order of the header's declarations. A field added there has to be named
// here too, or the record code won't know of it.
RECORD(KillDesc, raceType, count, isElite)
RECORD(BattleStat, outdated, owned, actorId, masterId, teamId, actorType, masterActorType, towerType, teamFlag, cellX, cellY, race, grade,
       level, encLevel, awkLevel, battlePower, kills, deaths, assists, evades, criticals, damageDealt, minDamageDealt, maxDamageDealt,
       physicalDamageDealt, magicDamageDealt, damageTaken, physicalDamageTaken, magicDamageTaken, pureDamageTaken, minPureDamageTaken,
       maxPureDamageTaken, healed, heal, drainedHp, losedHp, exploitedHp)
RECORD(FlagPvpStatRecordSchema, race, battleCnt, avgAtk, avgDef, avgHealed, avgHeal, avgEvd, avgCri, avgKill, totDeath)
RECORD(FlagPvpStatSchema, teamId, type, timestamp, round, battleCnt, records)

}  // namespace game
