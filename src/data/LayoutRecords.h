/*
 * Describes a level as a tree of plain records. LevelData holds layouts, a layout holds its
 * points, areas and triggers, and a spawn point holds its units, conditions, buffs and kill
 * rewards. Child records hang on Ptr inside lists, which is why forward declarations are enough
 * here. Most enum values are kept as int32_t, and the static Type of a record describes its fields
 * to the engine. The records have no methods, so code that reads them has to check ranges and null
 * entries itself.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Enums.h"

namespace game {

// The pointer parameter of EnumNames only selects the overload for an enum and is never needed as
// an object, so a typed null pointer will do. The other enums here follow the same pattern.
enum class Arena_ScoreRewardType : int32_t { OurTeam, EnemyTeam };
const EnumType* EnumNames(const Arena_ScoreRewardType*);

enum class ChestType : int32_t { Normal, Rare };
const EnumType* EnumNames(const ChestType*);

enum class SpawnMethod : int32_t { OnAllDead, OnInterval, OnManual, OnStart };
const EnumType* EnumNames(const SpawnMethod*);

enum class SpawnPointConditionType : int32_t { None, Difficulty };
const EnumType* EnumNames(const SpawnPointConditionType*);

enum class SpawnSetConstraintType : int32_t { Role, NumEnemies, SpawnSetId, SpawnSetName };
const EnumType* EnumNames(const SpawnSetConstraintType*);

// The values have gaps: Normal to FakeBoss run from 0 to 6, then come 10, 100 and 1000, and Slave
// follows Supply as 1001. Records store these numbers, so don't use them as array indices, and
// don't insert an enumerator before FakeBoss without fixing the values after it.
enum class SpawnType : int32_t {
    Normal,
    MidBoss,
    Boss,
    DefenseTarget,
    Wave,
    Chest,
    FakeBoss,
    Infinity = 10,
    NPC = 100,
    Supply = 1000,
    Slave
};
const EnumType* EnumNames(const SpawnType*);

// Max follows the last colour and equals 5, so it serves as a bound and not as a team.
enum class TeamFlagType : int32_t { None, Red, Blue, Green, Yellow, Max };
const EnumType* EnumNames(const TeamFlagType*);

struct ArenaStrongPointData;
struct CapturePointData;
struct ConstraintInfo;
struct DamageAreaData;
struct ExpRewardData;
struct HpRewardData;
struct KillBuffData;
struct KillRewardData;
struct PotionRewardData;
struct ScoreRewardData;
struct SetActorAIPointData;
struct SpawnBuffData;
struct SpawnPointCondition;
struct SpawnPointData;
// SpawnUnitData and Tuple2 are only declared in this header. Code that looks inside them must
// include the header that defines them.
struct SpawnUnitData;
struct StageLayoutData;
struct StageTriggerData;
struct StartPointData;
struct Tuple2;

struct LevelData {
    String name;
    List<Ptr<StageLayoutData>> layouts = Empty;

    static const RecordType Type;
};

struct StageLayoutData {
    int32_t modeType = 0;
    int32_t customLayoutId = 0;
    List<Ptr<StartPointData>> startPoints = Empty;
    List<Ptr<SpawnPointData>> spawnPoints = Empty;
    List<Ptr<CapturePointData>> capturePoints = Empty;
    List<Ptr<DamageAreaData>> damageAreas = Empty;
    List<Ptr<StageTriggerData>> triggers = Empty;
    List<Ptr<SetActorAIPointData>> setActorAIPoints = Empty;
    List<Ptr<ArenaStrongPointData>> strongPoints = Empty;

    static const RecordType Type;
};

// applyTarget and type hold enum numbers; the record's field list names the enums they belong to.
struct KillBuffData {
    int32_t applyTarget = 0;
    int32_t type = 0;
    int32_t val = 0;
    int32_t keepTime = 0;
    int32_t uniqueBuffId = 0;

    static const RecordType Type;
};

// One place where units appear. spawnType, spawnMethod, teamFlag, chestType and aiTargetTactics
// are enum numbers, so their default of 0 means the enumerator with value 0: Normal, OnAllDead and
// None for the first three.
struct SpawnPointData {
    int32_t guid = 0;
    bool activeOnStart = false;
    int32_t spawnType = 0;
    int32_t spawnMethod = 0;
    int32_t teamFlag = 0;
    String name;
    int32_t chestType = 0;
    float x = 0;
    float z = 0;
    float startAngle = 0;
    List<Ptr<SpawnUnitData>> spawnUnits = Empty;
    int32_t spawnCount = 0;
    float keepRange = 0;
    // Unlike the other strings here, this one starts with a usable value, so a record that leaves
    // it out still names a state.
    String startState = "Stay1";
    float hpRecoveryRate = 0;
    int32_t aiTargetTactics = 0;
    int32_t aiAggressionTactics = 0;
    List<Ptr<SpawnPointCondition>> conditions = Empty;
    List<Ptr<KillRewardData>> rewards = Empty;
    List<Ptr<SpawnBuffData>> buffs = Empty;
    List<Ptr<ConstraintInfo>> constraints = Empty;
    List<int64_t> extraSkillList = Empty;
    List<int32_t> difficultyLevels = Empty;
    List<float> cantBeTargetPatterns = Empty;
    List<float> spawnPhases = Empty;
    int32_t spawnInterval = 0;
    int32_t spawnDelay = 0;
    bool disableAI = false;
    int32_t reqHuntScore = 0;
    int32_t exp = 0;

    static const RecordType Type;
};

struct StartPointData {
    int32_t index = 0;
    int32_t teamFlag = 0;
    float x = 0;
    float z = 0;
    float angle = 0;
    float range = 0;
    float hpRecoveryRate = 0;

    static const RecordType Type;
};

struct CapturePointData {
    String name;
    float x = 0;
    float z = 0;
    // This list has no Empty initializer, unlike the other lists in this header, so it starts in
    // the default state of List.
    List<Ptr<Tuple2>> scores;
    // Starts at 1 where the other counts start at 0, so a record without the field still requires
    // one.
    int32_t reqCount = 1;
    int32_t duration = 0;
    bool allowOpponent = false;

    static const RecordType Type;
};

struct WarpPointData {
    int32_t id = 0;
    float x = 0;
    float z = 0;
    float tx = 0;
    float tz = 0;
    float range = 0;
    int32_t activeDelay = 0;
    int32_t prepareDuration = 0;

    static const RecordType Type;
};

struct DamageAreaData {
    String name;
    int32_t teamFlag = 0;
    float damageRate = 0;

    static const RecordType Type;
};

struct ArenaStrongPointData {
    int32_t line = 0;
    int32_t teamFlag = 0;
    float x = 0;
    float z = 0;
    List<int32_t> guardians = Empty;
    List<int32_t> supplies = Empty;
    List<int32_t> minions = Empty;

    static const RecordType Type;
};

struct StageTriggerData {
    int32_t guid = 0;
    bool instant = false;
    int32_t cooltime = 0;

    static const RecordType Type;
};

struct SetActorAIPointData {
    int32_t guid = 0;

    static const RecordType Type;
};

struct SpawnPointCondition {
    int32_t type = 0;
    int32_t val = 0;

    static const RecordType Type;
};

// Rewards are split by kind into separate lists, and one kill can carry several entries of a kind.
struct KillRewardData {
    List<Ptr<KillBuffData>> buffs = Empty;
    List<Ptr<PotionRewardData>> potions = Empty;
    List<Ptr<ScoreRewardData>> scores = Empty;
    List<Ptr<HpRewardData>> hps = Empty;
    List<Ptr<ExpRewardData>> exps = Empty;

    static const RecordType Type;
};

struct SpawnBuffData {
    int32_t type = 0;
    int32_t val = 0;
    // Wider than the keepTime of KillBuffData, which is int32_t; copying from here to there can
    // lose the upper half.
    int64_t keepTime = 0;

    static const RecordType Type;
};

struct ConstraintInfo {
    // Typed as the enum itself, so its field list needs no HOLDS. The empty brackets give the
    // value 0, which is Role.
    SpawnSetConstraintType type = SpawnSetConstraintType();
    int32_t intValue = 0;
    String strValue;

    static const RecordType Type;
};

struct PotionRewardData {
    int32_t type = 0;
    float val = 0;

    static const RecordType Type;
};

struct ScoreRewardData {
    int32_t type = 0;
    int32_t val = 0;

    static const RecordType Type;
};

struct HpRewardData {
    int32_t type = 0;
    float amt = 0;
    int32_t target = 0;

    static const RecordType Type;
};

struct ExpRewardData {
    int32_t killAmt = 0;
    int32_t assistAmt = 0;

    static const RecordType Type;
};

}  // namespace game
