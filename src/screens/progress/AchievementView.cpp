/*
 * Drives the achievement screen: the view furnishes the room and greets, while the team context
 * fills the book's tabs from the achievement rows and the account. ChangeTab is the hub. Taken
 * rewards, progress reached meanwhile and answers to time resets come back to it through
 * RenewAchievementList, which draws the open tab again from the account's present state. OnEnter
 * takes the saved tab, page and hero out of the view's parameter and OnExit puts them back, so a
 * visit elsewhere returns to the same place. Clocks set on entering ask the server for resets and
 * arrivals, and are cleared on leaving.
 */
#include "screens/progress/AchievementView.h"

#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/AchievementProgressUpdater.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/parts/notifier/NotifierContexts.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/progress/CompleteAchievementSequence.h"
#include "screens/progress/UIActorChallengeAchievementPopup.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/AchievementRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UINpcSpeech.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(AchievementView, npcSpeech)
METHODS(AchievementView, OnClickModel)
MEMBERS(AchievementViewContextTeam, tabMode, infoFirst, infoNext, listAchievement, listActorChallenge, labelResetTime,
        labelAchievementProgress, labelNormalTabPage, switcherUseAchievementProgress, switcherUseResetTime, switcherIsNotCompletionTab,
        switcherHasAchievement, switcherActorChallengeList, switcherUsePageBtn, switcherHasPrevPage, switcherHasNextPage, switcherHasMore,
        switcherIsNextToTake, switcherHasList)
METHODS(AchievementViewContextTeam, ChangeTab, OnCompleteAllAchievement, OnActorChallengeSelected, ShowToday, OnPrevPage, OnNextPage)

static const Screen<AchievementView> screen({.title = "code.uitopbar.6", .hasPurses = false});

using Util = AchievementContSchemaUtil;
using Updater = AchievementProgressUpdater;

// ---- the room ----

void AchievementView::OnStartup() {
    ViewBackgroundManager::Instance().ChangeBackground("Achievement", [] {
        const auto place = [](int32_t spot, const Ptr<ActorSchema>& who) {
            ViewBackgroundManager::Instance().CreateActor(spot, who, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
        };
        place(0, RozoAndPetUtil::CreateRozoActorSchema());
        place(1, RozoAndPetUtil::CreatePetActorSchema());
    });
    npcSpeech->Begin(Localizer::LT("code.achievementview.2"));
}
void AchievementView::OnCleanup() { ViewBackgroundManager::Leave(); }
void AchievementView::OnClickModel() { ViewBackgroundManager::Instance().PlayGesture(RozoAndPetUtil::RozoRaceType); }

// ---- the company's book ----

namespace {

/// What stands on a page.
struct Tab {
    // The tab's key, as ChangeTab receives it; it is compared literally, so it has to match the
    // key the tab itself carries.
    std::string_view name;
    std::vector<AchievementSetType> sets;
};
// "Challenge" has no row, because ChangeTab deals with that key and returns before it looks here.
// "Complete" gathers three sets and leaves out the daily one.
const Tab tabs[] = {
    {"Daily", {AchievementSetType::DailyAchievement}},
    {"Growing", {AchievementSetType::GrowingAchievement}},
    {"Adventure", {AchievementSetType::AdventureAchievement}},
    {"Actor", {AchievementSetType::ActorAchievement}},
    {"Complete", {AchievementSetType::AdventureAchievement, AchievementSetType::ActorAchievement, AchievementSetType::GrowingAchievement}},
};

// The result follows the order of the rows, not that of the types asked for, so whoever shows it
// has to sort it.
AchievementSources GetAchievements(const std::vector<AchievementSetType>& types) {
    AchievementSources sources = Empty;
    for (const auto& set : AchievementRows().achievementSetDatas) {
        if (std::ranges::find(types, AchievementSetType(set->type)) == types.end()) continue;
        for (const auto& data : set->achievementDatas) {
            const int32_t content = Util::GetUnlockIdForAchievementData(*data);
            // A content id of 0 means that nothing has to be unlocked first. Other deeds stay out
            // of the book, and so out of the progress count, until their content is unlocked.
            if (content == 0 || UnlockDescTool::IsUnlocked(content)) sources.push_back(UIAchievementInfoSource::OfTeam(*data));
        }
    }
    return sources;
}

/// Periods that are over begin anew, here as on the server.
void BeginPeriods(int64_t now) { Updater::UpdateCmds(Team(), Empty, AchievementProgressUpdaterParamMaker::MakeDefaultParam(now)); }

// Takes in the challenge set too, which belongs to no row of the tabs. ChangeTab counts waiting
// gifts over this list and OnCompleteAllAchievement sends it, so a set added to a tab belongs here
// as well.
AchievementSources WholeBook() {
    return GetAchievements({AchievementSetType::DailyAchievement, AchievementSetType::GrowingAchievement,
                            AchievementSetType::AdventureAchievement, AchievementSetType::ActorAchievement,
                            AchievementSetType::ActorChallengeAchievement});
}

}  // namespace

// The order matters: periods begin anew before anything is drawn, the lists get their processors,
// filter and sorter before a tab is opened, and the saved page is turned to last.
void AchievementViewContextTeam::OnEnter() {
    BeginPeriods(Now());

    // Progress is counted in steps: the account holds it once all are done.
    reached = Updater::onCompleteAchievement.Add(this, [this](int32_t) { hasChanged = true; });
    // Redraws once at the end of an update, however many deeds were reached in it: three
    // completions set the flag three times, but lead to one renewal. An update that completes
    // nothing leaves the page alone.
    counted = Updater::onEndUpdateCmds.Add(this, [this] {
        if (std::exchange(hasChanged, false)) RenewAchievementList();
    });

    // A reward taken in a line redraws the whole tab, since the left page, the counts and the
    // order may all change with it.
    listAchievement->postProcessor = [this](UIAchievementListElem& element) {
        element.onCompleteAchievement = [this] { RenewAchievementList(); };
    };
    ActorFilterContext heroes;
    heroes.raceContentsFilter |= int32_t(RaceContentsFilter::NoAvailable) | int32_t(RaceContentsFilter::NoCollection);
    listActorChallenge->customFilter = UIActorFilterPopup::Filter(heroes);
    listActorChallenge->customSorter = UIActorListSorter::ChallengeAchievementSorter({});
    listActorChallenge->postProcessor = [](UIActorListElem& element) {
        element.SetParamOnly(UIActorInfoParam::Own());
        // An element without a badge is done here. The others get a context of their own, because
        // each badge asks about its own hero.
        if (!element.notifier) return;
        const auto about = std::make_shared<ActorContext>();
        about->actor = element.Source();
        element.notifier->types = {NotifierType::AchievementActorChallenge};
        element.notifier->SetContext(about);
    };

    // Taking the state out leaves the defaults behind, so it is used for one entry; OnExit writes
    // it again.
    const auto open = std::exchange(Param()->teamContextParam, {});
    tabMode->Init(open.tabState);
    // Turn wants a difference: with page 3 saved and page 1 open it gets 2. HasPage is asked first
    // because the list may have become shorter meanwhile, and Turn would answer a missing page
    // with an alert. It has to follow the opening of the tab, as ChangeTab goes to page 1 for a
    // new key.
    if (listAchievement->CurPage() != open.page && listAchievement->HasPage(open.page)) Turn(open.page - listAchievement->CurPage());
    // Whichever tab is open: today's has a badge.
    SetTimeEventSystem(*AchievementRows().FindAchievementSetData(AchievementSetType::DailyAchievement));
    // -1 stands for no popup; otherwise the one that was open on leaving is shown again.
    if (open.selectedChallengeActorRace != -1) OpenChallengePopup(open.selectedChallengeActorRace);
}

// The hero's race is still set here if his popup was open on leaving. Subscriptions and clocks
// have to go as well, for their callbacks hold a bare pointer to this context.
void AchievementViewContextTeam::OnExit() {
    Param()->teamContextParam = {tabMode->Source(), std::exchange(_selectedChallengeActorRace, -1), listAchievement->CurPage()};
    Updater::onCompleteAchievement.Remove(reached);
    Updater::onEndUpdateCmds.Remove(counted);
    TimeEventSystem::Attach(Object()).Clear();
}

// Passes the key that is open already, so ChangeTab finds openTab unchanged and doesn't go back to
// page 1.
void AchievementViewContextTeam::RenewAchievementList() {
    const ByItself happens;  // whoever has taken a reward goes on where he was
    ChangeTab(tabMode->Source());
}

// Draws a tab from scratch. The switches at the top are set for any key; then heroes' challenges
// go their own way, and the pages of the book are collected, filtered, sorted and split between
// the left page and the list.
void AchievementViewContextTeam::ChangeTab(const String& tabName) {
    const bool isDaily = tabName == "Daily", isComplete = tabName == "Complete", isChallenge = tabName == "Challenge";
    switcherUseAchievementProgress->Switch(isDaily);
    switcherUseResetTime->Switch(isDaily);
    switcherIsNotCompletionTab->Switch(!isComplete);
    switcherActorChallengeList->Switch(isChallenge);
    switcherUsePageBtn->Switch(!isDaily);
    // The answer leads back here through RenewAchievementList, so another request goes out only if
    // an arrival is still due by then. Meanwhile the page is drawn with what is known now.
    if (isDaily && EnterMainViewsUtil::IsArrivalDue()) Arrive();
    if (isChallenge) {
        // The heroes are gathered while the list has no sources yet; later calls renew the
        // elements that are there.
        if (listActorChallenge->Sources().empty()) listActorChallenge->SetSourceList(GetActorChallengeListSources());
        return listActorChallenge->Renew();
    }

    const auto tab = std::ranges::find(tabs, tabName.View(), &Tab::name);
    // For an unknown key the lists keep what they showed, though the switches above have been set
    // already.
    if (tab == std::end(tabs)) return;
    all = GetAchievements(tab->sets);
    AchievementSources shown = isComplete ? UIAchievementListFilter::AfterCompleteFilter(all) : UIAchievementListFilter::DefaultFilter(all);
    if (isComplete) UIAchievementListSorter::AchievementCompleteTabSorter(shown);
    else UIAchievementListSorter::AchievementDefaultSorter(shown);
    // Has to be asked before ShowFirst takes entries away, while switcherHasList is asked after
    // it. With a single deed on the tab this one is on and that one off.
    switcherHasAchievement->Switch(!shown.empty());
    const auto waits = [](const auto& source) { return Util::IsWaitComplete(source->achievement, *source->CachedAchievementData()); };
    // Counted over the whole book and not this tab, so that gifts waiting on other tabs are
    // announced here, too.
    const auto waiting = std::ranges::count_if(WholeBook(), waits);

    // Counts the unfiltered list, so deeds that the filter keeps off the page are still part of
    // it: 3 taken of 8 gives "3/8".
    const auto taken = std::ranges::count_if(all, [](const auto& source) { return Util::IsCompleted(source->achievement); });
    labelAchievementProgress->SetText(Format("{0}/{1}", int32_t(taken), int32_t(all.size())));
    // Has to come before shown[0] is looked at, as it may change which deed is first. The tab of
    // completed deeds keeps its sorted order.
    if (!isComplete) UIAchievementListSorter::PutDoableFirst(shown);
    const bool takesFirst = !shown.empty() && waits(shown[0]);
    // The first deed's own gift is taken off the count. With 1 waiting and that one first, 1 > 1
    // fails and both switches are off; with 3 waiting, 3 > 1 turns this one on. If 2 wait
    // elsewhere and the first isn't ready, both are on.
    Switch(switcherHasMore, !isComplete && waiting > (takesFirst ? 1 : 0));
    Switch(switcherIsNextToTake, !isComplete && waiting > 0 && !takesFirst);
    ShowFirst(shown);
    Switch(switcherHasList, !shown.empty());
    listAchievement->SetPaged(!isDaily);
    // Only a change of tab goes back to page 1; a renewal of the same tab stays on its page.
    if (std::exchange(openTab, tabName) != tabName) listAchievement->SetPage(1);
    listAchievement->SetSourceList(shown).Renew();
    RefreshLabelPage();
}

/// Takes off the list what stands on the left page.
void AchievementViewContextTeam::ShowFirst(AchievementSources& shown) {
    // The first place is filled with whatever comes first, done or not; the second only with a
    // deed that waits for its reward. The size is checked before the index is used, so an empty
    // list shows neither.
    const auto isShown = [&shown](size_t i, bool evenUndone) {
        return i < shown.size() && (evenUndone || Util::IsWaitComplete(shown[i]->achievement, *shown[i]->CachedAchievementData()));
    };
    const auto show = [this, &shown](UIAchievementInfo& panel, size_t i, bool on) {
        panel.Object().SetActive(on);
        panel.onCompleteAchievement = [this] { RenewAchievementList(); };
        if (on) panel.SetSource(shown[i]);
    };
    const bool hasFirst = isShown(0, true), hasNext = isShown(1, false);
    show(*infoFirst, 0, hasFirst);
    show(*infoNext, 1, hasNext);
    // The two flags add up as 0 or 1, and hasNext can't be true without hasFirst, so exactly the
    // leading entries shown are erased. A first deed still to be done and a second one waiting
    // make 2. It comes last because the panels read shown by index.
    shown.erase(shown.begin(), shown.begin() + hasFirst + hasNext);
}

// ---- paging ----

void AchievementViewContextTeam::Turn(int32_t pages) {
    // Pages count from 1. Only the list and its label are renewed; the left page stays the same
    // whichever page is open.
    const int32_t page = listAchievement->CurPage() + pages;
    if (!listAchievement->HasPage(page)) return UIAlert::Refuse("code.achievementviewcontextteam.2");
    listAchievement->SetPage(page).Renew();
    RefreshLabelPage();
}
void AchievementViewContextTeam::RefreshLabelPage() {
    labelNormalTabPage->SetText(Format("{0} / {1}", listAchievement->CurPage(), listAchievement->PageCount()));
    Switch(switcherHasPrevPage, listAchievement->HasPage(listAchievement->CurPage() - 1));
    Switch(switcherHasNextPage, listAchievement->HasPage(listAchievement->CurPage() + 1));
}

// ---- rewards ----

/// One touch takes what waits on all pages of the book.
void AchievementViewContextTeam::OnCompleteAllAchievement() {
    // Nothing is sent from the tab of completed deeds.
    if (tabMode->Source() == "Complete") return UIAlert::Refuse("code.achievementview.1");
    List<int64_t> achievements = Empty;
    // Deeds that aren't ready are sent along, too; the sequence's PreCheck drops them. The result
    // is ignored on purpose: after a partial failure the page has changed as well.
    for (const auto& source : WholeBook()) achievements.push_back(source->achievement);
    CompleteAchievementSequence::RunAll(achievements, {this, [this](bool) { RenewAchievementList(); }});
}

// ---- time ----

void AchievementViewContextTeam::SetTimeEventSystem(const AchievementSetData& set) {
    // Clearing first lets this be called again without doubling the clocks.
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    times.Clear();
    if (set.resetPlan)
        times.SetPlanStartTime("resetAchievementSet", TimeEventPriority::VeryHigh, set.resetPlan)
            .SetOnUpdate([this](int64_t remaining) {
            labelResetTime->SetText(
                Localizer::LTFormat("commonstring.msg.refreshAfterSometime", TimeFormatter::GetRemainTimeString(remaining)));
        }).SetOnTime([this](int64_t) {
            RequestResetAchievementsByTime();
            return TimeEventOnTimeResult::StopRunning;
        });
    // What can be had at some hours only comes for whoever is here then, too, and is gone after them.
    int32_t i = 0;
    for (const auto& data : set.achievementDatas) {
        // Only login deeds whose time range has a plan get a pair of clocks. The first limit of
        // that kind counts.
        if (data->type != int32_t(AchievementType::LoginCount)) continue;
        const auto limit = std::ranges::find(data->limits, int32_t(AchievementLimitType::TimeRange), &AchievementLimitData::type);
        if (limit == data->limits.end() || !(*limit)->timeRangePlan) continue;
        times.SetPlanStartTime(Format("comeBy{0}", i), TimeEventPriority::High, (*limit)->timeRangePlan).SetOnTime([this](int64_t) {
            GetWorld().Start(*this, ComeBy());
            return TimeEventOnTimeResult::KeepRunning;
        });
        // The number goes up here and not at the start clock, so both clocks of a deed share it:
        // comeBy0 with resetLoginCountAchievement0, then 1 with 1. Names have to differ between
        // deeds for their clocks to stand side by side.
        times.SetPlanEndTime(Format("resetLoginCountAchievement{0}", i++), TimeEventPriority::High, (*limit)->timeRangePlan)
            .SetOnTime([this](int64_t) {
            RequestResetAchievementsByTime();
            return TimeEventOnTimeResult::KeepRunning;
        });
    }
}

Routine AchievementViewContextTeam::ComeBy() {
    constexpr float Moment = 2;  // the servers have to be there first
    co_await UnscaledSeconds(Moment);
    Arrive();
}
void AchievementViewContextTeam::Arrive() {
    // The answer may come after the screen is gone or hidden; then there is nothing to redraw.
    EnterMainViewsUtil::RequestEnterMainViews(true, [self = Ref(this)] {
        if (self && self->Object().IsActive()) self->RenewAchievementList();
    });
}

void AchievementViewContextTeam::RequestResetAchievementsByTime() {
    AskServer<GameRequest::ResetAchievementsByTime>({}, [self = Ref<AchievementViewContextTeam>(this)](const auto&) {
        // Done even if the context is gone, since it is the account that changes. It goes by the
        // server's last timestamp, so the new period is judged by the clock that granted the
        // reset.
        BeginPeriods(GameClient::Instance().LastTimestamp());
        if (self && self->Object().IsActive()) self->RenewAchievementList();
    });
}

// ---- heroes' own lists ----

List<Ptr<ActorSchema>> AchievementViewContextTeam::GetActorChallengeListSources() {
    List<Ptr<ActorSchema>> heroes = Empty;
    for (const auto& [race, challenges] : AchievementRows().GetCachedActorChallengeAchievementDataMap()) {
        const RaceData* data = RowOf::Race(race);
        if (!data || !data->IsHero() || data->HasTag(int32_t(RaceTag::Dummy)) ||
            data->contentsFilter & int32_t(RaceContentsFilter::NoAvailable))
            continue;
        // The team's own hero is used where there is one. Otherwise one of level and grade 1 is
        // made for the list alone and never joins the team.
        Ptr<ActorSchema> hero = Team().FindActorByRaceType(race);
        if (!hero) {  // not met yet
            hero = std::make_shared<ActorSchema>();
            hero->race = race;
            hero->level = hero->grade = 1;
        }
        heroes.push_back(hero);
    }
    return heroes;
}

void AchievementViewContextTeam::OnActorChallengeSelected(UIActorListElem& element) {
    const int32_t race = element.Source()->race;
    // Asks the team and not the element, because the list also holds heroes the player hasn't met.
    if (Team().FindActorByRaceType(race)) OpenChallengePopup(race);
    else UIAlert::Refuse("code.achievementviewcontextteam.1");
}

void AchievementViewContextTeam::OpenChallengePopup(int32_t race) {
    // Set before the popup opens, so that OnExit can save it while the popup is up. Closing it
    // normally sets -1 again; closing it during loading leaves the race for OnExit.
    _selectedChallengeActorRace = race;
    UIActorChallengeAchievementPopup::Show(race, [self = Ref<AchievementViewContextTeam>(this)](UIPopupResult) {
        if (!self || ViewLoader::Instance().IsLoading()) return;  // it went with the screen, and comes back with it
        self->_selectedChallengeActorRace = -1;
        self->listActorChallenge->Renew();
    });
}

}  // namespace game
