/*
 * Plain records of battle results: kills by kind, one fighter's figures, and a team's flag battle
 * figures as a head with a list of rows. They hold no logic; each has a Type through which the
 * record code reaches its fields.
 */
#pragma once

#include "core/RecordBasics.h"

namespace game {

/// How many of one kind of enemy a battle killed.
struct KillDesc {
    int32_t raceType = 0;
    int32_t count = 0;
    bool isElite = false;
    static const RecordType Type;
};

/// One fighter's deeds in a battle.
struct BattleStat {
    bool outdated = false;
    bool owned = false;
    String actorId = Empty;
    String masterId = Empty;
    String teamId = Empty;
    int32_t actorType = 0;
    // Starts at -1, unlike actorType, so that 0 can be told from a value that was never set.
    int32_t masterActorType = -1;
    int32_t towerType = 0;
    int32_t teamFlag = 0;
    int32_t cellX = 0;
    int32_t cellY = 0;
    int32_t race = 0;
    int32_t grade = 0;
    int32_t level = 0;
    int32_t encLevel = 0;
    int32_t awkLevel = 0;
    int32_t battlePower = 0;
    int32_t kills = 0;
    int32_t deaths = 0;
    int32_t assists = 0;
    int32_t evades = 0;
    int32_t criticals = 0;
    int32_t damageDealt = 0;
    int32_t minDamageDealt = 0;
    int32_t maxDamageDealt = 0;
    int32_t physicalDamageDealt = 0;
    int32_t magicDamageDealt = 0;
    int32_t damageTaken = 0;
    int32_t physicalDamageTaken = 0;
    int32_t magicDamageTaken = 0;
    int32_t pureDamageTaken = 0;
    int32_t minPureDamageTaken = 0;
    int32_t maxPureDamageTaken = 0;
    // Healing and lost health are fractions, while damage is whole; a float is exact for whole
    // numbers only up to 16,777,216.
    float healed = 0;
    float heal = 0;
    float drainedHp = 0;
    float losedHp = 0;
    float exploitedHp = 0;
    static const RecordType Type;
};

// A row of FlagPvpStatSchema::records: averages as fractions, but deaths as a whole total.
struct FlagPvpStatRecordSchema {
    int32_t race = 0;
    int32_t battleCnt = 0;
    float avgAtk = 0;
    float avgDef = 0;
    float avgHealed = 0;
    float avgHeal = 0;
    float avgEvd = 0;
    float avgCri = 0;
    float avgKill = 0;
    int32_t totDeath = 0;
    static const RecordType Type;
};

struct FlagPvpStatSchema {
    // Starts as NilId, whereas BattleStat::teamId starts as Empty; a test for "no team" has to
    // suit the record.
    String teamId = NilId;
    int32_t type = 0;
    int64_t timestamp = 0;
    int32_t round = 0;
    int32_t battleCnt = 0;
    List<Ptr<FlagPvpStatRecordSchema>> records;
    static const RecordType Type;
};

}  // namespace game
