/*
 * Runs the page from which a company enters the survival mode. Enter drops the entry, asks the
 * server for a fresh one and then for the top ranking; InvalidateState redraws the page from
 * whatever entry is there at the time. Timers call Enter again when the reward resets or the
 * preparation ends. StartBattle leads through a popup to RequestBattle, which brings the entry up
 * to date before GoIn opens the battle. Many answers can arrive after the page has closed, so
 * their handlers check the view before they touch it.
 */
#include "screens/pvp/SurvivalPvpView.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/modes/SurvivalPvpDeals.h"
#include "account/modes/SurvivalPvpEntrySchemaUtil.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RankRecords.h"
#include "data/RecordLists.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/parts/hero/UIActorInfo.h"
#include "screens/parts/hero/UIActorRaceTagInfo.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/pvp/SurvivalPvpPopups.h"
#include "screens/pvp/SurvivalPvpRun.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/SurvivalPvpRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(SurvivalPvpView, myEntryInfo, labelTodayAttrTag, labelStrongAttrTag, labelRemainedActorNum, labelRemainedBattleCnt,
        labelRemainedBattleCntResetTime, labelAtkSquadBattlePower, infoTodayAttrTag, infoStrongAttrTag, listAtkSquadActors, switcherByState,
        switcherCanGetDailyReward, switcherHasRound, topRankingConfigs)
METHODS(SurvivalPvpView, MoveToSquadView, ShowRank, ShowReward, ShowTodayAttr, AssignTier, StartBattle, GetDailyReward, NextRankPage,
        PrevRankPage, OnCenterTouchEnter, OnLeftTouchEnter, OnRightTouchEnter)

namespace {

const Screen<SurvivalPvpView> screen({.title = "code.uitopbar.51", .music = SoundCategory::SurvivalPvpView, .hasPurses = false});

}  // namespace

// ---- coming in ----

void SurvivalPvpView::ResetPrivateVariables() {
    _myEntry = nullptr;
    _deadActorNum = _totalRank = _prevRank = _curRankPage = 0;
    _topRankTeamSchemas = Empty;
}
void SurvivalPvpView::OnStartup() {
    // The places stay hidden until a ranking has arrived to fill them.
    for (const auto& place : topRankingConfigs) Show(place->root, false);
    ViewBackgroundManager::Instance().ChangeBackground("SurvivalPvp");
    // One timer does two jobs: while it runs it refreshes the countdown and watches for a change
    // of element, and when the reward resets it enters afresh, since the old entry is out of date
    // by then.
    TimeEventSystem::Attach(Object())
        .SetPlanStartTime("resetReward", TimeEventPriority::VeryHigh, SurvivalPvpDeals::Rules().rewardResetPlan)
        .SetOnUpdate([this](int64_t remaining) {
        // In the week's last day a run that is still open gets a different text with the
        // countdown, because the week's end closes it too.
        const bool endsRun =
            _myEntry && SurvivalPvpDeals::IsInRun(*_myEntry, Now()) && SurvivalPvpDeals::WeekLeft(Now()) <= PlanSchemaUtil::OneDay;
        Write(labelRemainedBattleCntResetTime, Localizer::LTFormat(endsRun ? "ui.survival.lastday" : "code.survivalpvpview.3",
                                                                   TimeFormatter::GetRemainTimeString(remaining)));
        // Elements have days of their own, which needn't begin with the servers' midnight.
        if (StageRows().GetSurvivalPvpAttrTagByTime(Now()) != _todayAttrTag) InvalidateState();
    }).SetOnTime([this](int64_t) { return Enter(), TimeEventOnTimeResult::StopRunning; });
    Object().GetOrAdd<Podium>();
    Enter();
}
void SurvivalPvpView::OnCleanup() {
    // The timers' callbacks hold a bare pointer to this view, so they have to go when it closes.
    TimeEventSystem::Attach(Object()).Clear();
    ViewBackgroundManager::Leave();
}

void SurvivalPvpView::Enter() {
    // Until the new answer is there, the page shows a waiting state and the buttons that need an
    // entry do nothing or refuse.
    _myEntry = nullptr;
    InvalidateState();
    // Set before the early returns below, so that a page left open during the preparation enters
    // by itself when the time is up.
    if (const int64_t left = SurvivalPvpDeals::PreparationLeft(Now()); left > 0)
        TimeEventSystem::Attach(Object()).SetTimeout("prepared", TimeEventPriority::High, left).SetOnTime([this](int64_t) {
            return Enter(), TimeEventOnTimeResult::StopRunning;
        });
    if (SurvivalPvpDeals::IsPreparing(Now())) return;
    if (!SurvivalPvpDeals::HasSquads(Team())) return RequestTopRanking();  // whoever is new sees who plays here
    AskServer<GameRequest::EnterSurvivalPvp>({}, [self = Ref(this)](const auto& answer) {
        // A score below 1 counts as not yet set and starts from the default: 0 with a default of
        // 1000 becomes 1000.
        if (answer.entry->score < 1) answer.entry->score = answer.entry->defaultScore;
        // The team's entry and the penalty concern the account, not this page, so both are dealt
        // with before the check whether the view is still open.
        Team().SetupSurvivalPvpEntry(answer.entry);
        if (answer.hasPenalty) SurvivalPvpUtil::ShowPenaltyPopup(answer.prevScore - answer.newScore, nullptr);
        if (!self || !self->IsStarted()) return;
        self->_myEntry = answer.entry;
        self->_deadActorNum = answer.deadActorNum;
        self->_totalRank = answer.totalRank;
        self->_prevRank = answer.prevRank;
        self->InvalidateState();
        self->RequestTopRanking();
    }, [self = Ref(this)] {
        const String& error = GameClient::Instance().LastErrMsg();
        // The server's word goes before the local clock: it may still be preparing when this side
        // thinks that it is over. The switcher is set directly, because InvalidateState would go
        // by the clock.
        if (error == "SurvivalPvp_Preparing") {
            if (self && self->switcherByState) self->switcherByState->Switch("Preparing");
            return true;
        }
        if (error != "ContentsLocked") return false;
        // A lesson that is under way is ended first, since the popup sends the player back and its
        // steps would lose their page.
        TutorialManager::EndAll();
        UIMessagePopup::Show(Localizer::LT("code.survivalpvpview.1"), [self](UIPopupResult) {
            if (self && self->IsStarted()) ViewLoader::Instance().BackToPrev();
        });
        return true;
    });
}

void SurvivalPvpView::InvalidateState() {
    _todayAttrTag = StageRows().GetSurvivalPvpAttrTagByTime(Now());
    const bool hasTier = _myEntry && SurvivalPvpEntrySchemaUtil::IsActivelyAssignedTier(*_myEntry, Now());
    // The first case that fits wins. Missing squads go before everything else, and hasTier can
    // only be true with an entry, so "Ready" implies that there is one.
    if (switcherByState)
        switcherByState->Switch(!SurvivalPvpDeals::HasSquads(Team())   ? "Squads"
                                : SurvivalPvpDeals::IsPreparing(Now()) ? "Preparing"
                                : !_myEntry                            ? "Entering"
                                : hasTier                              ? "Ready"
                                                                       : "NoTier");
    Switch(switcherCanGetDailyReward, _myEntry && _myEntry->rewardRank > 0);
    // Everything below reads the entry without testing it again. Without an active tier these
    // parts keep what they showed before.
    if (!hasTier) return;
    if (myEntryInfo)
        myEntryInfo->SetSource(_myEntry,
                               std::make_shared<UISurvivalPvpEntryInfoParam>(Session::Instance().TeamPtr(), _totalRank, _prevRank));
    const bool isInRun = SurvivalPvpDeals::IsInRun(*_myEntry, Now());
    // A negative count is shown as 0. An open run can be continued even with no battles left, so
    // it counts as a round of its own.
    const int32_t left = std::max(0, SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(_myEntry.get(), Now()));
    Switch(switcherHasRound, isInRun || left > 0);
    Write(labelRemainedBattleCnt, isInRun ? Localizer::LT("ui.survival.waits")
                                          : Localizer::LTFormat("ui.survival.left", left, SurvivalPvpDeals::Rules().maxBattleCnt));
    const int32_t owned = int32_t(Team().actors.size());
    // With 40 heroes owned and 3 dead, this is given 37 and 40.
    Write(labelRemainedActorNum, Localizer::LTFormat("code.survivalpvpview.2", owned - _deadActorNum, owned));

    // All who wait there have today's element: whoever is strong against it helps.
    const int32_t today = _todayAttrTag, strong = RaceData::GetWeakTag(today);
    const auto showTag = [](const Ref<UIActorRaceTagInfo>& info, const Ref<UILabel>& label, int32_t tag) {
        if (info) info->SetSource(UIActorRaceTagInfoSource::Of(tag).front());
        Write(label, ActorDescTool::BuildRaceAttrTag(tag));
    };
    showTag(infoTodayAttrTag, labelTodayAttrTag, today);
    showTag(infoStrongAttrTag, labelStrongAttrTag, strong);
    // The entry is passed only during a run; otherwise HeroesOf gets null, so that no state from a
    // run already over is handed to it.
    const auto heroes = SurvivalPvpDeals::HeroesOf(Team(), SquadSchema::SurvivalPvpAtkSquadIdx,
                                                   SurvivalPvpDeals::IsInRun(*_myEntry, Now()) ? _myEntry.get() : nullptr);
    List<String> ids = Empty;
    List<Ptr<ActorSchema>> actors = Empty;
    for (const auto& hero : heroes) {
        ids.push_back(hero.actor->_id);
        actors.push_back(hero.actor);
    }
    Write(labelAtkSquadBattlePower, Format("{0:N0}", Team().CalcBattlePowerByActorIds(ids, int32_t(EquipPresetIdx::Pvp))));
    if (!listAtkSquadActors) return;
    // The list calls this for its elements after this function may have returned, so the heroes
    // are captured by value. It has to be set before the sources are renewed.
    listAtkSquadActors->postProcessor = [heroes, strong](UIActorListElem& element) {
        // Matched by pointer, which works because the list's sources are the very actors taken
        // from these heroes. An element without a match isn't marked dead.
        const auto who = std::ranges::find(heroes, element.Source(), [](const auto& hero) { return hero.actor; });
        element.SetTagActive("Dead", who != heroes.end() && !who->isAlive);
        // Tags are bits: a hero whose tag is 6 is marked when strong is 2 or 4, but not when it is
        // 1.
        element.SetTagActive("Strong", element.RaceData() && (element.RaceData()->tag & strong));
        element.SetParamOnly(UIActorInfoParam::Own(int32_t(EquipPresetIdx::Pvp)));
    };
    listAtkSquadActors->SetSourceList(actors).Renew();
}

void SurvivalPvpView::MoveToSquadView() {
    const auto param = std::make_shared<SquadViewParam>();
    param->initialSquadIdx = SquadSchema::SurvivalPvpAtkSquadIdx;
    param->allowZero = false;
    ViewLoader::Instance().Push(ViewType::SquadView, param);
}

void SurvivalPvpView::ShowRank() {
    if (_myEntry) UISurvivalPvpRankingPopup::Show(_myEntry, _prevRank);
}
// Works without an entry as well, with rank 0, so that newcomers can look at the rewards. The
// ranking popup above needs the entry itself.
void SurvivalPvpView::ShowReward() { UISurvivalPvpRewardPopup::Show(_myEntry ? _myEntry->rank : 0, _totalRank); }
void SurvivalPvpView::ShowTodayAttr() { UISurvivalPvpAttrTagRotationInfoPopup::Show(); }

void SurvivalPvpView::AssignTier() {
    if (!_myEntry) return;
    UISurvivalPvpEntryPopup::Show(UISurvivalPvpEntryPopup::Mode::AssignTier, *_myEntry, nullptr,
                                  [self = Ref<SurvivalPvpView>(this)](UIPopupResult result) {
        if (!self || !self->_myEntry || result != UIPopupResult::Yes) return;
        // Tier 0 means that none is assigned, so it can be asked for at once. Any other tier has
        // to be reset first, and the new one is requested only after that has succeeded.
        if (self->_myEntry->tier == 0) return self->RequestTier();
        AskServer<GameRequest::ResetSurvivalPvpTier>({}, [self] {
            if (self) self->RequestTier();
        });
    });
}
void SurvivalPvpView::RequestTier() {
    AskServer<GameRequest::AssignSurvivalPvpTier>({}, [self = Ref<SurvivalPvpView>(this)](const auto& answer) {
        if (!self || !self->IsStarted()) return;
        // The answer brings only a rank here, so the entry with its new tier is fetched again by
        // Enter. The popup for the rank doesn't wait for that.
        self->Enter();
        if (answer.rank > 0) UISurvivalPvpNewRankPopup::Show(answer.rank, UISurvivalPvpNewRankPopup::Mode::AssignTier, nullptr);
    });
}

void SurvivalPvpView::GetDailyReward() {
    // Without a positive rewardRank there is nothing to collect; the message tells a reward
    // already taken from one that was never there.
    if (!_myEntry || _myEntry->rewardRank < 1)
        return UIAlert::Refuse(_myEntry && _myEntry->rewardRank == SurvivalPvpDeals::Taken ? "code.flagpvpview.15" : "code.flagpvpview.20");
    UISurvivalPvpGetRewardPopup::Show(_myEntry, [self = Ref<SurvivalPvpView>(this)](UIPopupResult) {
        if (self && self->IsStarted()) self->InvalidateState();
    });
}

// ---- the way in ----

void SurvivalPvpView::StartBattle() {
    if (!_myEntry) return;
    const int32_t left = SurvivalPvpEntrySchemaUtil::GetRemainedBattleCnt(_myEntry.get(), Now());
    // The limit holds for new runs only: one that has begun can be continued with 0 battles left.
    if (!_myEntry->isBattleStarted && left < 1) return UIAlert::Refuse("code.survivalpvpview.4");
    const Ref<SurvivalPvpView> self(this);
    using Mode = UISurvivalPvpEntryPopup::Mode;
    // Choosing a cycle starts there without a restart. Yes goes on with cycle 1 and no restart, No
    // asks for a restart from cycle 1, and any other way of closing the popup does nothing.
    UISurvivalPvpEntryPopup::Show(_myEntry->isBattleStarted ? Mode::ContinueBattle : Mode::StartBattle, *_myEntry, [self](int32_t cycle) {
        if (self) self->RequestBattle(false, cycle);
    }, [self](UIPopupResult result) {
        if (self && (result == UIPopupResult::Yes || result == UIPopupResult::No)) self->RequestBattle(result == UIPopupResult::No, 1);
    });
}
void SurvivalPvpView::RequestBattle(bool restart, int32_t cycle) {
    AskServer<GameRequest::StartSurvivalPvpBattle>(this, {.restart = restart, .cycle = cycle}, [this, restart, cycle](const auto& answer) {
        if (!_myEntry) return;
        SurvivalPvpEntrySchema& entry = *_myEntry;
        // A continued run must not pass through BeginRun, which would begin it anew; the cycle
        // then matters only to the request.
        if (restart || !entry.isBattleStarted) SurvivalPvpDeals::BeginRun(Team(), entry, cycle, GameClient::Instance().LastTimestamp());
        entry.attrTag = answer.attrTag;
        if (!restart) return GoIn(entry);
        // The run that was given up may have been the best: only the server knows how far it had got.
        AskServer<GameRequest::EnterSurvivalPvp>(this, {}, [this](const auto& house) {
            // The fresh entry replaces the old one in both places before GoIn, which reads the
            // element and the count of exits from it.
            Team().SetupSurvivalPvpEntry(house.entry);
            _myEntry = house.entry;
            GoIn(*_myEntry);
        });
    }, [this](GameResponseType type) {
        if (IsStarted() && type == GameResponseType::SpecifiedError) Enter();  // the House isn't as he sees it
    });
}
// Both values are copied into a new run object, so the battle doesn't depend on this view or its
// entry.
void SurvivalPvpView::GoIn(const SurvivalPvpEntrySchema& entry) {
    const auto run = std::make_shared<SurvivalPvpRun>();
    run->attrTag = entry.attrTag;
    run->exitCnt = entry.exitCnt;
    ViewLoader::Instance().Push(ViewType::BattleView, SurvivalPvpBattle::ParamOf(run));
}

// ---- who got furthest ----

void SurvivalPvpView::RequestTopRanking() {
    constexpr int32_t Shown = 9;
    // It has a name so that it lasts until the function ends and spans the request below; an
    // unnamed one would be gone at once.
    const GameClient::Glance glance;  // he may go on meanwhile
    AskServer<GameRequest::GetSurvivalPvpTopRanking>(this, {.startRank = 1, .num = Shown}, [this](const auto& answer) {
        // The teams get their actors before any of them is put on the podium.
        for (const auto& team : answer.teams)
            if (team) team->SetupServerBulkDatas({.actors = answer.actors});
        _topRankTeamSchemas = Empty;
        // The order follows the ranks, not the teams, which may come in any order. A row without a
        // matching team adds nothing to the list.
        for (const auto& row : answer.ranks)
            if (const Ptr<TeamSchema> team = FindRecord(answer.teams, &TeamSchema::_id, row->m)) _topRankTeamSchemas.push_back(team);
        RefreshTopRankingInfos();
    });
}
void SurvivalPvpView::TurnPage(int32_t by) {
    // With no teams there are no pages to turn, and the podium stays as it is.
    if (_topRankTeamSchemas.empty()) return;
    _curRankPage = Podium::TurnPage(_curRankPage, by, topRankingConfigs.size(), _topRankTeamSchemas.size());
    RefreshTopRankingInfos();
}
void SurvivalPvpView::RefreshTopRankingInfos() {
    ViewBackgroundManager::Instance().ClearActors();
    for (size_t i = 0; i < topRankingConfigs.size(); ++i) {
        // Counted from 0: with three places, the last one on page 1 is 1 * 3 + 2 = 5 and is shown
        // as 6. On the last page this can lie past the end of the list, which is why ValueAt is
        // asked instead of indexing directly.
        const size_t rank = size_t(_curRankPage) * topRankingConfigs.size() + i;
        topRankingConfigs[i]->Stand(int32_t(i), int32_t(rank) + 1, Localizer::LTFormat("code.survivalpvpview.5", int32_t(rank) + 1),
                                    _topRankTeamSchemas.ValueAt(int64_t(rank)));
    }
}

}  // namespace game
