/*
 * Takes quests from completion to the acceptance of the quests that follow. CompleteQuest changes
 * the quest, has the sync controller send that unless told not to, and puts the quest on the quest
 * manager's reserved list. PropagateReservedOnCompleteQuestEvents later empties that list, raises
 * the events and accepts the next quests of the groups. ProcessWhileAdventure completes a batch
 * with one sync, then claims earned achievements one after another and shows the heroes before it
 * calls back. ReserveMissedOnCompleteQuestEvent fills the same list from the quests' states, for
 * completions whose event was never finished.
 */
#include "screens/adventure/AdventureQuestProcessor.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/StoryAhead.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/base/Log.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/hero/UIActorRewardPopup.h"

namespace game {
namespace {

// `current` starts out pointing here, so callers use it without a null test. The base methods that
// take a `done` go on with it, so a chain of callbacks doesn't stall when no screen has put itself
// in.
AdventureSurroundings nothingAround;

QuestManager& Quests() { return AdventureMainSystem::Instance().QuestManager(); }

void LogCycle(const char* what, const Quest& quest) {
    const AdventureSyncController* controller = AdventureSyncController::Instance();
    if (controller && controller->logSyncCycle)
        LogInfo(std::string("[모험] OnCompleteQuest 이벤트 ") + what + " : " + std::to_string(quest.Data().questId) + " (" +
                quest.Data().name + ")");
}

// The controller is asked first: it notes the quest until the next sync and refuses one already
// noted, so the event isn't raised twice in between. Without a controller the event is raised
// directly.
bool RaiseOnCompleteQuestEvent(Quest& quest) {
    AdventureSyncController* controller = AdventureSyncController::Instance();
    if (controller && !controller->EmitPropagateQuestEvent(quest.Data().questId, AdventureEventType::OnCompleteQuest)) return false;
    return quest.PropagateOnCompleteQuestEvent();
}

/// What the quest, or the last of its targets that is done, has earned and nobody has claimed. 0: nothing.
int32_t EarnedAchievement(Quest& quest, const TeamSchema& team) {
    // An id of 0 means that no achievement is attached. One in `claimedAchievementIds` has been
    // asked for and not answered yet, so it counts as taken although the team doesn't have it.
    const auto isOpen = [&](int32_t id) {
        return id != 0 && !team.IsCompletedAchievement(id) && !Quests().claimedAchievementIds.contains(id);
    };
    const QuestStateType state = quest.GetState();
    int32_t earned = 0;
    if (state == QuestStateType::Completed && isOpen(quest.Data().rewardAchievementId)) earned = quest.Data().rewardAchievementId;
    // One id comes back for each call, and a later target overwrites an earlier one. If two
    // finished targets have 5 and 7 open, 7 is returned; 5 turns up in a later walk, once 7 is no
    // longer open.
    if (state == QuestStateType::InProgress || state == QuestStateType::WaitComplete)
        quest.ForEachCurrentObjectiveTargetContexts(QuestObjectiveTargetContextQueryOption::All,
                                                    [&](const QuestObjectiveTargetContext& target) {
            if (target.targetFinished && isOpen(target.targetData->rewardAchievementId)) earned = target.targetData->rewardAchievementId;
        });
    return earned;
}

}  // namespace

AdventureSurroundings* AdventureSurroundings::current = &nothingAround;
void AdventureSurroundings::ShowActorRewards(Func<void()> done) { UIActorRewardPopup::ShowAll(std::move(done)); }

// ---- completing ----

bool AdventureQuestProcessor::CompleteQuest(Quest& quest, CompleteQuestOption option) {
    // A quest that refuses leaves everything as it was: no sync and no reserved event.
    if (!quest.CompleteQuest()) return false;
    AdventureSyncController* controller = AdventureSyncController::Instance();
    if (controller && !option.dontSyncImmediately) controller->SyncImmediately(option.looseSyncBlockCountCheck);
    // The event is only noted here and raised by a later call of
    // PropagateReservedOnCompleteQuestEvents, so its handlers don't run in the middle of the
    // completion.
    ReserveOnCompleteQuestEvent(&quest);
    return true;
}

// Only the target is finished here. CompleteQuest isn't called, so syncing the quest's end and
// reserving its event are left to ProcessWhileAdventure.
void AdventureQuestProcessor::ProcessOnBattleEnd(const QuestObjectiveTargetContext* target) {
    if (target && target->quest) target->quest->FinishObjectiveTarget(*target);
}

void AdventureQuestProcessor::ProcessWhileAdventure(const std::vector<Quest*>& questsToComplete, int32_t looseSyncBlockCountCheck,
                                                    Func<void()> callback) {
    AdventureMainSystem& system = AdventureMainSystem::Instance();
    const TeamSchema& team = Team();
    std::vector<Quest*> quests = questsToComplete;
    // Adds quests whose entity would open the entry popup for a world point that is already lit.
    // Several entities can belong to one quest, hence the search before it is added.
    system.EntityManager().ForEachEntity([&](Entity& entity) {
        for (const EntityAndQuestRelation& relation : system.RelationManager().GetEntityAndQuestRelations(entity)) {
            if (relation.actionData->type == EntityActionType::ShowAdventureEntryPopup &&
                StoryAhead::IsLit(team, relation.actionData->refWorldPointUid) && std::ranges::find(quests, relation.quest) == quests.end())
                quests.push_back(relation.quest);
        }
    }, true);

    bool anyCompleted = false;
    for (Quest* quest : quests) {
        // The single syncs are put off: three completed quests cause one SyncImmediately below,
        // not three. Quests that are null or can't be completed are passed over.
        if (!quest || !CompleteQuest(*quest, {.dontSyncImmediately = true})) continue;
        AdventureSurroundings::current->TryToChaseQuest(*quest);
        anyCompleted = true;
    }
    AdventureSurroundings::current->TryAutoChaseQuest();
    AdventureSyncController* controller = AdventureSyncController::Instance();
    if (anyCompleted && controller) controller->SyncImmediately(looseSyncBlockCountCheck);

    // The walk goes on at once where the function returns true. Where it returns false it waits
    // until `next` is called, so claims run one at a time and the heroes are shown after the last.
    Quests().ForEachQuestAsync([](Quest& quest, const Func<void()>& next) {
        const int32_t achievement = EarnedAchievement(quest, Team());
        if (achievement == 0) return true;
        // Another walk may come by before the server has answered: it mustn't claim the same.
        Quests().claimedAchievementIds.insert(achievement);
        // The answer can come after the quest manager has gone, for instance after signing out, so
        // the callback holds it weakly. The id is released however the claim went, which lets a
        // failed one be tried again.
        const std::weak_ptr<QuestManager> manager = quest.Manager().weak_from_this();
        AdventureSurroundings::current->CompleteAchievement(quest, achievement, [achievement, manager, next] {
            if (const Ptr<QuestManager> quests = manager.lock()) quests->claimedAchievementIds.erase(achievement);
            next();
        });
        return false;
    }, [callback] {
        AdventureSurroundings::current->ShowActorRewards([callback] {
            if (callback) callback();
        });
    });
}

// ---- the event of a completed quest ----

void AdventureQuestProcessor::ReserveOnCompleteQuestEvent(Quest* quest) {
    if (!quest) return;
    std::vector<Quest*>& reserved = Quests().reservedOnCompleteQuestEvents;
    // A quest stands in the list once at most; a second entry would raise its event and count it
    // again.
    if (std::ranges::find(reserved, quest) != reserved.end()) return;
    reserved.push_back(quest);
    LogCycle("예약", *quest);
}

// Works in two passes: all events are raised before any following quest is accepted. After the
// quest at index 2 the one at index 3 is accepted; after a group's last there is none. The result
// counts the quests taken from the list, even if the controller held an event back.
int32_t AdventureQuestProcessor::PropagateReservedOnCompleteQuestEvents() {
    // What their handlers reserve waits for the next call.
    const std::vector<Quest*> completed = std::exchange(Quests().reservedOnCompleteQuestEvents, {});
    for (Quest* quest : completed) {
        LogCycle("호출", *quest);
        RaiseOnCompleteQuestEvent(*quest);
    }
    bool anyAccepted = false;
    for (const Quest* quest : completed)
        if (Quest* next = quest->Group().GetQuestAt(quest->Index() + 1)) anyAccepted |= next->AcceptQuest();
    AdventureSyncController* controller = AdventureSyncController::Instance();
    // Accepting only reserves a sync, so several accepted quests travel together when the next
    // DoSync gets through.
    if (anyAccepted && controller) controller->ReserveSync();
    return int32_t(completed.size());
}

void AdventureQuestProcessor::ReserveMissedOnCompleteQuestEvent() {
    const AdventureSyncController* controller = AdventureSyncController::Instance();
    std::vector<Quest*>& reserved = Quests().reservedOnCompleteQuestEvents;
    Quests().ForEachQuestGroup([&](const QuestGroup& group) {
        for (Quest* quest : group.Quests()) {
            // Only the unbroken run of completed quests at a group's start counts: with Completed,
            // Completed, InProgress the first two are looked at and the walk of this group ends.
            if (quest->GetState() != QuestStateType::Completed) break;
            // The group is told that an event is finished only in DoSync. A quest whose event was
            // raised but not synced yet could therefore look missed, so the controller's pending
            // list is asked as well.
            if (std::ranges::find(reserved, quest) != reserved.end() || !group.CanPropagateOnCompleteQuestEvent(*quest) ||
                (controller && controller->IsPendingSyncOnCompleteQuest(quest->Data().questId)))
                continue;
            LogError("[모험] OnCompleteQuest 이벤트 예약 (크래시) : " + std::to_string(quest->Data().questId) + " (" + quest->Data().name +
                     ")");
            reserved.push_back(quest);
        }
    });
}

}  // namespace game
