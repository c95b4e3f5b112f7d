/*
 * Declares the records behind attendance rewards, growth rewards, season passes and jumping
 * events. Records derived from BalanceData hold the configured events in lists, searched by a
 * numeric type; the Data records describe one event with its plan, conditions and rewards. The
 * Schema records carry a teamId and that team's progress, and refer to an event by the same type
 * number. Times are passed in by the caller, so the rules keep no clock of their own. Enum values
 * are stored as int32_t and become names through the EnumNames overloads.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

enum class JumpingEventCondType : int32_t { None, TeamLevel, WorldPointClear };
// The argument only selects the overload by its type; AddJumpingEventData passes a null pointer.
const EnumType* EnumNames(const JumpingEventCondType*);

enum class JumpingEventType : int32_t { None, JumpingEvent_01 };
const EnumType* EnumNames(const JumpingEventType*);

// The numbers follow from the position: NewBacknangEvent is 0 and JapanOpen_2019_06 is 11.
// Inserting an entry renumbers all that follow, so new ones belong at the end. There is no None
// here: a record whose type was never set reads as NewBacknangEvent.
enum class SpecialDailyRewardType : int32_t {
    NewBacknangEvent,
    WellComeBackEvent,
    NormalPlanEvent,
    WorldCupEvent,
    SummerEvent,
    Season2_NewBacknang,
    Season2_WellComeBack,
    Season2_Normal,
    CollegeTestEvent,
    AsiaOpen_NewBacknang,
    AsiaOpen_WellComeBack,
    JapanOpen_2019_06,
    JapanOpen_2019_07,
    JapanOpen_2019_08,
    JapanOpen_2019_FullMoon,
    JapanOpen_2019_Halloween,
    Daily_2019_PetCoin,
    Daily_2019_11_SetArmor,
    Daily_2019_12_Xmas,
    Daily_2020_01_NewYear,
    Daily_2020_01_LunarYear,
    Daily_2020_02_Valentine,
    Daily_2020_03_WhiteDay,
    Daily_2020_04_Sakura,
    Daily_2020_04_Redgem,
    Daily_2020_05_PetCoin,
    Daily_2020_05_TacticsNewSummon,
    Daily_2020_05_GreenGem,
    Daily_2020_06_Charum,
    Daily_2020_06_TacticsActor,
    Daily_2020_06_T4TacticsActor,
    Daily_2020_07_RedGem,
    Daily_2020_07_GreenGem,
    Daily_2020_07_Elium,
    Daily_2020_08_T4TacticsActor,
    Daily_2020_08_Tactics,
    Daily_2020_09_Tovik,
    Daily_2020_10_TacticsCoin,
    Daily_2020_10_HappyHalloween,
    Daily_2020_11_TacticsCoin,
    Daily_2020_11_Charum,
    Daily_2020_12_TacticsCoin,
    Daily_2020_12_Christmas,
    Daily_2021_01_Newyear,
    Daily_2021_01_Tovik
};
const EnumType* EnumNames(const SpecialDailyRewardType*);

// Again 0 is a real type, Japan_Reservation, and not a mark for an unset one.
enum class SpecialGrowRewardType : int32_t { Japan_Reservation, Season3_GrowReward };
const EnumType* EnumNames(const SpecialGrowRewardType*);

/// Who gets an attendance event.
enum class SpecialDailyRewardCondType : int32_t {
    None,
    TeamCreatedInTimeRange,
    GreaterThanNDaysSinceLastLoginDate,
    TeamCreatedInTimeRangeOrTeamLevelLte,
    GreaterThanNDaysSinceLastLoginDateAndTeamLevelGte
};

/// What counts for a season pass, day by day.
enum class SeasonPassDailyActionType : int32_t {
    None,
    EnergyCost,
    MissionVictory,
    RaidVictory,
    WorldBossVictory,
    FlagPvpBattle,
    ChessEnemyKill
};

// Ptr members need no more than these declarations, so the structs below can refer to each other
// in any order. Code that looks inside a PlanSchema or RewardGenData has to include its definition
// itself.
struct JumpingEventCondData;
struct JumpingEventData;
struct JumpingEventEquipSetData;
struct JumpingEventUnitData;
struct PlanSchema;
struct RewardGenData;
struct SeasonPassData;
struct SeasonPassRewardData;
struct SpecialDailyRewardCondData;
struct SpecialDailyRewardData;
struct SpecialDailyRewardGroupData;
struct SpecialGrowRewardCondData;
struct SpecialGrowRewardData;
struct SpecialGrowRewardUnitData;

struct DailyRewardBalanceData : BalanceData {
    // The account's count is the index of the next reward. Lists set to Empty start out empty and
    // not null; the difference matters, as some methods here return a null list to say that there
    // is nothing.
    List<Ptr<RewardGenData>> rewards = Empty;
    // Its latest time range marks the current day: a reward is due when the account's time lies
    // before the start of that range.
    Ptr<PlanSchema> dailyRewardPlan;

    static const RecordType Type;

    Ptr<RewardGenData> FindReward(int32_t idx) const;
    /// After the last reward the first comes again.
    void InvalidateDailyRewardCnt(int32_t& cnt) const;
    /// Today's reward, or null when it was taken. Count and time are the account's and move on.
    Ptr<RewardGenData> ProcessDailyReward(int32_t& dailyRewardCnt, int64_t& dailyRewardTime, int64_t currentServerTick) const;
};

struct SpecialDailyRewardBalanceData : BalanceData {
    Ptr<PlanSchema> dailyRewardPlan;
    List<Ptr<SpecialDailyRewardData>> specialDailyRewardDatas = Empty;
    List<Ptr<SpecialDailyRewardGroupData>> groups = Empty;
    List<Ptr<SpecialGrowRewardData>> specialGrowRewardDatas = Empty;

    static const RecordType Type;

    // The type is a plain number, so a value read from a Schema record can be passed without a
    // cast.
    const SpecialDailyRewardData* FindSpecialDailyRewardData(int32_t type) const;
    const SpecialGrowRewardData* FindSpecialGrowRewardData(int32_t type) const;
};

struct SeasonPassBalanceData : BalanceData {
    List<Ptr<SeasonPassData>> seasonPassDatas = Empty;

    static const RecordType Type;

    const SeasonPassData* FindSeasonPassData(int32_t type) const;
};

struct JumpingEventBalanceData : BalanceData {
    List<Ptr<JumpingEventData>> jumpingEventDatas = Empty;

    static const RecordType Type;

    // Null when there is none, which is how AddJumpingEventData recognises that a type is still
    // free.
    const JumpingEventData* FindJumpingEventData(int32_t type) const;
    /// Throws, and adds nothing, when there is an event of that type.
    void AddJumpingEventData(Ptr<JumpingEventData> data);
};

struct SpecialDailyRewardData {
    int32_t type = 0;
    int32_t groupsIdx = 0;
    int32_t inGroupIdx = 0;
    String imageUrl;
    Ptr<PlanSchema> periodPlan;
    int64_t expireTimeAfterStart = 0;
    Ptr<SpecialDailyRewardCondData> condData;
    // The outer index is the day; the inner list holds everything given on it, so one day can
    // bring several rewards.
    List<List<Ptr<RewardGenData>>> rewards;  // day by day

    bool IsInTimeRange(int64_t now) const;
    bool ContainsMultiReward() const;
    /// Null outside the days.
    List<Ptr<RewardGenData>> FindRewardGenDatas(int32_t idx) const;
    /// Takes today's reward: count and time are the account's and move on. Null, and nothing moves, when there is none to take.
    List<Ptr<RewardGenData>> Process(const Ptr<PlanSchema>& dailyRewardPlan, int64_t startTime, int32_t& cnt, int64_t& lastTime,
                                     int64_t now) const;

    static const RecordType Type;
};

struct SpecialDailyRewardGroupData {
    List<int32_t> types;

    static const RecordType Type;
};

struct SpecialGrowRewardData {
    int32_t type = 0;
    List<Ptr<SpecialGrowRewardUnitData>> growRewardUnits = Empty;
    Ptr<PlanSchema> periodPlan;
    // In the unit of the server ticks, as it is added to one. A start at 1000 with 500 here is
    // still open at 1499 and expired at 1500. Left at 0, it has expired the moment it begins.
    int64_t expireTimeAfterStart = 0;
    String imageUrl;

    bool IsInTimeRange(int64_t curServerTick) const;
    /// For a player for whom it began then.
    bool IsExpired(int64_t startTime, int64_t curServerTick) const { return curServerTick >= startTime + expireTimeAfterStart; }
    const SpecialGrowRewardUnitData* FindRewardUnit(int32_t idx) const;

    static const RecordType Type;
};

struct SeasonPassData {
    int32_t type = 0;
    Ptr<PlanSchema> plan;
    int32_t reqPtForRankUp = 0;
    List<Ptr<SeasonPassRewardData>> rewardDatas;
    // From here on come pairs of points and daily limit, one for each SeasonPassDailyActionType
    // except None and in the same order. A new action needs a pair here, a counter in
    // SeasonPassSchema and entries for all three in the record lists.
    int32_t ptPerEnergyCostAction = 0;
    int32_t maxUsedEnergyActionCnt = 0;
    int32_t ptPerMissionVictoryAction = 0;
    int32_t maxMissionVictoryActionCnt = 0;
    int32_t ptPerRaidVictoryAction = 0;
    int32_t maxRaidVictoryActionCnt = 0;
    int32_t ptPerWorldBossVictoryAction = 0;
    int32_t maxWorldBossVictoryActionCnt = 0;
    int32_t ptPerFlagPvpBattleAction = 0;
    int32_t maxFlagPvpBattleActionCnt = 0;
    int32_t ptPerChessEnemyKillAction = 0;
    int32_t maxChessEnemyKillActionCnt = 0;
    Ptr<PlanSchema> actionResetPlan;
    int32_t rankUpCrystalCostMax = 0;
    String imageUrl;
    String cashShopProductId;

    bool IsInTimeRange(int64_t curServerTick) const;
    // Division drops the remainder: with 100 points a rank, 99 points give rank 0 and 250 give
    // rank 2. Without a positive requirement the rank stays 0, which also avoids dividing by zero.
    int32_t CalcRankByPt(int32_t pt) const { return reqPtForRankUp > 0 ? pt / reqPtForRankUp : 0; }
    int32_t GetMaxPt() const;  // nobody gets more
    /// For so many points; a rank's part costs its share, rounded up.
    int32_t CalcRankUpCrystalCost(int32_t pt) const;
    // What one action earns, and how many count in a day (-1: all).
    int32_t GetIncPtByActionType(SeasonPassDailyActionType actionType) const;
    int32_t GetMaxActionCnt(SeasonPassDailyActionType actionType) const;

    static const RecordType Type;
};

struct JumpingEventData {
    int32_t type = 0;
    Ptr<PlanSchema> periodPlan;
    int32_t actorGrade = 0;
    int32_t actorLevel = 0;
    int32_t actorEncLevel = 0;
    int32_t actorAwkLevel = 0;
    List<Ptr<JumpingEventUnitData>> unitDatas = Empty;
    List<Ptr<JumpingEventEquipSetData>> equipSetDatas = Empty;
    String imageUrl;
    // Added to the player's own start, not to that of periodPlan, so two players can run out at
    // different times.
    int64_t expireTimeAfterStart = 0;

    bool IsInTimeRange(int64_t curServerTick) const;
    /// For a player for whom it began then.
    bool IsExpired(int64_t startTime, int64_t curServerTick) const { return curServerTick >= startTime + expireTimeAfterStart; }
    /// What comes with a hero of that race; null: he can't be chosen.
    List<Ptr<RewardGenData>> FindRewardsByRaceType(int32_t raceType) const;

    static const RecordType Type;
};

struct SpecialDailyRewardSchema {
    String _id;
    String teamId;
    int32_t type = 0;
    int32_t cnt = 0;
    int64_t startTime = 0;
    int64_t lastTime = 0;

    static const RecordType Type;
};

struct SpecialGrowRewardSchema {
    String _id;
    String teamId;
    int32_t type = 0;
    List<int32_t> growRewarded;
    int64_t startTime = 0;

    static const RecordType Type;
};

// One team's state in one pass. The points last, while the six counters below belong to the day
// and are cleared together.
struct SeasonPassSchema {
    String teamId;
    int32_t type = 0;
    int32_t pt = 0;
    bool isUnlocked = false;
    List<int32_t> gainedRewardIdxs;
    int32_t energyCostActCnt = 0;
    int32_t missionVictoryActCnt = 0;
    int32_t raidVictoryActCnt = 0;
    int32_t worldBossVictoryActCnt = 0;
    int32_t flagPvpBattleActCnt = 0;
    int32_t chessEnemyKillActCnt = 0;
    // Kept with the counters, since they mean nothing without knowing which day they were last
    // cleared for.
    int64_t lastDailyActResetTime = 0;

    // Of today.
    int32_t GetActionCnt(SeasonPassDailyActionType actionType) const;
    void IncActionCount(SeasonPassDailyActionType actionType, int32_t count);
    void ClearAllActionCounts();

    static const RecordType Type;
};

struct JumpingEventSchema {
    String _id;
    String teamId;
    int32_t type = 0;
    int64_t startTime = 0;
    List<int32_t> rewarded;

    static const RecordType Type;
};

struct SpecialDailyRewardCondData {
    int32_t condType = 0;
    int32_t days = 0;
    int64_t startDateTime = 0;
    int64_t endDateTime = 0;
    int32_t level = 0;

    static const RecordType Type;
};

struct SpecialGrowRewardUnitData {
    int32_t idx = 0;
    // Set by the constructor, so a unit made in code can fill in its condition without creating it
    // first.
    Ptr<SpecialGrowRewardCondData> condData;
    List<Ptr<RewardGenData>> rewardGens = Empty;

    // Defined in the source file: it creates a SpecialGrowRewardCondData, which is only declared
    // at this point of the header.
    SpecialGrowRewardUnitData();
    static const RecordType Type;
};

struct SeasonPassRewardData {
    int32_t reqRank = 0;
    bool isPremium = false;
    Ptr<RewardGenData> rewardGen;

    static const RecordType Type;
};

struct JumpingEventUnitData {
    int32_t idx = 0;
    // Null until it is set, unlike condData in SpecialGrowRewardUnitData.
    Ptr<JumpingEventCondData> condData;

    static const RecordType Type;
};

struct JumpingEventEquipSetData {
    int32_t raceType = 0;
    List<Ptr<RewardGenData>> rewardGens;

    static const RecordType Type;
};

struct SpecialGrowRewardCondData {
    int32_t condType = 0;
    int32_t var1 = 0;
    int32_t var2 = 0;

    static const RecordType Type;
};

struct JumpingEventCondData {
    // One of JumpingEventCondType; the default 0 is None.
    int32_t condType = 0;
    int32_t var1 = 0;
    int32_t var2 = 0;

    static const RecordType Type;
};

}  // namespace game
