/*
 * Holds two families of records for the manor game: the balance rows, which say what manors,
 * towers and mercenaries are, and the schemas, which keep what a team has made of them. Both sides
 * are joined by plain type and degree numbers instead of pointers, so a schema finds its row by
 * looking it up, as CachedData does. ManorDefenseBalanceData is the root of the rows and
 * ManorDefenseSchema that of the team's state. Members not shown in a RECORD list, such as
 * DegreeWeight, are no part of the data.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// Used as bits, unlike the enums below: None is 1 and UnlockAllDegree is 2, so a tag of 2 or 3
// unlocks all degrees and a tag of 1 doesn't. A further member needs an explicit 4, since the next
// value by default would be 3 and overlap both bits.
enum class ManorTagType : int32_t { None = 1, UnlockAllDegree };
const EnumType* EnumNames(const ManorTagType*);

// Chooses what IsUnlockedMercenarySlot compares with the condition's value: the team's level, or
// the upgrade count of a single mercenary. None sets no condition.
enum class MercenarySlotUnlockConditionType : int32_t { None, TeamLevel, MercenaryUpgradeCount };
const EnumType* EnumNames(const MercenarySlotUnlockConditionType*);

enum class TowerSensorType : int32_t { None, Sector, Rect };
const EnumType* EnumNames(const TowerSensorType*);

enum class WaveClearRewardType : int32_t { None, BattlePoint, Buff, Life };
const EnumType* EnumNames(const WaveClearRewardType*);

// Forward declarations are enough for the Ptr members below. Code that reads through a Ptr to
// GameResourceData, PlanSchema or Tuple2 must include the header that defines it.
struct GameResourceData;
struct ManorData;
struct ManorDegreeData;
struct ManorLayoutSchema;
struct ManorSchema;
struct MercenaryData;
struct MercenarySchema;
struct MercenarySlotUnlockConditionData;
struct PlanSchema;
struct TowerData;
struct TowerLayoutSchema;
struct TowerSensorData;
struct Tuple2;
struct WaveClearRewardData;

struct ManorDefenseBalanceData : BalanceData {
    int32_t maxBattleCnt = 0;
    int32_t energyCost = 0;
    int32_t mercenarySlotCount = 4;
    Ptr<PlanSchema> resetPlan;
    List<Ptr<ManorData>> manors = Empty;
    List<Ptr<TowerData>> towers = Empty;
    List<Ptr<MercenaryData>> mercenaries = Empty;
    List<Ptr<MercenarySlotUnlockConditionData>> slotUnlockConditions = Empty;
    float hpRatioToJudgeAsDangerous = 0.3f;
    float mercenarySpawnCoolTimeByFullAuto = 3.0f;

    static const RecordType Type;

    // Keeps the degree apart from the points in one score, so that a higher degree outranks a
    // lower one. This holds only while points and clearScore together stay from 0 to 999999: at
    // degree 2, a sum of 1000250 would make 4000250 and be read back as degree 3 with 250 points.
    static constexpr int32_t DegreeWeight = 1000000;
    struct ExtractScoreResult {
        int32_t degree, score;
    };
    const ManorData* FindManor(int32_t type) const;
    const TowerData* FindTower(int32_t type) const;
    const MercenaryData* FindMercenary(int32_t type) const;
    // The key is the slot's idx. Null means that the slot has no condition, which
    // IsUnlockedMercenarySlot takes as unlocked.
    const MercenarySlotUnlockConditionData* FindMercenaryUnlockCondition(int32_t idx) const;
    bool IsUnlockedMercenarySlot(int32_t idx, int32_t teamLevel, const List<Ptr<MercenarySchema>>& merceneries) const;
    /// One number for the degree and the points made in it. 0 when manor, degree or its stage are unknown.
    int32_t CalcScore(int32_t type, int32_t degree, float clearTime, int32_t remainLife, int32_t heroNo, int32_t surviveNo,
                      int32_t bp) const;
    // Takes back the one degree that CalcScore adds on top. A score of 0 gives degree -1 and 0
    // points, so an unknown result can't pass for degree 0.
    static ExtractScoreResult ExtractScore(int32_t finalScore) { return {finalScore / DegreeWeight - 1, finalScore % DegreeWeight}; }
};

struct ManorData {
    int32_t type = 0;
    int32_t tag = 0;
    String levelName;
    List<Ptr<ManorDegreeData>> degrees = Empty;
    List<Ptr<WaveClearRewardData>> waveClearRewards = Empty;
    Ptr<PlanSchema> openPlan;
    // An upper limit: fewer come out when the wave has fewer different kinds of reward.
    int32_t rewardCandiateCount = 3;
    int32_t achievementBeginId = 0;

    ManorData();
    static const RecordType Type;

    const ManorDegreeData* GetDegreeData(int32_t degree) const;
};

struct TowerData {
    int32_t type = 0;
    int32_t raceType = 0;
    int32_t cost = 0;
    int32_t width = 0;
    int32_t height = 0;
    bool isNavMeshObstacle = false;
    int32_t baseType = 0;
    Ptr<TowerSensorData> sensor;
    float angleConstraint = 0;
    List<int32_t> levels = Empty;
    float bpBoostInterval = 0;
    List<int32_t> bpBoostAmontPerUpgrades = Empty;

    TowerData();
    static const RecordType Type;
};

struct MercenaryData {
    int32_t type = 0;
    int32_t raceType = 0;
    int32_t reqBattlePoint = 0;
    int32_t spawnCoolTime = 0;
    int32_t lifeTime = 0;
    float keepRange = 0;
    List<int32_t> levels = Empty;
    List<Ptr<GameResourceData>> buyCosts = Empty;
    // The outer list has one entry for each upgrade step and the inner one holds what that step
    // costs. Its length is therefore also the highest upgrade count, as GetMaxUpgrade returns it.
    List<List<Ptr<GameResourceData>>> upgradeCosts = Empty;

    static const RecordType Type;
};

struct MercenarySlotUnlockConditionData {
    int32_t idx = 0;
    int32_t type = 0;
    int32_t value = 0;

    static const RecordType Type;
};

struct ManorDefenseSchema {
    String teamId = NilId;
    int32_t battleCnt = 0;
    int64_t battleCntResetTime = 0;
    List<Ptr<ManorSchema>> manors = Empty;
    List<Ptr<MercenarySchema>> mercs = Empty;

    Ptr<ManorSchema> GetManor(int32_t type);  // made when missing
    Ptr<MercenarySchema> FindMercenary(int32_t type) const;
    int32_t GetRemainedBattleCount(int64_t currentServerTick) const;

    static const RecordType Type;
};

// One difficulty step of a manor, found by its degree field and not by its place in the list. The
// fields from life to bpBonusFactor feed CalcScore, where a life of 0 switches the life bonus off.
struct ManorDegreeData {
    int32_t degree = 0;
    int32_t stageId = 0;
    int32_t layoutId = 0;
    int32_t maxCost = 0;
    int32_t life = 0;
    int32_t clearScore = 0;
    float standardClearTime = 0;
    float timeBonusFactor = 0;
    float lifeBonusFactor = 0;
    float surviveHeroBonusFactor = 0;
    float bpBonusFactor = 0;
    List<Ptr<Tuple2>> towers = Empty;

    static const RecordType Type;
};

// Rows with the same type and buffType count as one kind when rewards are offered, even if bp,
// buffVal or life differ. Of such rows at most one is shown.
struct WaveClearRewardData {
    int32_t wave = 0;
    int32_t type = 0;
    int32_t bp = 0;
    int32_t buffType = 0;
    int32_t buffVal = 0;
    int32_t life = 0;

    static const RecordType Type;
};

struct TowerSensorData {
    int32_t type = 0;
    float sectorAngle = 0;
    float sectorRadius = 0;
    float forwardOffset = 0;
    float rectWidth = 0;
    float rectHeight = 0;

    static const RecordType Type;
};

struct ManorSchema {
    int32_t type = 0;
    int64_t resetTime = 0;
    int32_t degree = 0;
    List<String> usedActorIds = Empty;
    // Holds mercenary types, since IsAssignedMercenary looks for a type in it.
    List<int32_t> mercSlots = Empty;
    List<Ptr<ManorLayoutSchema>> layouts = Empty;

    const ManorData* CachedData() const;
    /// In the current period.
    List<String> GetUsedActorIds(int64_t currentServerTick) const;
    bool IsAssignedMercenary(int32_t mercType) const { return mercSlots.Contains(mercType); }
    int32_t GetAssignedMercenarySlot(int32_t mercType) const;  // -1: none
    int32_t GetAssignableMercenarySlotCount() const;
    Ptr<ManorLayoutSchema> GetLayout(int32_t degree);  // made when missing

    static const RecordType Type;
};

struct MercenarySchema {
    int32_t type = 0;
    int32_t upgradeCnt = 0;

    const MercenaryData* CachedData() const;
    // Counts from 1, so 3 upgrades show as level 4. ManorDataUtil::GetLevel reads the row's levels
    // list instead, and the two numbers needn't agree.
    int32_t GetApparentLevel() const { return upgradeCnt + 1; }

    static const RecordType Type;
};

struct ManorLayoutSchema {
    int32_t degree = 0;
    List<Ptr<TowerLayoutSchema>> towers = Empty;

    int32_t GetCurrentCost() const;
    /// In the place of the one of its type.
    Ptr<TowerLayoutSchema> AddTower(const Ptr<TowerLayoutSchema>& tower);
    bool DeleteTower(int32_t towerType);
    Ptr<TowerLayoutSchema> FindTower(int32_t type) const;

    static const RecordType Type;
};

struct TowerLayoutSchema {
    int32_t type = 0;
    // Starts at -1 like z, so a default-built tower isn't at 0, 0 and needs both set.
    float x = -1.0f;
    float z = -1.0f;
    float angle = 0;

    static const RecordType Type;
};

}  // namespace game
