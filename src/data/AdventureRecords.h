/*
 * Declares the data of adventures, the world map and special quests in two kinds: balance records
 * that describe the content, and schema records that hold how far a team has come. The two meet
 * through numbers: a SpecialQuestPackSchema carries the type of its pack, a WorldPointSchema the
 * uid of its point. SpecialQuestBalanceData and WorldData answer lookups with the help of a cached
 * index, while a WorldSchemaBase has to be given its WorldData through SetWorldData, since that
 * pointer isn't part of the record. Enum values are mostly kept as plain int32_t fields, so
 * compare them after a cast.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/Cached.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

enum class AdventureMemberPolicyType : int32_t { None, AutoSquadMembers, AutoRefActor, AutoRefActorExceptAreas };
const EnumType* EnumNames(const AdventureMemberPolicyType*);

// Each value is one bit, and several can be combined in AdventureCore_EntitySchema::flag: 5 means
// MainActionDone (1) and Flag2 (4). Flag1 has no number written out but follows 1, so it is 2 and
// fits the row.
enum class EntityFlag : int32_t {
    MainActionDone = 1,
    Flag1,
    Flag2 = 4,
    Flag3 = 8,
    Flag4 = 16,
    Flag5 = 32,
    Flag6 = 64,
    Flag7 = 128,
    Flag8 = 256,
    Flag9 = 512,
    Flag10 = 1024,
    Flag11 = 2048,
    Flag12 = 4096,
    Flag13 = 8192,
    Flag14 = 16384,
    Flag15 = 32768,
    Flag16 = 65536,
    Flag17 = 131072,
    Flag18 = 262144,
    Flag19 = 524288,
    Flag20 = 1048576,
    Flag21 = 2097152,
    Flag22 = 4194304,
    Flag23 = 8388608,
    Flag24 = 16777216,
    Flag25 = 33554432,
    Flag26 = 67108864,
    Flag27 = 134217728,
    Flag28 = 268435456,
    Flag29 = 536870912,
    Flag30 = 1073741824,
    // Bit 31 is the sign bit of an int32_t, hence the negative number. Test it with a mask and
    // compare against 0 for inequality, since a check for a result above 0 would fail.
    Flag31 = -2147483648
};
const EnumType* EnumNames(const EntityFlag*);

// Values without a number count on from the one before: CategoryLife is 1, CategoryBattle 11 and
// CategoryEventWeekly 14. Inserting a value in the middle would shift the ones after it and change
// the meaning of stored numbers.
enum class SpecialQuestMatrixId : int32_t {
    None,
    CategoryLife,
    Reserved = 10,
    CategoryBattle,
    CategoryStory,
    CategoryEvent,
    CategoryEventWeekly
};
const EnumType* EnumNames(const SpecialQuestMatrixId*);

enum class SpecialQuestMatrixType : int32_t { Daily, Weekly, Category = 10 };
const EnumType* EnumNames(const SpecialQuestMatrixType*);

enum class SpecialQuestPackCategory : int32_t { None, Daily, Event, Story, Battle };
const EnumType* EnumNames(const SpecialQuestPackCategory*);

// TeamLevel is 0, so a SpecialQuestPackCondData whose condType was never set reads as a team level
// condition.
enum class SpecialQuestPackCondType : int32_t { TeamLevel, CompleteQuest, TeamActionPoint, CompleteAchievement };
const EnumType* EnumNames(const SpecialQuestPackCondType*);

// The values are separate bits, so one number can carry several traits: 3 is OneWayFlow together
// with Uncancellable.
enum class SpecialQuestPackTrait : int32_t { None, OneWayFlow, Uncancellable, NoAutoPathFindTarget = 4 };
const EnumType* EnumNames(const SpecialQuestPackTrait*);

// The number of each value equals the digits in its name. Wherever the digits jump, the value is
// written out; without it Pack2011 would follow Pack2003 as 2004. Keep to this when adding packs,
// as records refer to them by number.
enum class SpecialQuestPackType : int32_t {
    None,
    Pack001,
    Pack002,
    Pack003,
    Pack004,
    Pack005,
    Pack006,
    Pack007,
    Pack008,
    Pack100 = 100,
    Pack101,
    Pack102,
    Pack103,
    Pack104,
    Pack105,
    Pack1000 = 1000,
    Pack1001,
    Pack1002,
    Pack1003,
    Pack1004,
    Pack1005,
    Pack1006,
    Pack1007,
    Pack1008,
    Pack1009,
    Pack1010,
    Pack1011,
    Pack1012,
    Pack1013,
    Pack1014,
    Pack1015,
    Pack1016,
    Pack1017,
    Pack1018,
    Pack1019,
    Pack1020,
    Pack1021,
    Pack1022,
    Pack1023,
    Pack1024,
    Pack1025,
    Pack2001 = 2001,
    Pack2002,
    Pack2003,
    Pack2011 = 2011,
    Pack2012,
    Pack2013,
    Pack2101 = 2101,
    Pack2102,
    Pack2103,
    Pack2111 = 2111,
    Pack2112,
    Pack2113,
    Pack2201 = 2201,
    Pack2202,
    Pack2203,
    Pack2204,
    Pack2211 = 2211,
    Pack2212,
    Pack2213,
    Pack2214,
    Pack2221 = 2221,
    Pack2222,
    Pack2223,
    Pack2224,
    Pack2301 = 2301,
    Pack2302,
    Pack2303,
    Pack2304,
    Pack2311 = 2311,
    Pack2312,
    Pack2313,
    Pack2314,
    Pack2321 = 2321,
    Pack2322,
    Pack2323,
    Pack2324
};
const EnumType* EnumNames(const SpecialQuestPackType*);

enum class SpecialQuestRandomPickPolicy : int32_t { Random, Sequential };
const EnumType* EnumNames(const SpecialQuestRandomPickPolicy*);

// None is -1 because 0 is taken by Field. Repeat follows SubQuest and is 101.
enum class WorldPointType : int32_t { None = -1, Field, SubQuest = 100, Repeat };
const EnumType* EnumNames(const WorldPointType*);

class MersenneTwister;
// The fixed underlying type makes this enum complete here, so WeekDays below can hold it by value.
// The forward-declared structs can only be used through pointers and references.
enum class PlanWeekDay : int32_t;
struct SpecialQuestIndex;
struct SpecialQuestPackSchema;
struct TeamSchema;
struct AdventureCore_AdventurePlaySchema;
struct AdventureCore_EntitySchema;
struct AdventureCore_QuestGroupSchema;
struct CurvePoint;
struct PlanSchema;
struct RewardGenData;
struct SpecialQuestCandidateData;
struct SpecialQuestGroupData;
struct SpecialQuestMatrixData;
struct SpecialQuestMatrixRowData;
struct SpecialQuestPackCondData;
struct SpecialQuestPackData;
struct SpecialQuestRewardData;
struct SpecialQuestStoryData;
struct SpecialQuestStoryPackData;
struct Tuple2;
struct Tuple2f;
struct WorldCurveData;
struct WorldLinkData;
struct WorldPointData;
struct WorldPointSchema;

struct SpecialQuestBalanceData : BalanceData {
    List<Ptr<SpecialQuestPackData>> questPacks = Empty;
    List<Ptr<SpecialQuestMatrixData>> questMatrices = Empty;
    List<Ptr<SpecialQuestStoryData>> stories = Empty;

    static const RecordType Type;

    // Where two rows claim a key, the later one has it.
    const SpecialQuestPackData* FindSpecialQuestPackData(int32_t questPackType) const;
    const SpecialQuestMatrixData* FindSpecialQuestMatrixData(int32_t matrixId) const;
    /// The matrix that brings up packs of this type.
    const SpecialQuestMatrixData* FindSpecialQuestMatrixDataByType(int32_t questPackType) const;
    const SpecialQuestStoryData* GetStoryData(int32_t race) const;
    /// 0 for a pack that is part of no story.
    int32_t GetStoryRaceType(int32_t packType) const;
    // Goes from pack to race to story. For a pack that is part of no story the race is 0, and the
    // result is whatever GetStoryData gives for race 0.
    const SpecialQuestStoryData* GetStoryDataByPackType(int32_t questPackType) const {
        return GetStoryData(GetStoryRaceType(questPackType));
    }

private:
    const SpecialQuestIndex& Index() const;
    // SpecialQuestIndex is only forward declared here; its definition is needed where the index is
    // built.
    Cached<SpecialQuestIndex> index;
};

struct WorldData {
    int32_t width = 0;
    int32_t height = 0;
    int32_t startPointUid = 0;
    int32_t gridWidth = 0;
    int32_t gridWidthSpacing = 0;
    int32_t gridHeight = 0;
    int32_t gridHeightSpacing = 0;
    List<String> backgroundPaths;
    List<Ptr<Tuple2>> bossPositions;
    List<float> bossScales;
    bool useDrag = false;
    bool useFog = false;
    List<Ptr<WorldPointData>> points;
    List<Ptr<WorldLinkData>> links;
    List<Ptr<WorldCurveData>> curves;

    const WorldPointData* GetWorldPointData(int32_t uid) const;
    const WorldLinkData* GetWorldLinkData(int32_t uidA, int32_t uidB) const;
    const WorldCurveData* GetWorldCurveData(int32_t uid) const;
    // Null entries are skipped, so the callback gets a reference to a real point. The callback is
    // taken by value: a lambda that gathers results should capture them by reference, or they stay
    // in the copy.
    template <class F>
    void ForEachWorldPointData(F each) const {
        for (const Ptr<WorldPointData>& point : points)
            if (point) each(*point);
    }

    // Points open in their area one order after the other. Side battles and repeated ones have no part in that.
    const WorldPointData* GetWorldPointDataByAreaIdAndOpenOrder(int32_t areaId, int32_t openOrder) const;
    int32_t GetPointNumInArea(int32_t areaId) const;
    /// How many points have the highest order of the area.
    int32_t GetLastPointOpenOrderInArea(int32_t areaId, int32_t& openOrder) const;
    // The two neighbours signal a missing order differently, so test each against its own value
    // before using it as an order.
    int32_t GetPrevOrder(int32_t areaId, int32_t order) const;  // -1: there is none
    int32_t GetNextOrder(int32_t areaId, int32_t order) const;  // the largest number: there is none
    /// Of all points, rising.
    List<int32_t> GetAreaIds() const;
    bool HasAreaId(int32_t areaId) const;

    static const RecordType Type;

private:
    // Declared but not defined here, which keeps the layout of the lookup tables out of the
    // header.
    struct PointIndex;
    const PointIndex& Index() const;
    Cached<PointIndex> index;
};

struct SpecialQuestPackData {
    int32_t questPackType = 0;
    int32_t questPackTrait = 0;
    int32_t questPackCategory = 0;
    int32_t eachQuestRewardPickPolicy = 0;
    List<Ptr<SpecialQuestGroupData>> questGroups;
    List<Ptr<SpecialQuestRewardData>> questRewardCandidates;
    List<Ptr<SpecialQuestRewardData>> questStepRewards;
    List<Ptr<SpecialQuestPackCondData>> conds;
    List<Ptr<RewardGenData>> completeRewards;
    List<Ptr<SpecialQuestRewardData>> completeRewardCandidates;
    // Starts out null, so a pack may have no plan at all; check it before use.
    Ptr<PlanSchema> plan;
    int64_t acceptDelay = 0;
    // The default 0 is not the unlimited value; a pack without limit needs -1 written in.
    int32_t maxCompleteCount = 0;  // -1: as often as one likes
    int32_t clientRaceType = 0;
    int32_t difficulty = 0;

    /// On offer now. Of a weekly matrix, only the packs of the week's row are.
    bool IsVisible(const SpecialQuestMatrixData* matrix, int64_t serverTick) const;
    bool IsExpired(int64_t serverTick) const;
    bool IsAllConditionsSatisfied(const TeamSchema& team) const;
    const SpecialQuestRewardData* GetQuestStepReward(const String& questName) const;
    int32_t CalcCompletedCount(const SpecialQuestPackSchema& pack) const;
    /// The first days that follow each other.
    struct WeekDays {
        PlanWeekDay first, last;
    };
    WeekDays GetContinuousPlanWeekDays() const;

    struct Picks {
        // This list and rewardIdxs run in step. With the names A and B and the indexes 2 and -1, A
        // goes with reward 2 and B with none.
        List<String> questGroupNames;
        List<int32_t> rewardIdxs;   // one for each; -1: none
        // Has no initializer, so code that fills a Picks must set it in every case, to -1 when
        // there is no reward.
        int32_t completeRewardIdx;  // -1: none
    };
    /// The same from the same generator: battle packs are drawn here and by the server.
    Picks PickQuestGroupNamesAndRewardIdxs(MersenneTwister& random) const;
    // Static, as the seed depends only on the three numbers. SpecialQuestPackSchema has a method
    // of the same name that takes just the ticks of the team id; pick time and pack type are
    // fields there.
    static int32_t GetBattleCategoryRandomSeed(int64_t teamIdTicks, int64_t pickTime, int32_t questPackType);

    static const RecordType Type;
};

struct SpecialQuestMatrixData {
    int32_t matrixId = 0;
    int32_t matrixType = 0;
    int64_t matrixEpoch = 0;
    Ptr<PlanSchema> dailyQuestFilterResetPlan;
    int32_t maxDailyCompletes = 0;
    Ptr<PlanSchema> dailyCompletesResetPlan;
    bool dailyCoolDownReset = false;
    Ptr<PlanSchema> dailyCoolDownResetPlan;
    int32_t maxLiveAccepts = 0;
    List<Ptr<SpecialQuestMatrixRowData>> matrixRows = Empty;

    // -1: in no row.
    int32_t GetBelongingRow(int32_t questPackType) const { return Find(questPackType).row; }
    // Row and column come from separate calls of Find, each of which uses one half of the Place.
    int32_t GetBelongingColumn(int32_t questPackType) const { return Find(questPackType).column; }
    /// Days or weeks since the matrix began, and the row whose turn it is; -1 and -1 where rows take no turns.
    struct IndexAndRow {
        int32_t index, row;
    };
    IndexAndRow GetActiveIndexAndRow(int64_t serverTick) const;
    // This and GetActiveRow each work out the whole pair and keep one half. Code that needs both
    // should call GetActiveIndexAndRow once, so that index and row belong to the same tick.
    int32_t GetActiveIndex(int64_t serverTick) const { return GetActiveIndexAndRow(serverTick).index; }
    int32_t GetActiveRow(int64_t serverTick) const { return GetActiveIndexAndRow(serverTick).row; }
    /// When the day of the battle packs began; 0 for others, whose quests stay until they are done.
    int64_t GetTodayPickTime(int64_t serverTick) const;

    static const RecordType Type;

private:
    struct Place {
        int32_t row, column;
    };
    Place Find(int32_t questPackType) const;
};

struct SpecialQuestStoryData {
    int32_t race = 0;
    List<Ptr<SpecialQuestStoryPackData>> packs;
    String speechKeyIdle;
    String speechKeyComplete;

    static const RecordType Type;
};

struct WorldPointData {
    String name;
    int32_t uid = 0;
    float x = 0;
    float y = 0;
    // WorldPointType() is 0, which is Field and not None, so a point whose type was never set
    // counts as an adventure point.
    WorldPointType pointType = WorldPointType();
    bool isSubPoint = false;
    bool isBossPoint = false;
    int32_t areaId = 0;
    int32_t stageId = 0;
    String levelSceneName;
    int32_t customLayoutId = 0;
    bool locked = false;
    int32_t reqTeamLevel = 0;
    int32_t openOrder = 0;
    String code;
    int32_t randSeed = 0;
    int32_t maxDailyBattleCnt = 0;  // none: as often as one likes

    bool IsAdventurePoint() const {
        // The three values are named one by one because the numbers have gaps: -1 is None, and a
        // number such as 5 is no type at all. Both give false.
        return pointType == WorldPointType::Field || pointType == WorldPointType::SubQuest || pointType == WorldPointType::Repeat;
    }

    static const RecordType Type;
};

struct WorldLinkData {
    int32_t uid = 0;
    int32_t pointUidMin = 0;
    int32_t pointUidMax = 0;

    static const RecordType Type;
};

struct WorldCurveData {
    int32_t uid = 0;
    List<Ptr<CurvePoint>> points;

    static const RecordType Type;
};

// One choice within a pack: pickNum and pickPolicy belong to the group, the chances to its
// candidates. A pickPolicy that was never set is 0, which is Random.
struct SpecialQuestGroupData {
    int32_t pickNum = 0;
    int32_t pickPolicy = 0;
    List<Ptr<SpecialQuestCandidateData>> candidates;

    // The generator is passed by reference, so numbers drawn here are gone for whatever is picked
    // next. To get the same picks from the same seed, the order of the calls must stay the same.
    List<String> PickQuestGroupNames(MersenneTwister& random) const;

    static const RecordType Type;
};

struct SpecialQuestRewardData {
    int32_t chance = 0;
    String stepQuestName;
    List<Ptr<RewardGenData>> rewardGens;

    static const RecordType Type;
};

// One struct serves all kinds of conditions; condType says which kind it is, and the fields of the
// other kinds just keep their defaults.
struct SpecialQuestPackCondData {
    int32_t condType = 0;
    int32_t level = 0;
    String questName;
    int32_t achievementId = 0;

    bool IsSatisfied(const TeamSchema& team) const;

    static const RecordType Type;
};

struct SpecialQuestMatrixRowData {
    int32_t dailyNumSpawnPacksMin = 0;
    int32_t dailyNumSpawnPacksMax = 0;
    List<int32_t> questPackTypes;

    static const RecordType Type;
};

struct SpecialQuestStoryPackData {
    int32_t packType = 0;
    String speechKeyPlaying;

    static const RecordType Type;
};

/// How far a team has come on the world map. See also WorldSchemaBaseUtil.
struct WorldSchemaBase {
    String _id = NilId;
    String teamId = NilId;
    List<int32_t> randSeeds = Empty;
    int32_t type = 0;
    List<Ptr<WorldPointSchema>> points = Empty;

    // Keeps a share of the world data, so the data lives at least as long as this record refers to
    // it.
    void SetWorldData(Ptr<const WorldData> data) { worldData = std::move(data); }
    // Null until SetWorldData has been called, also for a record that has just been read.
    const WorldData* GetWorldData() const { return worldData.get(); }
    Ptr<WorldPointSchema> GetWorldPoint(int32_t pointUid) const;

    /// All points of the area's highest order are cleared.
    bool IsAreaCleared(int32_t areaId) const;
    int32_t GetClearedPointNumInArea(int32_t areaId, int32_t openOrder) const;
    bool IsOrderCleared(int32_t areaId, int32_t order) const;
    bool IsPrevOrderCleared(int32_t areaId, int32_t order) const;
    /// Without a team, only whether the point is there and open at all.
    bool CanEnterToPoint(const TeamSchema* team, int32_t pointUid) const;

    static const RecordType Type;

private:
    Ptr<const WorldData> worldData;  // doesn't travel
};

// Adds the running adventure to the map progress. Its own Type hides the one of WorldSchemaBase,
// so code that names the base's Type gets the description without these fields.
struct AdventureSchema : WorldSchemaBase {
    // Null until a play state is assigned, unlike the lists below, which can be walked right away.
    Ptr<AdventureCore_AdventurePlaySchema> play;
    List<Ptr<AdventureCore_EntitySchema>> entities = Empty;
    List<Ptr<AdventureCore_QuestGroupSchema>> questGroups = Empty;
    int32_t repeatType = 0;
    int32_t repeatPointUid = 0;

    void RemoveEntitySchemaById(int32_t entityId);
    // Appends without looking for an entry with the same eid, so remove the old one first when
    // replacing. The list then shares the object with the caller, and later changes to it show in
    // both places.
    void AddEntitySchema(const Ptr<AdventureCore_EntitySchema>& entity) { entities.push_back(entity); }
    void RemoveQuestGroupSchemaById(int32_t groupId);
    // As with entities, a group with the same gid is not looked for.
    void AddQuestGroupSchema(const Ptr<AdventureCore_QuestGroupSchema>& group) { questGroups.push_back(group); }

    static const RecordType Type;
};

struct SpecialQuestPackSchema {
    String teamId;
    int32_t type = 0;
    int32_t completedCnt = 0;
    List<int32_t> gids;
    List<int32_t> rewardIdxs;
    int32_t completeRewardIdx = 0;
    List<int32_t> rewardedGids;
    List<int32_t> rewardedQids;
    int64_t lastAcceptTime = 0;
    int64_t lastFinishTime = 0;
    int64_t pickTime = 0;

    // Two times stand in for a flag. Accepted at 500 after a finish at 300 gives true; a finish at
    // 700 turns it false. Equal times, such as both 0 in a new record, mean not accepted.
    bool IsAccepted() const { return lastAcceptTime > lastFinishTime; }
    /// `data` may be null: it is looked up. So with the others.
    int64_t GetCooldownTimeToBeAbleToAccept(int64_t curServerTick, const SpecialQuestPackData* data = nullptr) const;
    // Passes no pack data, so it is looked up on each call. A cooldown of exactly 0 no longer
    // counts as waiting.
    bool IsWaitingForNextAcceptanceDelay(int64_t curServerTick) const { return GetCooldownTimeToBeAbleToAccept(curServerTick) > 0; }
    /// It will be over before it can be accepted again.
    bool IsExpired(int64_t curServerTick) const;
    bool IsAllQuestsCompleted(const TeamSchema& team) const;
    List<Ptr<RewardGenData>> GetCompleteRewards(const SpecialQuestPackData* data = nullptr) const;
    // Group ids and quest ids are kept in separate lists, so a rewarded quest does not by itself
    // mark its group.
    bool IsRewardedQuestGroup(int32_t gid) const { return rewardedGids.Contains(gid); }
    bool IsRewardedQuest(int32_t questId) const { return rewardedQids.Contains(questId); }
    /// From which quests are picked, here and on the server.
    int32_t GetBattleCategoryRandomSeed(int64_t teamIdTicks) const;

    static const RecordType Type;
};

struct SpecialQuestMatrixSchema {
    String teamId;
    int32_t matrixId = 0;
    // May still hold the entries of an earlier day. Read it through GetTodayCompletes, which
    // empties it when the day has changed.
    List<int32_t> dailyCompletes = Empty;
    List<int32_t> currentAccepts = Empty;
    int64_t lastCompletedDay = 0;
    int32_t questFilterRandSeed = 0;

    /// Empties the record's list when a new day has begun.
    const List<int32_t>& GetTodayCompletes(int64_t curServerTick, const SpecialQuestMatrixData* data = nullptr);
    bool IsMaxLiveAccepts(const SpecialQuestMatrixData* data = nullptr) const;
    // Like GetTodayCompletes this is not const, so it can't be asked of a const record, while
    // IsMaxLiveAccepts can.
    bool IsMaxDailyCompletes(int64_t curServerTick, const SpecialQuestMatrixData* data = nullptr);

    static const RecordType Type;
};

// All three pointers start out null and need a Tuple2f assigned before they are read.
struct CurvePoint {
    Ptr<Tuple2f> position;
    Ptr<Tuple2f> handle1;
    Ptr<Tuple2f> handle2;

    static const RecordType Type;
};

struct SpecialQuestCandidateData {
    String questName;
    int32_t chance = 0;

    static const RecordType Type;
};

struct AdventureCore_AdventurePlaySchema {
    int32_t areaId = 0;
    float x = 0;
    float z = 0;
    float rot = 0;
    List<int32_t> memberRaceVars = Empty;
    int32_t memberPolicyType = 0;
    List<int32_t> memberPolicyAreaIds = Empty;

    static const RecordType Type;
};

struct AdventureCore_EntitySchema {
    int32_t eid = 0;
    int32_t flag = 0;

    // Only a flag with no bit set is initial; Flag31 alone makes the number negative and still
    // counts as changed.
    bool IsInitialState() const { return flag == 0; }

    static const RecordType Type;
};

struct AdventureCore_QuestGroupSchema {
    int32_t gid = 0;
    int32_t curQid = 0;
    int32_t curStepId = 0;
    // The low 16 bits hold the targets and the rest the id: objective 3 with the bits 1 and 4 set
    // is 196608 + 5 = 196613. Dividing by 65536 gives the 3 back.
    List<int32_t> curStepObjProgs = Empty;  // objective id x 65536 + a bit for each finished target
    int32_t randSeed = 0;
    int32_t propagatedQid = 0;

    // Differs from 0, the step id of an untouched group, so a completed group is never taken for
    // one in its initial state.
    static constexpr int32_t StepIdAsCompleted = -1;
    bool IsInitialState() const { return !curQid && !curStepId && !randSeed && !propagatedQid && curStepObjProgs.empty(); }
    // Clears just the fields that IsInitialState tests and leaves gid, which says whose progress
    // this is. A new progress field belongs in both methods, or a group that was reset could still
    // hold old progress.
    void SetInitialState() {
        curQid = curStepId = randSeed = propagatedQid = 0;
        curStepObjProgs = Empty;
    }

    static const RecordType Type;
};

using AdventurePlaySchema = AdventureCore_AdventurePlaySchema;
using EntitySchema = AdventureCore_EntitySchema;
using QuestGroupSchema = AdventureCore_QuestGroupSchema;

struct WorldPointSchema {
    int32_t pointUid = 0;
    // The number of WorldPointType::None. A default of 0 would make an unset point look like a
    // Field.
    int32_t type = -1;
    List<int32_t> ranks = Empty;
    int32_t dailyBattleCnt = 0;
    int64_t lastBattleTime = 0;

    // The ranks are kept by position, one for each degree, so the degree is used directly as the
    // index.
    int32_t GetRank(int32_t degree) const { return ranks.ValueAt(degree); }
    void SetRank(int32_t rank, int32_t degree);
    void CopyFrom(const WorldPointSchema& from, bool includeType);

    static const RecordType Type;
};

}  // namespace game
