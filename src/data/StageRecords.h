/*
 * Declares the data that describes a stage and the numbers and formulas that battles are worked
 * out with. StageData is the root: it holds the units to spawn, the limits on the squad, the
 * rewards and the objectives, mostly through Ptr to smaller records. BattleBalanceData keeps
 * tuning values beside const methods that turn them and the parameters of one or two actors into
 * attack, defence, chances and damage. Each struct carries a static Type, its description for the
 * record system, which has to list the same members. Default values matter throughout, as they are
 * what a field holds until something sets it.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// The values run from None = 0 to Coin = 2, so a ChestDropType() is None.
enum class ChestDropType : int32_t { None, Potion, Coin };
// The pointer only picks the overload by its enum type, which lets generic code ask for the names
// of an enum without having a value of it.
const EnumType* EnumNames(const ChestDropType*);

// Numbered from AllSpawnEnemyDead = 0 up to SurvivalPvpForceGameEnd = 27. RankObjectiveData keeps
// the condition as a bare int32_t, so putting a new one in the middle would change what stored
// numbers mean.
enum class GameObjectiveConditionType : int32_t {
    AllSpawnEnemyDead,
    AllWaveEnemyDead,
    AllPlayerDead,
    ActorDead,
    DefenseTargetDead,
    EscortTargetDead,
    TimeOver,
    EscortTargetArrived,
    WithinTimeLimit,
    AllPlayerAlived,
    CriticalCount,
    ActorKillCount,
    MaxDamage,
    ActorIncluded,
    RoleExcluded,
    PropBroked,
    AllPropBroked,
    SkillNotUsed,
    OnlyDefaultAttackUsed,
    ObjectivesAllAttained,
    StageVictory,
    ClearStageSubGoalGroup,
    FlagPvpTimeOutVictory,
    FlagPvpTimeOutDefeat,
    Life,
    SurvivalPvpAllPlayerDead,
    SurvivalPvpTimeOut,
    SurvivalPvpForceGameEnd,
    // Set far above the running numbers, so that conditions can be added before it without moving
    // it.
    Never = 99999
};
const EnumType* EnumNames(const GameObjectiveConditionType*);

enum class GameObjectiveType : int32_t { Victory, Defeat, Rank, SpecialRank };
const EnumType* EnumNames(const GameObjectiveType*);

// Numbered by position from Normal = 0 to Dominion = 13. A new type belongs at the end, or the
// ones after it change their numbers.
enum class StageType : int32_t {
    Normal,
    Escort,
    Conquest,
    Defense,
    Solo,
    Survival,
    Reflect,
    Explorer,
    WorldBoss,
    Infinity,
    IntroTutorial,
    Raid,
    ManorDefense,
    Dominion
};
const EnumType* EnumNames(const StageType*);

// Declared ahead only, because the structs below hold these through Ptr or take them by reference
// or pointer. Code that looks inside one needs its full definition.
class ActorParameterBase;
struct ActorSchema;
struct DefenseData;
struct ItemSchema;
struct PredefinedActorData;
struct RankObjectiveData;
struct RewardGenData;
struct SpawnSetData;
struct SpawnUnitActorConditionData;
struct SpawnUnitData;
struct SquadConstraint;
struct StageBreakIntoData;
struct StageRepeatBalanceData;
struct Tuple2;
struct Tuple2f;

// One set of tuning numbers shared by the battle formulas below. Most fields begin at 0 and mean
// nothing until balance data fills them; the few with other defaults work without being set.
// Minimum and maximum fields come in pairs, and nothing in this struct checks that the first is
// the smaller.
struct BattleBalanceData : BalanceData {
    float hpPerStamina = 0;
    float atkPerStr = 0;
    float phyDefPerRes = 0;
    float magDefPerInt = 0;
    int32_t mpMax = 0;
    int32_t mpRecoveryPerSec = 0;
    int32_t mpKillRecovery = 0;
    int32_t rpMax = 0;
    int32_t rpCostForRage = 0;
    int32_t minDmgStart = 0;
    float guaranteeDmgRateBeforeApplyDef = 0;
    float guaranteeDmgRateAfterApplyDef = 0;
    float tarDefWeight = 0;
    float baseDefRate1 = 0;
    float baseDefRate2 = 0;
    int32_t minDefRate = 0;
    int32_t maxDefRate = 0;
    float maxDefRateBaseVal = 0;
    float defWeight1 = 0;
    float defWeight2 = 0;
    float defPiercingStartAddDmg_DefDiff = 0;
    float defPiercingEndAddDmg_DefDiff = 0;
    float defPiercingEachAddDmg = 0;
    float defPiercingMaxAddDmgWeight = 0;
    float defPiercingEachDefReduce = 0;
    float defPiercingMaxDefReduceWeight = 0;
    float minEliteEnemyAtkRate = 0;
    float maxEliteEnemyAtkRate = 0;
    float minNormalEnemyAtkRate = 0;
    float maxNormalEnemyAtkRate = 0;
    float minPvPAtkRate = 0;
    float maxPvPAtkRate = 0;
    float minSkillAtkRate = 0;
    float maxSkillAtkRate = 0;
    float minUltimateSkillAtkRate = 0;
    float maxUltimateSkillAtkRate = 0;
    int32_t criDmgRate = 0;
    int32_t minCriDmgRate = 0;
    int32_t maxCriDmgRate = 0;
    float criBaseDefaultDmgRate = 0;
    float tarCriWeight = 0;
    float baseCriRate1 = 0;
    float baseCriRate2 = 0;
    int32_t minCriRate = 0;
    int32_t maxCriRate = 0;
    float maxCriRateBaseVal = 0;
    float tarEvdWeight = 0;
    float baseEvdRate1 = 0;
    float baseEvdRate2 = 0;
    int32_t minEvdRate = 0;
    int32_t maxEvdRate = 0;
    float maxEvdRateBaseVal = 0;
    float minCCKeepTime = 0;
    float minAbnormalKeepTime = 0;
    float bleedingInc = 0;
    float bleedingTerm = 0;
    float poisoningTerm = 0;
    float burningTerm = 0;
    float potionRecoverRatio = 0;
    float minMoveSpdRate = 0;
    float maxMoveSpdRate = 0;
    float minAtkSpdRate = 0;
    float maxAtkSpdRate = 0;
    float maxCooltimeReductionRate = 0;
    float strongTagWeight = 0;
    float weakTagWeight = 0;
    float minDynamicAtkRate = 0;
    float maxDynamicAtkRate = 0;
    float minDynamicDefRate = 0;
    float maxDynamicDefRate = 0;
    // With the next field this gives a range of 0.1 to 3.0 even when no data sets it, unlike the
    // pairs above, which begin as 0 to 0.
    float minBornAbilityHpWeight = 0.1f;
    float maxBornAbilityHpWeight = 3.0f;
    float opponentMaxHPOperationMaxWeightBaseOnSelf = 1.0f;
    float defRateOfReflect = 0.6f;
    float defaultAttackDefMaxRate = 0;
    List<float> itemBP_OperationPtPerRarity;
    float itemBP_OperationPtIncPerLevel = 0;
    float skillBPPerLevel = 0;
    int32_t flagPvpTargetSort_maxTargetForRange = 0;
    int32_t flagPvpTargetSort_maxTargetForMelee = 0;
    int32_t flagPvpTargetSort_maxTargetForAssassin = 0;
    float flagPvpTargetSort_distGapForRange = 0;
    float flagPvpTargetSort_distGapForMelee = 0;
    float flagPvpTargetSort_dispGapForAssassin = 0;
    float flagPvpTargetSort_nearTargetWeight = 0;
    float flagPvpTargetSort_checkTargeterDistForRange = 0;
    float flagPvpTargetSort_checkTargeterDistForMelee = 0;
    bool flagPvpTargetSort_checkSlaveTargeterForAssassin = false;
    float flagPvp_targetingSwitchDelay = 0;
    float flagPvp_targetSwitchCurAtkWeightForMelee = 0;
    float flagPvp_targetSwitchCurAtkWeightForRange = 0;
    float buff_lowHpRate = 0;
    int32_t buff_focusedNormalHitAtkRate_hitStackCount = 0;
    float buff_focusedNormalHitAtkRate_stackDuration = 0;
    int32_t buff_focusedNormalHitHpToAtkRate_hitStackCount = 0;
    float buff_focusedNormalHitHpToAtkRate_stackDuration = 0;
    float buff_criticalDmgRateToAtkRate_maxAtkRate = 0;
    float buff_skillAtkRateToAtkRate_maxAtkRate = 0;
    float evadeDelay = 0;
    // Keyed by a number, so a key may be missing; look it up instead of assuming an entry.
    Dict<int32_t, float> maxExploitHpRate;
    List<Ptr<Tuple2f>> abilityValueLimitInGlobalBuff;
    // The four distances begin below zero: -2.0 for anchors and -0.5 for warriors, the same for
    // world boss and raid.
    float anchorBonusDistForArenaWorldBossNpc = -2.0f;
    float warriorBonusDistForArenaWorldBossNpc = -0.5f;
    float anchorBonusDistForArenaRaidNpc = -2.0f;
    float warriorBonusDistForArenaRaidNpc = -0.5f;

    static const RecordType Type;

    // ---- the formulas of battles; rates are in percent ----
    float CalcBornAbilityHpWeight(const ActorParameterBase& parameter) const;
    int32_t CalcMinDamage(int32_t maxDamage) const;
    /// `initial`: as born, without what was added.
    int32_t CalcMaxHp(const ActorParameterBase& parameter, bool initial) const;
    /// `dmgType` and `hitType` are bits (DamageType, HitTypeDefine). Conversions turn other abilities into attack, factors weigh the race.
    int32_t CalcAttack(const ActorParameterBase& param, int32_t dmgType, bool initial, bool includeConversion, bool includeFactor,
                       int32_t hitType, const ActorParameterBase* defender) const;
    int32_t CalcDefense(const ActorParameterBase& param, int32_t damageType, bool initial, bool includeConversion) const;
    /// Without what buffs add.
    int32_t CalcAttackStatic(const ActorParameterBase& param, int32_t dmgType) const;
    int32_t CalcDefenseStatic(const ActorParameterBase& param, int32_t damageType) const;
    // Attacker and defender have the same type, here and in the methods below, so swapped
    // arguments compile and give a wrong result without any warning. The attacker comes first.
    float CalcEvadeChance(const ActorParameterBase& attacker, const ActorParameterBase& defender) const;
    float CalcCriticalChance(const ActorParameterBase& attacker, const ActorParameterBase& defender) const;
    /// One blow of `orgDmg` against a defence.
    struct Blow {
        int32_t dmgType = 0, hitType = 0;
        int32_t battleType = 0;
        bool isAttackerElite = false, isDefenderElite = false;
        float extraDmgAddRate = 0;
        float attackerHpRatio = 1;
        float modeWeight = 1;  // of battles that make every blow weaker
    };
    // The result of a blow. CalcDmgByAtkDef is const and takes both actors by const reference, so
    // it only works out the numbers and the caller has to apply them.
    struct Hurt {
        int32_t damage = 0, stopped = 0;
    };
    Hurt CalcDmgByAtkDef(const ActorParameterBase& attacker, const ActorParameterBase& defender, int32_t orgDmg, const Blow& blow) const;
    int32_t CalcCriticalDamage(const ActorParameterBase& attacker, const ActorParameterBase& defender, int32_t baseDmg, int32_t hitType,
                               float modeWeight) const;
    int32_t CalcStrongWeakTagDamage(const ActorParameterBase& attacker, const ActorParameterBase& defender, int32_t baseDmg) const;
    /// In percent. Below 0 a condition lasts shorter.
    float CalcConditionChance(const ActorParameterBase& attacker, const ActorParameterBase& defender, ActorConditionType type) const;
    float CalcConditionKeepTime(ActorConditionType type, float orgKeepTime, float chance) const;
    // Static, like the two checks after it: the answer depends on the condition types alone and
    // not on balance numbers, so no BattleBalanceData is needed.
    static bool CheckConditionSingleInvoker(ActorConditionType type);
    static bool CheckConditionApplyToSelf(ActorConditionType type);
    /// Whether `next` may join `prev`, and whether that one then goes.
    static bool CheckConditionPriority(ActorConditionType prev, ActorConditionType next, bool& outRemovePrev);
    /// How strong a hero is, in one number.
    int32_t CalcActorBattlePower(const ActorParameterBase& param, bool includeConversion) const;
    int32_t CalcPureItemBattlePower(const ItemSchema& schema) const;
};

// Copying a stage copies its Ptr members, not the records behind them, so a change to defenseData
// through one copy shows in the other. Balance lookups hand stages out as const.
struct StageData {
    int32_t energyCost = 0;
    // StageType() is the zero value, Normal.
    StageType stageType = StageType();
    int32_t stageId = 0;
    // May be null. A record that is present still has useConstraint, which begins false.
    Ptr<SquadConstraint> squadConstraint;
    List<Ptr<SpawnUnitData>> enemies = Empty;
    List<Ptr<SpawnUnitData>> bosses = Empty;
    List<Ptr<SpawnUnitData>> fakeBosses = Empty;
    List<Ptr<SpawnUnitData>> escortTargets = Empty;
    List<Ptr<SpawnSetData>> spawnSets = Empty;
    // This and repeatBalanceData are made by the constructor, so they begin as records with zero
    // values and not as null.
    Ptr<DefenseData> defenseData;
    Ptr<StageRepeatBalanceData> repeatBalanceData;
    float conquestTime = 0;
    float survivalTime = 0;
    List<Ptr<RewardGenData>> rewardGens = Empty;
    List<Ptr<RewardGenData>> rewardGensForSweep = Empty;
    List<Ptr<RewardGenData>> rewardGensForPerfectRank = Empty;
    List<Ptr<RankObjectiveData>> rankObjectives = Empty;
    int32_t baseEnemyLevelForSuggestedBP = 0;
    // Null unless the stage is given one.
    Ptr<StageBreakIntoData> breakIntoData;
    // Begins at -1 and not 0, so a stage without a value can be told from one whose value is 0.
    int32_t suggestedBattlePower = -1;

    StageData();
    static const RecordType Type;
};

struct ChestDropData {
    ChestDropType dropType = ChestDropType();
    int32_t chance = 0;
    int32_t amount = 0;

    static const RecordType Type;
};

// Limits on who may join a stage. Each of the two list filters has a flag beside it that turns the
// list from the ones let in to the ones kept out; both flags begin false.
struct SquadConstraint {
    bool useConstraint = false;
    // Begins at -1, which can't be a number of actors, so 0 stays distinct from unset.
    int32_t maxActorNum = -1;
    int32_t raceTagFilter = 0;
    int32_t damageTypeFilter = 0;
    List<int32_t> roleTypesFilter = Empty;
    bool useRoleTypesFilterToExclude = false;
    List<int32_t> raceTypesFilter = Empty;
    bool useRaceTypesFilterToExclude = false;
    // Begins at -1 because 0 is an index like any other.
    int32_t customMainSquadIdx = -1;
    // Begins as a default List, where the two filter lists above begin from Empty.
    List<Ptr<PredefinedActorData>> predefinedActorDatas;

    static const RecordType Type;
};

// One entry for units to spawn, used for enemies, bosses, fake bosses and escort targets of a
// stage and for the targets of a defence. level and dropPotionRange are pairs held by Ptr and
// begin null.
struct SpawnUnitData {
    int32_t raceType = 0;
    int32_t costumeType = 0;
    Ptr<Tuple2> level;
    // Not plain ability numbers: the record description ties each entry to ActorAbilityType and an
    // amount through ExtraBuffOpUtil::MakeOpVal.
    List<int32_t> buffOps = Empty;
    List<Ptr<SpawnUnitActorConditionData>> actorConditions = Empty;
    Ptr<Tuple2> dropPotionRange;
    int32_t battlePoint = 0;
    int32_t decLifeAmt = 0;
    // Begins at 1, so an entry that doesn't speak of a count stands for one unit.
    int32_t spawnCount = 1;

    static const RecordType Type;
};

struct SpawnSetData {
    int32_t setId = 0;
    String setName;
    List<int32_t> reqPlayerRaceTypes;
    // Refers to units by number, while StageData holds the units themselves; reordering a list of
    // units can change what these numbers point to.
    List<int32_t> unitIdxs = Empty;

    static const RecordType Type;
};

// maxWave is stored apart from waveDelays, and nothing here ties it to the length of that list.
struct DefenseData {
    int32_t maxWave = 0;
    List<float> waveDelays = Empty;
    List<Ptr<SpawnUnitData>> targets = Empty;

    static const RecordType Type;
};

struct StageRepeatBalanceData {
    float weightHexp = 0;
    float weightGold = 0;
    float weightMobLevel = 0;
    float spawnRateHexp = 0;
    float spawnRateGold = 0;
    float spawnRateItem = 0;

    static const RecordType Type;
};

// One objective of a stage. With nothing set, condition 0 reads as AllSpawnEnemyDead and objective
// 0 as Victory, so an untouched record looks like a real goal. Which of the other fields count
// depends on the condition.
struct RankObjectiveData {
    int32_t condition = 0;
    int32_t objective = 0;
    bool isSpecialRank = false;
    // 64 bits wide, unlike the other numbers here; keep that width when passing it on.
    int64_t time = 0;
    int32_t count = 0;
    int32_t value = 0;
    int32_t actorRaceType = 0;
    int32_t roleType = 0;
    int32_t skillTagType = 0;
    int32_t targetObjective = 0;
    String subGoalGroupLocalKey;
    int32_t subGoalGroupLocalParam = 0;
    int32_t subGoalGroupId = 0;

    static const RecordType Type;
};

struct StageBreakIntoData {
    float cooltime = 0;
    float actorKeepTime = 0;
    bool canReuseActor = false;
    int32_t maxActorNum = 0;
    bool canAddActorByDead = false;
    float spawnDist = 0;
    int32_t maxCount = 0;

    static const RecordType Type;
};

struct HeroBuffData {
    int32_t type = 0;
    float val = 0;
    int32_t keepTime = 0;

    static const RecordType Type;
};

// An actor given ready-made, with extra ops as plain numbers; actor begins null.
struct PredefinedActorData {
    Ptr<ActorSchema> actor;
    List<int32_t> extraOps;

    static const RecordType Type;
};

struct SpawnUnitActorConditionData {
    ActorConditionType actorConditionType = ActorConditionType();
    float value = 0;
    float keepTime = 0;

    static const RecordType Type;
};

}  // namespace game
