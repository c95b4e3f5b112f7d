/*
 * Tells two systems how story entities are laid out: the record macros give names to enums and
 * members, and the Transfer functions pass the members themselves to an AdventureFile. Where a
 * type decides which members count, it is passed before them, since a switch or test on it chooses
 * what follows. The calls carry no names, so position alone tells members apart, and moving or
 * inserting one shifts all that come after. A few helpers classify actions and compare or copy
 * locations.
 */
#include "account/adventure/EntityData.h"

#include <algorithm>
#include <array>

#include "account/adventure/AdventureFile.h"
#include "engine/record/Record.h"

namespace game {

RECORD_ENUM(HeadMarkFlag, MainQuest, SubQuest, Speech, SubQuestTarget, RepeatEntity, ArealQuest, SpecialQuest)
RECORD_ENUM(EntityActionType, None, Delay, BalloonText, BalloonSprite, Speech, Narration, SetEntityFlag, UnsetEntityFlag,
            SetEntityLocalFlag, UnsetEntityLocalFlag, LookAtControlActor, ControlGroupLookAtEntity, LookAtEntity, ChangeAnimationState,
            DissolveDisappear, ShowAdventureEntryPopup, ShowQuestAcceptancePopup, ShowCutscene, FadeOut, FadeIn, AcceptQuest, CompleteQuest,
            FinishObjectiveTarget, AddMembers, RemoveMembers, NewMembers, MemberWithSquadMembers, MemberWithRefActor,
            MemberWithRefActorExceptAreas, HideMembers, ShowMembers, Teleport, AcquireCameraTarget, ReleaseCameraTarget, ShakeCamera,
            ShakeCameraNoWait, SetupCustomCamera, ReleaseCustomCamera, SoundEvent0, SoundEvent1, SoundEvent2, SoundEvent3, SoundEvent4,
            SoundEvent5, PlaySound2D, PlaySound2DNoWait, OpenRaid, EditorFunction)
RECORD_ENUM(EntityActionSpeechTargetData_Type, ByRaceType, ByEntity, ControlActor)
RECORD_ENUM(EntityActionSpeechData_PortraitType, Model, ModelMini, NoPortraitAndModel, Portrait, ModelNoSideKick)
RECORD_ENUM(EntityAppearanceData_Type, Empty, Character, SceneObject, MissionSpot, RaidBoss)
RECORD_ENUM(EntityLocationData_Type, Stationary, Patrol)
RECORD_ENUM(EntityLocationData_Usage, Normal, RepeatQuestEntityLocationHexp, RepeatQuestEntityLocationGold, RepeatQuestEntityLocationItem,
            RepeatQuestEntityLocation)
RECORD_ENUM(EntityAnimationData_Type, Custom, MissionSpot)
RECORD_ENUM(EntityType, None, SpecialQuest)

const EnumType* EnumNames(const AnyEntityFlag*) {
    // Owns the text that the name table points into, so it must not be copied or moved once built:
    // the pointers would still lead to the old strings.
    struct Names {
        std::array<std::string, 64> texts;
        std::array<EnumType::Name, 64> names;
        EnumType type{"EntityFlag", names};
        Names() {
            for (int bit = 0; bit < 32; ++bit) {
                // Bit 0 of the kept flags has a name of its own, so there is no Flag0, but there
                // is a LocalFlag0.
                texts[size_t(bit)] = bit ? "Flag" + std::to_string(bit) : "MainActionDone";
                texts[size_t(bit) + 32] = "LocalFlag" + std::to_string(bit);
            }
            // Takes the pointers only when every text is final. The remainder is worked out before
            // the shift: index 3 gives 1 << 3 = 8 for Flag3, and index 35 gives 35 % 32 = 3, so 8
            // again for LocalFlag3. The number alone doesn't tell the two kinds apart.
            for (size_t i = 0; i < 64; ++i) names[i] = {texts[i].c_str(), int32_t(1u << i % 32)};
        }
    };
    // Built at the first call and kept until the program ends, so the returned pointer stays valid
    // for callers that hold on to it.
    static const Names all;
    return &all.type;
}

// Each record lists its members in full, whatever the type says, while the Transfer functions pass
// only those the type uses. HOLDS pairs a plain number with the kind of name that it stands for.
RECORD(EntityActionSpeechTargetData, type, raceVar, HOLDS(refEntityId, EntityName))
RECORD(EntityActionSpeechData, targets, nameKey, textKey, text, sprName, sprScale, portraitType, animState, facialName, isUnknownSpeaker,
       hideBalloonBg, duration, posX, posY, narrationType)
RECORD(EntityActionData, type, speechDatas, HOLDS(refWorldPointUid, WorldPointName), HOLDS(refEntityId, EntityName),
       HOLDS(refEntityIds, EntityName), HOLDS(entityFlag, AnyEntityFlag), animState, HOLDS(refQuestId, QuestName), cutsceneSceneName,
       cutsceneName, memberRaceVars, time, amount)
RECORD(EntityBehaviorData, name, priority, unstoppable, evt, conditions, actions)
RECORD(EntityAppearanceData, conditions, type, raceVar, sceneObjectName, raidType, prefabName, height, scale, hideAnimEffects, sensor,
       blocker)
RECORD(EntityLocationData, type, usage, conditions, areaId, x, z, rot, y, patrolRange, usePatrolWalkAnim, patrolSpeedFactor, patrolIdleTime,
       lockRot, HOLDS(lookAtSyncEntities, EntityName))
RECORD(EntityAnimationData, type, conditions, animName, animTime, animSpeed, forceLoop)
RECORD(EntityTimerData, timerId, conditions, minDelay, maxDelay)
RECORD(EntityLifetimeData, conditions)
RECORD(EntityData, staticEntityId, name, isTemplate, type, lifetimes, appearances, locations, animations, behaviors, timers)
RECORD(EntityGroupData, groupId, name, entities)

// ---- actions ----

bool EntityActionTypeExtension::IsExclusiveActionType(EntityActionType type) {
    // find gives the end of the list when nothing matches: Speech is listed and gives true, Delay
    // isn't and gives false.
    return std::ranges::find(ExclusiveActionTypes, type) != std::end(ExclusiveActionTypes);
}
bool EntityActionTypeExtension::IsQuestProgressiveType(EntityActionType type) {
    return std::ranges::find(QuestProgressiveActionTypes, type) != std::end(QuestProgressiveActionTypes);
}

void EntityActionSpeechTargetData::Transfer(AdventureFile& file) {
    file(type);
    switch (type) {
        case EntityActionSpeechTargetData_Type::ByRaceType:
            return file(raceVar);
        case EntityActionSpeechTargetData_Type::ByEntity:
            return file(refEntityId);
        case EntityActionSpeechTargetData_Type::ControlActor:
            return;
    }
    // Each known type has returned by now, so this is reached only with a number that has no
    // enumerator. Without a default case, a compiler can warn when a new enumerator is left out of
    // the switch.
    AdventureFile::Unknown("speaker", int32_t(type));
}

void EntityActionSpeechData::Transfer(AdventureFile& file) {
    file(targets, nameKey, textKey);
    // textKey has to be passed before this test, which reads it. With a key, text is not passed at
    // all and keeps the value it had.
    if (textKey.empty()) file(text);
    file(sprName, sprScale, portraitType, animState, facialName, isUnknownSpeaker, hideBalloonBg, duration, posX, posY, narrationType);
}

// Members that the type doesn't use stay as they are. One member can mean different things under
// different types, so whoever reads an action must look at its type first.
void EntityActionData::Transfer(AdventureFile& file) {
    using enum EntityActionType;
    file(type);
    switch (type) {
        case None:
        case LookAtControlActor:
        case FinishObjectiveTarget:
        case MemberWithSquadMembers:
        case MemberWithRefActor:
        case ReleaseCameraTarget:
        case EditorFunction:
            return;
        case Delay:
        case FadeOut:
        case FadeIn:
            return file(time);
        case BalloonText:
        case BalloonSprite:
        case Speech:
        case Narration:
            return file(speechDatas);
        case SetEntityFlag:
        case UnsetEntityFlag:
        case SetEntityLocalFlag:
        case UnsetEntityLocalFlag:
            // The flag is a set of bits here; whether they are kept or local ones follows from the
            // type alone.
            return file(refEntityId, entityFlag);
        case ControlGroupLookAtEntity:
        case LookAtEntity:
        case HideMembers:
        case ShowMembers:
        case Teleport:
        case SoundEvent0:
        case SoundEvent1:
        case SoundEvent2:
        case SoundEvent3:
        case SoundEvent4:
        case SoundEvent5:
        case OpenRaid:
            return file(refEntityId);
        case ChangeAnimationState:
            return file(refEntityIds, memberRaceVars, animState);
        case DissolveDisappear:
            file(refEntityId);
            // Goes through Flag, as entityFlag is a yes or no here and not a set of bits.
            return file.Flag(entityFlag);
        case ShowAdventureEntryPopup:
            return file(refWorldPointUid, refQuestId);
        case ShowQuestAcceptancePopup:
        case AcceptQuest:
        case CompleteQuest:
            return file(refQuestId);
        case ShowCutscene:
            return file(cutsceneSceneName, cutsceneName);
        case AddMembers:
        case NewMembers:
            file(memberRaceVars);
            // Neither number is what its name says: refEntityId names no entity here, and both are
            // passed as yes or no.
            file.Flag(refEntityId);
            return file.Flag(entityFlag);
        case RemoveMembers:
            file(memberRaceVars);
            return file.Flag(refEntityId);
        case MemberWithRefActorExceptAreas:
            return file(refEntityIds);
        case AcquireCameraTarget:
            return file(refEntityId, amount, time);
        case ShakeCamera:
        case ShakeCameraNoWait:
            return file(amount, animState, time);
        case SetupCustomCamera:
            return file(cutsceneSceneName, cutsceneName, amount, time, refEntityId, entityFlag);
        case ReleaseCustomCamera:
            return file(time, refEntityId, entityFlag);
        case PlaySound2D:
        case PlaySound2DNoWait:
            return file(cutsceneName, amount);
    }
    AdventureFile::Unknown("action", int32_t(type));
}

void EntityBehaviorData::Transfer(AdventureFile& file) { file(name, priority, unstoppable, evt, conditions, actions); }

// ---- entities ----

void EntityAppearanceData::Transfer(AdventureFile& file) {
    file(conditions, type);
    switch (type) {
        case EntityAppearanceData_Type::Character:
            file(raceVar, hideAnimEffects);
            break;
        case EntityAppearanceData_Type::SceneObject:
            file(sceneObjectName);
            break;
        case EntityAppearanceData_Type::RaidBoss:
            file(raidType);
            break;
        // These add nothing of their own but must still reach the shared members after the switch,
        // so the cases break rather than return.
        case EntityAppearanceData_Type::Empty:
        case EntityAppearanceData_Type::MissionSpot:
            break;
        default:
            AdventureFile::Unknown("appearance", int32_t(type));
    }
    file(prefabName, height, scale, sensor, blocker);
}

void EntityLocationData::Transfer(AdventureFile& file) {
    file(type, usage, conditions, areaId, x, z, rot, y);
    // A stationary location passes none of the four patrol members, so they keep their values,
    // which are 0 and false in a fresh object.
    if (type == EntityLocationData_Type::Patrol) file(patrolRange, usePatrolWalkAnim, patrolSpeedFactor, patrolIdleTime);
    else if (type != EntityLocationData_Type::Stationary) AdventureFile::Unknown("location", int32_t(type));
    file(lockRot, lookAtSyncEntities);
}
bool EntityLocationData::GeographicEquals(const EntityLocationData& a, const EntityLocationData& b) {
    const auto place = [](const EntityLocationData& l) {
        // Compares exactly, without tolerance, so an x of 1.0 and one of 1.001 are different
        // places. The tuple only refers to the members and copies nothing.
        return std::tie(l.type, l.usage, l.areaId, l.x, l.z, l.rot, l.patrolRange, l.usePatrolWalkAnim, l.patrolSpeedFactor,
                        l.patrolIdleTime, l.lockRot);
    };
    return place(a) == place(b);
}
// Works on a copy, so the location in the data stays as it was; type, usage, patrol members,
// lockRot and lookAtSyncEntities carry over.
Ptr<EntityLocationData> EntityLocationData::CloneForObjectiveTargetData(const QuestObjectiveTargetData& target) const {
    const auto location = std::make_shared<EntityLocationData>(*this);
    location->areaId = target.areaId;
    location->x = target.x;
    location->z = target.z;
    location->rot = target.rot;
    // Height and conditions don't carry over: the copy gets height 0 and a single default
    // condition in place of the original's list.
    location->y = 0;
    location->conditions = {AdventureConditionData()};
    return location;
}

void EntityAnimationData::Transfer(AdventureFile& file) {
    file(type, conditions);
    // MissionSpot is a known type without members of its own; only a number that is neither ends
    // in Unknown.
    if (type == EntityAnimationData_Type::Custom) file(animName, animTime, animSpeed, forceLoop);
    else if (type != EntityAnimationData_Type::MissionSpot) AdventureFile::Unknown("animation", int32_t(type));
}
void EntityTimerData::Transfer(AdventureFile& file) { file(timerId, conditions, minDelay, maxDelay); }
void EntityLifetimeData::Transfer(AdventureFile& file) { file(conditions); }
void EntityData::Transfer(AdventureFile& file) {
    // Templates pass the same members as the rest; isTemplate changes nothing in the layout.
    file(staticEntityId, name, isTemplate, type, lifetimes, appearances, locations, animations, behaviors, timers);
}
void EntityGroupData::Transfer(AdventureFile& file) { file(groupId, name, entities); }

}  // namespace game
