/*
 * Declares the data model of the chess duel: the enums, the rows of balance data and the saved
 * state of a player's units. ChessBalanceData is the root; it holds the rows in lists, and its
 * methods answer questions about units, skills, levels, drafts and the league from them.
 * PostProcess belongs before the look-ups, because it strips null actions, sorts each skill's
 * actions and builds the index by id. Enum numbers matter here: effects and skill actions are
 * sorted into kinds by numeric range, so an enumerator's position decides how the rules treat it.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

enum class ChessAbilityType : int32_t { Hp, Attack, Defense, AttackSpeed, EffectHit, EffectRes, CriticalHit, CriticalRes, CriticalDmg };
const EnumType* EnumNames(const ChessAbilityType*);

enum class ChessActorRewardTicketType : int32_t { Actor, ActorCard };
const EnumType* EnumNames(const ChessActorRewardTicketType*);

// Skill3 is 3 and Damage1 is 5, so 4 has no name. Max comes out as 8, one past Run1, and moves if
// a state is added before it, while Invalid stays at 127.
enum class ChessAnimatorState : int32_t { Stay1, Skill1, Skill2, Skill3, Damage1 = 5, Die1, Run1, Max, Invalid = 127 };
const EnumType* EnumNames(const ChessAnimatorState*);

enum class ChessAttr : int32_t { None, Water, Fire, Earth, Light, Dark };
const EnumType* EnumNames(const ChessAttr*);

// The kind of an effect is read from its number: the helpers in ChessEffectExtentions compare it
// with a Begin and an End marker, both included. A new effect must therefore go between the
// markers of its kind. For example, IncATK is 101 and lies in the good range of 100 to 119, and
// DecATK is 201 and lies in the bad range of 200 to 216.
enum class ChessEffect : int32_t {
    None,
    // Opens the widest range, 1 to 303, which encloses the good, bad and super effects. Buffs from
    // 400 and immunities from 500 lie outside it.
    EnhanceBegin,
    GoodEffectBegin = 100,
    IncATK,
    IncDEF,
    IncATKSpd,
    IncCR,
    Recovery,
    Immunity,
    Invincibility,
    Endure,
    Reflect,
    Counter,
    Guard,
    Vampiric,
    Threat,
    // A range nested within the good effects: 114 to 118 count both as shields and as good
    // effects.
    ShieldBegin,
    Shield,
    ShieldOfTargetHp,
    ShieldOfInvokerHp,
    ShieldEnd,
    GoodEffectEnd,
    BadEffectBegin = 200,
    DecATK,
    DecDEF,
    DecATKSpd,
    DecCR,
    Unrecoverable,
    Taunt,
    // Stun, Freeze and Sleep must stay next to each other, as IsCC tests for the range from Stun
    // to Sleep. An effect put between them would count as crowd control too.
    Stun,
    Freeze,
    Sleep,
    Brand,
    Oblivion,
    Silence,
    ContinuousDamage,
    Bomb,
    BlockGoodEffects,
    BadEffectEnd,
    SuperEffectBegin = 300,
    SuperInvincibility,
    SuperEffectEnd,
    // Has no number of its own, so it follows SuperEffectEnd as 303. It must stay after all three
    // inner ranges, or IsEnhanceEffect would leave some of them out.
    EnhanceEnd,
    BuffBegin = 400,
    MaxHP,
    ATK,
    DEF,
    ATKSpd,
    EffectHit,
    EffectRes,
    CriticalHit,
    CriticalRes,
    CriticalDmg,
    BuffEnd,
    ImmuneBegin = 500,
    StunImmune,
    FreezeImmune,
    SleepImmune,
    UnrecoverableImmune,
    ContinuousDamageImmune,
    BadEffectImmune,
    CCImmune,
    CRImmune,
    ImmuneEnd,
    // These three lie beyond every Begin and End pair, so the range helpers answer false for them,
    // IsGoodEffect(AnyGood) included.
    AnyGood = 1000,
    AnyBad = 2000,
    AnySuper = 3000
};
const EnumType* EnumNames(const ChessEffect*);

enum class ChessGotchaUnitType : int32_t { None, ChessActor, ChessActorCard, ChessToken };
const EnumType* EnumNames(const ChessGotchaUnitType*);

enum class ChessOp : int32_t { None, GT, E, NE, LT, LTE, GTE };
const EnumType* EnumNames(const ChessOp*);

// The markers split the actions into five groups, and GetPriority turns the group into the order
// in which a skill's actions take effect. Placing a new action between two markers thus also
// chooses when it acts: AddEffect is 101, in group B, and comes before Attack, which is 401, in
// group E. GetChanceCalcMethod needs a case for the new action as well, since it throws for those
// it does not list.
enum class ChessSkillAction : int32_t {
    None,
    PriorityA_Begin,
    RemoveRecovery,
    RemoveGoodEffect,
    DecGoodEffectKeepTime,
    StealGoodEffect,
    RemoveAllCC,
    RemoveBadEffect,
    DecBadEffectKeepTime,
    RemoveSuperEffect,
    PriorityA_End,
    PriorityB_Begin = 100,
    AddEffect,
    PriorityB_End,
    PriorityC_Begin = 200,
    AbsorbActionGauge,
    DecActionGauge,
    IncCooltime,
    MaximizeCooltime,
    IncBadEffectKeepTime,
    IncActionGauge,
    DecCooltime,
    ResetCooltime,
    IncGoodEffectKeepTime,
    NoCooltime,
    PriorityC_End,
    PriorityD_Begin = 300,
    AtkEnhance_BreakMaxHp,
    AtkEnhance_IgnoreDmgReduction,
    AtkEnhance_IgnoreDeathResist,
    AtkEnhance_AttrAdvantage,
    AtkEnhance_Vampiric,
    AtkEnhance_Critical,
    AtkEnhance_Silent,
    AtkEnhance_BlockCounterAttack,
    AtkEnhance_DecDmgByEnemyGoodEffect,
    PriorityD_End,
    PriorityE_Begin = 400,
    Attack,
    AttackByTargetMaxHp,
    VampiricAttack,
    Recovery,
    StealHp,
    Resurrection,
    PriorityE_End
};
const EnumType* EnumNames(const ChessSkillAction*);

// None marks a passive skill when it is the target of a ChessSkillData, as IsPassive tests for
// just that.
enum class ChessSkillTarget : int32_t { None, Self, Enemy, Friend, AllEnemy, AllFriend, TriggerInvoker, Selected };
const EnumType* EnumNames(const ChessSkillTarget*);

enum class ChessSkillTargetFilter : int32_t { None, Dontcare, Died, ExcludeSelf, ExcludeResurrecting, AnyGoodEffect, AnyBadEffect };
const EnumType* EnumNames(const ChessSkillTargetFilter*);

enum class ChessSkillTargetSorter : int32_t { None, LowestHp };
const EnumType* EnumNames(const ChessSkillTargetSorter*);

enum class ChessSkillTrigger : int32_t {
    None,
    SelectTarget,
    SelectTargeted,
    Damage,
    CriDamage,
    Attack,
    CriAttack,
    Heal,
    Shield,
    Die,
    AllyDie,
    AllyLeaderDie,
    AllyNonLeaderDie,
    AllyAllNonLeaderDie,
    EnemyDie,
    EnemyLeaderDie,
    EnemyNonLeaderDie,
    EnemyAllNonLeaderDie,
    StackAdd,
    AnyGoodEffectAdded,
    TurnStart,
    Create
};
const EnumType* EnumNames(const ChessSkillTrigger*);

enum class ChessStack : int32_t { None };
const EnumType* EnumNames(const ChessStack*);

// Only the name is needed here, because the header uses the type just as a reference and as the
// argument of Cached. The definition stands in ChessRules.cpp, so the layout of the index can
// change without touching this header.
struct ChessIndex;
struct ChessActorRewardTicketData;
struct ChessActorRewardTicketUnitData;
struct ChessActorSchema;
struct ChessAiPresetData;
struct ChessAiPresetData_Unit;
struct ChessGotchaData;
struct ChessGotchaUnitData;
struct ChessLeagueTierData;
struct ChessLpFormulaData;
struct ChessRaceData;
struct ChessSeasonLeagueTierDownData;
struct ChessSeasonRewardData;
struct ChessSkillActionData;
struct ChessSkillData;
struct GameResourceData;
struct PlanSchema;
struct RewardGenData;

// The look-ups return raw pointers to rows that the lists here own, or to lists inside the index.
// Callers must not keep them beyond the life of the rows, nor keep a list from the index across a
// PostProcess.
struct ChessBalanceData : BalanceData {
    int32_t readyDuration = 0;
    int32_t turnDuration = 0;
    int32_t autoSkillDelay = 0;
    int32_t battleTimeOutDuration = 0;
    // Covers the picks of both players in turn, which is why GetMaxPickNum halves the sum.
    List<int32_t> pickNumByOrder;
    int32_t aiMatchLpCriteria = 0;
    List<Ptr<ChessAiPresetData>> aiPresets = Empty;
    int32_t aiAutoSkillMinDelay = 0;
    int32_t aiAutoSkillMaxDelay = 0;
    List<Ptr<ChessLpFormulaData>> lpFormulaDatas = Empty;
    List<Ptr<ChessLeagueTierData>> leagueTierDatas = Empty;
    int32_t challengerLp = 0;
    int32_t challengerRank = 0;
    Ptr<PlanSchema> dailyPlan;
    int32_t dailyPenaltyBattleCnt = 0;
    int32_t dailyPenaltyLpLoss = 0;
    Ptr<PlanSchema> seasonPlan;
    int64_t seasonPrepareDuration = 0;
    List<Ptr<ChessSeasonLeagueTierDownData>> seasonLeagueTierDownDatas = Empty;
    int32_t seasonLeagueTierDownMinimumLp = 0;
    List<Ptr<ChessSeasonRewardData>> seasonRewardDatas = Empty;
    int64_t freeCoinChargeInterval = 0;
    int32_t freeCoinChargeAmountPerInterval = 0;
    int32_t maxFreeCoinChargeAmount = 0;
    int32_t freeCoinRewardByWin = 0;
    int32_t freeCoinRewardByLose = 0;
    List<Ptr<ChessGotchaData>> gotchaDatas = Empty;
    int32_t crystalPerOneChessPaidCoin = 0;
    List<Ptr<ChessActorRewardTicketData>> actorRewardTicketDatas = Empty;
    // The race of each row must be unique, or building the index throws. Null rows are passed
    // over.
    List<Ptr<ChessRaceData>> raceDatas = Empty;
    // The type of each row must be unique, in the same way as the race of a unit.
    List<Ptr<ChessSkillData>> skillDatas = Empty;
    // Entry 0 belongs to level 1, as in the two other lists by level below.
    List<int32_t> abilityDistsByLevel;
    float actionGuageFactor = 0;
    int32_t maxEffectHitRate = 0;
    int32_t defaultCriticalHitRate = 0;
    int32_t minCriticalHitRate = 0;
    int32_t maxCriticalHitRate = 0;
    int32_t defaultCriticalDmg = 0;
    float counterStrongAttr = 0;
    float counterWeakAttr = 0;
    float defRateFormula1 = 0;
    float defRateFormula2 = 0;
    float defRateFormula3 = 0;
    float maxDefRate = 0;
    int32_t maxHpBreakableRate = 0;
    List<Ptr<ChessActorSchema>> initialActorDatas = Empty;
    // Bounds GetReqCardNumForMaxLevel, which adds up the levels from the current one to the one
    // before this.
    int32_t maxChessActorLevel = 0;
    // An entry is the price of leaving its level: entry 0 is paid to go from level 1 to level 2.
    List<int32_t> reqCardNumByLevel;
    List<int32_t> reqChessTokenByLevel;

    static const RecordType Type;

    const ChessRaceData* FindChessRaceData(int32_t race) const;
    const ChessSkillData* FindChessSkillData(int32_t skillType) const;
    /// In the order in which they take effect. Null for an unknown skill.
    const List<Ptr<ChessSkillActionData>>* FindChessSkillActionDataList(int32_t skillType) const;
    // Goes by the trigger alone. Where several actions of a skill share one trigger,
    // ContainsAction can test for a particular one.
    const ChessSkillActionData* FindChessSkillActionData(int32_t skillType, ChessSkillTrigger trigger) const;
    bool ContainsAction(int32_t skillType, ChessSkillTrigger trigger, ChessSkillAction action) const;
    /// The first good or bad effect that the skill gives at that trigger.
    const ChessSkillActionData* GetPrimaryEnhanceActionData(int32_t skillType, ChessSkillTrigger trigger) const;
    // Lists race ids in the order of raceDatas, not the rows themselves; FindChessRaceData leads
    // from an id to its row.
    const List<int32_t>* GetRacesByTier(int32_t tier) const;
    const ChessGotchaData* FindChessGotchaData(int32_t id) const;
    const ChessActorRewardTicketData* FindChessActorRewardTicketData(int32_t itemType) const;

    // ---- levels of units ----
    int32_t GetReqCardNumByLevel(int32_t level) const;
    int32_t GetReqChessTokenByLevel(int32_t level) const;
    int32_t GetAbilityDistByLevel(int32_t level) const;
    // Counts cards only and gives 0 once the level has reached the maximum. Tokens are not part of
    // it; CalcLevelUpChessActorCosts gives both.
    int32_t GetReqCardNumForMaxLevel(int32_t curLevel) const;
    bool HasEnoughCardNumForMaxLevel(int32_t curLevel, int32_t curCardNum) const;
    struct LevelUpCosts {
        int32_t cards, tokens;
    };
    // Prices incLevel steps starting at curLevel without looking at maxChessActorLevel, so a
    // caller who wants that limit must apply it first.
    LevelUpCosts CalcLevelUpChessActorCosts(int32_t curLevel, int32_t incLevel) const;
    /// The hero's cards, then the tokens.
    List<Ptr<GameResourceData>> MakeLevelUpChessActorCosts(int32_t raceType, int32_t curLevel, int32_t incLevel) const;

    // ---- the draft ----
    int32_t GetPickNumByOrder(int32_t order) const { return pickNumByOrder.ValueAt(order); }
    int32_t GetMaxPickNum() const;  // of one player

    // ---- the league ----
    struct LpResult {
        int32_t newWinTeamLp, newLoseTeamLp;
    };
    LpResult CalcLpInc(int32_t winTeamLp, int32_t loseTeamLp) const;
    int32_t GetLeagueTierFromLp(int32_t lp) const;
    int32_t GetLeagueTierMinimumUpLp(int32_t leagueTier) const;
    int32_t GetLeagueTierDnLp(int32_t leagueTier) const;
    /// One rises at once, and falls only below the tier's own bound.
    int32_t GetLeagueTierByLpChange(int32_t curLeagueTier, int32_t newLp) const;
    int32_t GetLeagueTierResetLp(int32_t leagueTier, int32_t lp) const;
    int32_t GetLeagueTierDegree(int32_t leagueTier, int32_t lp) const;
    const ChessLeagueTierData* FindLeagueTierData(int32_t curLeagueTier, int32_t lp) const;
    const ChessLeagueTierData* FindNextLeagueTierData(int32_t curLeagueTier, int32_t lp) const;
    const ChessLeagueTierData* GetLastLeagueTierData() const;
    struct TierAndLp {
        int32_t leagueTier, lp;
    };
    TierAndLp GetNewLeagueTierAndLpWhenSeasonEnd(int32_t leagueTier, int32_t lp, int32_t battleCnt, int32_t winCnt) const;
    List<Ptr<RewardGenData>> MakeSeasonRewards(int32_t leagueTier, int32_t lp, int32_t rank) const;
    struct FreeCoins {
        int64_t lastChargeTime;
        int32_t charged, reward;
    };
    /// `win`: 1 after a win, -1 after a loss, 0 to see what has gathered.
    FreeCoins CalcFreeCoinRewardAmount(int64_t serverTick, int64_t lastChargeTime, int32_t charged, int32_t win) const;

    /// Puts the actions of skills into the order in which they take effect, and builds what look-ups use. Throws when two units or skills
    /// claim one id.
    void PostProcess();

private:
    // Being const, it lets the const look-ups build the index on demand. After a change to
    // raceDatas or skillDatas the index still points at the former rows until PostProcess drops
    // it.
    const ChessIndex& Index() const;
    Cached<ChessIndex> index;
};

struct ChessAiPresetData {
    List<Ptr<ChessAiPresetData_Unit>> units;

    static const RecordType Type;
};

struct ChessLpFormulaData {
    int32_t belowLp = 0;
    int32_t minDeltaLp = 0;
    int32_t maxDeltaLp = 0;
    int32_t minWinLp = 0;
    int32_t maxWinLp = 0;
    int32_t minLoseLp = 0;
    int32_t maxLoseLp = 0;
    int32_t loseLpWeight = 0;

    static const RecordType Type;
};

struct ChessLeagueTierData {
    int32_t leagueTier = 0;
    int32_t degree = 0;
    int32_t upLp = 0;
    int32_t dnLp = 0;
    int32_t resetLp = 0;

    static const RecordType Type;
};

struct ChessSeasonLeagueTierDownData {
    List<int32_t> leagueTiers;
    int32_t battleCnt = 0;
    int32_t winRate = 0;
    bool keepLp = false;

    static const RecordType Type;
};

struct ChessSeasonRewardData {
    int32_t leagueTier = 0;
    int32_t degree = 0;
    int32_t upperRank = 0;
    int32_t lowerRank = 0;
    List<Ptr<RewardGenData>> rewardGens;

    static const RecordType Type;
};

struct ChessGotchaData {
    int32_t id = 0;
    Ptr<GameResourceData> cost;
    List<Ptr<ChessGotchaUnitData>> basicUnitDatas;
    List<Ptr<ChessGotchaUnitData>> bonusUnitDatas;
    int32_t minFallbackChessToken = 0;
    int32_t maxFallbackChessToken = 0;
    String imageUrl;

    static const RecordType Type;
};

struct ChessActorRewardTicketData {
    int32_t costItemType = 0;
    // Stored as a plain number, but its values are those of ChessActorRewardTicketType, to which
    // the field list in ChessRecords.cpp ties it.
    int32_t ticketType = 0;
    List<Ptr<ChessActorRewardTicketUnitData>> unitDatas;
    int32_t rewardAmount = 0;
    Ptr<RewardGenData> substituteReward;
    bool canSelectReward = false;

    static const RecordType Type;
};

// One kind of unit, keyed by race. The index also groups the ids by tier, so a change of race or
// tier after PostProcess is not seen by the look-ups.
struct ChessRaceData {
    int32_t race = 0;
    String modelName;
    int32_t orgRace = 0;
    int32_t tier = 0;
    ChessAttr attr = ChessAttr();
    int32_t hp = 0;
    int32_t attack = 0;
    int32_t defense = 0;
    int32_t attackSpeed = 0;
    int32_t effectHit = 0;
    int32_t effectRes = 0;
    int32_t criticalHit = 0;
    int32_t criticalRes = 0;
    int32_t criticalDmg = 0;
    int32_t skill1 = 0;
    int32_t skill2 = 0;
    int32_t skill3 = 0;
    int32_t skill4 = 0;
    int32_t leaderSkill = 0;

    static const RecordType Type;
};

// A skill and the actions it consists of. The skill has a target and filter of its own, and so
// does each action in it.
struct ChessSkillData {
    int32_t type = 0;
    ChessAnimatorState animState = ChessAnimatorState();
    bool move = false;
    ChessSkillTarget target = ChessSkillTarget();
    ChessSkillTargetFilter targetFilter = ChessSkillTargetFilter();
    float targetFilterCond = 0;
    // After PostProcess it holds no nulls and is sorted by GetPriority, with equal priorities in
    // the order of the data. The searches by trigger read the rows without a null check and depend
    // on this.
    List<Ptr<ChessSkillActionData>> actionDatas;

    const ChessSkillActionData* FindActionDataById(int32_t id) const;

    static const RecordType Type;
};

struct ChessActorSchema {
    int32_t race = 0;
    int32_t level = 0;
    int32_t cardNum = 0;

    static const RecordType Type;
};

struct ChessSchema {
    // A new record starts with NilId for the team and with no actors.
    String teamId = NilId;
    List<Ptr<ChessActorSchema>> actors = Empty;
    int64_t lastFreeCoinChargeTime = 0;
    int32_t chargedFreeCoin = 0;

    static const RecordType Type;
};

struct ChessAiPresetData_Unit {
    int32_t race = 0;
    int32_t level = 0;

    static const RecordType Type;
};

struct ChessGotchaUnitData {
    int32_t chance = 0;
    ChessGotchaUnitType type = ChessGotchaUnitType();
    int32_t minVal = 0;
    int32_t maxVal = 0;

    static const RecordType Type;
};

struct ChessActorRewardTicketUnitData {
    int32_t race = 0;
    int32_t level = 0;
    int32_t chance = 0;

    static const RecordType Type;
};

// One step of a skill: when it fires, whom it concerns, what it does and under which conditions.
// Enum fields start at the value 0, which is None in each of the enums used here.
struct ChessSkillActionData {
    int32_t id = 0;
    int32_t groupId = 0;
    bool global = false;
    int32_t cooltime = 0;
    ChessSkillTrigger trigger = ChessSkillTrigger();
    ChessSkillTarget target = ChessSkillTarget();
    ChessSkillTargetFilter targetFilter = ChessSkillTargetFilter();
    ChessSkillTargetSorter targetSorter = ChessSkillTargetSorter();
    // Decides two things beyond the action itself: its place within the skill, through
    // GetPriority, and how its chance is worked out, through GetChanceCalcMethod.
    ChessSkillAction action = ChessSkillAction();
    int32_t keepTime = 0;
    // Decides alone only for the actions that GetChanceCalcMethod calls Pure.
    int32_t chance = 0;
    ChessStack cSelfStack = ChessStack();
    int32_t cSelfStackAmt = 0;
    ChessOp cSelfStackOp = ChessOp();
    ChessStack cTargetStack = ChessStack();
    int32_t cTargetStackAmt = 0;
    ChessOp cTargetStackOp = ChessOp();
    ChessEffect cSelfEffect = ChessEffect();
    int32_t cSelfEffectAmt = 0;
    ChessOp cSelfEffectOp = ChessOp();
    ChessEffect cTargetEffect = ChessEffect();
    int32_t cTargetEffectAmt = 0;
    ChessOp cTargetEffectOp = ChessOp();
    float cSelfHpRate = 0;
    ChessOp cSelfHpOp = ChessOp();
    float cTargetHpRate = 0;
    ChessOp cTargetHpOp = ChessOp();
    ChessStack vStack = ChessStack();
    // Matters when the action is AddEffect: its range then decides between a pure chance and one
    // weighed against resistance, and whether GetPrimaryEnhanceActionData accepts the row.
    ChessEffect vEffect = ChessEffect();
    float vCoefficient01 = 0;
    float vCoefficient02 = 0;
    float vCoefficient03 = 0;
    float vCoefficient04 = 0;

    static const RecordType Type;
};

}  // namespace game
