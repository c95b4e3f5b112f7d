/*
 * Lets the player send squads out, watch them on the road and fetch them home. ChangeTab is the
 * heart of the screen: it asks for the expeditions of the open tabs, splits them by state into
 * those who are back, started and ready, fills both lists, then has ShowBack dress the stage and
 * WatchTimes set the timers. Starting, collecting and running timers all end in Renew, which goes
 * through ChangeTab again, so nothing is patched in place. The buttons work on what the last pass
 * left in back and in the lists. OnStartup chooses the first tab, and OnCleanup keeps it for the
 * next visit.
 */
#include "screens/mission/ExpeditionView.h"

#include <algorithm>
#include <optional>
#include <tuple>

#include "account/adventure/ExpeditionUtil.h"
#include "account/adventure/MissionSchemaUtil.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/RozoAndPetUtil.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/ManorRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/TimeEventSystem.h"
#include "data/tables/TextureTables.h"
#include "engine/object/MayLack.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/mission/ExpeditionPopups.h"
#include "screens/mission/ExpeditionSequences.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/parts/notifier/NotifierManager.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"

namespace game {

// labelDesc is missing from MAY_LACK, so OnRefresh writes to it directly; the other parts go
// through Write or are tested first, because the layouts differ.
MEMBERS(UIExpeditionListElem, labelDesc, labelDegree, labelTime, labelEnergy, textureLeader, rootLeader, listActors)
MAY_LACK(UIExpeditionListElem, labelDegree, labelTime, labelEnergy, textureLeader, rootLeader, listActors)
METHODS(UIExpeditionListElem, ClickStartExpedition, ClickSquadInfo)
MEMBERS(UIExpeditionList)
MEMBERS(ExpeditionView, tabMode, listStarted, listReady, labelBack, labelBackDesc, labelPage, labelAllEnergy, switcherIsBack,
        switcherHasMoreBack, switcherHasStarted, switcherHasReady, switcherHasPages, switcherHasAny, labelsNewBattles, switcherIsUsedUp,
        switcherCanSendAll, switcherHasPrevPage, switcherHasNextPage)
METHODS(ExpeditionView, ChangeTab, ShowLockAlert, OnPrevPage, OnNextPage, OnClickExpeditionInfo, ClickBackSquadInfo, ClickComplete,
        ClickCompleteAll, ClickStartAllExpedition)

namespace {

const Screen<ExpeditionView> screen({.title = "code.uitopbar.54"});

// ShowInReady computes a page from this, so it must agree with how many rows listReady really puts
// on a page.
constexpr int32_t RowsOnPage = 2;  // of those that could go

// The name ties a row to tabMode, to startupMode and to openTab. "All" has no row here: it is
// compared as a word of its own wherever tabs are filtered.
struct Tab {
    const char* name;
    ExpeditionType type;
    UnlockId opensWith;
};
constexpr Tab Tabs[] = {{"NormalMission", ExpeditionType::NormalMission, UnlockId::None},
                        {"AdventMission", ExpeditionType::AdventMission, UnlockId::AdventMission},
                        {"ManorDefense", ExpeditionType::ManorDefense, UnlockId::ManorDefense}};
bool IsOpen(const Tab& tab) { return tab.opensWith == UnlockId::None || UnlockDescTool::IsUnlocked(int32_t(tab.opensWith)); }

/// Whether battles are left where the player has won himself. None: he hasn't yet.
std::optional<bool> HasBattles(ExpeditionType type) {
    // Three answers are possible, and a place that hasn't been won leaves the answer as it was.
    // With degrees 0, 2, 3 and battles left yes, no, yes it goes from none to false to true; once
    // true it stays true.
    std::optional<bool> has;
    const auto count = [&has](int32_t reached, bool hasSome) {
        if (reached > 0) has = has.value_or(false) || hasSome;
    };
    if (type == ExpeditionType::ManorDefense) {
        const Ptr<ManorDefenseSchema> own = Team().GetManorDefense();
        for (const auto& manor : ManorDefenseRows().manors)
            count(own->GetManor(manor->type)->degree, own->GetRemainedBattleCount(Now()) > 0);
        return has;
    }
    const auto set = type == ExpeditionType::NormalMission ? MissionSetType::Normal : MissionSetType::Advent;
    for (const auto& data : StageRows().FindMissionSetData(set)->missionDatas) {
        // Missions that aren't live are treated like ones the team doesn't have: neither says
        // anything about battles.
        const Ptr<MissionSchema> mission = data->isLive ? Team().GetMission(data->missionType) : nullptr;
        if (mission) count(mission->degree, StartMissionBattleUtil::CheckRemainedMissionBattleCnt(1, *mission));
    }
    return has;
}
/// Of the open tab.
bool AreBattlesUsedUp(const String& tabName) {
    // Stays false while the player has won nowhere on this tab, so a beginner isn't told that his
    // battles are used up.
    bool isKnown = false;
    for (const Tab& tab : Tabs) {
        if (!IsOpen(tab) || (tabName != "All" && tabName != tab.name)) continue;
        const std::optional<bool> has = HasBattles(tab.type);
        // An optional without a value doesn't equal true, so only a real yes ends the search. What
        // reaches the line below is either none or false.
        if (has == true) return false;
        isKnown = isKnown || has;
    }
    return isKnown;
}

}  // namespace

// ---- a squad ----

void UIExpeditionListElem::OnRefresh() {
    if (!Source()) return;
    const ExpeditionSchema& expedition = *Source();
    // Read once, so that battles, duration, cost and road are all reckoned for the same moment.
    const int64_t now = Now();
    labelDesc->SetText(PlaceOfExpedition(expedition));
    const String which =
        ExpeditionUtil::UsesSquads(expedition)
            ? Localizer::LTFormat("code.uiexpeditionsquadinfopopup.2", ExpeditionSchemaUtil::GetMissionSquadNum(expedition.uid))
            : DegreeOfExpedition(expedition);
    // The time shown is for all the battles the squad would repeat, not for a single one.
    const int32_t battles = ExpeditionUtil::GetRepeatCnt(Team(), expedition, now);
    const String span = TimeFormatter::GetSpecifiedTimeString(ExpeditionUtil::GetDuration(expedition, battles), 2);
    Write(labelDegree, Format("{0}, {1}", which, span));
    Write(labelEnergy, FormatValue(ExpeditionUtil::GetExpeditionEnergyCost(Team(), expedition, now)).Text("N0"));
    if (listActors) ShowHeroesOf(expedition, *listActors);
    const auto heroes = HeroesOfExpedition(expedition);
    // The first hero leads; a squad may have no heroes to show, and then the picture stays as it
    // is.
    if (textureLeader && !heroes.empty())
        textureLeader->SetPicture(PortraitTable::Instance().GetTexture(heroes[0]->race, heroes[0]->costume));
    RefreshTime(now);
}

// Called by OnRefresh and again by the timers of WatchTimes. Source() must be set. A layout
// without rootLeader gets neither a position nor a time.
void UIExpeditionListElem::RefreshTime(int64_t now) {
    constexpr float Way = 300;  // from the road's end to home
    const ExpeditionSchema& expedition = *Source();
    if (!rootLeader) return;
    // Left never falls below 0, so a late update can't push the leader past home, and all is at
    // least 1, so a squad whose start and end are equal doesn't cause a division by zero.
    const int64_t left = std::max<int64_t>(0, expedition.endTime - now),
                  all = std::max<int64_t>(1, expedition.endTime - expedition.startTime);
    Write(labelTime, TimeFormatter::GetRemainTimeString(left));
    const Vec3 place = rootLeader->LocalPosition();
    // The leader walks from +150 at the start to -150 at home. With start 1000, end 4000 and now
    // 3000, left is 1000 of 3000, which gives -150 + 100 = -50. Only x changes; y and z stay with
    // the layout.
    rootLeader->SetLocalPosition({-Way / 2 + Way * float(double(left) / double(all)), place.y, place.z});
}

void UIExpeditionListElem::ClickStartExpedition() {
    // Check itself tells the player what is wrong, so a refusal needs no further word here.
    if (!Source() || !StartExpeditionSequence::Check(*Source())) return;
    // The row may be gone by the time the popup is answered, hence the Ref that is tested first.
    // What follows a Yes is set by ChangeTab through the list's postProcessor.
    UIExpeditionStartPopup::Show(Source(), [self = Ref<UIExpeditionListElem>(this)](UIPopupResult result) {
        if (self && result == UIPopupResult::Yes) self->onStartExpedition();
    });
}
void UIExpeditionListElem::ClickSquadInfo() {
    if (Source()) UIExpeditionSquadInfoPopup::Show(Source(), nullptr);
}

// ---- in which order, and how many ----

static ExpeditionType KindOf(const ExpeditionSchema& one) { return ExpeditionSchemaUtil::GetExpeditionType(one.uid); }
/// Guests and manors by their number, the latest first; everyday missions are all alike.
static int32_t PlaceAmongItsKind(const ExpeditionSchema& one) {
    // Negated because the sorts ascend: guest 5 becomes -5 and comes before guest 3. The equal 0
    // of everyday missions leaves their order to the degree.
    return KindOf(one) == ExpeditionType::NormalMission ? 0 : -ExpeditionSchemaUtil::GetMissionType(one.uid);
}

/// Only squads that are strong enough are listed: that needs no place in the order.
void UIExpeditionListSorter::ExpeditionDefaultSorter(List<Ptr<ExpeditionSchema>>& expeditions) {
    // Tuples compare from left to right, and the kind by the value of its enumerator, so
    // reordering ExpeditionType would reorder the list. The uid settles what is otherwise equal,
    // as sort doesn't keep the order of equals.
    std::ranges::sort(expeditions, {},
                      [](const auto& one) { return std::tuple(KindOf(*one), PlaceAmongItsKind(*one), -one->degree, one->uid); });
}

void UIExpeditionListFilter::ExpeditionDefaultFilter(List<Ptr<ExpeditionSchema>>& expeditions) {
    // Sorting has to come before the counting below: whoever stands first gets the places, so the
    // latest and hardest win, and among equals the lower squad number.
    std::ranges::sort(expeditions, {}, [](const auto& one) {
        const int32_t squad = KindOf(*one) == ExpeditionType::NormalMission ? 0 : ExpeditionSchemaUtil::GetMissionSquadNum(one->uid);
        return std::tuple(PlaceAmongItsKind(*one), -one->degree, squad, -one->uid);
    });
    const int64_t now = Now();
    struct Counted {
        int32_t ready = 0, out = 0;
    };
    Counted guests, manors;
    std::erase_if(expeditions, [&](const auto& one) {
        const ExpeditionType kind = KindOf(*one);
        // Everyday missions are all kept; a kind that is none of the three is dropped.
        if (kind != ExpeditionType::AdventMission && kind != ExpeditionType::ManorDefense) return kind != ExpeditionType::NormalMission;
        Counted& counted = kind == ExpeditionType::AdventMission ? guests : manors;
        const int32_t left = ExpeditionUtil::GetRemainedExpeditionCnt(Team(), *one, now);
        const ExpeditionState state = ExpeditionUtil::GetExpeditionState(Team(), *one, now);
        // Whoever waits to be fetched is kept and takes up no place in either count.
        if (state == ExpeditionState::WaitComplete) return false;
        // The count goes up before it is compared, so exactly the allowed number stays. With 3
        // expeditions at most and 2 left, the third ready squad is dropped (3 > 2), and so is the
        // second one that is out (2 > 1).
        return state == ExpeditionState::Ready ? ++counted.ready > left : ++counted.out > ExpeditionUtil::GetMaxExpeditionCnt(*one) - left;
    });
}

// ---- the screen ----

void ExpeditionView::OnStartup() {
    // Neither a squad's uid nor the -1 that stands for nobody, so the first ShowBack that finds a
    // stage fills it.
    shownBack = 0;
    // ShowBack can do nothing for the stage before there is a background, and ChangeTab may call
    // it earlier than that. This call makes up for it.
    ViewBackgroundManager::Instance().ChangeBackground("Expedition", [self = Ref<ExpeditionView>(this)] {
        if (self) self->ShowBack();
    });
    // Taken out of the parameters, so that coming back to the screen doesn't jump to the same
    // squad again.
    const int64_t uid = std::exchange(Param()->startupExpeditionUid, 0);
    String first = Param()->startupMode;
    for (const Tab& tab : Tabs) {
        tabMode->GetTabConfigBySource(tab.name)->isLocked = !IsOpen(tab);
        // A squad that was asked for outweighs the remembered tab.
        if (ExpeditionSchemaUtil::GetExpeditionType(int32_t(uid)) == tab.type) first = tab.name;
    }
    // Emptied to find out whether Init leads to ChangeTab, which fills it; if it is still empty
    // afterwards, the tab is opened by hand.
    openTab = Empty;
    tabMode->Init(first);
    if (openTab.empty()) ChangeTab(first);  // tabs that are hidden until somebody could go tell nothing
    // Needs the lists that ChangeTab has just filled.
    ShowInReady(int32_t(uid));
    const auto lacksEnergy = [](const auto& one) { return ExpeditionUtil::WhyNot(Team(), *one, Now()) == ExpeditionUtil::NoEnergy; };
    // The flag is cleared first, whether or not anybody lacks oil, so the offer comes at most once
    // for each request.
    if (std::exchange(Param()->showGameResourceLocationInfoPopup, false) &&
        std::ranges::any_of(listReady->AllFilteredSources(), lacksEnergy))
        StartExpeditionSequence::OfferEnergy("code.expeditionviewcontextexpeditionlist.6");
}

/// Turns to the page that it stands on. Whoever has come to send a squad that isn't listed hears why.
void ExpeditionView::ShowInReady(int32_t uid) {
    const auto& ready = listReady->AllFilteredSources();
    const auto at = std::ranges::find(ready, uid, &ExpeditionSchema::uid);
    // Pages count from 1 and Turn takes a step, not a page. Index 5 lies on page 5 / 2 + 1 = 3;
    // from page 1 that is a step of 2.
    if (at != ready.end()) return Turn(int32_t(at - ready.begin()) / RowsOnPage + 1 - listReady->CurPage());
    const Ptr<ExpeditionSchema> own = Team().GetExpedition(uid);
    const bool onlyLooks = uid == 0 || ExpeditionSchemaUtil::GetExpeditionType(uid) == ExpeditionType::AdventMission;
    // Silent without a squad, for guests, and for a squad with an end time, which has already been
    // sent.
    if (onlyLooks || (own && own->endTime != 0)) return;
    // Only the uid is filled in and the degree keeps its default, so WhyNot gives a reason that
    // doesn't come from a harder degree.
    ExpeditionSchema easiest;
    easiest.uid = uid;
    const char* why = ExpeditionUtil::WhyNot(Team(), easiest, Now());
    UIAlert::Tell(why && why != ExpeditionUtil::NoEnergy ? why : "ui.expedition.harderfirst");  // only so many are listed
}

void ExpeditionView::OnCleanup() {
    // OnStartup reads this as the first tab.
    Param()->startupMode = openTab;
    // The timers of WatchTimes call back through a bare this, so they must not outlive the screen.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}

void ExpeditionView::ChangeTab(const String& tabName) {
    const int64_t now = Now();
    List<Ptr<ExpeditionSchema>> started = Empty, ready = Empty;
    back = Empty;
    bool hasAny = false;  // whatever tab is open: before that there is nothing to sort
    for (const Tab& tab : Tabs)
        for (const auto& expedition :
             IsOpen(tab) ? ExpeditionUtil::FindExpeditions(Team(), tab.type, now) : List<Ptr<ExpeditionSchema>>(Empty)) {
            const ExpeditionState state = ExpeditionUtil::GetExpeditionState(Team(), *expedition, now);
            hasAny = true;
            // Comes before the test of the tab name, so a squad that is home reaches the stage
            // even from a tab that isn't open.
            if (state == ExpeditionState::WaitComplete) back.push_back(expedition);  // whatever tab is open
            else if (tabName == "All" || tabName == tab.name) (state == ExpeditionState::Started ? started : ready).push_back(expedition);
        }
    // Whoever is home soonest stands first.
    std::ranges::sort(started, {}, [](const auto& expedition) { return expedition->endTime; });

    UIExpeditionListSorter::ExpeditionDefaultSorter(ready);

    // Set before the list is renewed below, so that the rows it fills already know what a start
    // leads to.
    listReady->postProcessor = [this](UIExpeditionListElem& elem) { elem.onStartExpedition = [this] { OnStarted(); }; };
    // Exchange returns the tab that was open before. Only a change of tab goes back to page 1; a
    // Renew on the same tab leaves the player on his page.
    if (std::exchange(openTab, tabName) != tabName) listReady->SetPage(1);
    listStarted->SetSourceList(started).Renew();
    listReady->SetSourceList(ready).Renew();
    switcherHasStarted->Switch(!started.empty());
    switcherHasReady->Switch(!ready.empty());
    Switch(switcherHasAny, hasAny);
    Switch(switcherIsUsedUp, AreBattlesUsedUp(tabName));
    // WhyNotSendAll reads back and the sources of both lists, so all three must be filled by now.
    Switch(switcherCanSendAll, !WhyNotSendAll());
    Write(labelAllEnergy, FormatValue(StartExpeditionSequence::EnergyOf(StartExpeditionSequence::Startable(ready))).Text("N0"));
    RefreshLabelPage();
    ShowBack();
    WatchTimes();
}

void ExpeditionView::Renew() {
    ChangeTab(tabMode->Source());
    NotifierManager::Instance().InvalidateAll();
}

/// The first who came back stand on the stage.
void ExpeditionView::ShowBack() {
    switcherIsBack->Switch(!back.empty());
    switcherHasMoreBack->Switch(back.size() > 1);
    if (!back.empty()) {
        labelBack->SetText(Localizer::LT("ui.expedition.back"));
        labelBackDesc->SetText(
            Localizer::LTFormat("ui.expedition.after", NameOfExpedition(*back[0]), DegreeOfExpedition(*back[0]), back[0]->repeatCnt));
    }
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    const int32_t wanted = back.empty() ? -1 : back[0]->uid;
    // Without a background shownBack stays untouched, so a later call tries again. If the same
    // squad is shown already, its actors are left standing instead of being built anew on each
    // Renew.
    if (!stage.Current() || shownBack == wanted) return;
    shownBack = wanted;
    stage.ClearActors();
    const auto place = [&stage](int32_t spot, const Ptr<ActorSchema>& who) {
        stage.CreateActor(spot, who, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    };
    if (back.empty()) return place(1, RozoAndPetUtil::CreateRozoActorSchema());
    constexpr int32_t Places = 3;
    const auto heroes = HeroesOfExpedition(*back[0]);
    // Spots count from 1, heroes from 0. Of five heroes the first three get spots 1 to 3.
    for (int32_t i = 0; i < std::min(Places, int32_t(heroes.size())); ++i) place(i + 1, heroes[size_t(i)]);
}

void ExpeditionView::WatchTimes() {
    TimeEventSystem& times = TimeEventSystem::Attach(Object());
    // ChangeTab comes through here each time, so the timers of the previous pass go first, along
    // with the rows they were made for.
    times.Clear();
    const List<UIExpeditionListElem*> rows = listStarted->ContElems();
    // These only move the leaders and their clocks; the renewal at the end belongs to the timers
    // named Back.
    for (size_t i = 0; i < rows.size(); ++i)
        times
            .SetTimeout(Format("RemainedExpeditionCompleteTime_{0}", rows[i]->Source()->uid), TimeEventPriority::High,
                        std::max<int64_t>(1, rows[i]->Source()->endTime + 1 - Now()))
            .SetOnUpdate([row = Ref<UIExpeditionListElem>(rows[i])](int64_t) {
            if (row) row->RefreshTime(Now());
        });
    // Whoever comes home is welcomed on each tab.
    for (const auto& expedition : Team().expeditions)
        times.SetTimeout(Format("Back_{0}", expedition->uid), TimeEventPriority::VeryHigh, expedition->endTime + 1 - Now())
            .SetOnTime([this](int64_t) {
            // Renew sets all timers afresh through WatchTimes, so this one has no reason to go on.
            Renew();
            return TimeEventOnTimeResult::StopRunning;
        });
    // New battles open new roads.
    const auto* set = StageRows().FindMissionSetData(MissionSetType::Normal);
    times.SetPlanStartTime("NewBattles", TimeEventPriority::Medium, set->resetSetBattleCntPlan)
        .SetOnUpdate([this](int64_t left) {
        for (const auto& label : labelsNewBattles)
            Write(label, Localizer::LTFormat("code.adventmissionview.6", TimeFormatter::GetRemainTimeString(left)));
    }).SetOnTime([this](int64_t) {
        Renew();
        return TimeEventOnTimeResult::StopRunning;
    });
}

// ---- the buttons ----

void ExpeditionView::ShowLockAlert(const String& tabName) {
    // "All" and unknown names aren't found, and then nothing is shown.
    const auto tab = std::ranges::find(Tabs, tabName, [](const Tab& one) { return String(one.name); });
    if (tab != std::end(Tabs)) UIAlert::Show(UnlockDescTool::BuildLockNotice(int32_t(tab->opensWith)));
}
void ExpeditionView::OnClickExpeditionInfo() { UIExpeditionInfoPopup::Show(nullptr); }
void ExpeditionView::ClickBackSquadInfo() {
    if (!back.empty()) UIExpeditionSquadInfoPopup::Show(back[0], nullptr);
}

void ExpeditionView::Turn(int32_t pages) {
    if (pages == 0) return;
    const int32_t page = listReady->CurPage() + pages;
    // The page stays where it is: one step back from page 1 would be page 0, which is refused with
    // a notice.
    if (!listReady->HasPage(page)) return UIAlert::Refuse("code.expeditionviewcontextexpeditionlist.1");
    listReady->SetPage(page).Renew();
    RefreshLabelPage();
}
void ExpeditionView::RefreshLabelPage() {
    switcherHasPages->Switch(listReady->PageCount() > 1);
    Switch(switcherHasPrevPage, listReady->HasPage(listReady->CurPage() - 1));
    Switch(switcherHasNextPage, listReady->HasPage(listReady->CurPage() + 1));
    labelPage->SetText(Format("{0} / {1}", listReady->CurPage(), listReady->PageCount()));
}

void ExpeditionView::OnStarted() {
    UIAlert::Tell("code.expeditionviewcontextexpeditionlist.2");
    Renew();
}
/// Together they go only when nobody is out: so the player fetches home who waits for him.
const char* ExpeditionView::WhyNotSendAll() const {
    // Returns the key of the reason, or null when they may go. ChangeTab uses it for the switcher
    // and the button for its refusal, so both follow one rule.
    if (!back.empty() || !listStarted->Sources().empty()) return "code.expeditionviewcontextexpeditionlist.3";
    return StartExpeditionSequence::Startable(listReady->Sources()).empty() ? "code.expeditionviewcontextexpeditionlist.5" : nullptr;
}
void ExpeditionView::ClickStartAllExpedition() {
    // Asked again at the click, since the switcher shows only how things stood at the last
    // ChangeTab.
    if (const char* why = WhyNotSendAll()) return UIAlert::Refuse(why);
    UIExpeditionAllStartPopup::Show(StartExpeditionSequence::Startable(listReady->Sources()),
                                    [self = Ref<ExpeditionView>(this)](UIPopupResult result) {
        if (self && result == UIPopupResult::Yes) self->OnStarted();
    });
}

void ExpeditionView::Collect(const List<Ptr<ExpeditionSchema>>& expeditions) {
    // The result is ignored: whether it succeeded or not, the screen is rebuilt from what the team
    // now holds.
    GetExpeditionRewardSequence::Run(expeditions, {this, [this](bool) { Renew(); }});
}
void ExpeditionView::ClickComplete() {
    if (!back.empty()) Collect({back[0]});
}
void ExpeditionView::ClickCompleteAll() { Collect(back); }

}  // namespace game
