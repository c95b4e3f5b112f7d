/*
 * Describes the story's entities as plain data. A group holds entities; an entity holds lists of
 * lifetimes, appearances, locations, animations, behaviours and timers; a behaviour holds actions,
 * and some actions hold speech lines with their speakers. Entity keeps a reference to its data and
 * bare pointers to behaviours in it, so the data must outlive the entities and its lists must stay
 * in place meanwhile. In several structs a type decides which other members count, and Transfer
 * follows it.
 */
#pragma once

#include <span>

#include "account/adventure/QuestData.h"

namespace game {

/// An entity has 32 flags that the account keeps (MainActionDone, Flag1 to Flag31) and 32 that last as long as the field (LocalFlag0 to
/// LocalFlag31). Authors write them by name; what is done to them says which kind it is.
enum class AnyEntityFlag : int32_t {};
const EnumType* EnumNames(const AnyEntityFlag*);

// Each is a bit of its own, so marks combine in one number: MainQuest with Speech is 1 + 4 = 5.
enum class HeadMarkFlag : int32_t {
    MainQuest = 1,
    SubQuest = 2,
    Speech = 4,
    SubQuestTarget = 8,
    RepeatEntity = 16,
    ArealQuest = 32,
    SpecialQuest = 64
};
const EnumType* EnumNames(const HeadMarkFlag*);

// ---- what an entity does ----

enum class EntityActionType : int32_t {
    None,
    Delay = 50,
    // An enumerator without a number is one more than that before it, so BalloonSprite is 101 and
    // Narration 103. Inserting one inside a run shifts the numbers of those after it.
    BalloonText = 100,
    BalloonSprite,
    Speech,
    Narration,
    SetEntityFlag = 200,
    UnsetEntityFlag,
    SetEntityLocalFlag,
    UnsetEntityLocalFlag,
    LookAtControlActor = 210,
    ControlGroupLookAtEntity,
    LookAtEntity,
    ChangeAnimationState = 220,
    DissolveDisappear = 230,
    ShowAdventureEntryPopup = 300,
    ShowQuestAcceptancePopup = 305,
    ShowCutscene = 310,
    FadeOut = 350,
    FadeIn,
    AcceptQuest = 400,
    CompleteQuest,
    FinishObjectiveTarget,
    AddMembers = 410,
    RemoveMembers,
    NewMembers,
    MemberWithSquadMembers,
    MemberWithRefActor,
    MemberWithRefActorExceptAreas,
    HideMembers = 420,
    ShowMembers,
    Teleport = 500,
    AcquireCameraTarget = 510,
    ReleaseCameraTarget,
    ShakeCamera,
    ShakeCameraNoWait,
    SetupCustomCamera,
    ReleaseCustomCamera,
    SoundEvent0 = 520,
    SoundEvent1,
    SoundEvent2,
    SoundEvent3,
    SoundEvent4,
    SoundEvent5,
    PlaySound2D = 528,
    PlaySound2DNoWait,
    OpenRaid = 600,
    EditorFunction = 900
};
const EnumType* EnumNames(const EntityActionType*);

// A type in neither list is simply false for both questions, so a new action that the field must
// wait for has to be listed by hand.
struct EntityActionTypeExtension {
    /// While one runs, the field waits for it.
    static constexpr EntityActionType ExclusiveActionTypes[] = {
        EntityActionType::Speech,
        EntityActionType::ShowAdventureEntryPopup,
        EntityActionType::ShowQuestAcceptancePopup,
        EntityActionType::ShowCutscene,
        EntityActionType::FadeOut,
        EntityActionType::FadeIn,
        EntityActionType::AcceptQuest,
        EntityActionType::CompleteQuest,
        EntityActionType::FinishObjectiveTarget,
        EntityActionType::AddMembers,
        EntityActionType::RemoveMembers,
        EntityActionType::NewMembers,
        EntityActionType::MemberWithSquadMembers,
        EntityActionType::MemberWithRefActor,
        EntityActionType::MemberWithRefActorExceptAreas,
        EntityActionType::Teleport,
        EntityActionType::AcquireCameraTarget,
        EntityActionType::ReleaseCameraTarget,
    };
    // All five are in the exclusive list too. FinishObjectiveTarget is the one whose Transfer
    // passes no quest id, so refQuestId says nothing there.
    static constexpr EntityActionType QuestProgressiveActionTypes[] = {
        EntityActionType::FinishObjectiveTarget, EntityActionType::ShowAdventureEntryPopup, EntityActionType::ShowQuestAcceptancePopup,
        EntityActionType::AcceptQuest,           EntityActionType::CompleteQuest,
    };
    static bool IsExclusiveActionType(EntityActionType type);
    static bool IsQuestProgressiveType(EntityActionType type);
};

enum class EntityActionSpeechTargetData_Type : int32_t { ByRaceType, ByEntity, ControlActor };
const EnumType* EnumNames(const EntityActionSpeechTargetData_Type*);

/// Who speaks.
struct EntityActionSpeechTargetData {
    EntityActionSpeechTargetData_Type type = EntityActionSpeechTargetData_Type::ByRaceType;
    int32_t raceVar = 0;
    int32_t refEntityId = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

enum class EntityActionSpeechData_PortraitType : int32_t { Model, ModelMini, NoPortraitAndModel, Portrait, ModelNoSideKick = 10 };
const EnumType* EnumNames(const EntityActionSpeechData_PortraitType*);

/// One line of a speech, balloon or narration. `text` counts only without `textKey`.
struct EntityActionSpeechData {
    List<EntityActionSpeechTargetData> targets = Empty;
    String nameKey;
    String textKey;
    String text;
    String sprName;
    float sprScale = 1;
    EntityActionSpeechData_PortraitType portraitType = EntityActionSpeechData_PortraitType::Model;
    String animState = "nstay1";
    String facialName = Empty;
    bool isUnknownSpeaker = false;
    bool hideBalloonBg = false;
    float duration = 0;
    float posX = 0;
    float posY = 0;
    int32_t narrationType = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

/// One thing done in a behaviour. Its type says which members count; some hold something else than their name says (a yes or no, a time).
struct EntityActionData {
    EntityActionType type = EntityActionType::None;
    // Counts for BalloonText, BalloonSprite, Speech and Narration only.
    List<EntityActionSpeechData> speechDatas = Empty;
    int32_t refWorldPointUid = 0;
    // Look at the type before looking up the entity: for AddMembers, NewMembers and RemoveMembers
    // this is a yes or no.
    int32_t refEntityId = 0;
    List<int32_t> refEntityIds = Empty;
    // Bits for the four flag actions, where 8 is Flag3 with SetEntityFlag and LocalFlag3 with
    // SetEntityLocalFlag; a yes or no for DissolveDisappear, AddMembers and NewMembers.
    int32_t entityFlag = 0;
    String animState;
    int32_t refQuestId = 0;
    String cutsceneSceneName;
    String cutsceneName;
    List<int32_t> memberRaceVars = Empty;
    float time = 0;
    float amount = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

/// When `evt` happens and all conditions hold, the actions run one by one.
struct EntityBehaviorData {
    String name;
    int32_t priority = 0;  // the smaller number goes first
    bool unstoppable = false;
    AdventureEventData evt;
    List<AdventureConditionData> conditions = Empty;
    // Handler contexts and quest relations keep bare pointers to single actions, so this list must
    // not change while entities use it.
    List<EntityActionData> actions = Empty;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

// ---- what an entity is ----

enum class EntityAppearanceData_Type : int32_t { Empty, Character, SceneObject, MissionSpot, RaidBoss };
const EnumType* EnumNames(const EntityAppearanceData_Type*);

struct EntityAppearanceData {
    List<AdventureConditionData> conditions = Empty;
    EntityAppearanceData_Type type = EntityAppearanceData_Type::Empty;
    // Race 12 in costume 3 is 3,000,012. The race must stay below 1,000,000 to be told apart from
    // the costume, and an int32_t holds costumes only up to 2,147.
    int32_t raceVar = 0;  // race + costume x 1,000,000
    String sceneObjectName;
    // Counts for RaidBoss only, as raceVar and hideAnimEffects do for Character and
    // sceneObjectName for SceneObject.
    int32_t raidType = 0;
    String prefabName;
    float height = 0;
    float scale = 0;
    bool hideAnimEffects = false;
    AdventureShapeData sensor;
    AdventureShapeData blocker;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

enum class EntityLocationData_Type : int32_t { Stationary, Patrol };
const EnumType* EnumNames(const EntityLocationData_Type*);
// Gold and Item follow on from 10 as 11 and 12. GeographicEquals compares the usage too, so the
// same spot with two usages isn't equal.
enum class EntityLocationData_Usage : int32_t {
    Normal,
    RepeatQuestEntityLocationHexp = 10,
    RepeatQuestEntityLocationGold,
    RepeatQuestEntityLocationItem,
    RepeatQuestEntityLocation = 20
};
const EnumType* EnumNames(const EntityLocationData_Usage*);

struct EntityLocationData {
    EntityLocationData_Type type = EntityLocationData_Type::Stationary;
    EntityLocationData_Usage usage = EntityLocationData_Usage::Normal;
    List<AdventureConditionData> conditions = Empty;
    int32_t areaId = 0;
    // x and z span the ground and y is the height, which stands apart after rot, also in Transfer.
    float x = 0;
    float z = 0;
    float rot = 0;
    float y = 0;
    // This and the next three are passed only for Patrol, yet GeographicEquals compares them
    // whatever the type.
    float patrolRange = 0;
    bool usePatrolWalkAnim = false;
    float patrolSpeedFactor = 0;
    float patrolIdleTime = 0;
    bool lockRot = false;
    List<int32_t> lookAtSyncEntities = Empty;

    /// Height, conditions and whom it looks at don't count.
    static bool GeographicEquals(const EntityLocationData& a, const EntityLocationData& b);
    /// The same way of standing, where the target says.
    Ptr<EntityLocationData> CloneForObjectiveTargetData(const QuestObjectiveTargetData& target) const;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

enum class EntityAnimationData_Type : int32_t { Custom, MissionSpot };
const EnumType* EnumNames(const EntityAnimationData_Type*);

struct EntityAnimationData {
    EntityAnimationData_Type type = EntityAnimationData_Type::Custom;
    List<AdventureConditionData> conditions = Empty;
    // This and the next three are passed only for Custom; MissionSpot leaves them as they are.
    String animName;
    float animTime = 0;
    float animSpeed = 0;
    bool forceLoop = false;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

struct EntityTimerData {
    int32_t timerId = 0;
    List<AdventureConditionData> conditions = Empty;
    float minDelay = 0;
    float maxDelay = 0;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

// Has conditions and nothing else: that an entry holds is all it can say about whether the entity
// is there.
struct EntityLifetimeData {
    List<AdventureConditionData> conditions = Empty;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

enum class EntityType : int32_t { None, SpecialQuest };
const EnumType* EnumNames(const EntityType*);

/// Anything that stands in the story's world and reacts. In each list, the first entry whose conditions hold applies.
struct EntityData {
    // Mustn't be negative, since Entity takes an id below 0 for a dynamic one. A dynamicId of 0
    // makes the entity use this id.
    int32_t staticEntityId = 0;
    String name;
    bool isTemplate = false;  // a quest's targets are made from it; it never stands anywhere itself
    EntityType type = EntityType::None;
    List<EntityLifetimeData> lifetimes = Empty;
    List<EntityAppearanceData> appearances = Empty;
    List<EntityLocationData> locations = Empty;
    List<EntityAnimationData> animations = Empty;
    // Log labels number a behaviour by its place in this list, so whoever passes one on must pass
    // a pointer to the entry itself and not to a copy.
    List<EntityBehaviorData> behaviors = Empty;
    List<EntityTimerData> timers = Empty;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

struct EntityGroupData {
    int32_t groupId = 0;
    String name;
    List<EntityData> entities = Empty;

    void Transfer(AdventureFile& file);
    static const RecordType Type;
};

struct AdventureCoreExtension {
    // RaidBoss counts as a character though it goes by raidType, so a true here doesn't mean that
    // raceVar is filled.
    static constexpr bool IsCharacterBased(EntityAppearanceData_Type type) {
        return type == EntityAppearanceData_Type::Character || type == EntityAppearanceData_Type::RaidBoss;
    }
};

}  // namespace game
