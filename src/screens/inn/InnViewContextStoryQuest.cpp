/*
 * Lists the heroes who have a story, sorted by how far the player is in it, and opens a story in a
 * popup. OnEnter marks new packs as seen and opens the tab for all roles; after RefreshComplex,
 * EnterInternal fills the list and opens the story that the view's parameter asks for, if there is
 * one. A change of tab and a closed popup both go through Refresh, which scores the stories anew,
 * so the order follows the progress just made.
 */
#include "screens/inn/InnViewContextStoryQuest.h"

#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "engine/base/Sort.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(InnViewContextStoryQuest, tabMenu, storyActorList, switcherHasStory)
METHODS(InnViewContextStoryQuest, EventOnTabSelected, EventOnStoryActorSelected)

namespace {

SpecialQuestManager& Inn() { return *SpecialQuestManager::Instance(); }

}  // namespace

void InnViewContextStoryQuest::OnEnter() {
    const int64_t now = Now();
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    for (const auto& story : SpecialQuestRows().stories)
        for (const auto& pack : story->packs)  // seen now, and not new any more
            if (saved && !saved->LoadSpecialQuestChecked(pack->packType) && Inn().IsNewOnOffer(pack->packType, now))
                saved->SaveSpecialQuestChecked(pack->packType, true);
    tabMenu->Init(EnumNames((ActorRoleType*)nullptr)->NameOf(int32_t(ActorRoleType::All)));
    Inn().RefreshComplex(true, [self = Ref(this)] {
        if (self && self->Object().IsActive()) self->EnterInternal();
    });
}

void InnViewContextStoryQuest::EnterInternal() {
    Refresh();
    // Emptied as it is read, so the story doesn't open again on the next visit. A pack goes before
    // a race: its race is looked up, and nothing opens if the pack isn't visible.
    const auto [race, packType] = std::exchange(Param()->storyQuestContextParam, {});
    if (packType == 0 && race != 0) ShowStory(race, 0);
    else if (packType != 0 && Inn().GetQuestPackStatusInfo(packType, Now()).isVisible)
        ShowStory(SpecialQuestRows().GetStoryRaceType(packType), packType);
}

void InnViewContextStoryQuest::EventOnTabSelected(const String&) { Refresh(); }

// Packs count in order up to the first that was never completed: 1000 for each, and for that last
// one up to 1000 more by its quests. Third story (index 2), two packs done, the third accepted
// with 1 of 4 quests: 3000 + 250, plus 100000 for accepted, times 1000, plus 997, gives 103250997.
// With nothing left to tell and nothing accepted, 997 remains.
int32_t InnViewContextStoryQuest::GetRaceScore(int32_t race, int32_t index) {
    using Told = SpecialQuestStoryQuestStateHelper;
    const SpecialQuestStoryData* story = SpecialQuestRows().GetStoryData(race);
    int32_t progress = 0;
    bool isAccepted = false, isTold = true;
    if (!story) return 0;
    for (const auto& pack : story->packs) {
        const SpecialQuestStoryQuestState state = Inn().GetStoryQuestPackState(pack->packType);
        isAccepted |= Told::IsAccepted(state);
        progress += 1000;
        if (Told::IsCompletedOnceOrMore(state)) continue;
        // A count of 0 would divide by zero. Multiplying by 1000 first keeps the fraction in whole
        // numbers.
        const int32_t required = Inn().GetRequiredQuestCount(pack->packType);
        if (required > 0 && (isAccepted || state == SpecialQuestStoryQuestState::Suspended))
            progress += Inn().GetAchievedQuestCount(pack->packType) * 1000 / required;
        isTold = false;
        break;
    }
    return ((isTold ? 0 : progress) + (isAccepted ? 100000 : 0)) * 1000 + 999 - index;
}

void InnViewContextStoryQuest::Refresh() {
    if (!Object().IsActive()) return;
    int32_t role = int32_t(ActorRoleType::All);
    EnumNames((ActorRoleType*)nullptr)->Parse(tabMenu->Source(), role);
    std::vector<std::pair<int32_t, int32_t>> found;  // score, race
    for (size_t i = 0; i < SpecialQuestRows().stories.size(); ++i) {
        const int32_t race = SpecialQuestRows().stories[i]->race;
        // A race without data is left out, whatever the tab.
        const Ptr<RaceData>* data = ActorRows().raceDataMap.Find(race);
        if (data && (role == int32_t(ActorRoleType::All) || int32_t((*data)->roleType) == role))
            found.emplace_back(GetRaceScore(race, int32_t(i)), race);
    }
    // The index inside the score settles ties, so equal progress keeps the order of the stories
    // table.
    Sort(found, [](const auto& a, const auto& b) { return a.first > b.first; });
    List<int32_t> races = Empty;
    for (const auto& [score, race] : found) races.push_back(race);
    Switch(switcherHasStory, !races.empty());
    storyActorList->SetSourceList(races).Renew();
    NotifierManager::Instance().Invalidate({NotifierType::AcceptableSpecialQuestPack, NotifierType::CompletableSpecialQuestPack});
}

void InnViewContextStoryQuest::ShowStory(int32_t race, int32_t packType) {
    UISpecialQuestStoryActorPopup::Show(race, packType, [self = Ref(this)](UIPopupResult) {
        const ByItself happens;  // whoever reads one story after another goes on where he was
        if (self) self->Refresh();
    });
}

}  // namespace game
