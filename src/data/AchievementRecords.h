/*
 * Declares the data of achievements, unlocks, hunters' notebooks and medals. Types ending in
 * BalanceData are the roots of the game's own data and hold trees of records through Ptr: sets
 * hold achievements, notebooks hold pages with conditions, and medals hold grades. Types ending in
 * Schema hold the state of a player, and look-ups bring the two sides together by plain int32_t
 * ids and types. PostProcess has to run after the achievement data are loaded or changed, because
 * it builds what the look-ups use. Enum values mostly sit in int32_t fields, so the compiler won't
 * notice a value of the wrong enum.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Counting starts at -1, so DontHide is 0 and is what a value-initialized field holds, although it
// isn't the first enumerator.
enum class AchievementHideType : int32_t { Always = -1, DontHide, BeforeComplete, AfterComplete, BeforeAndAfterComplete };
// The pointer's type selects the overload, so generic code can ask for the names of an enum
// without having a value of it.
const EnumType* EnumNames(const AchievementHideType*);

enum class AchievementLimitType : int32_t { None, TeamLevel, TimeRange, GuildLevel };
const EnumType* EnumNames(const AchievementLimitType*);

enum class AchievementSetEventType : int32_t { None, Range, Daily };
const EnumType* EnumNames(const AchievementSetEventType*);

// The numbers fall into ranges: ordinary sets below 100, events from 100 and daily events from
// 200. Records keep the type as a number, so a new enumerator belongs at the end of its range; put
// in the middle, it would renumber those after it.
enum class AchievementSetType : int32_t {
    None,
    DailyAchievement,
    WeeklyAchievement,
    AdventureAchievement,
    ActorAchievement,
    Reserved_1,
    Reserved_2,
    TutorialReward,
    HiddenAchievement,
    Reward,
    GrowingAchievement,
    ActorChallengeAchievement,
    GuildMemberWeeklyAchievement,
    GuildMemberAchievement,
    // The jump leaves 14 to 19 free after GuildMemberAchievement, which is 13.
    GuildAchievement = 20,
    // Events count up from here: Event_Test is 101 and Event_2021_01_T6Armor, the last, 129.
    EventAchievement_Start = 100,
    Event_Test,
    Event_2019Summer,
    Event_AntheaGrow,
    Event_2019Autumn,
    Event_Danverry_Grow,
    Event_Edward_Grow,
    Event_FullMoon,
    Event_SpringHunt,
    Event_Mark_Grow,
    Event_2020_TacticsCnt,
    Event_2020_Sakura,
    Event_2020_Tactics_A,
    Event_2020_Tactics_B,
    Event_2020_Tactics_C,
    Event_TacticsReward,
    Event_2020_05_Tactics,
    Event_Damaris_Grow,
    Event_TrainingCamp,
    Event_2020_05_TacticsCrystal,
    Event_2020_06_T6Gotcha,
    Event_2020_07_Ella,
    Event_2020_07_T6Armor,
    Event_2020_08_T6ExcWeapon,
    Event_2020_10_Halloween,
    Event_2020_11_T6Armor,
    Event_2020_11_Ella,
    Event_2020_12_TrainingCamp,
    Event_2021_01_Ella,
    Event_2021_01_T6Armor,
    // The suffix is the distance from this value: DailyAchievementEvent_1 is 201 and
    // DailyAchieve_9 is 209.
    DailyAchievementEvent_Start = 200,
    DailyAchievementEvent_1,
    DailyAchieve_2,
    DailyAchieve_3,
    DailyAchieve_4,
    DailyAchieve_5,
    DailyAchieve_6,
    DailyAchieve_7,
    DailyAchieve_8,
    DailyAchieve_9
};
const EnumType* EnumNames(const AchievementSetType*);

enum class AchievementTargetType : int32_t { Team, Guild };
const EnumType* EnumNames(const AchievementTargetType*);

// Numbers run on from the last explicit one and must stay as they are, since AchievementData and
// AchievementContSchema store them as int32_t. The explicit values keep gaps open: 7, 14, 16 to
// 19, 35, 36, 52, 53 and 79 belong to no enumerator.
enum class AchievementType : int32_t {
    None,
    NormalBattleCount,
    HardBattleCount,
    MissionBattleCount,
    WorldPointClear,
    WorldPointPerfectClear,
    MissionClear,
    GotchaPick = 8,
    TotalActorGradeCount,
    SoulEnchantCount,
    SoulUpgradeCount,
    EquipEnchantCount,
    EquipUpgradeCount,
    EquipRefineCount = 15,
    ActorEnchantCount = 20,
    CompletedAchievementCount,
    BoxOpenCount,
    MonsterKillCount,
    NormalFlagPvpChallengeCount,
    NormalFlagPvpVictoryCount,
    BuyAtShopCount,
    // Holds the place of 27. Without it ActorLevel would slip from 28 to 27, and everything up to
    // LoginCount with it.
    NotUsed_1,
    ActorLevel,
    ShopBuyCost,
    ActorLevelUpCount,
    TotalStarInAreaCount,
    GainedItemCount,
    UsedExpPotionCount,
    LoginCount,
    Reward = 37,
    UsedExplorerApCount,
    TotalMonsterKillCount,
    NormalMonsterKillCount,
    EliteMonsterKillCount,
    InfinitySweepCount,
    ArenaBattleCount,
    ActorSkillLevelUpCount,
    TeamLevel,
    NotUsed_2,
    PointBuyCount,
    ExplorerStartCount,
    TotalLoginCount,
    TotalAdventureBattleCount,
    TotalMissionBattleCount,
    ActorGrade = 54,
    MonsterKillCountForActor,
    // The suffixes of these place holders don't follow their values: NotUsed_4 is 56, NotUsed_3 is
    // 67 and NotUsed_5 is 89.
    NotUsed_4,
    NormalFlagPvpVictoryCountForActor,
    ActorAwakeningLevel,
    ActorAttrLevel,
    TotalSpecialQuestCompleteCount,
    SpecialQuestCompleteCount,
    TotalAlchemyCount,
    AlchemyCount,
    TotalCookCount,
    CookCount,
    TotalRaidVictoryCount,
    NotUsed_3,
    GrandFlagPvpChallengeCount,
    GrandFlagPvpVictoryCount,
    TotalSubAreaRepeatStageClearCount,
    TotalMissionSetClearCount,
    TotalEquipCraftCount,
    TotalItemDisassembleCount,
    TotalFriendCount,
    TotalActorAwakeningLevelCount,
    TotalActorAttrLevelCount,
    AllPassiveSkillLevelCount,
    AllActiveSkillLevelCount,
    GuildLevel = 80,
    ActorHiredCount,
    GrandFlagPvpVictoryCountForActor,
    AdventureClearCountForActor,
    MissionClearCountForActor,
    ManorDefensePerfectClearCount,
    GuildMemberWeeklyAchievementScoreAmount,
    NotUsed_6,
    NotUsed_7,
    NotUsed_5,
    WorldBossVictoryCount,
    UsedEnergyCount,
    UsedGoldCount,
    UsedCrystalCount,
    TotalWorldBossVictoryCount,
    TotalChessChallengeCount,
    TotalChessVictoryCount,
    UsedChessFreeCoinCount,
    UsedChessPaidCoinCount,
    LevelUpChessActorCount,
    TotalChessActorKillCount
};
const EnumType* EnumNames(const AchievementType*);

// EqualTo is 0, so a condition whose operation was never set compares for equality.
enum class HuntersNotebookConditionData_Operation : int32_t {
    EqualTo,
    NotEqualTo,
    LessThan,
    LessThanOrEqualTo,
    GreaterThanOrEqualTo,
    GreaterThan
};
const EnumType* EnumNames(const HuntersNotebookConditionData_Operation*);

enum class HuntersNotebookConditionType : int32_t {
    None,
    Difficulty,
    WarriorCount,
    SupporterCount,
    SpecialistCount,
    AssassinCount,
    MaleCount,
    FemaleCount,
    MercenaryCount,
    ClearCount,
    HelpCount,
    BonusScore,
    ClearTime,
    TotalHealedCount,
    TotalAttackedCount,
    TotalEvadeCount,
    TotalCriticalCount,
    TotalShoveCount,
    TotalDownCount,
    TotalDamageDealt,
    TotalDamageTaken,
    TotalHeal,
    KillCount,
    ConditionCount,
    AttackedCount,
    ShoveCount,
    MaxDamageDealt
};
const EnumType* EnumNames(const HuntersNotebookConditionType*);

enum class HuntersNotebookPageState : int32_t { InProgress, WaitComplete, Completed };
const EnumType* EnumNames(const HuntersNotebookPageState*);

enum class MedalCategoryType : int32_t { None, WorldBoss, FlagPvp, SurvivalPvp, ActorRank };
const EnumType* EnumNames(const MedalCategoryType*);

// 1 is left out, so QuestComplete is 2, ActorCount 3 and RaidOpen 4. TeamLevel is 0 and thereby
// the kind of a condition without a stored type; there is no None here.
enum class UnlockCondType : int32_t { TeamLevel, QuestComplete = 2, ActorCount, RaidOpen };
const EnumType* EnumNames(const UnlockCondType*);

// Values go mostly in steps of 100, which leaves room for relatives of a feature: FlagPvpGrand
// follows FlagPvpNormal as 30301, well before Explorer at 30400.
enum class UnlockId : int32_t {
    None,
    ActorLevelUp = 10100,
    ActorEnchant = 10200,
    ActorSkill = 10300,
    ActorEvolve = 10400,
    ActorAttr = 10500,
    ActorAwaken = 10600,
    Soul = 20100,
    Equip = 20200,
    Rune = 20300,
    ElStone = 20400,
    Pet = 20500,
    WandererShop = 30100,
    Achievement = 30200,
    FlagPvpNormal = 30300,
    FlagPvpGrand,
    Explorer = 30400,
    Raid = 30500,
    Infinity = 30600,
    Mission = 30700,
    Dominion = 30800,
    Guild = 30900,
    AdventMission = 31000,
    TeamSkill = 31100,
    GotchaShop = 31200,
    RepeatQuest = 31300,
    DailyReward = 32300,
    Inn = 32400,
    EquipCraft = 32500,
    EquipEnchant = 32600,
    HonorShop = 32700,
    Alchemy = 32800,
    Meal = 32900,
    ActorCardShop = 33000,
    SpecialQuest = 33100,
    ManorDefense = 33200,
    WorldBoss = 33300,
    SurvivalPvp = 33400,
    RozoSupport = 33500,
    Expedition = 33600,
    Chess = 33700,
    BattleBreakInto = 40000
};
const EnumType* EnumNames(const UnlockId*);

// The structs below refer to one another before they are defined, which works because they do so
// through Ptr, pointers and references. Code that looks inside AchievementIndex, TeamSchema,
// PlanSchema or RewardGenData needs their definitions from elsewhere.
struct AchievementIndex;
struct HuntersNotebookCheckParam;
struct AchievementCondData;
struct AchievementData;
struct AchievementLimitData;
struct AchievementSetData;
struct DailyAchievementEventRewardData;
struct HuntersNotebookConditionData;
struct HuntersNotebookData;
struct HuntersNotebookPageData;
struct HuntersNotebookPageSchema;
struct MedalData;
struct MedalGradeData;
struct MedalSchema;
struct PlanSchema;
struct RewardGenData;
struct TeamSchema;
struct Tuple2;
struct UnlockCondData;
struct UnlockData;

struct AchievementBalanceData : BalanceData {
    List<Ptr<AchievementSetData>> achievementSetDatas = Empty;
    List<int32_t> chessEventAchievementSetTypes;

    static const RecordType Type;

    struct ActorChallenge {
        // Has no initializer, unlike the numbers in the records below, so whoever creates an entry
        // has to set it.
        int32_t raceType;
        // Plain pointers own nothing. The achievements belong to the sets that hold them by Ptr,
        // so these lists must not outlive the sets.
        List<const AchievementData*> achievementDatas = Empty;
        List<const AchievementData*> completeAchievementData = Empty;  // count how many of the hero's challenges are done
    };

    /// Of all sets, by id.
    const List<const AchievementData*>& GetCachedSortedAchievementDatas() const;
    /// By hero race.
    const Dict<int32_t, ActorChallenge>& GetCachedActorChallengeAchievementDataMap() const;
    // Wants the enum, while AchievementSetData::type is an int32_t: a caller that starts from a
    // record has to cast.
    const AchievementSetData* FindAchievementSetData(AchievementSetType type) const;
    const AchievementData* FindAchievementDataById(int32_t aid) const;
    const AchievementSetData* FindAchievementSetDataById(int32_t aid) const;
    // Three numbers of the same type stand in a row, so swapped arguments compile without a
    // warning.
    const AchievementData* FindWorldPointClearAchievementData(int32_t areaId, int32_t openOrder, int32_t clearCount) const;
    List<const AchievementData*> FindTotalStarInAreaAchievementDatas(int32_t areaId) const;
    // How far an account is with a set. An achievement is completed once its reward was taken.
    static bool AreCompletedAllAchievementInSet(const AchievementSetData& setData, const TeamSchema& team);
    // Static like its neighbours: the answer depends on the given set and account alone, not on
    // the index of a balance object.
    static int32_t GetCompletedAchievementCountInSet(const AchievementSetData& setData, const TeamSchema& team);
    static bool HasAnyWaitCompleteInSet(const AchievementSetData& setData, const TeamSchema& team);
    /// By the ids of the platform's own achievements.
    Dict<String, const AchievementData*> GetGameServiceAchievementDataMap() const;
    /// Throws, and adds nothing, when there is a set of that type.
    void AddAchievementSetData(Ptr<AchievementSetData> achievementSet);
    /// Builds what look-ups use. Throws when two achievements or sets claim the same id.
    void PostProcess();

private:
    // Const, so that the const look-ups above can use it.
    const AchievementIndex& Index() const;
    Cached<AchievementIndex> index;
};

struct UnlockBalanceData : BalanceData {
    List<Ptr<UnlockData>> unlockDatas = Empty;

    static const RecordType Type;

    // Takes the number of an UnlockId, for example 33700 for Chess, not a position in the list.
    const UnlockData* FindUnlockData(int32_t id) const;
};

struct HuntersNotebookBalanceData : BalanceData {
    List<Ptr<HuntersNotebookData>> list = Empty;

    static const RecordType Type;

    const HuntersNotebookData* Find(int32_t type) const;
};

struct MedalBalanceData : BalanceData {
    int32_t keepTime = 0;
    Ptr<PlanSchema> resetPlan;
    List<Ptr<MedalData>> datas = Empty;

    static const RecordType Type;

    // The category is a MedalCategoryType kept as a number; 0 is None.
    const MedalData* FindData(int32_t category) const;
    /// Medals to show, each with the grade that its rank earns now. Expired ones and those of `excludes` are left out.
    List<int32_t> GetAvailableMedals(int64_t tick, const List<Ptr<MedalSchema>>& schemas, const List<int32_t>& excludes = {}) const;
};

// With nothing loaded, the zeros mean type None, target Team and event type None.
struct AchievementSetData {
    int32_t type = 0;
    int32_t target = 0;
    List<Ptr<AchievementData>> achievementDatas = Empty;
    Ptr<PlanSchema> resetPlan;
    List<List<int32_t>> achievementGroups = Empty;
    int32_t eventType = 0;
    String imageUrl;
    // These times have 64 bits, like the curServerTick that IsOutOfDate receives; narrowing them
    // to int32_t could cut them off.
    int64_t rangeEventExpireTimeAfterStart = 0;
    int64_t dailyEventJoinStartTime = 0;
    int64_t dailyEventJoinEndTime = 0;
    List<Ptr<DailyAchievementEventRewardData>> dailyEventRewardDatas;

    /// Throws, and adds nothing, when the set has one with that id.
    void AddAchievementData(Ptr<AchievementData> achievementData);
    // AddAchievementData refuses a second achievement with the same id, so in a set filled through
    // it at most one can match.
    const AchievementData* FindAchievementData(int32_t aid) const;
    /// An event that is over, or whose period hasn't begun for this player. The states are those of his account.
    bool IsOutOfDate(const List<int32_t>& setStates, int64_t curServerTick) const;

    static const RecordType Type;
};

struct UnlockData {
    int32_t id = 0;
    Ptr<UnlockCondData> cond;

    static const RecordType Type;
};

struct HuntersNotebookData {
    int32_t type = 0;
    List<Ptr<HuntersNotebookPageData>> pages = Empty;

    static const RecordType Type;

    const HuntersNotebookPageData* Find(int32_t page) const;
    // The check parameter has the type that CanComplete of a page and Check of a condition take,
    // so one object can serve all three levels.
    List<int32_t> GetPagesThatCanBeComplete(const HuntersNotebookCheckParam& param) const;
};

struct MedalData {
    int32_t category = 0;
    List<Ptr<MedalGradeData>> grades = Empty;

    static const RecordType Type;

    /// -1 when the rank earns none. `includeAll` also gives the grade that everybody has.
    int32_t GetAvailableGrade(int32_t rank, bool includeAll) const;
    // Expects a grade, not a rank. GetAvailableGrade may answer -1 for no grade, so test for that
    // before passing its result on.
    const MedalGradeData* FindGradeData(int32_t grade) const;
};

struct AchievementContSchema {
    String teamId;
    // Holds an AchievementType, the kind of progress counted, whereas setType in
    // DailyAchievementEventSchema holds an AchievementSetType. Both are int32_t and easily
    // confused.
    int32_t type = 0;
    // Elements have 32 bits but FindAchievementById returns 64, so don't take a single element for
    // its result.
    List<int32_t> achieves;

    /// See AchievementContSchemaUtil; 0 when there is none.
    int64_t FindAchievementById(int32_t aid) const;
    // Completed means that the reward was taken. Reaching the target is not enough, which is why
    // waiting has a question of its own below.
    bool IsCompletedAchievement(int32_t aid) const;
    bool IsWaitForComplete(int32_t aid) const;

    static const RecordType Type;
};

struct UnlockSchema {
    int32_t unlockId = 0;
    bool isUnlocked = false;

    static const RecordType Type;
};

struct HuntersNotebookSchema {
    // Starts as NilId, while the other teamId fields in these records have no initializer.
    String teamId = NilId;
    int32_t type = 0;
    List<Ptr<HuntersNotebookPageSchema>> pages = Empty;

    // The method is const but the page it hands out isn't, so a caller can change the player's
    // page through the result.
    Ptr<HuntersNotebookPageSchema> FindPage(int32_t page) const;

    static const RecordType Type;
};

struct MedalSchema {
    int32_t type = 0;
    int32_t rank = 0;
    // Has 64 bits, like the tick that GetAvailableMedals takes to leave out expired medals.
    int64_t expires = 0;

    static const RecordType Type;
};

struct DailyAchievementEventSchema {
    String teamId;
    int32_t setType = 0;
    int32_t completedCnt = 0;
    List<int32_t> gainedRewards;

    static const RecordType Type;
};

struct AchievementData {
    int32_t type = 0;
    int32_t aid = 0;
    List<Ptr<AchievementLimitData>> limits;
    Ptr<AchievementCondData> cond;
    List<Ptr<RewardGenData>> rewardGens;
    // -1 is no list position, so an achievement starts outside the groups; 0 would already mean
    // the first place.
    int32_t groupIdx = -1;
    int32_t inGroupIdx = -1;
    // Value-initialized to 0, which is DontHide and not Always, the first enumerator.
    AchievementHideType hideType = AchievementHideType();
    String googleGameAid;
    String gameCenterAid;

    /// The progress at which it is done; -1 for kinds that are no longer counted.
    int32_t GetTargetProgress() const;
    /// Known once the data are loaded.
    const AchievementSetData* GetAchievementSetData() const { return _setData; }
    void SetAchievementSetData(const AchievementSetData* setData) { _setData = setData; }
    // Points back to the set without owning it and is null until SetAchievementSetData is called.
    // The set has to outlive the achievement's use of it, and a set that is replaced needs the
    // pointer set anew.
    const AchievementSetData* _setData = nullptr;

    static const RecordType Type;
};

struct DailyAchievementEventRewardData {
    int32_t completedCount = 0;
    Ptr<RewardGenData> rewardGen;

    static const RecordType Type;
};

// Fields for the different kinds of condition lie side by side, and type tells which kind it is.
// Fields that weren't set keep 0 or an empty text.
struct UnlockCondData {
    int32_t type = 0;
    int32_t reqTeamLevel = 0;
    int32_t raidType = 0;
    String questName;
    int32_t actorCount = 0;

    static const RecordType Type;
};

struct HuntersNotebookPageData {
    int32_t page = 0;
    List<Ptr<RewardGenData>> rewardGens = Empty;
    List<Ptr<HuntersNotebookConditionData>> conditions = Empty;

    static const RecordType Type;

    bool CanComplete(const HuntersNotebookCheckParam& param) const;
};

struct MedalGradeData {
    int32_t grade = 0;
    int32_t reqRank = 0;

    static const RecordType Type;
};

struct HuntersNotebookPageSchema {
    int32_t no = 0;
    int32_t state = 0;

    static const RecordType Type;
};

// Type 0 is None, so a limit left at its defaults names no kind of restriction.
struct AchievementLimitData {
    int32_t type = 0;
    int32_t teamLevel = 0;
    int32_t guildLevel = 0;
    Ptr<PlanSchema> timeRangePlan;

    static const RecordType Type;
};

// One flat record serves many kinds of achievements, and the type of the AchievementData that
// holds it tells how to read it. Numbers that weren't set stay 0 and can't be told from a stored
// 0. A new field needs a default here and an entry in the record's field list.
struct AchievementCondData {
    int32_t count = 0;
    int32_t subCount = 0;
    int32_t itemType = 0;
    int32_t level = 0;
    int32_t areaId = 0;
    int32_t order = 0;
    int32_t degree = 0;
    int32_t missionType = 0;
    int32_t raidType = 0;
    int32_t raceType = 0;
    int32_t subRaceType = 0;
    int32_t attrType = 0;
    int32_t costType = 0;
    int32_t setType = 0;
    int32_t manorType = 0;
    int32_t season = 0;
    int32_t amount = 0;
    int32_t sec = 0;
    List<int32_t> completedAchievementIds;
    List<int32_t> gotchaIds;
    List<Ptr<Tuple2>> items;
    int32_t grade = 0;
    int32_t arenaGameCategoryType = 0;
    int32_t pointType = 0;
    List<int32_t> shopTypes;
    int32_t specialQuestPackType = 0;

    static const RecordType Type;
};

// Left at its defaults, this is a condition of type None that compares with 0 by EqualTo.
struct HuntersNotebookConditionData {
    int32_t type = 0;
    int32_t condition = 0;
    int32_t op = 0;
    int32_t compareTo = 0;

    static const RecordType Type;

    bool Check(const HuntersNotebookCheckParam& param) const;
};

}  // namespace game
