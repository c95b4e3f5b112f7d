/*
 * Turns story data (conditions, events, shapes, quests) into file values and back, and registers
 * the enums and records by name. Each Transfer passes its members to an AdventureFile, and the
 * same calls serve for reading and writing. Where a record has variants, the type goes first and
 * decides which other members follow: KindOf sorts the condition types for this, and
 * AdventureEventTypeExtension does so for events. Lists of conditions are flat, with entries that
 * open and close blocks, so two helpers find a block's end and limit the nesting.
 */
#include "account/adventure/QuestData.h"

#include "account/adventure/AdventureFile.h"
#include "account/adventure/EntityData.h"
#include "engine/base/Log.h"
#include "engine/record/Record.h"

namespace game {

// These lists are written by hand beside the header, so a new enumerator or member has to be
// entered here too. They stand apart from the Transfer methods below: a RECORD names members of
// all variants, while Transfer passes on just those that the type uses. HOLDS ties a plain number
// to an enum such as QuestName.
RECORD_ENUM(QuestStateType, Locked, Ready, InProgress, WaitComplete, Completed)
RECORD_ENUM(QuestStepStateType, Ready, InProgress, Done)
RECORD_ENUM(QuestObjectiveStateType, InProgress, Done)
RECORD_ENUM(AdventureConditionData_Type, Always, Never, All, Any, BlockEnterAll, BlockEnterAny, BlockLeave, EntityLocalFlag, EntityFlag,
            QuestRange, QuestState, FromQuestLocked, FromQuestReady, FromQuestInProgress, FromQuestWaitComplete, FromQuestCompleted,
            FromQuestStepInReady, FromQuestStepInProgress, FromQuestStepDone, BeforeQuestReady, BeforeQuestInProgress,
            BeforeQuestWaitComplete, BeforeQuestCompleted, BeforeQuestStepInProgress, BeforeQuestStepDone, UntilQuestReady,
            UntilQuestInProgress, UntilQuestWaitComplete, UntilQuestCompleted, UntilQuestStepInProgress, UntilQuestStepDone, IfQuestLocked,
            IfQuestReady, IfQuestInProgress, IfQuestWaitComplete, IfQuestCompleted, IfQuestStepReady, IfQuestStepInProgress,
            IfQuestStepDone, HasAllEntityFlag, HasAnyEntityFlag, HasAllEntityLocalFlag, HasAnyEntityLocalFlag, TeamLevelIsEq, TeamLevelIsLt,
            TeamLevelIsGt, RelatedSpecialQuestOpen, RaidState, RaidEverCleared)
RECORD_ENUM(AdventureEventType, None, OnEnterEntitySensor, OnLeaveEntitySensor, OnClickActionButton, OnCreateEntityObject,
            OnDestroyEntityObject, OnBeginGathering, OnEndGathering, OnSetEntityFlag, OnUnsetEntityFlag, OnSetEntityLocalFlag,
            OnUnsetEntityLocalFlag, OnEntityTimer, OnAcceptQuest, OnCompleteQuest, OnDoneQuestStep, OnFinishQuestObjectiveTarget,
            OnRaidOpened, OnRaidClosed)
RECORD_ENUM(AdventureShapeData_Type, None, Auto, Circle, Box)
RECORD_ENUM(QuestObjectiveTargetData_Type, DynamicEntity, StaticEntity)
RECORD_ENUM(QuestObjectiveData_Type, None, Speech, Gathering, Battle, Search, Delivery)
RECORD_ENUM(QuestGroupData_Type, MainQuest, SubQuest, ArealQuest, SpecialQuest)

RECORD(AdventureConditionData, type, invert, HOLDS(refQuestId, QuestName), refQuestStepId, questState, questStateAsFlag,
       HOLDS(refQuestId2, QuestName), questState2, HOLDS(refEntityId, EntityName), HOLDS(entityFlag, AnyEntityFlag), raidType,
       raidStateAsFlag, teamLevel)
RECORD(AdventureEventData, type, HOLDS(refEntityId, EntityName), HOLDS(entityFlag, AnyEntityFlag), HOLDS(refQuestId, QuestName), stepId,
       objectiveId, timerId, raidType)
RECORD(AdventureShapeData, type, posX, posZ, sizeX, sizeZ, rot)
RECORD(QuestObjectiveTargetData, type, HOLDS(refEntityId, EntityName), areaId, x, z, rot, rewardAchievementId)
RECORD(QuestObjectiveData, id, code, type, targets, activeTargetCount)
RECORD(QuestStepData, id, objectives)
RECORD(QuestData, questId, name, requirements, steps, rewardAchievementId, ignoreQuestAutoPathFind, ignoreQuestAlertStateFlag,
       hideInQuestBookStateFlag, hideObjectiveTargetHeadMark, HOLDS(hideHeadMarks, HeadMarkFlag))
RECORD(QuestGroupData, groupId, name, type, subType, quests)
RECORD(AreaData, areaId, startX, startZ)

// ---- conditions ----

ConditionKind KindOf(AdventureConditionData_Type type) {
    using enum AdventureConditionData_Type;
    // Types that need the same operands share a kind, whatever they ask about them. A type put
    // under the wrong kind would make Transfer move the wrong members, and on reading, the values
    // after it would be taken from the wrong place.
    switch (type) {
        case Always:
        case Never:
        case All:
        case Any:
        case BlockEnterAll:
        case BlockEnterAny:
        case BlockLeave:
        case RelatedSpecialQuestOpen:
            return ConditionKind::Plain;
        case EntityLocalFlag:
        case EntityFlag:
        case HasAllEntityFlag:
        case HasAnyEntityFlag:
        case HasAllEntityLocalFlag:
        case HasAnyEntityLocalFlag:
            return ConditionKind::EntityFlag;
        case QuestRange:
            return ConditionKind::QuestRange;
        case QuestState:
            return ConditionKind::QuestState;
        case FromQuestLocked:
        case FromQuestReady:
        case FromQuestInProgress:
        case FromQuestWaitComplete:
        case FromQuestCompleted:
        case BeforeQuestReady:
        case BeforeQuestInProgress:
        case BeforeQuestWaitComplete:
        case BeforeQuestCompleted:
        case UntilQuestReady:
        case UntilQuestInProgress:
        case UntilQuestWaitComplete:
        case UntilQuestCompleted:
        case IfQuestLocked:
        case IfQuestReady:
        case IfQuestInProgress:
        case IfQuestWaitComplete:
        case IfQuestCompleted:
            return ConditionKind::Quest;
        // A step is looked up within its quest, so these need two numbers where the group above
        // needs one.
        case FromQuestStepInReady:
        case FromQuestStepInProgress:
        case FromQuestStepDone:
        case BeforeQuestStepInProgress:
        case BeforeQuestStepDone:
        case UntilQuestStepInProgress:
        case UntilQuestStepDone:
        case IfQuestStepReady:
        case IfQuestStepInProgress:
        case IfQuestStepDone:
            return ConditionKind::QuestStep;
        case TeamLevelIsEq:
        case TeamLevelIsLt:
        case TeamLevelIsGt:
            return ConditionKind::TeamLevel;
        case RaidState:
            return ConditionKind::RaidState;
        case RaidEverCleared:
            return ConditionKind::Raid;
    }
    // Reached when the number is none of the enumerators, which can happen because an enum over
    // int32_t can hold any int32_t. There is no default case, so compilers can still warn about an
    // enumerator left out.
    return ConditionKind::Unknown;
}

// Members that don't belong to the type are not transferred. On reading they keep the value they
// had, and on writing whatever they hold is left out.
void AdventureConditionData::Transfer(AdventureFile& file) {
    // The type must go first: on reading, KindOf can only choose the operands once it is filled
    // in.
    file(type, invert);
    switch (KindOf(type)) {
        case ConditionKind::Plain:
            // The two old types only cause a warning. They carry no operands, so the entry is
            // complete and the transfer goes on.
            if (type == AdventureConditionData_Type::All || type == AdventureConditionData_Type::Any)
                LogWarning(std::string("Trying to ") + (file.IsReading() ? "read" : "write") +
                           " deprecated legaty condition type: " + EnumNames(&type)->NameOf(int32_t(type)));
            return;
        case ConditionKind::EntityFlag:
            return file(refEntityId, entityFlag);
        case ConditionKind::QuestRange:
            return file(refQuestId, questState, refQuestId2, questState2);
        case ConditionKind::QuestState:
            // A mask rather than one state: 6 = 2 + 4 has bits 1 and 2 set, for Ready and
            // InProgress.
            return file(refQuestId, questStateAsFlag);
        case ConditionKind::Quest:
            return file(refQuestId);
        case ConditionKind::QuestStep:
            return file(refQuestId, refQuestStepId);
        case ConditionKind::TeamLevel:
            return file(teamLevel);
        case ConditionKind::RaidState:
            return file(raidType, raidStateAsFlag);
        case ConditionKind::Raid:
            return file(raidType);
        case ConditionKind::Unknown:
            AdventureFile::Unknown("condition", int32_t(type));
    }
}

// Counts openers up and leaves down, starting with the opener at `pos`, which takes the depth to
// 1. For EnterAll, Always, EnterAny, Never, Leave, Leave and pos 0, the depth is 2 at entry 2, the
// leave at 4 brings it back to 1, and the one at 5 is returned. `pos` has to be the opener itself:
// from pos 1 the same list would give 4, the end of the inner block.
size_t AdventureConditionData::IndexOfConditionBlockLeave(const List<AdventureConditionData>& conditions, size_t pos, size_t end) {
    int depth = 0;
    for (size_t i = pos; i < end; ++i) {
        const AdventureConditionData_Type type = conditions[i].type;
        if (type == AdventureConditionData_Type::BlockEnterAll || type == AdventureConditionData_Type::BlockEnterAny) ++depth;
        else if (type == AdventureConditionData_Type::BlockLeave && depth-- == 1) return i;
    }
    // A block that is never closed reaches to the end of the searched range, so callers must not
    // take the result for the index of an entry without comparing it with `end`.
    return end;
}

// Only depth counts, not the number of blocks: a hundred blocks side by side never get past 1. 32
// open at once are accepted and the 33rd throws. Blocks left open are no error here, but they go
// on counting to the end of the list.
void AdventureConditionData::Check(const List<AdventureConditionData>& conditions) {
    int depth = 0;
    for (const AdventureConditionData& condition : conditions) {
        // A leave without an opener stops at 0. If it went to -1, a list that starts with one
        // could nest 33 blocks and still count only 32.
        if (condition.type == AdventureConditionData_Type::BlockLeave) depth = std::max(0, depth - 1);
        else if (condition.type != AdventureConditionData_Type::BlockEnterAll &&
                 condition.type != AdventureConditionData_Type::BlockEnterAny)
            continue;
        else if (++depth > MaxBlockDepth) throw AdventureFile::Error("blocks of conditions lie too deep in each other");
    }
}

// ---- events and shapes ----

uint32_t AdventureEventTypeExtension::BitOf(AdventureEventType type) {
    using enum AdventureEventType;
    // The event numbers are far too large and scattered to serve as bit positions, so each event
    // gets one by hand, 0 to 17 of the 32 there are. No two may share a bit. An event without a
    // case here also fails IsValid.
    switch (type) {
        case OnEnterEntitySensor:
            return 1 << 0;
        case OnLeaveEntitySensor:
            return 1 << 1;
        case OnClickActionButton:
            return 1 << 2;
        case OnCreateEntityObject:
            return 1 << 3;
        case OnDestroyEntityObject:
            return 1 << 4;
        case OnBeginGathering:
            return 1 << 5;
        case OnEndGathering:
            return 1 << 6;
        case OnSetEntityFlag:
            return 1 << 7;
        case OnUnsetEntityFlag:
            return 1 << 8;
        case OnSetEntityLocalFlag:
            return 1 << 9;
        case OnUnsetEntityLocalFlag:
            return 1 << 10;
        case OnEntityTimer:
            return 1 << 11;
        case OnAcceptQuest:
            return 1 << 12;
        case OnCompleteQuest:
            return 1 << 13;
        case OnDoneQuestStep:
            return 1 << 14;
        case OnFinishQuestObjectiveTarget:
            return 1 << 15;
        case OnRaidOpened:
            return 1 << 16;
        case OnRaidClosed:
            return 1 << 17;
        case None:
            break;
    }
    // None and unknown numbers both end up here, which is why IsValid has to ask for None
    // separately.
    return 0;
}
bool AdventureEventTypeExtension::IsValid(AdventureEventType type) { return type == AdventureEventType::None || BitOf(type) != 0; }

void AdventureEventData::Transfer(AdventureFile& file) {
    using Kinds = AdventureEventTypeExtension;
    file(type);
    // The ranges tested below are wider than the events in them, so they can't tell a wrong
    // number. 10003 would pass as an entity event, yet BitOf gives 0 for it and it is reported
    // here.
    if (!Kinds::IsValid(type)) AdventureFile::Unknown("event", int32_t(type));
    // The ranges don't overlap, so at most one branch runs. None matches no branch and consists of
    // its type alone.
    if (Kinds::IsEntityEvent(type)) file(refEntityId);
    else if (Kinds::IsEntityFlagEvent(type)) file(refEntityId, entityFlag);
    else if (Kinds::IsEntityTimerEvent(type)) file(timerId);
    else if (Kinds::IsQuestEvent(type)) file(refQuestId);
    else if (Kinds::IsQuestStepEvent(type)) file(refQuestId, stepId);
    else if (Kinds::IsQuestObjectiveEvent(type)) file(refQuestId, stepId, objectiveId);
    else if (Kinds::IsRaidEvent(type)) file(raidType);
}

// Each shape carries only the measures it uses. A circle has three numbers after its type, a box
// five, and a sizeZ set on a circle is not written.
void AdventureShapeData::Transfer(AdventureFile& file) {
    file(type);
    switch (type) {
        case AdventureShapeData_Type::None:
            return;
        case AdventureShapeData_Type::Auto:
            return file(posX, posZ);
        case AdventureShapeData_Type::Circle:
            return file(posX, posZ, sizeX);
        case AdventureShapeData_Type::Box:
            return file(posX, posZ, sizeX, sizeZ, rot);
    }
    // Every known shape has returned by now, so only an unknown number gets this far.
    AdventureFile::Unknown("shape", int32_t(type));
}

// ---- quests ----

void QuestObjectiveTargetData::Transfer(AdventureFile& file) {
    // A static target has no place of its own in the data, so only a dynamic one is followed by
    // area, position and rotation. The reward comes last for both: third value for a static
    // target, seventh for a dynamic one.
    file(type, refEntityId);
    if (type == QuestObjectiveTargetData_Type::DynamicEntity) file(areaId, x, z, rot);
    else if (type != QuestObjectiveTargetData_Type::StaticEntity) AdventureFile::Unknown("objective target", int32_t(type));
    file(rewardAchievementId);
}
// From here on the members are the same for every entry, so no type has to be looked at. The
// values go without names, so their order is the layout: reading and writing stay in step because
// both run this one line, but swapping members changes what existing data means.
void QuestObjectiveData::Transfer(AdventureFile& file) { file(id, code, type, targets, activeTargetCount); }
void QuestStepData::Transfer(AdventureFile& file) { file(id, objectives); }
// `requirements` holds conditions and `steps` holds objectives with their targets, so one quest
// takes its whole tree along through the Transfer methods above.
void QuestData::Transfer(AdventureFile& file) {
    file(questId, name, requirements, steps, rewardAchievementId, ignoreQuestAutoPathFind, ignoreQuestAlertStateFlag,
         hideInQuestBookStateFlag, hideObjectiveTargetHeadMark, hideHeadMarks);
}
void QuestGroupData::Transfer(AdventureFile& file) { file(groupId, name, type, subType, quests); }
void AreaData::Transfer(AdventureFile& file) { file(areaId, startX, startZ); }

}  // namespace game
