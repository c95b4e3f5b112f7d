/*
 * Carries out the actions of entity behaviours on the field, on call from the main system.
 * OnBeginEntityBehavior may refuse a behaviour and counts the exclusive ones, OnEntityAction picks
 * a method by the action's type and gives it a shared Answer, and OnEndEntityBehavior takes the
 * count back and tidies up after a behaviour that was stopped. Talks that lead to a question are
 * remembered in memory and in the team's save data, so that they are skipped when the player comes
 * back.
 */
#include "screens/adventure/field/AdventureEntityActionHandler.h"

#include <algorithm>
#include <set>

#include "account/adventure/AdventureCoreUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "engine/app/Application.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureGlobalController.h"
#include "screens/adventure/quests/PerStory.h"
#include "ui/UIScreenFade.h"

namespace game {

MEMBERS(AdventureEntityActionHandler)

namespace {

using EventTypes = AdventureEventTypeExtension;

// Behaviours begun by these three kinds of event are counted when exclusive and can be refused at
// their start. Those begun otherwise pass the start unasked, but OnEntityAction still checks each
// of their actions.
bool IsEntityDriven(const EntityBehaviorData& behavior) {
    const AdventureEventType type = behavior.evt.type;
    return EventTypes::IsEntityEvent(type) || EventTypes::IsEntityFlagEvent(type) || EventTypes::IsEntityTimerEvent(type);
}

/// What only decorates gives way to popups, menus and other screens.
bool MayRunNow(const EntityBehaviorData& behavior) {
    // A behaviour that can't be stopped, that holds an exclusive action or that was set off by one
    // runs whatever is on the screen.
    if (behavior.unstoppable || AdventureCoreUtil::BehaviorContainsExclusiveAction(&behavior) ||
        AdventureContextHelper::IsEventByExclusiveAction(behavior.evt))
        return true;
    const AdventureEventType type = behavior.evt.type;
    return AdventureContextHelper::CanRunLightActions(type == AdventureEventType::OnCreateEntityObject ||
                                                      type == AdventureEventType::OnDestroyEntityObject);
}

/// Where the player was asked at the end of a talk, and may have said no. The last one outlives the program: it may end in the battle.
PerStory<std::set<String>> heard;

/// Also tells when its chapter had last been told before: one that is told again is heard again.
String TalkOf(const EntityActionHandlerContext& context) {
    // The key is entity, place of the behaviour in the entity's list, and last finish time of the
    // quest pack. Entity 12 with its third behaviour and no pack gives "12.2.0". The place is a
    // difference of addresses, so the behaviour must be an element of that very list and not a
    // copy.
    const SpecialQuestManager* stories = SpecialQuestManager::Instance();
    const QuestObjectiveTargetContext* target = context.owner->DynamicContext();
    const auto pack = stories && target ? stories->GetQuestPackSchema(stories->GetStoryQuestPackTypeByQuest(target->quest)) : nullptr;
    const auto place = context.behavior - context.owner->Data().behaviors.data();
    return Format("{0}.{1}.{2}", context.owner->EntityId(), int32_t(place), pack ? pack->lastFinishTime : 0);
}
bool WasHeard(const String& talk) {
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    return heard.Get().contains(talk) || (saved && saved->LastTalk() == talk);
}
void Remember(const String& talk) {
    heard.Get().insert(talk);
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetLastTalk(talk);
}

bool IsAsking(EntityActionType type) {
    return type == EntityActionType::ShowAdventureEntryPopup || type == EntityActionType::ShowQuestAcceptancePopup;
}
/// Whoever comes back to be asked again knows what comes before the question.
bool IsKnown(const EntityActionHandlerContext& context) {
    // The search for a question starts at the current action, so what is said after the last
    // question isn't skipped. With Speech, Speech, ShowQuestAcceptancePopup, Speech, a second
    // visit passes over the first two, asks again, and still speaks the last.
    const auto& actions = context.behavior->actions;
    const EntityActionType type = context.curAction->type;
    return (type == EntityActionType::Speech || type == EntityActionType::Narration) && WasHeard(TalkOf(context)) &&
           std::any_of(actions.begin() + context.curActionIdx, actions.end(), [](const auto& later) { return IsAsking(later.type); });
}

// Null when the behaviour has no action of the sync types; then no sync block is entered or left
// for it.
const EntityActionData* SyncActionOf(const EntityBehaviorData& behavior) {
    const int32_t index = AdventureCoreUtil::EntityActionIndexOfSyncActionTypes(&behavior);
    return index < 0 ? nullptr : &behavior.actions[size_t(index)];
}

}  // namespace

void AdventureEntityActionHandler::CreateHandler(AdventureMainSystem& mainSystem) {
    // A handler from before is taken out of its main system and destroyed first, so that two never
    // stand side by side.
    DestroyHandler();
    World& world = Application::Instance()->GetWorld();
    GameObject& object = world.Create("~AdventureEntityActionHandler");
    world.Keep(object);
    instance = &object.Add<AdventureEntityActionHandler>();
    *_mainSystem = &mainSystem;
    mainSystem.SetEntityActionHandler(instance.Get());
}
void AdventureEntityActionHandler::DestroyHandler() {
    // Without an instance the main system may not have been set yet and must not be followed.
    // Otherwise it lets go of the handler before the object is destroyed, and so keeps no pointer
    // to a dead one.
    if (!instance) return;
    (*_mainSystem)->SetEntityActionHandler(nullptr);
    instance->Object().Destroy();
    instance = nullptr;
}

bool AdventureEntityActionHandler::OnBeginEntityBehavior(Entity& entity, const EntityBehaviorData& behavior) {
    // OnEndEntityBehavior lowers the count under the same two conditions. Change them together, or
    // the count no longer returns to where it was.
    if (IsEntityDriven(behavior)) {
        if (AdventureCoreUtil::BehaviorContainsExclusiveAction(&behavior)) AdventureGlobalController::Instance().IncExclusiveAction();
        else if (!MayRunNow(behavior)) return false;
    }
    // Comes after the refusal above, so a behaviour that is turned away opens no sync block.
    AdventureSyncController* sync = AdventureSyncController::Instance();
    const EntityActionData* action = SyncActionOf(behavior);
    if (sync && action) sync->OnEnterEntitySyncBlock(entity.Data(), behavior, action);
    return true;
}

void AdventureEntityActionHandler::OnEndEntityBehavior(Entity& entity, const EntityBehaviorData& behavior, bool stopped) {
    // Only a stopped behaviour is tidied up after. One that ran to its end leaves fade and camera
    // as its last actions set them.
    if (stopped) Tidy(behavior);
    if (IsEntityDriven(behavior) && AdventureCoreUtil::BehaviorContainsExclusiveAction(&behavior))
        AdventureGlobalController::Instance().DecExclusiveAction();
    AdventureSyncController* sync = AdventureSyncController::Instance();
    const EntityActionData* action = SyncActionOf(behavior);
    if (sync && action) sync->OnLeaveEntitySyncBlock(entity.Data(), behavior, action);
}

// Null stands for a type without a performer. OnEntityAction answers Ok for it at once, so that
// the behaviour moves on to its next action.
AdventureEntityActionHandler::Perform AdventureEntityActionHandler::PerformerOf(EntityActionType type) {
    using enum EntityActionType;
    using H = AdventureEntityActionHandler;
    // Types that share a method reach it with the same context, and its curAction still tells
    // which of them is meant.
    switch (type) {
        case Delay:
            return &H::Wait;
        case BalloonText:
        case BalloonSprite:
            return &H::ShowBalloons;
        case Speech:
            return &H::Speak;
        case Narration:
            return &H::Narrate;
        case SetEntityFlag:
        case UnsetEntityFlag:
        case SetEntityLocalFlag:
        case UnsetEntityLocalFlag:
            return &H::ChangeFlags;
        case LookAtControlActor:
        case ControlGroupLookAtEntity:
        case LookAtEntity:
            return &H::LookAt;
        case ChangeAnimationState:
            return &H::ChangeAnimation;
        case DissolveDisappear:
            return &H::Dissolve;
        case EntityActionType::ShowAdventureEntryPopup:
            return &H::ShowEntryPopup;
        case ShowQuestAcceptancePopup:
            return &H::ShowAcceptancePopup;
        case EntityActionType::ShowCutscene:
            return &H::ShowCutscene;
        case EntityActionType::FadeOut:
            return &H::FadeOut;
        case EntityActionType::FadeIn:
            return &H::FadeIn;
        case EntityActionType::AcceptQuest:
            return &H::AcceptQuest;
        case EntityActionType::CompleteQuest:
            return &H::CompleteQuest;
        case EntityActionType::FinishObjectiveTarget:
            return &H::FinishObjectiveTarget;
        case AddMembers:
        case RemoveMembers:
        case NewMembers:
        case MemberWithSquadMembers:
        case MemberWithRefActor:
        case MemberWithRefActorExceptAreas:
        case HideMembers:
        case ShowMembers:
            return &H::ChangeMembers;
        case EntityActionType::Teleport:
            return &H::Teleport;
        case AcquireCameraTarget:
            return &H::AcquireCamera;
        case ReleaseCameraTarget:
            return &H::ReleaseCamera;
        case EntityActionType::ShakeCamera:
        case ShakeCameraNoWait:
            return &H::ShakeCamera;
        case EntityActionType::SetupCustomCamera:
            return &H::SetupCustomCamera;
        case EntityActionType::ReleaseCustomCamera:
            return &H::ReleaseCustomCamera;
        case SoundEvent0:
        case SoundEvent1:
        case SoundEvent2:
        case SoundEvent3:
        case SoundEvent4:
        case SoundEvent5:
            return &H::FireSound;
        case PlaySound2D:
        case PlaySound2DNoWait:
            return &H::PlaySound;
        default:
            return nullptr;  // nothing to be seen of it here
    }
}

void AdventureEntityActionHandler::OnEntityAction(const Context& context, const IEntityActionHandlerCallback& callback) {
    // Shared, because a performer may hand copies to callbacks that run later. The first answer
    // counts, and when the last copy goes without one, the destructor answers Stop.
    const auto reply = std::make_shared<Answer>(callback);
    // Asked again for each action: a behaviour that began on a free screen stops here if a popup
    // or menu has come up since.
    if (!MayRunNow(*context.behavior)) return reply->Stop();
    if (IsKnown(context)) return reply->Ok();
    // Remembered as the question comes up and not when it is answered, so that a refusal counts as
    // heard, too. On the first visit the talk before it was not yet known and has been shown in
    // full.
    if (IsAsking(context.curAction->type)) Remember(TalkOf(context));
    const Perform perform = PerformerOf(context.curAction->type);
    perform ? (this->*perform)(context, reply) : reply->Ok();
}

// Fade and camera are undone only if this behaviour was the last to change them. What another one
// has done since stays.
void AdventureEntityActionHandler::Tidy(const EntityBehaviorData& behavior) {
    if (_faded == &behavior && _screenFade) _screenFade->FadeIn(nullptr);
    if (_turned == &behavior) GiveCameraBack();
}

// The cover goes whoever put it there. Forgetting who faded or turned also means that a behaviour
// from before, when stopped late, finds nothing of its own to undo on the new field.
void AdventureEntityActionHandler::OnFieldEntered() {
    if (_screenFade) _screenFade->FadeIn(nullptr);
    _faded = _turned = nullptr;
    _customCamActive = _inTeleportCameraWalk = false;
    _acquiredCameraTargetEntityId = 0;
}

}  // namespace game
