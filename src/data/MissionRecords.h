#pragma once

#include <optional>
#include <utility>

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

enum class ExpeditionType : int32_t { None, NormalMission, AdventMission, ManorDefense };
const EnumType* EnumNames(const ExpeditionType*);

enum class MissionSetType : int32_t { Normal, Advent, Event };
const EnumType* EnumNames(const MissionSetType*);

enum class MissionType : int32_t {
    None,
    Escort,
    Conquest,
    Defense,
    Solo,
    PhySurvival,
    MagSurvival,
    Advent_Din,
    Advent_Claire,
    Advent_Corvane,
    Advent_Mavrok,
    Event_Start = 999,
    Event001,
    Event002,
    Event003,
    Event004,
    Event005,
    Event006,
    Event007,
    Event008,
    Event009,
    Event010,
    Event011,
    Event012,
    Event013,
    Event014,
    Event015,
    Event_End,
    CorruptionEvent_Start = 1999,
    CorruptionEvent001,
    CorruptionEvent002,
    CorruptionEvent003,
    CorruptionEvent004,
    CorruptionEvent005,
    CorruptionEvent006,
    CorruptionEvent007,
    CorruptionEvent008,
    CorruptionEvent_End
};
const EnumType* EnumNames(const MissionType*);

class MersenneTwister;
struct ManorData;
struct SurvivalPvpBonusStateSchema;
struct SurvivalPvpBonusData;
struct SurvivalPvpDegreeData;
struct SurvivalPvpSearchData;
enum class StageType : int32_t;
struct AdventureAreaData;
struct AdventureData;
struct ChestDropData;
struct ExpeditionData;
struct ExpeditionTimeData;
struct FlagPvpData;
struct ActorSchema;
struct GameResourceData;
struct GotchaData;
struct MissionData;
struct MissionSetData;
struct PlanSchema;
struct RewardGenData;
struct StageData;
struct SurvivalPvpData;
struct TournamentData;

struct StageBalanceData : BalanceData {
    Dict<int32_t, Ptr<StageData>> stageDataMap = Empty;
    List<Ptr<MissionSetData>> missionSetDatas = Empty;
    Ptr<PlanSchema> missionBattleCntChargeCntResetPlan;
    Ptr<FlagPvpData> flagPvpNormalData;
    Ptr<FlagPvpData> flagPvpGrandData;
    Ptr<SurvivalPvpData> survivalPvpData;
    Ptr<ExpeditionData> expeditionData;
    Ptr<AdventureData> adventureData;
    Ptr<TournamentData> tournamentData;
    List<Ptr<ChestDropData>> chestNormalDropDatas = Empty;
    List<Ptr<ChestDropData>> chestRareDropDatas = Empty;

    StageBalanceData();
    static const RecordType Type;

    const StageData* FindStageData(int32_t stageId) const;
    // Stages of repeated battles have no rows that last: they follow the player's way through the story.
    static constexpr int32_t RepeatStageIdBase = 9000000, RepeatStageIdEnd = 9000020;
    static constexpr bool IsRepeatStage(int32_t stageId) { return stageId >= RepeatStageIdBase && stageId <= RepeatStageIdEnd; }
    /// FindStageData answers with it until the next one. On the main thread.
    void SetRepeatStage(Ptr<const StageData> stage) const { repeatStage = std::move(stage); }
    /// In the data's order.
    const StageData* FindFirstStageDataByStageType(StageType stageType) const;
    // The last digit of an adventure's stage is its degree.
    static constexpr int32_t MakeAdventureStageId(int32_t stageId, int32_t degree) { return stageId / 10 * 10 + degree; }
    static constexpr int32_t GetAdventureStageDegree(int32_t stageId) { return stageId % 10; }
    const MissionSetData* FindMissionSetData(MissionSetType setType) const;
    const MissionData* FindMissionData(MissionType missionType) const;
    const MissionData* FindMissionDataByStageId(int32_t stageId) const;
    /// One for each mission, null where it has none.
    List<const PlanSchema*> GetAllMissionPlans() const;
    List<const MissionData*> GetAllMissionDatas() const;
    /// 0 once a reset has passed since the last charge.
    int32_t CalcMissionBattleChargeCnt(int32_t chargeCnt, int64_t lastChargeTime, int64_t curServerTick) const;
    const AdventureAreaData* FindAdventureAreaData(int32_t areaId) const;
    const AdventureAreaData* FindAdventureAreaDataBySceneName(const String& sceneName) const;
    bool IsAdventureDefaultActor(int32_t race) const;

    // ---- flag battles: two leagues with the same rules ----
    /// Throws for a league that doesn't exist.
    const FlagPvpData* FindFlagPvpData(int32_t type) const;
    /// 0 for a battle power above every bound.
    int32_t AssignFlagPvpTier(int32_t type, int32_t bp, int32_t bpRank) const;
    Tuple2 GetFlagPvpTierRange(int32_t type) const;
    int32_t GetFlagPvpTierBpCriteria(int32_t type, int32_t tier) const;
    // Change of league points by a battle; they never fall below 0.
    int32_t CalcFlagPvpLp(int32_t type, int32_t myLp, int32_t oppLp, bool isWin, bool isBreakInto) const;
    int32_t GetFixedLpCriteria(int32_t type, int32_t tier) const;
    int32_t GetFixedLpAmount(int32_t type, int32_t tier, int32_t myLp, bool isWin, bool isBreakInto) const;
    bool CanGetFlagPvpHigherRankReward(int32_t type, int32_t tier, int32_t rank, int32_t total) const;
    /// Of a season; who came with a high battle power has at least so much honour. Null: none.
    List<Ptr<GameResourceData>> MakeFlagPvpRewards(int32_t randSeed, int32_t type, int32_t tier, int32_t rank, int32_t total,
                                                   int32_t assignedBp) const;

    // ---- survival battles: cycles beyond the last one with data of its own go by that one ----
    int32_t AssignSurvivalPvpTier(int32_t bp) const;
    Tuple2 GetSurvivalPvpTierRange() const;
    int32_t CalcSurvivalPvpDefaultScore(int32_t battlePower) const;
    /// By the strongest, in its equipment against other players.
    int32_t CalcSurvivalPvpDefaultScore(const List<Ptr<ActorSchema>>& actorSchemas) const;
    int32_t GetMaxSkipableCycle(int32_t defaultScore) const;
    int32_t GetBonusScoreSkipableCycle(int32_t cycle) const;
    int32_t GetSurvivalPvpOppHeroScore(int32_t cycle) const;
    int32_t GetSurvivalPvpOppMonsterScore(int32_t cycle) const;
    float GetSurvivalPvpTimeLimit(int32_t cycle) const;
    // Draws: the same generator gives the same results, in the same order.
    const SurvivalPvpDegreeData* GetSurvivalPvpRandomDegreeData(int32_t cycle, MersenneTwister& random) const;
    List<Ptr<SurvivalPvpBonusStateSchema>> RandomSurvivalPvpBonusStates(MersenneTwister& random) const;
    String GetSurvivalPvpRandomCannonLayout(MersenneTwister& random) const;
    const SurvivalPvpBonusData* GetSurvivalPvpBonusData(int32_t idx) const;
    /// -1 when the bonus has no buffs.
    int32_t GetSurvivalPvpRandomBuff(int32_t seed, int32_t idx) const;
    List<int32_t> GetSurvivalPvpBuffsBeforeSkip(int32_t curCycle, const List<Ptr<SurvivalPvpBonusStateSchema>>& bonusStates) const;
    bool CanGetSurvivalPvpHigherRankReward(int32_t rank, int32_t total) const;
    List<Ptr<GameResourceData>> MakeSurvivalPvpRewards(int32_t randSeed, int32_t rank, int32_t total) const;  // null: none
    // Null when there is no such bonus.
    List<Ptr<GameResourceData>> MakeSurvivalPvpBonusRewards(int32_t idx, MersenneTwister& random) const;
    /// The items of such a draw, as generators that give exactly them.
    List<Ptr<RewardGenData>> MakeSurvivalPvpBonusRewardGens(int32_t idx, MersenneTwister& random) const;
    const SurvivalPvpSearchData* GetSurvivalPvpOpponentSearchData(int32_t cycle) const;
    int32_t CalcScoreWithPenalty(int32_t score, int32_t penaltyCnt) const;
    /// The element of the day; 0 when there is no table.
    int32_t GetSurvivalPvpAttrTagByTime(int64_t timestamp) const;
    const List<int32_t>* GetSurvivalPvpMyHeroExtraBuffs(int32_t positionType) const;
    const List<int32_t>* GetSurvivalPvpAiHeroExtraBuffs(int32_t cycle, int32_t positionType) const;
    const List<int32_t>* GetSurvivalPvpOppHeroExtraBuffs(int32_t cycle, int32_t positionType) const;

private:
    mutable Ptr<const StageData> repeatStage;
};

struct MissionSetData {
    int32_t setType = 0;
    int32_t maxSetBattleCnt = 0;
    Ptr<PlanSchema> resetSetBattleCntPlan;
    List<Ptr<MissionData>> missionDatas = Empty;
    bool hideNotifierIfOneBattleDone = false;

    static const RecordType Type;

    const MissionData* FindMissionData(int32_t missionType) const;
    const MissionData* FindMissionDataByStageId(int32_t stageId) const;
};

struct ExpeditionData {
    List<Ptr<ExpeditionTimeData>> expeditions;

    static const RecordType Type;

    const ExpeditionTimeData* FindExpeditionData(int32_t type) const;
};

struct AdventureData {
    List<int32_t> defaultActorRaceList = Empty;
    List<Ptr<AdventureAreaData>> adventureAreaDatas = Empty;
    float playerSpeedFactor = 0;
    int32_t degreeCount = 0;
    Ptr<PlanSchema> worldPointResetPlan;
    int32_t adventureMaxWildCardActorNum = 0;

    static const RecordType Type;
};

struct MissionData {
    int32_t missionType = 0;
    int32_t setType = 0;
    bool isLive = false;
    Ptr<PlanSchema> plan;
    List<int32_t> lowerDegreeNums;
    List<int32_t> energyCostsByDegree;
    List<int32_t> difficultiesByDegree;
    String questName;
    int32_t maxBattleCnt = 0;
    List<Ptr<GameResourceData>> chargeCosts;
    int32_t chargeAmount = 0;
    int64_t battleWaitDuration = 0;
    List<int32_t> stageIdsByDegree;
    List<String> levelNamesByDegree;
    List<int32_t> customLayoutIdsByDegree;
    List<int32_t> suggestedBattlePowersByDegree;
    List<List<Ptr<GotchaData>>> gotchaDatasByDegree;
    bool forceUnlock = false;
    bool forceUnlockAllDegrees = false;
    bool cantUseUsedActors = false;
    bool useMultiSquad = false;
    String eventImageUrl;

    static const RecordType Type;

    // ---- degrees ----
    // They count from 0 through the whole mission. `lowerDegreeNums` cuts them into higher degrees, each of one difficulty.
    struct HigherAndLower {
        int32_t higher = 0, lower = 0;
        bool operator==(const HigherAndLower&) const = default;
    };
    struct DifficultyPosition {
        int32_t difficulty = 0, degreeCount = 0, degree = 0;  // how many the difficulty has, and which of them this is
        bool operator==(const DifficultyPosition&) const = default;
    };
    std::optional<HigherAndLower> GetHigherAndLowerDegree(int32_t degree) const;
    int32_t GetDegreeByHigherAndLower(int32_t higher, int32_t lower) const;
    /// The first and last higher degree of a difficulty; the first is greater when it has none.
    std::pair<int32_t, int32_t> GetHigherDegreeRangeOfDifficulty(int32_t difficulty) const;
    /// Of a degree that the mission has.
    DifficultyPosition GetDifficultyAndDifficultyDegree(int32_t degree) const;
    int32_t GetEnergyCostByDegree(int32_t degree) const;  // beyond the ends as at them
    int32_t GetDegreeByStageId(int32_t stageId) const;    // -1: none
    int32_t GetStageIdByDegree(int32_t degree) const;     // -1: none
    int32_t GetBattlePower(int32_t degree) const;         // -1: none
    int32_t GetMaxChargeCnt() const { return int32_t(chargeCosts.size()); }
    /// Of the charge after so many others; all later ones cost as much as the last. Null: there are no charges.
    Ptr<GameResourceData> GetChargeCost(int32_t charged) const;
    bool IsActiveMission(int64_t now) const;
};

struct ExpeditionTimeData {
    int32_t type = 0;
    int64_t time = 0;
    int32_t maxSimultaneousCnt = 0;

    static const RecordType Type;
};

struct AdventureAreaData {
    int32_t areaId = 0;
    String sceneName;
    int32_t repeatQuestLeaderRaceTypeHexp = 0;
    int32_t repeatQuestLeaderRaceTypeGold = 0;
    int32_t repeatQuestLeaderRaceTypeItem = 0;

    static const RecordType Type;
};

struct MissionSetSchema {
    String teamId = NilId;
    int32_t setType = 0;
    int32_t battleCnt = 0;
    int64_t battleCntResetTime = 0;

    bool HasRemainedSetBattleCnt(int64_t curServerTick) const;

    static const RecordType Type;
};

struct MissionSchema {
    int32_t type = 0;
    String teamId = NilId;
    int32_t battleCnt = 0;
    int32_t chargeCnt = 0;
    int64_t battleCntResetTime = 0;
    int64_t lastChargeTime = 0;
    int64_t battleTime = 0;
    int32_t degree = 0;
    List<int32_t> ranks = Empty;
    List<String> usedActorIds = Empty;

    /// Charges stay: they are counted by those who buy them.
    void CopyFrom(const MissionSchema& from);
    bool IsMissionDay(int64_t curServerTick) const;
    bool IsWaitForPlayableTimeRange(int64_t curServerTick) const;
    int32_t CalcChargeCnt(int64_t curServerTick) const;
    bool HasRemainedBattleCnt(int64_t curServerTick, bool zeroIfClosed) const;
    int64_t GetRemainedTime() const;  // until the next battle may begin; 0 also when none is left

    static const RecordType Type;
};

struct ExpeditionSchema {
    String teamId = NilId;
    int32_t uid = 0;
    int32_t degree = 0;
    int64_t startTime = 0;
    int64_t endTime = 0;
    int32_t repeatCnt = 0;
    List<String> curActorIds = Empty;

    // What it repeats; one of the two is null.
    const MissionData* GetCachedMissionData() const;
    const ManorData* GetCachedManorData() const;

    static const RecordType Type;
};

}  // namespace game
