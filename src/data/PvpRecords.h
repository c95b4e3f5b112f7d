/*
 * Holds the data for flag battles, survival battles and tournaments between teams. The balance
 * rows, named Data, give limits, rewards, opponents and plans; the Schema records keep what
 * belongs to one team, such as its rank, its counters and its past battles. Rows refer to each
 * other through Ptr, and a pointer may be null unless NeededParts lists the member and the row has
 * been completed. Times that PlanSchemaUtil answers are int64_t server ticks, while times within a
 * battle are floats.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Invalid is 0 and so also the default of FlagPvpEntrySchema::type: a new entry has no valid type
// until one is set.
enum class FlagPvpType : int32_t { Invalid, Normal, Grand };
const EnumType* EnumNames(const FlagPvpType*);

enum class SurvivalPvpBonusType : int32_t { Gold, Item, Buff, Potion };
const EnumType* EnumNames(const SurvivalPvpBonusType*);

// SurvivalPvpGimmickWorldBossData stores this as a plain int32_t, whose default of 0 reads as
// TimePanelty.
enum class SurvivalPvpWorldBossType : int32_t { TimePanelty, GameOver };
const EnumType* EnumNames(const SurvivalPvpWorldBossType*);

// Forward declarations suffice here, since records are held by Ptr and the generator is passed by
// reference. Source files that use their fields include the headers that define them.
class MersenneTwister;
struct FlagPvpBattlePowerData;
struct FlagPvpOpponentSchema;
struct FlagPvpRecordActorSchema;
struct FlagPvpRecordSchema;
struct FlagPvpTierRewardData;
struct FlagPvpTimeBuffData;
struct GameResourceData;
struct PlanSchema;
struct RankRewardData;
struct RewardGenData;
struct SurvivalPvpActorStateSchema;
struct SurvivalPvpBonusData;
struct SurvivalPvpDegreeData;
struct SurvivalPvpGimmickCannonData;
struct SurvivalPvpGimmickDamageAreaData;
struct SurvivalPvpGimmickTrapData;
struct SurvivalPvpGimmickWorldBossData;
struct SurvivalPvpMonsterData;
struct SurvivalPvpSearchData;
struct SurvivalPvpSkipableCycleData;
struct SurvivalPvpTrapSpawnTimeData;
struct TeamGeneratorDegreeData;
struct TeamGeneratorTeamData;
struct TeamSchema;
struct TournamentRoundRewardData;
struct Tuple2;
struct Tuple2f;

struct TeamGeneratorBalanceData : BalanceData {
    List<Ptr<TeamGeneratorTeamData>> flagPvpTeamDatas;
    List<Ptr<TeamGeneratorTeamData>> survivalPvpTeamDatas;
    List<Ptr<TeamGeneratorDegreeData>> degreeDatas;

    static const RecordType Type;

    const TeamGeneratorDegreeData* GetDegreeData(int32_t degree) const;
    /// Opponents without a player behind them, one for each row. The same generator makes the same teams.
    List<Ptr<TeamSchema>> CreateFlagPvpAiTeams(MersenneTwister& random) const;
    // Takes the generator by reference like the method above, so teams made from one generator
    // depend on the order of the calls.
    List<Ptr<TeamSchema>> CreateSurvivalPvpAiTeams(MersenneTwister& random) const;
};

struct FlagPvpData {
    int64_t resetTierDelay = 0;
    List<Ptr<FlagPvpTierRewardData>> tierRewardDatas;
    // The plans in this record are not needed parts, so one that is left out stays null, and
    // PlanSchemaUtil then answers {0, 0}.
    Ptr<PlanSchema> resetTierPlan;
    int64_t resetTierPreparingDuration = 0;
    Ptr<PlanSchema> resetRewardPlan;
    int32_t opponentNumUpper = 0;
    int32_t opponentNumLower = 0;
    float opponentSearchRange = 0;
    // Listed in NeededParts: completing the row creates it where the file leaves it out, so it can
    // then be read without a check.
    Ptr<GameResourceData> resetOpponentCost;
    int32_t freeResetOpponentCnt = 0;
    int32_t maxResetOpponentCnt = 0;
    Ptr<PlanSchema> resetOpponentResetCntPlan;
    // Plain numbers here, but registered with HOLDS_AMOUNTS, which ties them to ActorAbilityType
    // and ExtraBuffOpUtil::MakeOpVal.
    List<int32_t> extraBuffOps = Empty;
    List<Ptr<FlagPvpTimeBuffData>> timeBuffDatas = Empty;
    int32_t controlActorNum = 0;
    bool controlActorCoolDownResetAtStart = false;
    float rpRechargeRate = 0;
    float battleDuration = 0;
    List<Ptr<Tuple2>> tierBpCriterias = Empty;
    List<Ptr<FlagPvpBattlePowerData>> battlePowerDatas = Empty;
    int32_t challengerRankCriteria = 0;
    int32_t lpWinMin = 0;
    int32_t lpWinMax = 0;
    int32_t lpWinMaxDiff = 0;
    int32_t lpLoseMin = 0;
    int32_t lpLoseMax = 0;
    int32_t lpLoseMaxDiff = 0;
    // These six repeat the six bounds above, name for name. They default to 0 and do not fall back
    // on the others, so a row has to give both sets.
    int32_t lpWinMinForBI = 0;
    int32_t lpWinMaxForBI = 0;
    int32_t lpWinMaxDiffForBI = 0;
    int32_t lpLoseMinForBI = 0;
    int32_t lpLoseMaxForBI = 0;
    int32_t lpLoseMaxDiffForBI = 0;
    List<int32_t> tierFixedLpCriterias = Empty;
    List<int32_t> tierFixedLpWinAmounts = Empty;
    List<int32_t> tierFixedLpLoseAmounts = Empty;
    // Counterparts of the two amount lists above; tierFixedLpCriterias has no such twin.
    List<int32_t> tierFixedLpWinAmountsForBI = Empty;
    List<int32_t> tierFixedLpLoseAmountsForBI = Empty;
    int32_t breakIntoNum = 0;
    float breakIntoDelay = 0;
    // Registered as an AITargetTacticsType, so its number must be one of that enum's values.
    int32_t breakIntoAiTargetTactics = 0;
    int32_t maxRetryCnt = 0;
    float damageWeight = 0;
    float shieldWeight = 0;

    static const RecordType Type;
};

struct SurvivalPvpData {
    Ptr<PlanSchema> resetPlan;
    int64_t resetPreparingDuration = 0;
    Ptr<PlanSchema> rewardResetPlan;
    // A null entry in a list like this stays null: completing a row creates listed members only
    // and skips gaps in lists.
    List<Ptr<Tuple2>> tierBpCriterias = Empty;
    int32_t maxBattleCnt = 0;
    List<Ptr<RankRewardData>> rankRewardDatas;
    List<Ptr<RankRewardData>> higherRankRewardDatas;
    int32_t defaultScoreFactor = 0;
    int32_t maxBattleExitCnt = 0;
    int32_t penaltyRate = 0;
    int32_t maxPenaltyRate = 0;
    int64_t attrRotationCriteriaTime = 0;
    List<int32_t> attrTable;
    List<Ptr<SurvivalPvpSkipableCycleData>> skipableCycleDatas = Empty;
    int32_t maxCycle = 0;
    int32_t opponentNumPerCycle = 0;
    List<Ptr<SurvivalPvpSearchData>> opponentSearchDatas;
    // Not a needed part, unlike the ranges of SurvivalPvpBonusData, so it stays null where a file
    // leaves it out.
    Ptr<Tuple2> squadCntPerCycle;
    float syncWaitTime = 0;
    float timeOutSecOnMyActorsDead = 0;
    float oppSpawnInsideRange = 0;
    float oppSpawnOutsideRange = 0;
    float oppHpRateForNextWave = 0;
    float chestDespawnTime = 0;
    float goldWallDespawnTime = 0;
    float mimicMoveSpeed = 0;
    float cantBeTargetDelayTime = 0;
    float potionRecoverRatio = 0;
    List<Ptr<SurvivalPvpBonusData>> bonusDatas = Empty;
    List<Ptr<SurvivalPvpGimmickTrapData>> trapDatas = Empty;
    List<Ptr<SurvivalPvpTrapSpawnTimeData>> trapSpawnTimeDatas = Empty;
    List<Ptr<SurvivalPvpGimmickDamageAreaData>> damageAreaDatas = Empty;
    List<Ptr<SurvivalPvpGimmickCannonData>> cannonDatas = Empty;
    List<String> cannonLayouts = Empty;
    List<Ptr<SurvivalPvpGimmickWorldBossData>> worldBossDatas = Empty;
    float penaltyWorldBossSpawnTimeDecFactor = 0;
    float penaltyWorldbossMinimumSpawnTime = 0;
    float gameEndWorldBossSpawnTimeDecFactor = 0;
    float gameEndWorldbossMinimumSpawnTime = 0;
    // Completing the row goes down through the dictionary, its lists and each degree to the
    // monsters, because every layer is of a kind that can hold records.
    Dict<int32_t, List<Ptr<SurvivalPvpDegreeData>>> cycleDegreeDatas = Empty;
    // Two keys lead to a list of numbers here and in oppHeroExtraBuffOps, but one key in
    // heroExtraBuffOps. None of the three is registered with HOLDS_AMOUNTS, unlike
    // FlagPvpData::extraBuffOps.
    Dict<int32_t, Dict<int32_t, List<int32_t>>> aiHeroExtraBuffOps;
    Dict<int32_t, Dict<int32_t, List<int32_t>>> oppHeroExtraBuffOps;
    Dict<int32_t, List<int32_t>> heroExtraBuffOps;
    float shieldWeight = 0;
    float killPlusScoreRate = 0;
    int32_t timeScorePerSec = 0;
    Dict<int32_t, float> timeLimitDic = Empty;
    float timeLimitDecFactor = 0;
    float minTimeLimitForScoreCalc = 0;
    Dict<int32_t, int32_t> oppHeroKillScoreDic = Empty;
    Dict<int32_t, int32_t> oppMonsterKillScoreDic = Empty;

    static const RecordType Type;
};

struct TournamentData {
    int32_t maxEntryNum = 0;
    int32_t maxMatchPerSimulate = 0;
    List<Ptr<TournamentRoundRewardData>> roundRewardDatas;
    // The needed openPlan in NeededParts is that of WorldBossData. Here none of the four plans is
    // listed, so each may be null.
    Ptr<PlanSchema> openPlan;
    Ptr<PlanSchema> dailyReadyPlan;
    Ptr<PlanSchema> dailySimulatePlan;
    Ptr<PlanSchema> closePlan;

    static const RecordType Type;
};

struct TeamGeneratorTeamData {
    Ptr<Tuple2> levelRange;
    // The ranges before and after this one are needed parts, but this one is not and may be null
    // even in a completed row.
    Ptr<Tuple2> hunterLvRange;
    Ptr<Tuple2> actorDegreeRange;

    static const RecordType Type;
};

struct TeamGeneratorDegreeData {
    // A needed part. The pairs inside skillLevels are not, so a null among them is left as it is.
    Ptr<Tuple2> levelRange;
    int32_t grade = 0;
    List<Ptr<Tuple2>> skillLevels;

    static const RecordType Type;
};

struct FlagPvpTierRewardData {
    int32_t tier = 0;
    List<Ptr<RankRewardData>> rankRewardDatas;
    List<Ptr<RankRewardData>> higherRankRewardDatas;

    static const RecordType Type;
};

struct FlagPvpTimeBuffData {
    float time = 0;
    // Registered with HOLDS_AMOUNTS in the same way as FlagPvpData::extraBuffOps.
    List<int32_t> extraBuffOps;

    static const RecordType Type;
};

struct FlagPvpBattlePowerData {
    int32_t criteriaBp = 0;
    int32_t minimumHonor = 0;

    static const RecordType Type;
};

struct SurvivalPvpSkipableCycleData {
    int32_t defaultScore = 0;
    int32_t maxCycle = 0;
    int32_t bonusScore = 0;

    static const RecordType Type;
};

struct SurvivalPvpSearchData {
    int32_t cycle = 0;
    int32_t tier = 0;
    int32_t upperRange = 0;
    int32_t lowerRange = 0;

    static const RecordType Type;
};

/// A bonus that waits in a cycle.
struct SurvivalPvpBonusStateSchema {
    int32_t cycle = 0;
    int32_t idx = 0;  // of its row
    int32_t seed = 0;

    static const RecordType Type;
};

struct SurvivalPvpBonusData {
    // Declared as the enum itself, so its registration needs no HOLDS, unlike the int32_t type
    // fields elsewhere.
    SurvivalPvpBonusType bonusType = SurvivalPvpBonusType();
    int32_t groupId = 0;
    // This range and the next are needed parts, created on completion where a file leaves them
    // out.
    Ptr<Tuple2> cycleRange;
    Ptr<Tuple2> numRange;
    int32_t chance = 0;
    List<int32_t> extraBuffDatas = Empty;
    List<Ptr<RewardGenData>> rewardGenDatas = Empty;

    static const RecordType Type;
};

struct SurvivalPvpGimmickTrapData {
    int32_t race = 0;
    String layout;

    static const RecordType Type;
};

struct SurvivalPvpTrapSpawnTimeData {
    int32_t cycle = 0;
    List<float> spawnTimeList = Empty;

    static const RecordType Type;
};

struct SurvivalPvpGimmickDamageAreaData {
    int32_t cycle = 0;
    float startTime = 0;
    float interval = 0;
    float damageRatePerMaxHp = 0;
    int32_t race = 0;

    static const RecordType Type;
};

struct SurvivalPvpGimmickCannonData {
    int32_t cycle = 0;
    float time = 0;
    int32_t race = 0;
    int32_t level = 0;

    static const RecordType Type;
};

struct SurvivalPvpGimmickWorldBossData {
    int32_t cycle = 0;
    // A pair of floats, where the cannon rows have a single one. It is a needed part, so a
    // completed row has it.
    Ptr<Tuple2f> time;
    int32_t attackCnt = 0;
    int32_t type = 0;
    int32_t race = 0;

    static const RecordType Type;
};

struct SurvivalPvpDegreeData {
    // The monsters sit in a record of their own, so that one cycle in
    // SurvivalPvpData::cycleDegreeDatas can hold a list of such groups.
    List<Ptr<SurvivalPvpMonsterData>> monsterDatas = Empty;

    static const RecordType Type;
};

struct TournamentRoundRewardData {
    int32_t round = 0;
    List<Ptr<RewardGenData>> rewardsForWinner;
    List<Ptr<RewardGenData>> rewardsForLoser;
    List<Ptr<RewardGenData>> rewardsForCheering;
    List<Ptr<RewardGenData>> rewardsForHitCheerer;

    static const RecordType Type;
};

struct FlagPvpEntrySchema {
    // Stays NilId until the entry is given its team.
    String teamId = NilId;
    int32_t type = 0;
    int32_t tier = 0;
    int64_t tierResetTime = 0;
    int64_t tierAssignedTime = 0;
    int32_t tierAssignedBp = 0;
    int32_t rank = 0;
    int32_t lp = 0;
    int32_t rewardTier = 0;
    int32_t rewardRank = 0;
    int32_t rewardTotalRank = 0;
    int32_t rewardAssignedBp = 0;
    int64_t rewardResetTime = 0;
    int32_t atkWin = 0;
    int32_t atkLose = 0;
    int32_t defWin = 0;
    int32_t defLose = 0;
    // Attacks and defences share one record type that has no field for the side, so only the list
    // a record stands in tells which it was.
    List<Ptr<FlagPvpRecordSchema>> attacks = Empty;
    List<Ptr<FlagPvpRecordSchema>> defenses = Empty;
    List<Ptr<FlagPvpOpponentSchema>> opponents = Empty;
    // These three lists hold plain strings, while opponents holds full records with their gain and
    // retry count.
    List<String> opponentsWin = Empty;
    List<String> opponentsLose = Empty;
    List<String> opponentsBreakInto = Empty;
    int32_t opponentResetCnt = 0;
    int64_t lastOpponentResetCntResetTime = 0;
    int32_t curAtkSquadIdx = 0;
    int32_t lastBattleSeed = 0;

    static const RecordType Type;
};

struct SurvivalPvpEntrySchema {
    String teamId = NilId;
    int32_t tier = 0;
    int64_t tierResetTime = 0;
    int64_t tierAssignedTime = 0;
    bool isBattleStarted = false;
    // Listed without HOLDS_AMOUNTS, so generic record code sees bare numbers here, unlike in
    // FlagPvpData::extraBuffOps.
    List<int32_t> extraBuffOps = Empty;
    int32_t initialCycle = 0;
    int32_t attrTag = 0;
    int32_t battleCnt = 0;
    int64_t battleCntResetTime = 0;
    int32_t rank = 0;
    int32_t defaultScore = 0;
    int32_t timeScore = 0;
    int32_t score = 0;
    int32_t bestScore = 0;
    int32_t bestCycle = 0;
    int32_t rewardRank = 0;
    int32_t rewardTotalRank = 0;
    int64_t rewardResetTime = 0;
    List<Ptr<SurvivalPvpActorStateSchema>> actorStates;
    int32_t exitCnt = 0;
    int32_t penaltyCnt = 0;

    static const RecordType Type;
};

struct SurvivalPvpMonsterData {
    bool isBoss = false;
    int32_t raceType = 0;
    int32_t level = 0;
    // Registered with HOLDS_AMOUNTS, like the buffs of FlagPvpData.
    List<int32_t> buffOps;

    static const RecordType Type;
};

struct FlagPvpRecordSchema {
    int64_t timestamp = 0;
    // Starts as NilId like the id fields, while oppNameNo starts as Empty.
    String oppName = NilId;
    String oppNameNo = Empty;
    int32_t oppLevel = 0;
    int32_t oppRank = 0;
    float oppSucRate = 0;
    int32_t oppSucRateNum = 0;
    List<Ptr<FlagPvpRecordActorSchema>> oppActors = Empty;
    bool win = false;
    bool breakInto = false;

    static const RecordType Type;
};

struct FlagPvpOpponentSchema {
    String teamId = NilId;
    int32_t lpGain = 0;
    int32_t retryCnt = 0;

    static const RecordType Type;
};

struct SurvivalPvpActorStateSchema {
    String actorId = NilId;
    // A new state starts at rate 0 and outside the squad, so code that creates one has to set both
    // where that is not meant.
    float hpRate = 0;
    bool inSquad = false;

    static const RecordType Type;
};

// Carries plain numbers and no actor id, so a past battle can be shown from the record alone but
// does not lead back to the actor.
struct FlagPvpRecordActorSchema {
    int32_t race = 0;
    int32_t costume = 0;
    int32_t slotIdx = 0;
    int32_t bp = 0;

    static const RecordType Type;
};

}  // namespace game
