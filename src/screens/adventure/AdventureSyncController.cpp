/*
 * Decides when changes of the story go to the server. Changes only reserve a sync; DoSync sends it
 * once no more blocks are open than the caller allows and no entity flag events are waiting.
 * Whoever needs several steps to arrive together opens a block through OnAccessSyncBlock and
 * closes it with a matching description. The controller also remembers which quests had their
 * completion event raised since the last sync, so that it isn't raised twice and its mark is sent
 * along.
 */
#include "screens/adventure/AdventureSyncController.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/team/Session.h"
#include "data/AdventureSyncContext.h"
#include "data/TeamRecords.h"
#include "engine/app/Application.h"
#include "engine/base/LetterCase.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/adventure/SpecialQuestRewards.h"
#include "server/AskServer.h"
#include "server/requests/AdventureRequests.h"

namespace game {

MEMBERS(AdventureSyncController)

static PerWorld<Ref<AdventureSyncController>> instance;

// A controller whose object is being destroyed counts as none, so callers must be ready for null.
AdventureSyncController* AdventureSyncController::Instance() {
    AdventureSyncController* found = instance.Get();
    return found && !found->IsDying() ? found : nullptr;
}
// An earlier controller goes first, so a second sign-in doesn't leave two. The main system is kept
// as a plain pointer and must outlive the controller.
void AdventureSyncController::CreateController(AdventureMainSystem& mainSystem) {
    DestroyController();
    World& world = Application::Instance()->GetWorld();
    GameObject& object = world.Create("~AdventureSyncController");
    world.Keep(object);
    auto& controller = object.Add<AdventureSyncController>();
    controller.mainSystem = &mainSystem;
    instance = &controller;
}
void AdventureSyncController::DestroyController() {
    if (AdventureSyncController* controller = Instance()) controller->Object().Destroy();
    instance = nullptr;
}

// ---- sending ----

void AdventureSyncController::SyncImmediately(int32_t looseSyncBlockCountCheck) {
    // DoSync refuses while flag events are reserved, so they are raised first. If a block or a new
    // flag event still stops it, the reservation stays and a later DoSync can send it.
    mainSystem->EntityManager().PropagateReservedEntityFlagEvents();
    _isSyncReserved = true;
    DoSync(looseSyncBlockCountCheck);
}

AdventureSyncController::SyncReport AdventureSyncController::DoSync(int32_t looseSyncBlockCountCheck) {
    if (!_isSyncReserved) return SyncReport::NotRequired;
    // The caller says how many open blocks are its own. With 1 allowed, one open block lets the
    // sync through and two hold it back; `_isSyncReserved` stays set in that case.
    if (RunningSyncBlockCount() > looseSyncBlockCountCheck) return SyncReport::InSyncBlock;
    if (!mainSystem->EntityManager().GetReservedEntityFlagEvents().empty()) return SyncReport::PendingEntityFlagEvents;
    // Cleared before the work below, so that a sync reserved during it isn't lost but counts for
    // the next call.
    _isSyncReserved = false;
    // Emptying the list also lets EmitPropagateQuestEvent accept these quests again. An id without
    // a quest is passed over.
    for (const int32_t questId : std::exchange(_pendingSyncOnCompleteQuests, {}))  // the mark travels with what it marks
        if (const Quest* quest = mainSystem->QuestManager().GetQuestById(questId)) quest->Group().FinishedOnCompleteQuestEvent(*quest);

    const Ptr<AdventureSyncContext> context = mainSystem->Sync(*Team().adventure);
    // There was nothing to send. The reservation is used up all the same.
    if (!context) return SyncReport::SuccessWithNoPayload;
    AskServer<GameRequest::SyncAdventure>({context}, [] {});
    // Works from the context that was sent and isn't tied to the answer, whose callback is empty.
    SpecialQuestRewards::CheckSpecialQuestCompletion(context);
    return SyncReport::SuccessWithRequest;
}

// ---- blocks ----

Event<>& AdventureSyncController::SyncBlockEntered() {
    // One event for the whole program and not for each controller, so listeners stay when the
    // controller is created anew.
    static Event<> event;
    return event;
}

void AdventureSyncController::OnAccessSyncBlock(bool entering, SyncBlockInfo info) {
    std::vector<SyncBlockInfo>& open = _runningSyncBlockInfos;
    if (entering) {
        open.push_back(std::move(info));
        SyncBlockEntered()();
        // Set after the listeners have run, so that a sync they cause can't use up the reservation
        // of this block.
        _isSyncReserved = true;
        return;
    }
    const auto isSame = [&](const SyncBlockInfo& other) {
        return other.type == info.type && other.custom == info.custom && other.entity == info.entity && other.behavior == info.behavior;
    };
    // The block with the same action is preferred. Failing that, the one opened last that agrees
    // in everything else is closed, so a block can be left with another action than it was entered
    // with: of two with actions x and y, leaving with z closes y. If nothing agrees, nothing is
    // closed.
    auto found = std::ranges::find_if(open, [&](const SyncBlockInfo& other) { return isSame(other) && other.action == info.action; });
    if (found == open.end()) {
        const auto last = std::ranges::find_if(open.rbegin(), open.rend(), isSame);
        if (last != open.rend()) found = std::prev(last.base());
    }
    if (found != open.end()) open.erase(found);
}

int32_t AdventureSyncController::CountRunningSyncBlockCount(SyncBlockInfo::Type typeFilter) const {
    // The filter is a bit mask, so one call can count several types together.
    return int32_t(std::ranges::count_if(_runningSyncBlockInfos, [&](const SyncBlockInfo& info) { return (info.type & typeFilter) != 0; }));
}

// Ignores case and returns the first match in the order of opening. The pointer leads into the
// list of open blocks, so it holds only until a block is entered or left.
const AdventureSyncController::SyncBlockInfo* AdventureSyncController::GetCustomSyncBlockInfoWithString(std::string_view text,
                                                                                                        StringMatchType matchType) const {
    const std::string wanted = Lower(text);
    for (const SyncBlockInfo& info : _runningSyncBlockInfos) {
        if (info.type != SyncBlockInfo::Custom || info.custom.IsNull()) continue;
        const std::string name = Lower(info.custom);
        switch (matchType) {
            case StringMatchType::Equals:
                if (name == wanted) return &info;
                break;
            case StringMatchType::StartsWith:
                if (name.starts_with(wanted)) return &info;
                break;
            case StringMatchType::EndsWith:
                if (name.ends_with(wanted)) return &info;
                break;
            case StringMatchType::Contains:
                if (name.find(wanted) != std::string::npos) return &info;
                break;
        }
    }
    return nullptr;
}

std::string AdventureSyncController::SyncBlockInfo::Describe() const {
    // Past this line the entity and the behavior are read without a test, so a block of type
    // Entity must have both. The action may be missing and then shows as "?".
    if (type != Entity) return "Custom:" + custom;
    const char* name = action ? EnumNames(&action->type)->NameOf(int32_t(action->type)) : "?";
    return "Entity:" + entity->name + "." + behavior->name + "(" + (name ? name : "?") + ")";
}

// ---- completed quests ----

bool AdventureSyncController::EmitPropagateQuestEvent(int32_t questId, AdventureEventType eventType) {
    if (eventType != AdventureEventType::OnCompleteQuest) return true;
    // For a quest with id 12 the first call says true and a second one false, until DoSync has
    // emptied the list. Other event types aren't tracked and pass.
    if (IsPendingSyncOnCompleteQuest(questId)) return false;
    _pendingSyncOnCompleteQuests.push_back(questId);
    _isSyncReserved = true;
    return true;
}
bool AdventureSyncController::IsPendingSyncOnCompleteQuest(int32_t questId) const {
    return std::ranges::find(_pendingSyncOnCompleteQuests, questId) != _pendingSyncOnCompleteQuests.end();
}

}  // namespace game
