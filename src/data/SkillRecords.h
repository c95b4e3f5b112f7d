/*
 * Defines the skill balance table and the enums its numbers refer to. SkillBalanceData is the
 * root: it maps a skill type to its SkillData, whose opGroups hold the operations sorted by kind
 * and whose constraint lists hold conditions for use. The operations in a SkillOpDataGroup extend
 * SkillOpData, which carries the requirements they share. Find methods hand out raw const pointers
 * to rows that the table keeps through Ptr, so callers must not delete them or keep them beyond
 * the life of the row. Many fields store an enum as int32_t, and the HOLDS entries in
 * SkillRecords.cpp say which one.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Numbers run on from None = 0 to MarkMarking = 86, then start again at 10000. Records store them
// as plain int32_t, so a name inserted in the middle shifts each later number of its run, and data
// written with the old numbers would then mean another stack. Add new names at the end of a run.
enum class ActorStackType : int32_t {
    None,
    HeroKillStack,
    MonsterKillStack,
    CommonBossMarking,
    CommonBossStack,
    CommonHeroMarking,
    CommonHeroStack,
    CommonShieldStack,
    CommonConquerorStack,
    CommonSkillPowerStack,
    CommonDefPowerStack,
    CommonProtectStack,
    CommonTalismanStack,
    CommonShudderStack,
    CommonGritInvokeStack,
    CommonGritMaintainStack,
    // The _Begin and _End names use up numbers of their own: 16 and 18 here, with HealMarking as
    // 17 between them. A range test meant for the marking itself must leave out both ends. The
    // DmgAddMarking trio, 19 to 21, is laid out the same way.
    HealMarking_Begin,
    HealMarking,
    HealMarking_End,
    DmgAddMarking_Begin,
    DmgAddMarking,
    DmgAddMarking_End,
    FocusedNormalHitAtkRateMarking,
    FocusedNormalHitHpToAtkRateMarking,
    DinMarking,
    DinEquipStack,
    DinSpecialStack,
    HalvardMarking,
    HalvardEquipStack,
    KaelMarking,
    KaelEquipStack,
    PenhallowMarking,
    GraceStack,
    GraceMarking,
    GraceEquipStack,
    JoronStack1,
    JoronStack2,
    JoronEquipStack,
    RichardMarking,
    RichardEquipStack,
    LillyStack,
    LillyMarking,
    SeluviaStack,
    SeluviaMarking,
    CorvaneStack,
    CorvaneMarking,
    CorvaneEquipStack,
    GwenMarking,
    GwenEquipStack,
    JuliaStack,
    JuliaMarking,
    BelthaneStack,
    ClaireMarking,
    BrannocMarking,
    BrannocEquipStack,
    IriStack,
    IriMarking,
    IriEquipStack,
    AquaStack,
    AquaMarking,
    AquaSummonStack,
    MavrokStack,
    MavrokMarking,
    AntheaMarking,
    DuskLordMarking,
    BertrandMarking,
    JadeStack_Default,
    JadeStack_Ult,
    JadeEquipStack,
    OcasterStack,
    OcasterMarking,
    DiceStack,
    WynmoorStack,
    MarlockStack,
    MarlockEquipStack,
    YsolenneStack,
    YsolenneMarking,
    IsoldeMarking,
    MurdocEquipStack,
    IreneStack_Ult,
    IreneMarking,
    IreneEquipStack,
    DanverryMarking,
    DanverryEquipStack,
    EdwardMarking,
    MarkStack_Default,
    MarkMarking,
    // The explicit start keeps the monster numbers fixed when names are appended after
    // MarkMarking. The names below count on from it, so EmberfiendStack is 10001 and
    // DevildogMarking 10008.
    MonsterStackBegin = 10000,
    EmberfiendStack,
    EmberfiendStack_Flame,
    AgaresStack_Vomit,
    AgaresStack_Jump,
    AgaresStack_Breath,
    AgaresStack_Push,
    AgaresStack_Thorn,
    DevildogMarking
};
// The type of the pointer is what tells these overloads apart, so each enum needs its own
// declaration here and an entry in SkillRecords.cpp.
const EnumType* EnumNames(const ActorStackType*);

enum class AddDamageConditionType : int32_t {
    None,
    HpIsUnder,
    HpIsOver,
    MaxHP,
    Stack,
    AccumPerStack,
    Distance,
    StackAndMaxHP,
    UsableShield
};
const EnumType* EnumNames(const AddDamageConditionType*);

// Starts at 1, so PERCENT is 2 and 0 is neither. The amountType fields below start at 0, which
// means a row has to set them before they name an AmountType.
enum class AmountType : int32_t { POINT = 1, PERCENT };
const EnumType* EnumNames(const AmountType*);

// Support is 5 and Permanent is fixed at 100, so a category added between them gets 6 and moves
// nothing.
enum class AwkSkillCategoryType : int32_t { Survival, Revenge, Recover, DefBoost, AtkBoost, Support, Permanent = 100 };
const EnumType* EnumNames(const AwkSkillCategoryType*);

enum class BuffFlag : int32_t { None, DontRenewUniqueBuff };
const EnumType* EnumNames(const BuffFlag*);

enum class ConditionInvokerType : int32_t { Caster, Skill };
const EnumType* EnumNames(const ConditionInvokerType*);

// The first six names have the same numbers as in SkillKeepType, but OnInvokerAlive = 6 exists
// only here. A keepType must be read with the enum of its own record: conditions use this one,
// buffs use SkillKeepType.
enum class ConditionKeepType : int32_t { OnTime, OnAttack, OnDamaged, OnGradation, OnSummon, OnStackExists, OnInvokerAlive };
const EnumType* EnumNames(const ConditionKeepType*);

enum class DamageCalcType : int32_t { Default, PerMaxHp };
const EnumType* EnumNames(const DamageCalcType*);

enum class GlobalBuffTargetType : int32_t { MyTeam, OtherTeam, All };
const EnumType* EnumNames(const GlobalBuffTargetType*);

// Always is 0, so a SkillConstraint whose cond is left out reads as Always rather than as having
// no condition kind.
enum class SkillConstraint_ConditionType : int32_t {
    Always,
    HpRate,
    MpRate,
    RpRate,
    AnyHit,
    AnyPureHit,
    AnyHitToElite,
    NormalHit,
    CriticalHit,
    AnySkillHit,
    SkillHit,
    AnyDamaged,
    AnyPureDamaged,
    NormalDamaged,
    SkillDamaged,
    CriticalDamaged,
    PhysDamaged,
    MagicDamaged,
    NotAnyDamagedTime,
    ConsumeNormalHit,
    Evaded,
    AnyKill,
    NormalKill,
    EliteKill,
    HeroKill,
    FriendDead,
    GroupMemberDead,
    GiveAnyCC,
    GivePureCC,
    GotAnyCC,
    GotPureCC,
    AnySkillUsed,
    SkillUsed,
    AnySkillDone,
    SkillDone,
    GiveAnySkillHeal,
    GiveActiveSkillHeal,
    Summon,
    Started,
    Uptime,
    DistanceToMaster,
    CurAnimationState
};
const EnumType* EnumNames(const SkillConstraint_ConditionType*);

enum class SkillConstraint_HitPriortyType : int32_t {
    Nearest,
    Random,
    LowHpRate,
    Attacker,
    HitTarget,
    CCTarget,
    AnySkillHealTarget,
    ActiveSkillHealTarget,
    AnyDamaged,
    PhysDamaged,
    MagicDamaged,
    SummonedSlave
};
const EnumType* EnumNames(const SkillConstraint_HitPriortyType*);

enum class SkillConstraint_LoopType : int32_t { CondCnt };
const EnumType* EnumNames(const SkillConstraint_LoopType*);

// LessThan to NotEqualTo have the numbers 0 to 5 in SkillRequireStackOpType too. True = 6 and
// False = 7 have no counterpart there, so a conversion between the two enums holds only for the
// first six.
enum class SkillConstraint_OperationType : int32_t {
    LessThan,
    LessThanAndEqualTo,
    GreaterThan,
    GreaterThanAndEqualTo,
    EqualTo,
    NotEqualTo,
    True,
    False
};
const EnumType* EnumNames(const SkillConstraint_OperationType*);

enum class SkillConstraint_SelfCooltimeUpdateCondType : int32_t { None, IfHasNotCondition, IfHasNotStack };
const EnumType* EnumNames(const SkillConstraint_SelfCooltimeUpdateCondType*);

enum class SkillDrainType : int32_t { Hp, Mp };
const EnumType* EnumNames(const SkillDrainType*);

// The plain kinds end at 4, and the Follow names start at 1000 with gaps between them.
// FollowSkill2 has no number of its own and so becomes 1021; a name put between it and
// FollowSkill1 would change that.
enum class SkillGradationType : int32_t {
    Default,
    Combo,
    Slave,
    StackRepeatCombo,
    StackRepeatComboWithMaxCombo,
    FollowSkillId_Start = 1000,
    FollowUltimate = 1010,
    FollowSkill1 = 1020,
    FollowSkill2
};
const EnumType* EnumNames(const SkillGradationType*);

enum class SkillKeepType : int32_t { OnTime, OnAttack, OnDamaged, OnGradation, OnSummon, OnStackExists };
const EnumType* EnumNames(const SkillKeepType*);

enum class SkillRequireStackOpType : int32_t { LessThan, LessThanAndEqualTo, GreaterThan, GreaterThanAndEqualTo, EqualTo, NotEqualTo };
const EnumType* EnumNames(const SkillRequireStackOpType*);

// Each name is a single bit, so a skill's tag can carry several at once. Damage and Heal are 1 and
// 2 and the rest are written out; a new tag must be an unused power of two, not the next number.
// The bits from 4096 to 32768 are free, between SpecialSlot and Auto.
enum class SkillTagType : int32_t {
    Damage = 1,
    Heal,
    Buff = 4,
    Debuff = 8,
    Magic = 16,
    CC = 32,
    Abnormal = 64,
    Summon = 128,
    DefaultSlot = 256,
    UltimateSlot = 512,
    PassiveSlot = 1024,
    SpecialSlot = 2048,
    Auto = 65536,
    Forced = 131072,
    StartWithCooltime = 262144,
    OnlyPvE = 524288,
    Friendship = 1048576,
    Rage = 2097152,
    Equip = 4194304,
    Awaken = 8388608,
    Deactivate = 16777216
};
const EnumType* EnumNames(const SkillTagType*);

// Also a mask: Warrior and Supporter come out as 1 and 2, so Warrior with Specialist is 5. All
// sets the 31 value bits of an int32_t, so it also covers bits that have no name yet. None shares
// no bit with any of them.
enum class TargetTagType : int32_t { None, Warrior, Supporter, Specialist = 4, Assassin = 8, All = 2147483647 };
const EnumType* EnumNames(const TargetTagType*);

// None is -1, which makes Enemy 0. A value-initialised TargetType() is therefore Enemy and not
// None, and this is what condTarget and hitTarget in SkillConstraint start with.
enum class TargetType : int32_t {
    None = -1,
    Enemy,
    Friend,
    FriendAndSelf,
    Self,
    All,
    EnemyAndFriend,
    CurTarget,
    FriendButNoSlave,
    FriendAndSelfButNoSlave,
    SameSpawnGroup,
    MySlave,
    MyMaster
};
const EnumType* EnumNames(const TargetType*);

// Declarations are enough here because these types are used only behind Ptr, a pointer or a
// reference. Code that reads the members of one, such as a Tuple2 in unlockConditions, must
// include its full definition.
struct ActorSchema;
struct AwkSkillCategoryData;
struct AwkSkillUnlockData;
struct DmgAddMarkingData;
struct GameResourceData;
struct HealMarkingData;
struct KillBonusDrain;
struct KillBonusStack;
struct SkillAddBuffOpData;
struct SkillAddConditionOpData;
struct SkillAddGlobalBuffOpData;
struct SkillAddStackOpData;
struct SkillConstraint;
struct SkillDamageOpData;
struct SkillData;
struct SkillDrainOpData;
struct SkillHealOpData;
struct SkillLevelUpCostData;
struct SkillOpDataGroup;
struct SkillPassiveOpDataStackCharge;
struct SkillPassiveOpGroup;
struct SkillReduceCooldownOpData;
struct SkillRemoveBuffOpData;
struct SkillRemoveConditionOpData;
struct SkillRemoveStackOpData;
struct SkillSummonOpData;
struct TeamSchema;
struct Tuple2;

struct SkillBalanceData : BalanceData {
    // Keyed by skill type. AddSkillData writes the key into the row's type field, so the two agree
    // for rows added that way; an insertion that bypasses it has to keep them equal itself.
    Dict<int32_t, Ptr<SkillData>> skillDataMap = Empty;
    Dict<int32_t, Ptr<HealMarkingData>> healMarkingDataMap = Empty;
    Dict<int32_t, Ptr<DmgAddMarkingData>> dmgAddMarkingDataMap = Empty;
    // The index is the level a skill has before the raise: row 0 pays for going from 0 to 1. With
    // 5 rows, levels 0 to 4 can be raised and level 5 can't. Order therefore matters, and removing
    // a row would shift the price of each later level.
    List<Ptr<SkillLevelUpCostData>> actorSkillLevelupCostDatas = Empty;
    List<Ptr<AwkSkillUnlockData>> awkSkillUnlockDatas = Empty;
    List<Ptr<AwkSkillCategoryData>> awkSkillCategoryDatas = Empty;
    float airborneDuration = 0;
    float airborneHeight = 0;
    bool autoUseCondOp_ignoreTrapOnDamaged = false;
    bool autoUseCondOp_ignoreTrapOnCCAdded = false;

    static const RecordType Type;

    // Null for a type that isn't in skillDataMap, so test the result before use.
    const SkillData* FindSkillData(int32_t skillType) const;
    /// -1 for an unknown race, 0 for a race without the skill.
    int32_t GetDefaultSkillLevel(int32_t raceType, int32_t skillType) const;
    // -1 for an unknown skill type. Check for it before adding the result to a total, where it
    // would pass for a small discount.
    int32_t CalcUpgradeGold(int32_t skillType, int32_t skillLevel) const;
    /// Rows that raise a skill `count` times from `level`; null when the table doesn't reach that far.
    List<const SkillLevelUpCostData*> FindActorSkillLevelUpCostDatas(int32_t level, int32_t count) const;
    /// What these cost together; null likewise.
    Ptr<SkillLevelUpCostData> MakeMergedActorSkillLevelUpCostData(int32_t level, int32_t count) const;
    /// How many levels in a row the team can pay for.
    int32_t GetMaxSkillLevelUpCount(const TeamSchema& team, const ActorSchema& actor, int32_t skillType, int64_t curServerTick) const;
    const HealMarkingData* FindHealMarkingData(int32_t stackType) const;
    const DmgAddMarkingData* FindDmgAddMarkingData(int32_t stackType) const;
    const AwkSkillUnlockData* FindAwkSkillUnlockData(int32_t sid) const;
    const AwkSkillCategoryData* FindAwkCategoryData(int32_t categoryType) const;
    // When a skill type is listed in several categories, the earliest one in awkSkillCategoryDatas
    // is returned; null when none lists it.
    const AwkSkillCategoryData* FindAwkCategoryDataBySkillType(int32_t skillType) const;
    /// Those with a skill that is not switched off.
    List<const AwkSkillCategoryData*> MakeActivatedAwkSkillCategoryDatas() const;
    /// Throws when there is a skill of that type.
    void AddSkillData(int32_t skillType, Ptr<SkillData> data);
};

struct SkillData {
    int32_t type = 0;
    int32_t tag = 0;
    List<String> animationTypes = Empty;
    float cooldown = 0;
    int32_t maxLevel = 1;
    float mpCost = 0;
    int32_t gradationType = 0;
    int32_t maxGradation = 1;
    // Not set to Empty, unlike the other lists of this record. A List can also be null, so don't
    // take for granted that a row without this field has an empty list here.
    List<float> gradationTimeOut;
    float chargeTime = 0;
    List<Ptr<SkillOpDataGroup>> opGroups = Empty;
    // Created by the constructor, as is rpRechargeConstraint, while the lists around them start as
    // Empty.
    Ptr<SkillPassiveOpGroup> passiveOpGroup;
    List<ActorConditionType> skillTimeConditions = Empty;
    int32_t skillId = 0;
    int32_t readyTimeStackType = 0;
    int32_t readyTimeStackCount = 0;
    int32_t showStackCount = 0;
    int32_t checkTargetStack = 0;
    int32_t requireStackType = 0;
    int32_t requireStackCount = 0;
    int32_t requireStackMaxCount = 0;
    int32_t requireStackCheckOp = 0;
    bool exclusiveGradation = false;
    List<Ptr<SkillConstraint>> autoUseConstraints = Empty;
    Ptr<SkillConstraint> rpRechargeConstraint;
    float rpRechargeAmount = 0;
    int32_t aiMoveType = 0;
    float aiMoveHpRatioIgnoringEscapeMove = 1.0f;
    List<Ptr<SkillConstraint>> aiUseConstraints = Empty;
    // Each pair holds a kind in x and the least value needed in y. IsUnlocked requires all of
    // them, so an empty list leaves the skill unlocked.
    List<Ptr<Tuple2>> unlockConditions = Empty;

    // Defined in the .cpp because it creates a SkillPassiveOpGroup and a SkillConstraint, which
    // are only declared at this point; make_shared needs the complete types.
    SkillData();
    static const RecordType Type;

    // With tag 5 (Damage and Buff), asking for 12 (Buff or Debuff) gives 5 & 12 = 4, so true. To
    // require several tags together, call it once for each. A skillTag of 0 is never matched.
    bool HasTag(int32_t skillTag) const { return (tag & skillTag) != 0; }  // any of them (SkillTagType)
    // Grade comes before level in the parameters. All three are int32_t, so the compiler won't
    // notice if they are swapped.
    bool IsUnlocked(int32_t teamLevel, int32_t actorGrade, int32_t actorLevel) const;
};

struct HealMarkingData {
    float healRate = 0;

    static const RecordType Type;
};

struct DmgAddMarkingData {
    float dmgAddRate = 0;

    static const RecordType Type;
};

struct SkillLevelUpCostData {
    int32_t reqActorCardNum = 0;
    List<Ptr<GameResourceData>> costs = Empty;

    static const RecordType Type;
};

struct AwkSkillUnlockData {
    int32_t sid = 0;
    int32_t reqAwkLevel = 0;
    bool isFixed = false;

    static const RecordType Type;
};

struct AwkSkillCategoryData {
    int32_t type = 0;
    // Also without a default of Empty. The category searches in SkillRules.cpp go through this
    // list, so a row should be given one even when it has no skills.
    List<int32_t> skillTypes;

    static const RecordType Type;
};

// There is one list for each kind of operation, so the order of entries is kept within a kind but
// not between kinds: nothing here records whether a given heal stood before a given damage entry.
// A new kind needs a struct, a list here and its entry in the RECORD list.
struct SkillOpDataGroup {
    List<Ptr<SkillDamageOpData>> damageOp = Empty;
    List<Ptr<SkillAddBuffOpData>> addBuffOp = Empty;
    List<Ptr<SkillRemoveBuffOpData>> removeBuffOp = Empty;
    List<Ptr<SkillHealOpData>> healOp = Empty;
    List<Ptr<SkillDrainOpData>> drainOp = Empty;
    List<Ptr<SkillAddConditionOpData>> addConditionOp = Empty;
    List<Ptr<SkillRemoveConditionOpData>> removeConditionOp = Empty;
    List<Ptr<SkillSummonOpData>> summonOp = Empty;
    List<Ptr<SkillAddStackOpData>> addStackOp = Empty;
    List<Ptr<SkillRemoveStackOpData>> removeStackOp = Empty;
    List<Ptr<SkillReduceCooldownOpData>> reduceCooldownOp = Empty;
    List<Ptr<SkillAddGlobalBuffOpData>> addGlobalBuffOp = Empty;

    static const RecordType Type;
};

struct SkillPassiveOpGroup {
    List<Ptr<SkillPassiveOpDataStackCharge>> stackChargeOp = Empty;

    static const RecordType Type;
};

// Left at its defaults, a constraint reads as cond Always, condOp LessThan, target Enemy, tag None
// and hit priority Nearest, since each of these is the enumerator numbered 0. Renumbering one of
// those enums would change what an unfilled constraint means.
struct SkillConstraint {
    int32_t opIdx = 0;
    // Starts at -1, whereas gradationIdx in SkillOpData starts at 0. A constraint that leaves it
    // out can therefore be told from one that names index 0, which an operation can't.
    int32_t gradationIdx = -1;
    int32_t reqSelfStackType = 0;
    int32_t reqSelfStackCount = 0;
    TargetType condTarget = TargetType();
    TargetTagType condTargetTag = TargetTagType();
    float condRange = 0;
    SkillConstraint_ConditionType cond = SkillConstraint_ConditionType();
    SkillConstraint_OperationType condOp = SkillConstraint_OperationType();
    int32_t condCompareValue = 0;
    bool dontCheckCooltime = false;
    bool useHit = false;
    bool useCondTargetsToHit = false;
    TargetType hitTarget = TargetType();
    TargetTagType hitTargetTag = TargetTagType();
    float hitRange = 0;
    SkillConstraint_HitPriortyType hitPriorityType = SkillConstraint_HitPriortyType();
    int32_t maxHitTargetNo = 0;
    bool useLoop = false;
    SkillConstraint_LoopType loopType = SkillConstraint_LoopType();
    bool useSelfCooltime = false;
    float selfCooltime = 0;
    bool startWithSelfCooltime = false;
    int32_t selfCooltimeUpdateCondType = 0;
    int32_t selfCooltimeUpdateCondValue = 0;

    static const RecordType Type;
};

// Common base of the operations. It has no virtual functions, so dynamic_cast can't find the real
// kind from a SkillOpData pointer; the typed lists in SkillOpDataGroup are what keep the kinds
// apart.
struct SkillOpData {
    int32_t gradationIdx = 0;
    int32_t requireStackCheckTarget = 0;
    int32_t requireStackType = 0;
    int32_t requireStackCount = 0;
    // 3 is GreaterThanAndEqualTo in SkillRequireStackOpType. Together with the default count of 0
    // this reads as "at least 0 stacks", which any non-negative count meets. Leaving it at 0 would
    // read as LessThan, which no such count could meet.
    int32_t requireStackOp = 3;
    // 4 is All in TargetType. It is written as a number because the field is an int32_t, so it
    // must be changed by hand if that enum is renumbered.
    int32_t requireTargetType = 4;

    static const RecordType Type;
};

struct SkillDamageOpData : SkillOpData {
    int32_t damageType = 1;
    bool applyCritical = false;
    float damageWeight = 100.0f;
    float damageInc = 0;
    int32_t addDamageCheckTarget = 0;
    int32_t addDamageConditionType = 0;
    int32_t addDamageCondition = 0;
    float addDamageWeight = 0;
    int32_t damageCalcType = 0;
    int32_t addDamageParam1 = 0;
    List<Ptr<KillBonusStack>> killBonusStacks = Empty;
    List<Ptr<KillBonusDrain>> killBonusDrains = Empty;

    static const RecordType Type;
};

struct SkillAddBuffOpData : SkillOpData {
    int32_t reqStackType = 0;
    int32_t reqStackCnt = 0;
    // -1 rather than 0, as with refAbilityType below, so that a field nobody filled in can be told
    // from one set to 0.
    int32_t abilityType = -1;
    float fixAmount = 0;
    float amountInc = 0;
    int32_t refStackType = 0;
    float amountIncByStack = 0;
    float amountIncByLvPerStack = 0;
    int32_t maxStackCount = 0;
    int32_t refAbilityType = -1;
    float amountIncRateByAbility = 0;
    bool refInitialAbility = false;
    bool refItemAbility = false;
    bool refSkillAbility = false;
    int32_t keepType = 0;
    // keepTime and keepTimeInc are whole numbers here, while keepTime in SkillAddConditionOpData
    // is a float. A fractional value moved from there to here would lose its fraction.
    int32_t keepTime = 0;
    int32_t keepTimeInc = 0;
    int32_t keepGradationIdx = -1;
    int32_t keepStackType = 0;
    int32_t uniqueBuffId = 0;
    int32_t buffFlag = 0;

    static const RecordType Type;
};

struct SkillRemoveBuffOpData : SkillOpData {
    int32_t abilityType = -1;
    int32_t uniqueBuffId = 0;
    bool checkInvoker = true;

    static const RecordType Type;
};

struct SkillHealOpData : SkillOpData {
    int32_t amountType = 0;
    float amount = 0;
    float amountInc = 0;
    int32_t refStackType = 0;
    float amountIncByStack = 0;
    float amountIncByLvPerStack = 0;
    int32_t maxStackCount = 0;

    static const RecordType Type;
};

struct SkillDrainOpData : SkillOpData {
    int32_t drainType = 0;
    int32_t amountType = 0;
    float amount = 0;
    bool giveToMaster = false;

    static const RecordType Type;
};

struct SkillAddConditionOpData : SkillOpData {
    int32_t invokerType = 0;
    int32_t type = 0;
    float chance = 0;
    float chanceInc = 0;
    int32_t keepType = 0;
    float keepTime = 0;
    // Starts at 0, while the field of the same name in SkillAddBuffOpData starts at -1. The two
    // defaults can't be treated alike.
    int32_t keepGradationIdx = 0;
    float val = 0;
    float valInc = 0;
    int32_t finishStackType = 0;
    float finishStackDuration = 0;
    int32_t finishStackAddCount = 0;
    int32_t finishStackMaxCount = 0;

    static const RecordType Type;
};

struct SkillRemoveConditionOpData : SkillOpData {
    int32_t type = 0;
    bool toSelf = false;

    static const RecordType Type;
};

struct SkillSummonOpData : SkillOpData {
    int32_t raceType = 0;
    int32_t level = 0;
    float bpWeight = 0;
    float duration = 0;
    int32_t stackType = 0;
    int32_t count = 1;
    int32_t maxSummonCount = 0;

    static const RecordType Type;
};

struct SkillAddStackOpData : SkillOpData {
    int32_t stackCheckTarget = 0;
    int32_t stackType = 0;
    int32_t stackTag = 0;
    int32_t minAddCount = 0;
    int32_t maxAddCount = 0;
    int32_t maxCount = 0;
    float duration = 0;

    static const RecordType Type;
};

struct SkillRemoveStackOpData : SkillOpData {
    int32_t stackCheckTarget = 0;
    int32_t stackType = 0;
    int32_t count = 0;

    static const RecordType Type;
};

struct SkillReduceCooldownOpData : SkillOpData {
    int32_t targetSkill = 0;
    float amount = 0;

    static const RecordType Type;
};

struct SkillAddGlobalBuffOpData : SkillOpData {
    int32_t targetType = 0;
    int32_t abilityType = -1;
    float amount = 0;

    static const RecordType Type;
};

// Doesn't extend SkillOpData, so it has no gradation, stack requirement or target of its own. It
// is reached through passiveOpGroup and not through opGroups.
struct SkillPassiveOpDataStackCharge {
    int32_t type = 0;
    int32_t maxCount = 0;
    int32_t addCount = 0;
    float interval = 0;
    float duration = 0;

    static const RecordType Type;
};

struct KillBonusStack {
    int32_t stackType = 0;
    float duration = 0;
    int32_t addCount = 0;
    int32_t maxCount = 0;

    static const RecordType Type;
};

// Has the first three fields of SkillDrainOpData but isn't related to it by type. It belongs to a
// damage operation's killBonusDrains and can't be put into a drainOp list.
struct KillBonusDrain {
    int32_t drainType = 0;
    int32_t amountType = 0;
    float amount = 0;

    static const RecordType Type;
};

}  // namespace game
