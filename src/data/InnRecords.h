/*
 * Declares the records behind the inn, where heroes grow closer to a team, and behind the Rozo
 * supports that help in battle. The two BalanceData types hold the rules as lists of smaller
 * records, while the types ending in Schema hold a team's own state. Rules and state meet through
 * plain numbers: race links a relation to its data, and the support type links a team's last
 * support to its row. Enum values are kept in int32_t fields, so code that reads them has to
 * convert.
 */
#pragma once

#include "core/RecordBasics.h"
#include "data/CommonRecords.h"
#include "data/Enums.h"

namespace game {

// The values are spaced in tens with a second kind following directly, so Talk is 11 and Mail is
// 21. A new name placed between such a pair would shift the second number, and stored types would
// then mean something else.
enum class InnInteractionType : int32_t {
    Hello = 10,
    Talk,
    Present = 20,
    Mail,
    Praise = 30,
    Cheer,
    Prank = 40,
    Touch,
    Eat = 50,
    Admob = 100
};
const EnumType* EnumNames(const InnInteractionType*);

enum class InnRelationCondType : int32_t { ClearWorldPoint, CompleteQuest, TeamLevel, HasActor, TeamActionPoint };
const EnumType* EnumNames(const InnRelationCondType*);

// None is -1 here, so 0 is a real kind, AdventureChapter. RozoSupportType differs: there None is
// 0.
enum class RozoSupportBuffContentsType : int32_t {
    None = -1,
    AdventureChapter,
    AdventureSubPoint,
    AdventureHiddenStage,
    AdventureSubQuest
};
const EnumType* EnumNames(const RozoSupportBuffContentsType*);

enum class RozoSupportBuffType : int32_t { ActorBuff, PointRewardBoost };
const EnumType* EnumNames(const RozoSupportBuffType*);

enum class RozoSupportType : int32_t { None, MegapHone, Castanets, Pompom };
const EnumType* EnumNames(const RozoSupportType*);

// Naming these types is enough for the pointers, references and Ptr fields below. Code that looks
// inside one needs its full definition.
class MersenneTwister;
struct AdmobAdUnit;
struct GameResourceData;
struct InnDialogTransitionData;
struct InnInteractionClosenessChanceData;
struct InnInteractionData;
struct InnRelationCondData;
struct InnRelationData;
struct InnRelationSchema;
struct InnScoutCostData;
struct PlanSchema;
struct RozoSupportAccumBonusRewardData;
struct RozoSupportBuffData;
struct RozoSupportData;
struct RozoSupportRewardHistorySchema;
struct Tuple2;

struct InnBalanceData : BalanceData {
    int32_t maxRelationNum = 0;
    List<int32_t> closenessGradeCut;
    Ptr<PlanSchema> interactionCntResetPlan;
    List<Ptr<InnRelationData>> relationDatas = Empty;
    List<Ptr<InnDialogTransitionData>> dialogTransitionDatas = Empty;
    Ptr<AdmobAdUnit> admobAdUnit;

    // The description of the fields, defined by the RECORD lists in the source file. The other
    // records here have one too.
    static const RecordType Type;

    const InnRelationData* FindRelationData(int32_t race) const;
    /// The closer a hero is to the top of its band, the likelier the next grade. Takes one number.
    int32_t GetDialogGrade(int32_t race, int32_t closeness, MersenneTwister& random) const;
    /// How many bands a closeness in percent has reached.
    int32_t GetInteractionEventOrder(int32_t rate) const;
};

struct RozoSupportBalanceData : BalanceData {
    List<Ptr<RozoSupportData>> supportDatas = Empty;
    int32_t maxNormalSupportUseCnt = 0;
    int32_t maxEventSupportUseCnt = 0;
    Ptr<PlanSchema> useCntResetPlan;

    static const RecordType Type;

    const RozoSupportData* FindRozoSupportData(int32_t supportType) const;
    // Event supports and normal ones have separate limits, so the caller must pass the isEvent of
    // the support in question.
    int32_t GetMaxUseCnt(bool isEvent) const { return isEvent ? maxEventSupportUseCnt : maxNormalSupportUseCnt; }
};

struct InnRelationData {
    int32_t race = 0;
    int32_t grade = 0;
    int32_t targetCloseness = 0;
    List<Ptr<InnRelationCondData>> conds;
    List<Ptr<GameResourceData>> costs;
    Ptr<InnScoutCostData> scoutCostData;
    List<Ptr<InnInteractionData>> interactionDatas;

    static const RecordType Type;
};

struct InnDialogTransitionData {
    int32_t curDialogGrade = 0;
    int32_t nextDialogGrade = 0;
    int32_t nextGradeTransitionRate = 0;

    static const RecordType Type;
};

// The support type defaults to 0, which is RozoSupportType::None, so a record that was never
// filled in names no support.
struct RozoSupportData {
    int32_t supportType = 0;
    bool isEvent = false;
    Ptr<PlanSchema> applicableTimePlan;
    List<int32_t> contTypes;
    List<Ptr<RozoSupportBuffData>> buffDatas;
    int32_t maxBuffApplyCount = 0;
    List<Ptr<RozoSupportAccumBonusRewardData>> accumBonusRewardDatas;

    static const RecordType Type;

    // By the battles that it has helped in. Null when there is none.
    const RozoSupportAccumBonusRewardData* FindAccumBonusRewardDataByApplyCnt(int32_t applyCnt) const;
    const RozoSupportAccumBonusRewardData* FindNextAccumBonusRewardDataByApplyCnt(int32_t applyCnt) const;
};

struct InnSchema {
    String teamId = NilId;
    List<Ptr<InnRelationSchema>> relations = Empty;

    // Returns the Ptr from a const method with a non-const target, so a caller can change the
    // relation that it finds.
    Ptr<InnRelationSchema> FindRelation(int32_t race) const;

    static const RecordType Type;
};

// Uses of normal and event supports are counted and timed in separate fields, in line with the two
// limits in RozoSupportBalanceData.
struct RozoSupportSchema {
    String teamId = NilId;
    int32_t lastSupportType = 0;
    int32_t applyCnt = 0;
    int32_t dailyUsedCnt = 0;
    int32_t eventDailyUsedCnt = 0;
    int64_t lastUsedTime = 0;
    int64_t lastEventUsedTime = 0;
    List<Ptr<RozoSupportRewardHistorySchema>> histories = Empty;

    static const RecordType Type;
};

// One record type serves every kind of condition, with type telling which kind it is. The default
// of 0 is a real kind, ClearWorldPoint, so type has to be set on purpose.
struct InnRelationCondData {
    int32_t type = 0;
    int32_t areaId = 0;
    int32_t openOrder = 0;
    String questName;
    int32_t teamLevel = 0;
    int32_t race = 0;

    static const RecordType Type;
};

struct InnScoutCostData {
    int32_t percent = 0;
    List<Ptr<GameResourceData>> costs;

    static const RecordType Type;
};

// The default type of 0 matches no InnInteractionType, as those start at 10.
struct InnInteractionData {
    int32_t type = 0;
    List<Ptr<GameResourceData>> costs;
    List<Ptr<InnInteractionClosenessChanceData>> closenessChances;
    int32_t maxCnt = 0;
    int64_t delay = 0;
    bool tapOnly = false;

    static const RecordType Type;
};

struct RozoSupportBuffData {
    int32_t buffType = 0;
    int32_t actorAbilityType = 0;
    int32_t pointType = 0;
    int32_t incValue = 0;

    static const RecordType Type;
};

struct RozoSupportAccumBonusRewardData {
    int32_t accumCnt = 0;
    int32_t gotchaId = 0;

    static const RecordType Type;
};

// A team's standing with one hero, found by race through InnSchema::FindRelation.
struct InnRelationSchema {
    int32_t race = 0;
    int32_t closeness = 0;
    List<int32_t> inters = Empty;

    // What was done with the hero, by InnInteractionType. Each kind keeps a pair of numbers: see InnRelationSchemaUtil.
    int64_t GetInteractionValue(int32_t interType) const;  // 0: never done
    int64_t GetLastInteractionTime(int32_t interType) const;
    int32_t CalcInteractionCnt(int32_t interType, int64_t curServerTick) const;  // in the current period
    // Not const, unlike the queries around it: this is the call that changes the record. Ask
    // IsInteractionCntMax and IsInteractionInWaitTime before it, with the same tick, so that they
    // judge the state before this interaction.
    void CountInteraction(int32_t interType, int64_t curServerTick);
    // What the data don't know can't be done.
    bool IsInteractionCntMax(int32_t interType, int64_t curServerTick) const;
    bool IsInteractionInWaitTime(int32_t interType, int64_t curServerTick) const;
    bool IsOpen() const;

    static const RecordType Type;
};

struct RozoSupportRewardHistorySchema {
    int32_t resType = 0;
    int32_t itemType = 0;
    int32_t count = 0;

    static const RecordType Type;
};

// The change in closeness is given as a range of two numbers with a chance, and an interaction
// holds a list of these.
struct InnInteractionClosenessChanceData {
    int32_t chance = 0;
    Ptr<Tuple2> deltaRange;

    static const RecordType Type;
};

}  // namespace game
