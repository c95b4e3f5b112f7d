/*
 * Shows the challenge achievements of one hero in a paged list with two tabs, and a second list of
 * rewards for completing many of them, joined by links. Init sets the race and the callbacks of
 * both lists before the first Refresh. Refresh builds both lists from the records and runs again
 * when a reward is taken in either of them. A change of tab or page goes through RenewList and
 * leaves the second list alone.
 */
#include "screens/progress/UIActorChallengeAchievementPopup.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UIGrid.h"
#include "engine/ui/UILabel.h"
#include "showcase/UIModelViewer.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

using Popup = UIActorChallengeAchievementPopup;
using Util = AchievementContSchemaUtil;

RECORD_IN(UIActorChallengeAchievementPopup, ElemChain, go, stateInProgress, stateWaitForComplete, stateCompleted)
MEMBERS(UIActorChallengeAchievementPopup, labelTitle, labelCompletedCount, labelPage, tabMenu, modelViewer, listAchievement,
        listCompleteAchievement, chains, chainGrid, switcherHasAchievement, switcherIsCompleteTab, switcherHasPages, switcherHasPrevPage,
        switcherHasNextPage)
METHODS(UIActorChallengeAchievementPopup, OnChangeTab, OnPrevPage, OnNextPage)

static const AchievementBalanceData::ActorChallenge* ChallengesOf(int32_t race) {
    // Null for a race without challenges. Refresh tests for that.
    return AchievementRows().GetCachedActorChallengeAchievementDataMap().Find(race);
}
static AchievementSources SourcesOf(const List<const AchievementData*>& datas) {
    AchievementSources all = Empty;
    for (const AchievementData* data : datas) all.push_back(UIAchievementInfoSource::OfTeam(*data));
    return all;
}

void Popup::Show(int32_t race, UIPopupCallback callback) {
    if (auto* popup = UIPopupBase::Show<Popup>("Ui/Popup/ActorChallengeAchievementPopup", std::move(callback))) popup->Init(race);
}

void Popup::Init(int32_t hero) {
    race = hero;
    labelTitle->SetText(Localizer::LTFormat("code.uiactorchallengeachievementpopup.1", ActorDescTool::GetActorName(race)));
    const Ptr<ActorSchema> own = Team().FindActorByRaceType(race);
    // A hero the team doesn't own is shown in costume 0.
    modelViewer->SetActorRaceType(race, own ? own->costume : 0).RefreshInternal();
    for (UIAchievementList* list : {listAchievement.Get(), listCompleteAchievement.Get()})
        list->postProcessor = [this](UIAchievementListElem& element) { element.onCompleteAchievement = [this] { Refresh(); }; };
    tabMenu->Init("InProgress");
    Refresh();
}

void Popup::Refresh() {
    const auto* challenges = ChallengesOf(race);
    // RefreshChain looks the same record up again and dereferences it untested, so it may only be
    // called after this test.
    if (!challenges) return;
    const AchievementSources all = SourcesOf(challenges->achievementDatas);
    // Counted over the whole set, not over what the filter lets through, so both tabs show the
    // same numbers.
    const auto taken = std::ranges::count_if(all, [](const auto& source) { return Util::IsCompleted(source->achievement); });
    labelCompletedCount->SetText(Localizer::LTFormat("code.uiactorchallengeachievementpopup.2", int32_t(taken), int32_t(all.size())));
    listAchievement->SetSourceList(all);
    RenewList();
    RefreshChain();
}

// ---- what he has set himself ----

void Popup::OnChangeTab(const String& tab) {
    const bool isDone = tab == "Completed";
    Switch(switcherIsCompleteTab, isDone);
    listAchievement->customSorter =
        isDone ? UIAchievementListSorter::AchievementCompleteTabSorter : UIAchievementListSorter::AchievementDefaultSorter;
    listAchievement->customFilter = isDone ? UIAchievementListFilter::AfterCompleteFilter : UIAchievementListFilter::DefaultFilter;
    // The filter of the new tab can leave fewer pages than the old one had, so the page goes back
    // to the first before the list is renewed.
    listAchievement->SetPage(1);
    RenewList();
}
void Popup::RenewList() {
    // Comes first, because the switches and the label below read the filtered sources and pages
    // that follow from it. On page 2 of 3 both neighbours exist, both arrows are on, and the label
    // reads "2 / 3".
    listAchievement->Renew();
    Switch(switcherHasAchievement, !listAchievement->AllFilteredSources().empty());
    Switch(switcherHasPages, listAchievement->PageCount() > 1);
    Switch(switcherHasPrevPage, listAchievement->HasPage(listAchievement->CurPage() - 1));
    Switch(switcherHasNextPage, listAchievement->HasPage(listAchievement->CurPage() + 1));
    Write(labelPage, Format("{0} / {1}", listAchievement->CurPage(), listAchievement->PageCount()));
}
void Popup::Turn(int32_t offset) {
    // Past either end the page stays as it is and the player is told so.
    if (!listAchievement->HasPage(listAchievement->CurPage() + offset)) return UIAlert::Refuse("code.uiactorchallengeachievementpopup.3");
    listAchievement->SetPage(listAchievement->CurPage() + offset);
    RenewList();
}

// ---- what comes of it ----

/// The reward that waits is seen; a link leads from each to the next.
void Popup::RefreshChain() {
    const AchievementSources steps = SourcesOf(ChallengesOf(race)->completeAchievementData);
    listCompleteAchievement->SetSourceList(steps).Renew();
    listCompleteAchievement->Focus([](UIAchievementListElem& element) {
        // Relies on every source having its record, which holds because SourcesOf made each from
        // one.
        return Util::IsWaitComplete(element.Source()->achievement, *element.Source()->CachedAchievementData());
    });
    for (size_t i = 0; i < chains.size(); ++i) {
        const ElemChain& link = *chains[i];
        // A link needs a step after it: with 4 steps, links 0 to 2 are shown and the others
        // hidden. Adding to i, not subtracting from the unsigned size, keeps this right for an
        // empty list. The name needs game:: because the popup's own Show would hide it.
        game::Show(link.go, i + 1 < steps.size());
        if (i + 1 >= steps.size()) continue;
        // The link takes its state from the step it starts at, not from the one it leads to.
        const int64_t value = steps[i]->achievement;
        const AchievementData& data = *steps[i]->CachedAchievementData();
        game::Show(link.stateInProgress, Util::IsInProgress(value, data));
        game::Show(link.stateWaitForComplete, Util::IsWaitComplete(value, data));
        game::Show(link.stateCompleted, Util::IsCompleted(value));
    }
    // Done last, when it is settled which links are shown.
    if (chainGrid) chainGrid->Reposition();
}

}  // namespace game
