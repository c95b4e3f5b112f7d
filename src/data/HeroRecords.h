/*
 * Defines the balance rows behind heroes and other actors: races with their skills, AI patterns,
 * costumes and attributes, and the tables for levels, enchanting, evolution, awakening, runes and
 * food. ActorBalanceData and FoodBalanceData are the entry points: a lookup by race, grade or role
 * type yields a row, whose own methods answer the finer questions. Rows are held through Ptr but
 * handed out as raw pointers, so a caller only borrows them. Many enum values are stored as plain
 * int32_t, so the compiler won't notice when a number of the wrong kind is passed.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Skill slots follow each other without gaps: Skill1 is 3 and Skill11 is 13, so slot n has the
// value n + 2. Inserting an entry before them would shift them all.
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
    // The count restarts here, which leaves room after Skill11; the jumps that follow are 101 to
    // 105.
    Random = 100,
    JumpIfSkillNotReady,
    JumpIfSkillGrad1StepNotReady,
    JumpIfTargetDistOver,
    JumpIfTargetDistIn,
    JumpIfNoTarget
};
// The pointer only selects the overload by its type, so generic code can ask for an enum's names
// without having a value of it.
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

// Special breaks the sequence at 101, so the values can't serve as indexes into a table with one
// entry per enumerator.
enum class FoodCategoryType : int32_t { None, Bread, Noodle, Drink, Grilled, Soup, Special = 101 };
const EnumType* EnumNames(const FoodCategoryType*);

// The single entries are bits that can be combined in one int32_t: NoCollection is 1, NoTraining
// is 2, and the values double from there, with a gap between Repeat and ActorCard. A new entry
// needs an unused bit, and belongs in the sums at the end if it is a battle content.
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
    // Duel, Dominion and Raid: 16 + 32 + 64 = 112.
    AllSyncBattle = 112,
    // Adventure, WorldBoss, FlagPvp, Mission and Repeat: 128 + 1024 + 2048 + 4096 + 8192 = 15488.
    // Infinity and Explorer are not in it.
    AllAsyncBattle = 15488,
    // The two sums above together: 112 + 15488 = 15600.
    AllBattle = 15600,
    // AllBattle without the FlagPvp bit: 15600 - 2048 = 13552.
    AllBattleNoFlagPvp = 13552
};
const EnumType* EnumNames(const RaceContentsFilter*);

// Declarations are enough here because the structs below hold these types through Ptr, or pass
// them by pointer or reference. Code that opens one, or makes one as the constructors do, needs
// the header with its definition.
struct ActorIndex;
struct ActorSchema;
struct ActorAttrSchema;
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
struct TeamSchema;
struct Tuple2f;

struct ActorBalanceData : BalanceData {
    Dict<int32_t, Ptr<RaceData>> raceDataMap = Empty;
    List<float> baseValPerGrade = Empty;
    List<float> incAbilPerEnchantLevel = Empty;
    List<float> incAbilPerAwakeningLevel = Empty;
    float incValPerLevel = 0;
    // Allocated by the constructor, like actorRatingData, so it is set even before a row is read.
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

    const RaceData* FindRaceData(int32_t raceType) const;
    /// Those with that model first, then those that borrow it; a race that does both stands twice. Letter case doesn't count.
    const List<const RaceData*>& FindRaceDatasByModelName(std::string_view modelName) const;
    // Both names start out as Empty, so a default result holds empty strings.
    struct CostumeNames {
        String model = Empty, material = Empty;
    };
    CostumeNames GetCostumeData(int32_t raceType, int32_t costumeType) const;
    String GetCostumeTacticsAnimName(int32_t raceType, int32_t costumeType) const;
    /// Heroes that players can have.
    const List<int32_t>& CachedHeroRaceType() const;
    int32_t GetHeroActorCount() const;
    /// Races that may appear in one of the contents of `filter` (RaceContentsFilter).
    List<const RaceData*> GetRaceListByContentsFilter(int32_t filter) const;

    static constexpr int32_t GetActorMaxGrade() { return 6; }
    int32_t GetMaxLevel(int32_t awkLevel) const;
    const ActorEnchantData* GetEnchantData(int32_t grade) const;
    const List<Ptr<GameResourceData>>* GetEnchantCosts(int32_t grade) const;
    int32_t GetActorMaxEnchantLevel(int32_t grade) const;
    int32_t CalcRemainedEnchantTimes(int32_t grade, int32_t curLevel, int32_t curExp) const;
    /// How many of them in a row the team can pay.
    int32_t CalcEnchantTimesByCosts(const ActorSchema& actor, const TeamSchema& team, int64_t curServerTick) const;
    const ActorEvolutionData* GetEvolutionData(int32_t grade) const;
    const List<Ptr<GameResourceData>>* GetEvolutionCosts(int32_t grade, int32_t roleType) const;
    const ActorUnlockData* GetActorUnlockData(int32_t startGrade) const;
    const RoleTypeData* FindRoleTypeData(int32_t roleType) const;
    const ActorAwakeningTempleData* FindActorAwakeningTempleData(int32_t roleType) const;
    const ActorRuneCostLevelData* FindActorRuneCostLevelData(int32_t roleType, int32_t costLevel) const;

    // Takes the row itself and not a race type, so it needs no balance data and no lookup that
    // could fail.
    static float GetBornWeight(const RaceData& data, ActorAbilityType abilityType);
    /// What a hero has of its birth: stamina, strength, intellect or resistance at its grade, levels and attributes.
    float CalcTotalBornAbility(ActorAbilityType abilityType, const ActorSchema& actorSchema) const;
    /// Share of health below which an actor falls back; 0: never.
    float GetHpRatioToFallbackByAggressionTacticsType(AIAggressionTacticsType aggression) const;

    // The first row of a type stays.
    void AddRaceData(int32_t raceType, Ptr<RaceData> data);
    void AddRoleTypeData(int32_t roleType, Ptr<RoleTypeData> data);

private:
    // ActorIndex is only declared in this header, so code outside can't depend on its layout. The
    // index is derived from the rows, so it has to match them after rows are added.
    const ActorIndex& Index() const;
    Cached<ActorIndex> index;
};

struct FoodBalanceData : BalanceData {
    List<Ptr<ActorFoodData>> actorFoodDatas;
    List<float> abilitySyncPoints;
    int32_t maxSatiety = 0;
    // Maps an item type to a food category. The category is a plain number that HeroRecords.cpp
    // ties to FoodCategoryType.
    Dict<int32_t, int32_t> foodCategoryMap;

    static const RecordType Type;

    const ActorFoodData* FindActorFoodData(int32_t race) const;
    int32_t GetFoodCategoryTypeByItemType(int32_t itemType) const { return foodCategoryMap.ValueOf(itemType); }
};

struct RaceData {
    int32_t type = 0;
    int32_t grade = 0;
    int32_t roleType = 0;
    int32_t tag = 0;
    int32_t aiType = 0;
    // A set of RaceContentsFilter bits, so test it with a mask and not with ==: a race with Duel
    // and Raid holds 16 + 64 = 80.
    int32_t contentsFilter = 0;
    int32_t collectionOrder = 0;
    int32_t positionType = 0;
    int32_t itemMatchingTag = 0;
    float bornStrWeight = 0;
    float bornStmWeight = 0;
    float bornIntWeight = 0;
    float bornResWeight = 0;
    float normalAtkHpFactor = 0;
    // Of the four factors for normal attacks only this one starts at 1, and the four for skills
    // follow the same pattern. A row that gives none of them keeps one factor that isn't 0 for
    // each kind of attack.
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
    // Set by the constructor, whereas awakeningData below starts without an object and must be
    // checked before use.
    Ptr<RaceData_AICommonData> aiCommonData;
    List<int32_t> aiInterestedStackTypes = Empty;
    // The flag PvP tactics have defaults of their own: 4 here against 2 for aiAggressionTactics,
    // and 2010 against 1 for the target. A row that sets only the ordinary pair therefore doesn't
    // change these.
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

    // A race with tag 5 has raceTag 6, because 5 & 6 is 4, though it lacks the bit of value 2. A
    // raceTag of 0 gives false for every race.
    bool HasTag(int32_t raceTag) const { return (tag & raceTag) != 0; }  // any of them
    // Together with the next two tests this splits the types by range: 999 is a hero, 1000 a side
    // kick and 10000 an enemy. Types from 2000 to 9999, and those below 1, are none of the three,
    // so a race that isn't a hero need not be an enemy.
    bool IsHero() const { return type >= 1 && type <= 999; }
    bool IsSideKick() const { return type >= 1000 && type <= 1999; }
    bool IsEnemy() const { return type > 9999; }

    /// The element that this race, or one with such tags, beats or fears; 0 without an element.
    int32_t StrongTag() const { return GetStrongTag(tag); }
    int32_t WeakTag() const { return GetWeakTag(tag); }
    static int32_t GetStrongTag(int32_t raceTag);
    static int32_t GetWeakTag(int32_t raceTag);
    /// "strong", "weak", "conflict" for both, or empty.
    const char* GetRaceTagRelationState(int32_t raceTag) const;
    /// 1 when this position has the better of the other, -1 the other way round.
    int32_t GetPositionRelation(int32_t comparePositionType) const;
    /// Matching items and draws takes hybrids for ranged attackers.
    int32_t GetAdjustedPositionType() const;

    /// By the id under which heroes own the skill. Needs the registered skills.
    const RaceData_SkillData* FindActorSkill(int32_t id) const;
    const RaceData_CostumeData* FindCostumeData(int32_t costumeType) const;
    const ActorAttrData* FindAttrData(int32_t attrType) const;
    int32_t GetDefaultAwkSkillType(int32_t sid) const;

    // Returns the row so that its setters can be chained, as in
    // AddAIPatternState(AIPatternStateType::Skill1).CancelSkill(). Rows sit behind Ptr, so a
    // reference to one isn't broken when the list grows.
    RaceData_AIPatternStateData& AddAIPatternState(AIPatternStateType type);
    RaceData_AIPatternStateData& AddAIPatternState(AIPatternStateType type, const Tuple2f& duration);

private:
    // The pointers own nothing: actorSkillList has to keep the rows alive for as long as this map
    // is used.
    Cached<Dict<int32_t, const RaceData_SkillData*>> skillsById;
};

struct ActorEvolutionData {
    int32_t grade = 0;
    List<Ptr<ActorEvolutionCostData>> costDatas = Empty;

    static const RecordType Type;
};

// Carries no grade, unlike ActorEvolutionData, so a row's place in enchantDatas has to supply it.
// Reordering that list would change which grade a row serves.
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
    // An EnchantSuccessType kept as a number: 0 is None, 1 Normal and 2 Great.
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
    // Only amounts, because the row serves a whole role type; which hero's cards are meant comes
    // from the raceType passed to MakeCosts.
    List<int32_t> reqActorCardAmountsByLevel;
    List<List<Ptr<GameResourceData>>> costsByLevel;

    static const RecordType Type;

    /// With the hero's cards as the last of them. Null for a level that has none.
    List<Ptr<GameResourceData>> MakeCosts(int32_t raceType, int32_t awkLevel) const;
};

// A role type has one row for each level, so it takes both roleType and level to pick one, as
// FindActorRuneCostLevelData does.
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

    const ConsumableFoodData* FindConsumableFoodData(int32_t consumableFoodType) const;
    int32_t GetMaxAbilAmount(int32_t abilType) const;
    /// What the hero can gain by eating, each once.
    List<int32_t> GetAllAbilityTypes() const;
};

struct RaceData_SkillData {
    // Starts at -1, as level does, so a row that was never filled in differs from one that holds
    // 0.
    int32_t skillType = -1;
    int32_t level = -1;

    static const RecordType Type;
};

struct RaceData_AIPatternStateData {
    // An empty initialiser gives 0, which is Idle. None is -1 and has to be set by name.
    AIPatternStateType type = AIPatternStateType();
    Ptr<Tuple2f> duration;
    int32_t execGradSkillSequentially = 0;
    bool cancelSkill = false;
    // No constructor allocates this or duration, so a row without them has null here, unlike the
    // times in RaceData_AICommonData.
    Ptr<Tuple2> stackConstraint;
    int32_t targetType = -1;
    int32_t directionType = 0;
    float minNormalizedDist = 0;
    float maxNormalizedDist = 0;

    static const RecordType Type;

    // For building patterns in code; each returns the row itself.
    RaceData_AIPatternStateData& ExecGradSkillSequentially(bool value);
    RaceData_AIPatternStateData& CancelSkill();
    RaceData_AIPatternStateData& StackConstraint(int32_t stackType, int32_t count);
    // Its parameters correspond, in order, to the last four fields of the row.
    RaceData_AIPatternStateData& FreePosition(int32_t targetType, int32_t directionType, float minNormalizedDist, float maxNormalizedDist);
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
    // The outer list is by level and the inner one holds what that level costs; reqAidsByLevel is
    // nested in the same way.
    List<List<Ptr<GameResourceData>>> costsByLevel;
    List<List<int32_t>> reqAidsByLevel;
    float bornAbilityIncValueByLevel = 0;
    List<Ptr<ActorAttrAbilityData>> abilityDatas;

    static const RecordType Type;

    /// One that comes with a skill opens with the skill's slot.
    bool IsUnlocked(int32_t race, int32_t grade, int32_t level) const;
    // To pass that level. Null outside the tables.
    const List<Ptr<GameResourceData>>& GetCosts(int32_t level) const;
    const List<int32_t>& GetReqAids(int32_t level) const;
    bool IsAllConditionsSatisfied(const TeamSchema& team, int32_t level) const;
};

struct ActorAwakeningData {
    // The three lists run in parallel, one entry for each awakening step, so a step added to one
    // needs its counterpart in the others.
    List<List<Ptr<ActorAwakeningConditionData>>> condsByLevel;
    List<String> levelNamesByLevel;
    List<Ptr<Tuple2>> stageIdAndCustomLayoutsByLevel;

    static const RecordType Type;

    // All of them are about the step that leads on from `awkLevel`. There is none past the lists.
    bool IsAllCondtionsSatisfied(int32_t awkLevel, const TeamSchema& team) const;
    bool CanLevelUpAwkLevelWithoutBattle(int32_t awkLevel) const;
    bool HasStageId(int32_t stageId) const;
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

    /// In thousandths, for a hero who has that share of the ability already.
    int32_t GetChanceByRate(float rate) const;
};

struct RaceData_CostumeCondData {
    // Zero is a real kind, AwkLevel, and not a mark for an unset row. The enumerators of
    // CostumeCondType stand in the same order as the four fields below.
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
    // Here 0 means CompleteQuest, so the numbers can't be exchanged with those of CostumeCondType,
    // where a quest is 2.
    int32_t condType = 0;
    String questName;
    int32_t aid = 0;

    static const RecordType Type;

    bool IsSatisfied(const TeamSchema& team) const;
};

struct ConsumableFoodSuccessChanceData {
    float abilRate = 0;
    // A whole number in thousandths, the unit of GetChanceByRate, so 250 is one in four. abilRate
    // is a float share instead.
    int32_t chance = 0;

    static const RecordType Type;
};

}  // namespace game
