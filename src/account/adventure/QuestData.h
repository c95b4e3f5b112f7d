#pragma once

#include "core/RecordBasics.h"

namespace engine {
struct EnumType;
}

namespace game {

class AdventureFile;

// ---- what everything in the story depends on ----

enum class QuestStateType : int32_t { Locked, Ready, InProgress, WaitComplete, Completed };
const EnumType* EnumNames(const QuestStateType*);
enum class QuestStepStateType : int32_t { Ready, InProgress, Done };
const EnumType* EnumNames(const QuestStepStateType*);
enum class QuestObjectiveStateType : int32_t { InProgress, Done };
const EnumType* EnumNames(const QuestObjectiveStateType*);

enum class AdventureConditionData_Type : int32_t {
    Always,
    Never,
    All = 101,  // these two are from before blocks: read, but never true or false
    Any,
    BlockEnterAll = 201,
    BlockEnterAny,
    BlockLeave,
    EntityLocalFlag = 1000,
    EntityFlag,
    QuestRange,
    QuestState,
    FromQuestLocked = 11001,
    FromQuestReady,
    FromQuestInProgress,
    FromQuestWaitComplete,
    FromQuestCompleted,
    FromQuestStepInReady = 11101,
    FromQuestStepInProgress,
    FromQuestStepDone,
    BeforeQuestReady = 13002,
    BeforeQuestInProgress,
    BeforeQuestWaitComplete,
    BeforeQuestCompleted,
    BeforeQuestStepInProgress = 13102,
    BeforeQuestStepDone,
    UntilQuestReady = 14002,
    UntilQuestInProgress,
    UntilQuestWaitComplete,
    UntilQuestCompleted,
    UntilQuestStepInProgress = 14102,
    UntilQuestStepDone,
    IfQuestLocked = 15001,
    IfQuestReady,
    IfQuestInProgress,
    IfQuestWaitComplete,
    IfQuestCompleted,
    IfQuestStepReady = 15101,
    IfQuestStepInProgress,
    IfQuestStepDone,
    HasAllEntityFlag = 21001,
    HasAnyEntityFlag,
    HasAllEntityLocalFlag = 21011,
    HasAnyEntityLocalFlag,
    TeamLevelIsEq = 90001,
    TeamLevelIsLt,
    TeamLevelIsGt,
    RelatedSpecialQuestOpen = 90011,
    RaidState = 91001,
    RaidEverCleared
};
const EnumType* EnumNames(const AdventureConditionData_Type*);

/// What a condition asks for, and so which of its members count.
enum class ConditionKind { Plain, Unknown, EntityFlag, QuestRange, QuestState, Quest, QuestStep, TeamLevel, RaidState, Raid };
ConditionKind KindOf(AdventureConditionData_Type type);

/// One condition. Entries of a list hold together; BlockEnterAll, BlockEnterAny and BlockLeave bracket some of them.
struct AdventureConditionData {
    AdventureConditionData_Type type = AdventureConditionData_Type::Always;
    bool invert = false;
    int32_t refQuestId = 0;
    int32_t refQuestStepId = 0;
    QuestStateType questState = QuestStateType::Locked;
    int32_t questStateAsFlag = 0;  // bit n: state n
    int32_t refQuestId2 = 0;
    QuestStateType questState2 = QuestStateType::Locked;
    int32_t refEntityId = 0;  // 0: the entity that has the condition
    int32_t entityFlag = 0;
    int32_t raidType = 0;
    int32_t raidStateAsFlag = 0;
    int32_t teamLevel = 0;

    /// The entry that closes the block opened at `pos`; `end` when none does.
    static size_t IndexOfConditionBlockLeave(const List<AdventureConditionData>& conditions, size_t pos, size_t end);
    /// Refuses blocks that lie deeper in each other than any story needs.
    static void Check(const List<AdventureConditionData>& conditions);
    static constexpr int MaxBlockDepth = 32;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

// ---- what sets the story going ----

enum class AdventureEventType : int32_t {
    None,
    OnEnterEntitySensor = 10001,
    OnLeaveEntitySensor,
    OnClickActionButton = 10011,
    OnCreateEntityObject = 10021,
    OnDestroyEntityObject,
    OnBeginGathering = 10031,
    OnEndGathering,
    OnSetEntityFlag = 11001,
    OnUnsetEntityFlag,
    OnSetEntityLocalFlag = 11011,
    OnUnsetEntityLocalFlag,
    OnEntityTimer = 12001,
    OnAcceptQuest = 20001,
    OnCompleteQuest,
    OnDoneQuestStep = 21001,
    OnFinishQuestObjectiveTarget = 22001,
    OnRaidOpened = 30001,
    OnRaidClosed
};
const EnumType* EnumNames(const AdventureEventType*);

struct AdventureEventTypeExtension {
    static constexpr bool IsEntityEvent(AdventureEventType type) { return Between(type, 10001, 10999); }
    static constexpr bool IsEntityFlagEvent(AdventureEventType type) { return Between(type, 11001, 11999); }
    static constexpr bool IsEntityTimerEvent(AdventureEventType type) { return Between(type, 12001, 12999); }
    static constexpr bool IsQuestEvent(AdventureEventType type) { return Between(type, 20001, 20999); }
    static constexpr bool IsQuestStepEvent(AdventureEventType type) { return Between(type, 21001, 21999); }
    static constexpr bool IsQuestObjectiveEvent(AdventureEventType type) { return Between(type, 22001, 22999); }
    static constexpr bool IsRaidEvent(AdventureEventType type) { return Between(type, 30001, 30999); }
    /// An entity appears on the field or goes from it: such behaviours never wait for others.
    static constexpr bool IsEntityLifetimeEvent(AdventureEventType type) {
        return type == AdventureEventType::OnCreateEntityObject || type == AdventureEventType::OnDestroyEntityObject;
    }
    static bool IsValid(AdventureEventType type);
    /// A bit of its own for each event; 0 for what is none.
    static uint32_t BitOf(AdventureEventType type);

private:
    static constexpr bool Between(AdventureEventType type, int32_t from, int32_t to) {
        return int32_t(type) >= from && int32_t(type) <= to;
    }
};

struct AdventureEventData {
    AdventureEventType type = AdventureEventType::None;
    int32_t refEntityId = 0;  // 0: the entity that has the behaviour
    int32_t entityFlag = 0;
    int32_t refQuestId = 0;
    int32_t stepId = 0;
    int32_t objectiveId = 0;
    int32_t timerId = 0;
    int32_t raidType = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

enum class AdventureShapeData_Type : int32_t { None, Auto, Circle, Box };
const EnumType* EnumNames(const AdventureShapeData_Type*);

/// A part of the ground that an entity fills or watches. A circle's radius is `sizeX`.
struct AdventureShapeData {
    AdventureShapeData_Type type = AdventureShapeData_Type::None;
    float posX = 0;
    float posZ = 0;
    float sizeX = 0;
    float sizeZ = 0;
    float rot = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

// ---- quests ----

enum class QuestObjectiveTargetData_Type : int32_t { DynamicEntity, StaticEntity };
const EnumType* EnumNames(const QuestObjectiveTargetData_Type*);

/// A dynamic target is made from the template entity `refEntityId` and stands where this says.
struct QuestObjectiveTargetData {
    QuestObjectiveTargetData_Type type = QuestObjectiveTargetData_Type::DynamicEntity;
    int32_t refEntityId = 0;
    int32_t areaId = 0;
    float x = 0;
    float z = 0;
    float rot = 0;
    int32_t rewardAchievementId = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

enum class QuestObjectiveData_Type : int32_t { None, Speech, Gathering, Battle, Search, Delivery };
const EnumType* EnumNames(const QuestObjectiveData_Type*);

struct QuestObjectiveData {
    int32_t id = 0;  // stands in the account's progress, with 16 bits
    String code;
    QuestObjectiveData_Type type = QuestObjectiveData_Type::None;
    List<QuestObjectiveTargetData> targets = Empty;
    int32_t activeTargetCount = 0;  // as many of them are drawn by lot

    /// One bit for each in the account's progress.
    static constexpr int MaxActiveTargets = 16;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

struct QuestStepData {
    int32_t id = 0;
    List<QuestObjectiveData> objectives = Empty;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

struct QuestData {
    int32_t questId = 0;
    String name;
    List<AdventureConditionData> requirements = Empty;
    List<QuestStepData> steps = Empty;
    int32_t rewardAchievementId = 0;
    bool ignoreQuestAutoPathFind = false;
    int32_t ignoreQuestAlertStateFlag = 0;
    int32_t hideInQuestBookStateFlag = 0;  // bit n: hidden in state n
    bool hideObjectiveTargetHeadMark = false;
    int32_t hideHeadMarks = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

enum class QuestGroupData_Type : int32_t { MainQuest, SubQuest, ArealQuest, SpecialQuest };
const EnumType* EnumNames(const QuestGroupData_Type*);

/// Quests that follow each other.
struct QuestGroupData {
    int32_t groupId = 0;
    String name;
    QuestGroupData_Type type = QuestGroupData_Type::MainQuest;
    int32_t subType = 0;  // 1: a special quest's group that rewards each quest by itself
    List<QuestData> quests = Empty;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

/// A field, and where the party begins on it.
struct AreaData {
    int32_t areaId = 0;
    float startX = 0;
    float startZ = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

/// A number that authors write as the name of a quest, an entity or a point of the world map. See AdventureNames.
enum class QuestName : int32_t {};
const EnumType* EnumNames(const QuestName*);
enum class EntityName : int32_t {};
const EnumType* EnumNames(const EntityName*);
enum class WorldPointName : int32_t {};
const EnumType* EnumNames(const WorldPointName*);

}  // namespace game
