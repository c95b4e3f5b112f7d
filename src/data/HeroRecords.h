#pragma once

#include "data/CommonRecords.h"
#include "data/Enums.h"
#include "data/RecordBasics.h"

namespace game {

enum class AIPatternStateType : int32_t {
    None = -1,
    Idle,
    DefaultAttack,
    MoveAround,
    Skill1,
    Skill2,
    Skill3,
    Skill4,
    Skill5,
    Skill6,
    Skill7,
    Skill8,
    Skill9,
    Skill10,
    Skill11,
    Random = 100,
    JumpIfSkillNotReady,
    JumpIfSkillGrad1StepNotReady,
    JumpIfTargetDistOver,
    JumpIfTargetDistIn,
    JumpIfNoTarget
};
const EnumType* EnumNames(const AIPatternStateType*);

enum class ActorAttrType : int32_t { Rage, Friendship, Monster };
const EnumType* EnumNames(const ActorAttrType*);

enum class ActorAwakeningConditionType : int32_t { CompleteQuest, CompleteAchievement };
const EnumType* EnumNames(const ActorAwakeningConditionType*);

enum class ConsumableFoodType : int32_t { A, B, C, D, E, F };
const EnumType* EnumNames(const ConsumableFoodType*);

enum class CostumeCondType : int32_t { AwkLevel, Grade, Quest, Achievement };
const EnumType* EnumNames(const CostumeCondType*);

enum class EnchantSuccessType : int32_t { None, Normal, Great };
const EnumType* EnumNames(const EnchantSuccessType*);

enum class FoodCategoryType : int32_t { None, Bread, Noodle, Drink, Grilled, Soup, Special = 101 };
const EnumType* EnumNames(const FoodCategoryType*);

enum class RaceContentsFilter : int32_t {
    None,
    NoCollection,
    NoTraining,
    NoAwakening = 4,
    NoAvailable = 8,
    Duel = 16,
    Dominion = 32,
    Raid = 64,
    Adventure = 128,
    Infinity = 256,
    Explorer = 512,
    WorldBoss = 1024,
    FlagPvp = 2048,
    Mission = 4096,
    Repeat = 8192,
    ActorCard = 1048576,
    Soul = 2097152,
    AllSyncBattle = 112,
    AllAsyncBattle = 15488,
    AllBattle = 15600,
    AllBattleNoFlagPvp = 13552
};
const EnumType* EnumNames(const RaceContentsFilter*);

struct ActorAttrAbilityData;
struct ActorAttrData;
struct ActorAwakeningConditionData;
struct ActorAwakeningData;
struct ActorAwakeningTempleData;
struct ActorEnchantData;
struct ActorEnchantSuccessData;
struct ActorEvolutionCostData;
struct ActorEvolutionData;
struct ActorFoodData;
struct ActorRatingData;
struct ActorRuneCostLevelData;
struct ActorUnlockData;
struct ConsumableFoodData;
struct ConsumableFoodSuccessChanceData;
struct ExpTableData;
struct GameResourceData;
struct MaxBaseAbilityData;
struct PlanSchema;
struct RaceData;
struct RaceData_AICommonData;
struct RaceData_AIPatternStateData;
struct RaceData_CostumeCondData;
struct RaceData_CostumeData;
struct RaceData_SkillData;
struct RoleTypeData;
struct Tuple2;
struct Tuple2f;

struct ActorBalanceData : BalanceData {
    Dict<int32_t, Ptr<RaceData>> raceDataMap = Empty;
    List<float> baseValPerGrade = Empty;
    List<float> incAbilPerEnchantLevel = Empty;
    List<float> incAbilPerAwakeningLevel = Empty;
    float incValPerLevel = 0;
    Ptr<ExpTableData> expTableData;
    List<int32_t> maxLevelByAwkLevel;
    int32_t maxAwakeningLevel = 0;
    List<Ptr<ActorEvolutionData>> evolutionDatas = Empty;
    List<Ptr<ActorEnchantData>> enchantDatas = Empty;
    List<Ptr<ActorEnchantSuccessData>> enchantSuccessData = Empty;
    List<Ptr<ActorUnlockData>> unlockDatas = Empty;
    Dict<int32_t, Ptr<RoleTypeData>> roleTypeDataMap = Empty;
    List<Ptr<ActorAwakeningTempleData>> actorAwakeningTempleDatas = Empty;
    List<Ptr<Tuple2>> hpRatioToFallbackByAggression = Empty;
    int64_t actorBattlePowerRankingPostDelay = 0;
    int32_t maxActorRuneCostLevel = 0;
    List<Ptr<ActorRuneCostLevelData>> actorRuneCostLevelDatas = Empty;
    Ptr<ActorRatingData> actorRatingData;
    int32_t maxStarHireCnt = 0;
    int64_t starHireCntResetDelay = 0;

    ActorBalanceData();
    static const RecordType Type;
};

struct FoodBalanceData : BalanceData {
    List<Ptr<ActorFoodData>> actorFoodDatas;
    List<float> abilitySyncPoints;
    int32_t maxSatiety = 0;
    Dict<int32_t, int32_t> foodCategoryMap;

    static const RecordType Type;
};

struct RaceData {
    int32_t type = 0;
    int32_t grade = 0;
    int32_t roleType = 0;
    int32_t tag = 0;
    int32_t aiType = 0;
    int32_t contentsFilter = 0;
    int32_t collectionOrder = 0;
    int32_t positionType = 0;
    int32_t itemMatchingTag = 0;
    float bornStrWeight = 0;
    float bornStmWeight = 0;
    float bornIntWeight = 0;
    float bornResWeight = 0;
    float normalAtkHpFactor = 0;
    float normalAtkAtkFactor = 1.0f;
    float normalAtkPhyDefFactor = 0;
    float normalAtkMagDefFactor = 0;
    float skillAtkHpFactor = 0;
    float skillAtkAtkFactor = 1.0f;
    float skillAtkPhyDefFactor = 0;
    float skillAtkMagDefFactor = 0;
    int32_t damageType = 0;
    List<Ptr<RaceData_SkillData>> actorSkillList = Empty;
    List<Ptr<Tuple2>> awkDefaultSkillList;
    String modelName;
    int32_t fixedMaxHp = 0;
    bool ignoreHeal = false;
    bool ignoreDamageAnim = false;
    bool hasCCImmune = false;
    bool hasPhyDmgImmune = false;
    bool hasMagDmgImmune = false;
    bool hasAbnormalImmune = false;
    bool cantBeTarget = false;
    float sensorbleRange = 0;
    int32_t maxLife = 0;
    AIAggressionTacticsType aiAggressionTactics = AIAggressionTacticsType(2);
    AITargetTacticsType aiTargetTactics = AITargetTacticsType(1);
    List<Ptr<RaceData_AIPatternStateData>> aiPatternStateList = Empty;
    Ptr<RaceData_AICommonData> aiCommonData;
    List<int32_t> aiInterestedStackTypes = Empty;
    AIAggressionTacticsType aiFlagPvpAggressionTactics = AIAggressionTacticsType(4);
    AITargetTacticsType aiFlagPvpTargetTactics = AITargetTacticsType(2010);
    List<Ptr<RaceData_CostumeData>> costumeDatas = Empty;
    List<Ptr<ActorAttrData>> attrDatas = Empty;
    Ptr<ActorAwakeningData> awakeningData;
    List<int32_t> sideKickRaceTypes = Empty;
    int32_t overrideModelRaceType = 0;
    String overrideModelName;

    RaceData();
    static const RecordType Type;
};

struct ActorEvolutionData {
    int32_t grade = 0;
    List<Ptr<ActorEvolutionCostData>> costDatas = Empty;

    static const RecordType Type;
};

struct ActorEnchantData {
    int32_t enchantTimes = 0;
    int32_t maxEnchantLevel = 0;
    int32_t increaseExp = 0;
    int32_t reqCardNum = 0;
    Ptr<ExpTableData> expTable;
    List<Ptr<GameResourceData>> costs;

    static const RecordType Type;
};

struct ActorEnchantSuccessData {
    int32_t chance = 0;
    int32_t successType = 0;
    float expRate = 0;

    static const RecordType Type;
};

struct ActorUnlockData {
    int32_t startGrade = 0;
    int32_t reqCardAmount = 0;
    int32_t exchangeAmount = 0;
    List<Ptr<GameResourceData>> costs;

    static const RecordType Type;
};

struct RoleTypeData {
    List<Ptr<MaxBaseAbilityData>> maxAbilDatas = Empty;

    static const RecordType Type;
};

struct ActorAwakeningTempleData {
    int32_t roleType = 0;
    List<int32_t> reqActorCardAmountsByLevel;
    List<List<Ptr<GameResourceData>>> costsByLevel;

    static const RecordType Type;
};

struct ActorRuneCostLevelData {
    int32_t roleType = 0;
    int32_t level = 0;
    int32_t maxRuneCost = 0;
    List<Ptr<GameResourceData>> levelUpCosts;

    static const RecordType Type;
};

struct ActorRatingData {
    Ptr<PlanSchema> setResetPlan;
    int32_t reqActorGrade = 0;
    int32_t defaultRating = 0;
    int32_t minimumCount = 0;

    static const RecordType Type;
};

struct ActorFoodData {
    int32_t race = 0;
    List<Ptr<Tuple2>> maxAbilAmounts;
    List<Ptr<ConsumableFoodData>> consumableFoodDatas;
    String successAnim;
    String failAnim;

    static const RecordType Type;
};

struct RaceData_SkillData {
    int32_t skillType = -1;
    int32_t level = -1;

    static const RecordType Type;
};

struct RaceData_AIPatternStateData {
    AIPatternStateType type = AIPatternStateType();
    Ptr<Tuple2f> duration;
    int32_t execGradSkillSequentially = 0;
    bool cancelSkill = false;
    Ptr<Tuple2> stackConstraint;
    int32_t targetType = -1;
    int32_t directionType = 0;
    float minNormalizedDist = 0;
    float maxNormalizedDist = 0;

    static const RecordType Type;
};

struct RaceData_AICommonData {
    bool isSet = false;
    Ptr<Tuple2f> idleTime;
    Ptr<Tuple2f> defaultAttackTime;
    Ptr<Tuple2f> moveAroundTime;

    RaceData_AICommonData();
    static const RecordType Type;
};

struct RaceData_CostumeData {
    int32_t costumeType = 0;
    String modelNameSuffix;
    String materialNameSuffix;
    bool isLiveData = false;
    List<Ptr<RaceData_CostumeCondData>> condDatas;
    String customTacticsName;

    static const RecordType Type;
};

struct ActorAttrData {
    int32_t attrType = 0;
    int32_t refSkillType = 0;
    int32_t maxLevel = 0;
    int32_t defaultLevel = 1;
    List<List<Ptr<GameResourceData>>> costsByLevel;
    List<List<int32_t>> reqAidsByLevel;
    float bornAbilityIncValueByLevel = 0;
    List<Ptr<ActorAttrAbilityData>> abilityDatas;

    static const RecordType Type;
};

struct ActorAwakeningData {
    List<List<Ptr<ActorAwakeningConditionData>>> condsByLevel;
    List<String> levelNamesByLevel;
    List<Ptr<Tuple2>> stageIdAndCustomLayoutsByLevel;

    static const RecordType Type;
};

struct ActorEvolutionCostData {
    int32_t roleType = 0;
    List<Ptr<GameResourceData>> costs = Empty;

    static const RecordType Type;
};

struct MaxBaseAbilityData {
    int32_t maxHp = 0;
    int32_t maxAtk = 0;
    int32_t maxPhyDef = 0;
    int32_t maxMagDef = 0;

    static const RecordType Type;
};

struct ConsumableFoodData {
    int32_t type = 0;
    List<Ptr<GameResourceData>> costs;
    List<Ptr<ConsumableFoodSuccessChanceData>> successChanceDatas;
    Ptr<Tuple2> incSatietyRange;
    int32_t abilityType = 0;
    Ptr<Tuple2> incAbilityRange;

    static const RecordType Type;
};

struct RaceData_CostumeCondData {
    int32_t condType = 0;
    int32_t awkLevel = 0;
    int32_t grade = 0;
    String questName;
    int32_t aid = 0;

    static const RecordType Type;
};

struct ActorAttrAbilityData {
    int32_t abilityType = 0;
    Ptr<ExpTableData> valueTable;

    static const RecordType Type;
};

struct ActorAwakeningConditionData {
    int32_t condType = 0;
    String questName;
    int32_t aid = 0;

    static const RecordType Type;
};

struct ConsumableFoodSuccessChanceData {
    float abilRate = 0;
    int32_t chance = 0;

    static const RecordType Type;
};

}  // namespace game
