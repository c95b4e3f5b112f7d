// A level, another hero, a quest or a raid opens doors. Here the player's own are noticed, and told when nothing else lies over his screen:
// first he sees what came, then what has opened.

#include "account/adventure/AdventureMainSystem.h"
#include "account/economy/AccountEvents.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/base/Hook.h"
#include "screens/menu/UIQuickWays.h"
#include "screens/parts/progress/UIUnlockPopup.h"
#include "screens/parts/startup/LoginSteps.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

bool IsAtHome() {
    const ViewType view = ViewLoader::Instance().CurrentViewType();
    return view == ViewType::CampView || view == ViewType::AdventureView;
}

/// Elsewhere they wait until the player comes home.
void Announce(const List<int32_t>& ids) {
    bool isAnyNew = false;
    for (const int32_t id : ids) {
        // Nobody is told of a door behind which there is nothing yet.
        if (!UnlockIdUtil::CanPushToPopup(id) || !UIQuickWays::LeadsSomewhere(UnlockId(id))) continue;
        UIUnlockPopup::Push(id);
        isAnyNew = true;
    }
    if (isAnyNew && IsAtHome()) UIUnlockPopup::ShowWhenFree();
}

bool IsPlayer(const TeamSchema& team) { return Session::HasInstance() && &Team() == &team; }

class StoryListener : public IAdventureEventHandler {
    void OnQuestEvent(AdventureEventType type, int32_t questId) override {
        if (type != AdventureEventType::OnCompleteQuest) return;
        if (const Quest* quest = AdventureMainSystem::Instance().QuestManager().GetQuestById(questId))
            Announce(UnlockManager::GetUnlocksByQuest(quest->Data().name));
    }
    void OnRaidEvent(AdventureEventType type, int32_t raidType, bool isFirstOpen) override {
        if (type == AdventureEventType::OnRaidOpened && isFirstOpen) Announce(UnlockManager::GetUnlocksByRaid(raidType));
    }
} story;

const Fills joins([] {
    AccountEvents::TeamLevelChanged.Add([](TeamSchema& team, int32_t from, int32_t to) {
        if (IsPlayer(team)) Announce(UnlockManager::GetNewUnlocksByTeamLevel(from, to));
    });
    AccountEvents::HeroCountChanged.Add([](TeamSchema& team, int32_t from, int32_t to) {
        if (IsPlayer(team)) Announce(UnlockManager::GetNewUnlocksByActorCount(from, to));
    });
});

/// Each sign-in begins a story of its own.
const PlayService begin(PlayService::Unlocks, [](const Ptr<TeamSchema>&, const LoginContext&) {
    if (AdventureMainSystem::HasInstance()) AdventureMainSystem::Instance().AddEventHandler(story);
});

}  // namespace
}  // namespace game
