/*
 * Runs the league page, from entering a day's league to rivals, battles, tier and rewards. Enter
 * drops the entry and lets CurrentState decide what to ask for; RequestEnter brings the entry, on
 * which nearly everything else hangs, and then asks for the best companies and, once there is a
 * tier, the rivals. Both lists live in the session's TeamCache and outlast the page. Answers may
 * arrive after the page has closed, so they book their results on a captured entry or the cache
 * first and touch the page only if it is still started.
 */
#include "screens/pvp/FlagPvpView.h"

#include <algorithm>

#include "account/modes/FlagPvpDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/ServerBulkDatas.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/Character.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"
#include "data/StageRecords.h"
#include "data/TimeEventSystem.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/record/Record.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/lesson/TutorialManager.h"
#include "screens/mission/UIBattleContinuousInfo.h"
#include "screens/parts/economy/GameResourceNotAppliablePopupUtil.h"
#include "screens/parts/team/SquadViewParam.h"
#include "screens/parts/team/UISquadInfo.h"
#include "screens/pvp/FlagPvpPopups.h"
#include "screens/pvp/FlagPvpViewUtil.h"
#include "screens/pvp/UIFlagPvpEntryInfo.h"
#include "screens/pvp/UIFlagPvpGrandSquadList.h"
#include "screens/pvp/UIFlagPvpRankingPopup.h"
#include "screens/pvp/UIFlagPvpStatPopup.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "server/requests/FlagPvpRequests.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/ProgressBlock.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(FlagPvpView, myEntryInfo, listEntryInfo, squadInfo, listSquad, labelRemainedResetCnt, switcherByState, switcherCanGetDailyReward,
        switcherIsGrand, switcherIsIn, switcherCanCallRivals, switcherCanResetTier, switcherHasUnfought, topRankingConfigs)
METHODS(FlagPvpView, ShowReward, ShowRank, ShowRecord, ShowStat, GetDailyReward, AssignTier, ResetTier, ResetOpponents, DoContinuousBattle,
        MoveToFlagPvpSquad, NextRankPage, PrevRankPage, OnCenterTouchEnter, OnLeftTouchEnter, OnRightTouchEnter)

namespace {

const Screen<FlagPvpView> screen({.title = [](const ScreenState& state) -> ScreenTitle {
                                      const auto* param = state.Param<FlagPvpViewParam>();
                                      return param && param->type == FlagPvpType::Grand ? "code.uitopbar.30" : "code.uitopbar.9";
                                  }, .music = SoundCategory::FlagPvpView, .hasPurses = false});

constexpr size_t ShownOnStage = 9;  // of the best companies

TeamCache& Cache() { return *Session::Instance().TeamCache(); }

}  // namespace

void FlagPvpView::ResetPrivateVariables() {
    _entry = nullptr;
    _totalRank = _curRankPage = 0;
}

// ---- coming in ----

void FlagPvpView::OnStartup() {
    Switch(switcherIsGrand, Param()->type == FlagPvpType::Grand);
    if (listEntryInfo) listEntryInfo->Clear();
    for (const auto& place : topRankingConfigs) Show(place->root, false);
    ViewBackgroundManager::Instance().ChangeBackground("FlagPvp");
    Object().GetOrAdd<Podium>();
    const FlagPvpData* data = FlagPvpDeals::DataOf(Type());
    if (!data) return;
    // If the reward plan starts anew while the page is open, the entry belongs to a past day.
    // Enter throws it away and goes through the whole arrival again.
    TimeEventSystem::Attach(Object())
        .SetPlanStartTime("resetReward", TimeEventPriority::VeryHigh, data->resetRewardPlan)
        .SetOnTime([this](int64_t) { return Enter(), TimeEventOnTimeResult::StopRunning; });
    Enter();
}
void FlagPvpView::OnCleanup() {
    // The timed callbacks hold a bare this, so they must be cleared before the page goes.
    TimeEventSystem::Attach(Object()).Clear();
    if (TeamSaveData* save = Session::Instance().TeamSaveData(); save && _entry && _entry->rank > 0)
        save->SaveLastFlagPvpRank(Type(), _entry->rank);  // next time one sees how one has moved
    ViewBackgroundManager::Leave();
}

const char* FlagPvpView::WhyNotIn() const {
    // Squads are checked before the entry because Enter does not ask for an entry without them;
    // the other way round, a newcomer would be told to wait for something that is not coming. Null
    // means that one is in.
    if (!FlagPvpDeals::HasSquads(Team(), Type())) return "commonstring.msg.flagPvpAfterSquadSetting";
    return _entry ? nullptr : "Error_FlagPvp_Preparing";
}
bool FlagPvpView::IsIn() const {
    const char* whyNot = WhyNotIn();
    if (whyNot) UIAlert::Refuse(whyNot);
    return !whyNot;
}
FlagPvpView::State FlagPvpView::CurrentState() const {
    const FlagPvpData* data = FlagPvpDeals::DataOf(Type());
    // The order matters: each test relies on those above it, and HasTier may only be reached with
    // an entry, as it is dereferenced there. A missing data row counts as Preparing.
    if (!FlagPvpDeals::HasSquads(Team(), Type())) return State::Squads;
    if (!data || FlagPvpDeals::IsPreparing(*data, Now())) return State::Preparing;
    if (!_entry) return State::Entering;
    return FlagPvpDeals::HasTier(*_entry, Now()) ? State::Rivals : State::NoTier;
}
void FlagPvpView::ShowState(State state) {
    // The enum's value is the index here, so the names must keep the order of State. A state put
    // in between needs its name at the same place.
    constexpr const char* Names[] = {"Squads", "Preparing", "Entering", "NoTier", "Rivals"};
    if (switcherByState) switcherByState->Switch(Names[int(state)]);
}

void FlagPvpView::Enter() {
    // With the entry gone, Refresh shows only the state and the squads and then stops, so nothing
    // of the old day is written again while the new entry is on its way.
    _entry = nullptr;
    Refresh();
    if (CurrentState() == State::Preparing)
        TimeEventSystem::Attach(Object())
            .SetTimeout("prepared", TimeEventPriority::High, FlagPvpDeals::PreparationLeft(*FlagPvpDeals::DataOf(Type()), Now()))
            .SetOnTime([this](int64_t) { return Enter(), TimeEventOnTimeResult::StopRunning; });
    if (CurrentState() == State::Entering) GetWorld().Start(*this, EnterOnceCounted());
    if (CurrentState() == State::Squads) RequestTopRanking();  // whoever is new sees who plays here
}
/// In the first seconds of a day the servers still count.
Routine FlagPvpView::EnterOnceCounted() {
    constexpr int64_t Counting = 5001;
    const FlagPvpData& data = *FlagPvpDeals::DataOf(Type());
    // Times are in milliseconds. Whoever comes 2000 after the start of the period is below 5001
    // and waits the full five seconds, not just the rest; whoever comes at 5001 or later does not
    // wait. The wait is unscaled, so the game's speed does not change it.
    if (Now() < PlanSchemaUtil::GetPeriodStart(data.resetRewardPlan, Now()) + Counting) {
        const ProgressBlock block(Localizer::LT("code.flagpvpview.23"));
        co_await UnscaledSeconds(5);
    }
    // The entry is asked for only after this check has called back, whatever it reports. The page
    // may have closed by then, hence the test of self.
    FlagPvpViewUtil::CheckUnfinishedFlagPvpBattle([self = Ref<FlagPvpView>(this)](bool) {
        if (self && self->IsStarted()) self->RequestEnter();
    });
}

void FlagPvpView::RequestEnter() {
    AskServer<GameRequest::EnterFlagPvp>({Type()}, [self = Ref(this)](const auto& answer) {
        // The team gets its entry even if the page has closed meanwhile; only what follows needs
        // the page.
        Team().SetupFlagPvpEntry(answer.entry);
        if (!self || !self->IsStarted()) return;
        self->_entry = answer.entry;
        self->_totalRank = answer.totalRank;
        self->Refresh();
        self->RequestTopRanking();
        if (self->CurrentState() == State::Rivals) self->RequestRivals(false);
    }, [self = Ref(this)] {
        const String& error = GameClient::Instance().LastErrMsg();
        if (error == "FlagPvp_Preparing") {
            // The state is set directly because CurrentState goes by the local clock and the
            // missing entry, and could still say Entering although the server has refused.
            if (self) self->ShowState(State::Preparing);
            return true;
        }
        if (error != "ContentsLocked") return false;
        TutorialManager::EndAll();
        UIMessagePopup::Show(Localizer::LT("code.flagpvpview.17"), [self](UIPopupResult) {
            if (self && self->IsStarted()) ViewLoader::Instance().BackToPrev();
        });
        return true;
    });
}

void FlagPvpView::Refresh() {
    const State state = CurrentState();
    ShowState(state);
    if (listSquad && Param()->type == FlagPvpType::Grand) {
        List<Ptr<SquadSchema>> squads = Empty;
        for (const int32_t idx : FlagPvpDeals::AttackSquadsOf(Team(), Type()))
            if (const Ptr<SquadSchema> squad = Team().GetSquad(idx)) squads.push_back(squad);
        listSquad->ShowSquadsOf(Session::Instance().TeamPtr(), squads);
    }
    Switch(switcherIsIn, !WhyNotIn());
    // Everything above works without an entry, and everything below dereferences it. CanCallRivals
    // and UntilNewTier do not check for themselves, so they must stay below this line.
    if (!_entry) return;
    Switch(switcherCanCallRivals, CanCallRivals());
    Switch(switcherCanResetTier, UntilNewTier() <= 0);
    TimeEventSystem::Attach(Object()).SetTimeout("newTier", TimeEventPriority::Medium, UntilNewTier()).SetOnTime([this](int64_t) {
        return Refresh(), TimeEventOnTimeResult::StopRunning;
    });
    Switch(switcherHasUnfought, FlagPvpDeals::HasUnfought(*_entry));
    const auto param = std::make_shared<UIFlagPvpEntryInfoParam>(Session::Instance().TeamPtr(), _totalRank);
    if (myEntryInfo) myEntryInfo->SetSource(_entry, param);
    Switch(switcherCanGetDailyReward, _entry->rewardRank > 0);
    if (squadInfo) {
        const auto source = std::make_shared<UISquadInfoSource>();
        source->squadIdx = FlagPvpDeals::AttackSquadsOf(Team(), Type())[0];
        source->squadSchema = Team().GetSquad(source->squadIdx);
        squadInfo->SetSource(source);
    }
    const FlagPvpData& data = *FlagPvpDeals::DataOf(Type());
    // Free and paid calls share one counter. With 3 free calls and 1 used, the label says 2 of 3;
    // with 3 used, free is 0 and the price is shown. Once the counter reaches the maximum,
    // CanCallRivals comes first and no price is offered.
    const int32_t free = data.freeResetOpponentCnt - _entry->opponentResetCnt;
    Write(labelRemainedResetCnt, !CanCallRivals() ? Localizer::LT("ui.league.nocalls")
                                 : free <= 0      ? Localizer::LTFormat("ui.league.callprice", data.resetOpponentCost->point)
                                                  : Localizer::LTFormat("code.flagpvpview.26", free, data.freeResetOpponentCnt));
}

// ---- the best companies ----

void FlagPvpView::RequestTopRanking() {
    if (Param()->type == FlagPvpType::Grand) return;
    constexpr int64_t Fresh = 30 * 60'000;
    TeamCache& cache = Cache();
    const int64_t today = PlanSchemaUtil::GetPeriodStart(FlagPvpDeals::DataOf(Type())->resetRewardPlan, Now());
    // The list must be of this league, no older than half an hour and from the current period. If
    // the period began 10 minutes ago, a list fetched 15 minutes ago is young enough but still
    // from before, so it is asked for again.
    const bool isKnown = cache.FlagPvpTopRankingCache && cache.FlagPvpTopRankingCache->type == Type() &&
                         cache.LastFlagPvpTopRankingRefreshTime >= std::max(today, Now() - Fresh);
    if (isKnown) return ShowTopRanking();
    const int32_t highest = StageRows().GetFlagPvpTierRange(Type()).y;
    const GameClient::Glance glance;  // he may go on meanwhile
    AskServer<GameRequest::GetFlagPvpRankingPaged>(
        {Type(), highest, true, 0}, [show = Here([this] { ShowTopRanking(); }), league = Type()](const auto& answer) mutable {
        for (const auto& team : answer.entryTeams)
            if (team) team->SetupServerBulkDatas({.actors = answer.entryRepActors});
        // The league was copied when asking, so the list is filed under the one it was asked for.
        // The cache is filled before show, because ShowTopRanking reads from there and not from
        // the answer.
        const auto known = std::make_shared<TeamCache::FlagPvpTopRankingCacheCtx>();
        known->type = league;
        known->entries = answer.pageEntries;
        known->teams = answer.entryTeams;
        Cache().FlagPvpTopRankingCache = known;
        Cache().LastFlagPvpTopRankingRefreshTime = GameClient::Instance().LastTimestamp();
        show();
    });
}

void FlagPvpView::ShowTopRanking() {
    // Callers must make sure that the cache is filled: RequestTopRanking has just checked or
    // stored it, and TurnPage checks it itself.
    const auto& known = Cache().FlagPvpTopRankingCache;
    ViewBackgroundManager::Instance().ClearActors();
    for (size_t i = 0; i < topRankingConfigs.size(); ++i) {
        // Places count from 0 across the pages: with three stands, page 1 shows places 3 to 5.
        // From place 9 on, a stand gets rank 0, an empty text and no team.
        const size_t place = size_t(_curRankPage) * topRankingConfigs.size() + i;
        const Ptr<FlagPvpEntrySchema> entry = place < ShownOnStage ? known->entries.ValueAt(int64_t(place)) : nullptr;
        topRankingConfigs[i]->Stand(int32_t(i), entry ? entry->rank : 0,
                                    entry ? Localizer::LTFormat("code.flagpvpview.31", entry->rank) : String(Empty),
                                    entry ? FindRecord(known->teams, &TeamSchema::_id, entry->teamId) : nullptr);
    }
}
void FlagPvpView::TurnPage(int32_t by) {
    const auto& known = Cache().FlagPvpTopRankingCache;
    // The cache is shared by the leagues, so a list left by another one must not be paged through
    // here.
    if (!known || known->type != Type()) return;
    // The number of companies is capped just as in ShowTopRanking, so that the pages end where the
    // shown places do.
    _curRankPage = Podium::TurnPage(_curRankPage, by, topRankingConfigs.size(), std::min(known->entries.size(), ShownOnStage));
    ShowTopRanking();
}

// ---- rivals ----

template <class Answer>
void FlagPvpView::TakeRivals(const Answer& answer) {
    if (!_entry) return;  // they were yesterday's
    const auto known = std::make_shared<TeamCache::FlagPvpOpponentsCacheCtx>();
    known->type = _entry->type;
    known->teams = TeamSchema::ServerBulkDatas::TeamsOf(answer);
    // Strongest defence first. The power is worked out once for each entry, before sorting, and
    // the stable sort keeps the server's order among equals: 900, 1200, 900 becomes 1200, then the
    // first 900, then the second.
    std::vector<std::pair<int32_t, Ptr<FlagPvpEntrySchema>>> byPower;
    for (const auto& entry : answer.entries)
        byPower.emplace_back(UIFlagPvpEntryInfo::DefencePowerOf(FindRecord(known->teams, &TeamSchema::_id, entry->teamId), entry->type),
                             entry);
    std::ranges::stable_sort(byPower, [](const auto& a, const auto& b) { return a.first > b.first; });
    known->entries = Empty;
    for (const auto& [power, entry] : byPower) known->entries.push_back(entry);
    known->opponents = answer.opponents;
    known->opponentsWin = answer.opponentsWin;
    known->opponentsLose = answer.opponentsLose;
    known->opponentsBreakInto = answer.opponentsBreakInto;
    // A new object is stored instead of changing the old one. ResetOpponents compares the pointers
    // to notice that the rivals have changed while its question was open, so filling the old
    // object in place would break that test.
    Cache().FlagPvpOpponentsCache = known;
    Cache().LastFlagPvpOpponentRefreshTime = GameClient::Instance().LastTimestamp();
    ShowRivals();
}

void FlagPvpView::RequestRivals(bool isReset) {
    const auto& known = Cache().FlagPvpOpponentsCache;
    const int64_t today = PlanSchemaUtil::GetPeriodStart(FlagPvpDeals::DataOf(Type())->resetRewardPlan, Now());
    // Unlike the best companies, rivals have no half-hour limit: they stay until the period
    // changes or the cache is cleared. A reset passes the cache by, as it is meant to bring
    // others.
    if (!isReset && known && known->type == Type() && Cache().LastFlagPvpOpponentRefreshTime >= today) return ShowRivals();
    AskServer<GameRequest::FindFlagPvpOpponents>({Type(), isReset},
                                                 [self = Ref<FlagPvpView>(this), entry = _entry, isReset](const auto& answer) {
        // The reset is booked even if the page has closed. Since the entry is dereferenced here,
        // isReset may be true only when there is one.
        if (isReset) ApplyAnswer(answer, FlagPvpDeals::CallRivals(*entry));
        if (!self || !self->IsStarted()) return;
        self->TakeRivals(answer);
        if (isReset) UIAlert::Tell("code.flagpvpview.29");
    });
}

void FlagPvpView::ShowRivals() {
    const auto known = Cache().FlagPvpOpponentsCache;
    // The lists go into the entry before Refresh, which hands that entry to HasUnfought, and
    // before the elements below read wins and losses from it.
    _entry->opponents = known->opponents;
    _entry->opponentsWin = known->opponentsWin;
    _entry->opponentsLose = known->opponentsLose;
    _entry->opponentsBreakInto = known->opponentsBreakInto;
    Refresh();
    if (!listEntryInfo) return;
    // The callback shares ownership of this list and this entry, so elements drawn later still
    // match each other even if the cache or the page's entry has been replaced.
    listEntryInfo->postProcessor = [known, own = _entry](UIFlagPvpEntryListElem& element) {
        const String& team = element.Source()->teamId;
        const bool won = own->opponentsWin.Contains(team), lost = own->opponentsLose.Contains(team),
                   again = FlagPvpDeals::CanFight(*own, team);
        const auto param = std::make_shared<UIFlagPvpEntryInfoParam>(FindRecord(known->teams, &TeamSchema::_id, team), 0);
        if (const auto rival = FindRecord(known->opponents, &FlagPvpOpponentSchema::teamId, team)) {
            param->lpGain = rival->lpGain;
            param->retryCnt = rival->retryCnt;
        }
        element.SetParamOnly(param);
        // Win, Lose, Battle and Retry are meant to exclude each other. A rival one has lost to but
        // may fight again gets Retry and GotBattle, and not Lose; with no further try it gets Lose
        // and GotBattle. BreakInto is kept for rivals not fought yet.
        element.SetTagActive("Win", won);
        element.SetTagActive("Lose", lost && !again);
        element.SetTagActive("Battle", !won && !lost);
        element.SetTagActive("Retry", lost && again);
        element.SetTagActive("GotBattle", won || lost);
        element.SetTagActive("BreakInto", own->opponentsBreakInto.Contains(team) && !won && !lost);
    };
    listEntryInfo->SetSourceList(known->entries).Renew();
}

bool FlagPvpView::CanCallRivals() const { return _entry->opponentResetCnt < FlagPvpDeals::DataOf(Type())->maxResetOpponentCnt; }
void FlagPvpView::ResetOpponents() {
    const FlagPvpData* data = FlagPvpDeals::DataOf(Type());
    if (!IsIn() || !data) return;
    if (!CanCallRivals()) return UIAlert::Refuse("code.flagpvpview.2");
    const bool isFree = FlagPvpDeals::IsFreeReset(*_entry), turnsDown = FlagPvpDeals::HasUnfought(*_entry);
    const int32_t points = -FlagPvpDeals::PointsForTurningDown(*_entry);
    // Free or paid, with or without unfought rivals, makes four questions. A paid one counts paid
    // calls only: with a maximum of 8, 3 of them free and 5 used, it says 3 left of 5.
    const String question =
        isFree ? Localizer::LTFormat(turnsDown ? "code.flagpvpview.27" : "code.flagpvpview.24",
                                     data->freeResetOpponentCnt - _entry->opponentResetCnt, data->freeResetOpponentCnt, points)
               : Localizer::LTFormat(turnsDown ? "code.flagpvpview.28" : "code.flagpvpview.25", data->resetOpponentCost->point,
                                     data->maxResetOpponentCnt - _entry->opponentResetCnt,
                                     data->maxResetOpponentCnt - data->freeResetOpponentCnt, points);
    AskPlayer(*this, question, [this, isFree, turnsDown, data, asked = Cache().FlagPvpOpponentsCache] {
        if (!_entry || Cache().FlagPvpOpponentsCache != asked) return;  // another day has brought others meanwhile, or another week
        // Whether one can pay is tested only after the yes, with the purse as it is at that
        // moment.
        if (!isFree && !GameResourceDataUtil::CanPayCost(data->resetOpponentCost, Team(), Now()))
            return GameResourceNotAppliablePopupUtil::Show({data->resetOpponentCost}, nullptr);
        if (!turnsDown) return RequestRivals(true);
        // Giving up the unfought rivals brings the new ones in the same answer, so TakeRivals is
        // called at once and RequestRivals is not needed.
        AskServer<GameRequest::GiveUpRemainedFlagPvpBattle>({Type()}, [self = Ref<FlagPvpView>(this), entry = _entry](const auto& answer) {
            entry->rank = answer.rank;
            // The rank comes as a new value but the points as a difference: 1000 with a delta of
            // -12 becomes 988, and the message below turns the sign and says 12.
            entry->lp += answer.lpDelta;
            ApplyAnswer(answer, FlagPvpDeals::CallRivals(*entry));
            if (!self || !self->IsStarted()) return;
            self->TakeRivals(answer);
            UIAlert::Tell("code.flagpvpview.30", -answer.lpDelta);
        });
    });
}

// ---- battles ----

void FlagPvpView::StartBattle(const Ptr<FlagPvpEntrySchema>& entry, const Ptr<TeamSchema>& team) {
    if (!_entry || !entry || !team) return;
    const auto param = std::make_shared<FlagPvpMatchingViewParam>();
    param->type = Param()->type;
    param->rival = FlagPvpViewUtil::RivalOf(Param()->type, team, entry);
    param->initialAtkSquadIdx = FlagPvpDeals::AttackSquadsOf(Team(), Type())[0];
    // If the matching page cannot be shown, the battle starts directly with the same squad and
    // rival.
    if (ViewLoader::Instance().CanShow(ViewType::FlagPvpMatchingView))
        return ViewLoader::Instance().Push(ViewType::FlagPvpMatchingView, param);
    FlagPvpViewUtil::StartBattle(param->type, param->initialAtkSquadIdx, param->rival);
}

void FlagPvpView::DoContinuousBattle() {
    const auto& known = Cache().FlagPvpOpponentsCache;
    if (!_entry || !known || Param()->type != FlagPvpType::Normal) return;
    std::vector<FlagPvpBattle::Side> rivals;
    // Rivals already fought, or whose team is not in the cache, are left out. The others keep the
    // order TakeRivals gave them, so the series begins with the strongest.
    for (const auto& entry : known->entries)
        if (const auto team = FindRecord(known->teams, &TeamSchema::_id, entry->teamId);
            team && !FlagPvpDeals::IsFought(*_entry, entry->teamId))
            rivals.push_back(FlagPvpViewUtil::RivalOf(Param()->type, team, entry));
    if (rivals.empty()) return UIAlert::Refuse("code.flagpvpview.32");
    // The rivals are copied into the callback, so the series fights those it was asked about.
    AskPlayer(*this, Localizer::LT("code.flagpvpview.33"), [this, rivals] {
        UIBattleContinuousInfo::Begin();
        FlagPvpViewUtil::StartSeries(Param()->type, FlagPvpDeals::AttackSquadsOf(Team(), Type())[0], rivals);
    });
}

void FlagPvpView::MoveToFlagPvpSquad() {
    if (FlagPvpViewUtil::CheckHasRequiredBattlePowerAndShowNoticeMsg(Param()->type)) return;
    const auto param = std::make_shared<SquadViewParam>();
    param->initialSquadIdx = FlagPvpDeals::AttackSquadsOf(Team(), Type())[0];
    param->canUnsetControlActor = Param()->type == FlagPvpType::Normal;
    ViewLoader::Instance().Push(ViewType::FlagPvpSquadView, param);
}

// ---- the tier ----

void FlagPvpView::AssignTier() {
    if (!IsIn()) return;
    // Only a tier that has run out needs a reset first. Without any tier, or with one still valid,
    // it is asked for directly; otherwise RequestTier waits until the reset has been answered.
    if (_entry->tier == 0 || FlagPvpDeals::HasTier(*_entry, Now())) return RequestTier();
    AskServer<GameRequest::ResetFlagPvpTier>({Type()}, [self = Ref<FlagPvpView>(this), entry = _entry](const auto&) {
        FlagPvpDeals::ResetTier(*entry);
        if (self && self->IsStarted()) self->RequestTier();
    });
}
void FlagPvpView::RequestTier() {
    AskServer<GameRequest::AssignFlagPvpTier>({Type(), FlagPvpDeals::AttackSquadsOf(Team(), Type())},
                                              [self = Ref<FlagPvpView>(this), entry = _entry](const auto& answer) {
        entry->tier = answer.tier;
        entry->tierResetTime = answer.tierResetTime;
        entry->tierAssignedTime = answer.tierAssignedTime;
        entry->tierAssignedBp = answer.tierAssignedBp;
        entry->rank = answer.rank;
        // Only an empty reward place is set to waiting, which GetDailyReward then refuses with its
        // own message. A reward still to be collected, or one already taken, is left as it is.
        if (entry->rewardRank == 0) entry->rewardTier = entry->rewardRank = FlagPvpDeals::Waits;
        if (TeamSaveData* save = Session::Instance().TeamSaveData()) save->SaveLastFlagPvpRank(entry->type, 0);  // that was another week's
        if (!self || !self->IsStarted()) return;
        self->_totalRank = answer.totalRank;
        // Refresh and the rivals wait until the popup has closed; until then the page behind it
        // does not show the new state.
        UIFlagPvpAssignTierPopup::Show(*entry, [self](UIPopupResult) {
            if (!self || !self->IsStarted()) return;
            self->Refresh();
            self->RequestRivals(false);
        });
    });
}
// Milliseconds left, zero or less once a reset is allowed. With a delay of 3600000 and a tier
// assigned 1200000 ago, 2400000 remain. There must be an entry.
int64_t FlagPvpView::UntilNewTier() const { return _entry->tierAssignedTime + FlagPvpDeals::DataOf(Type())->resetTierDelay - Now(); }
void FlagPvpView::ResetTier() {
    if (!_entry) return;
    if (const int64_t wait = UntilNewTier(); wait > 0)
        return UIAlert::Refuse("code.flagpvpview.22", TimeFormatter::GetSpecifiedTimeString(wait, 1));
    AskPlayer(*this, Localizer::LT("code.flagpvpview.21"), [this] {
        // The day may have changed while the question was open, and Enter drops the entry then.
        if (!_entry) return;
        AskServer<GameRequest::ResetFlagPvpTier>({Type()}, [self = Ref<FlagPvpView>(this), entry = _entry](const auto&) {
            FlagPvpDeals::ResetTier(*entry);
            // Both lists go with the old tier. If the rivals stayed, RequestRivals would find them
            // from the same period after the next assignment and show them without asking. This
            // happens even when the page has closed.
            Cache().ClearFlagPvpOpponentsCache();
            Cache().ClearFlagPvpTopRankingCache();
            if (self && self->IsStarted()) self->Refresh();
        });
    });
}

// ---- what one has come for ----

/// Before the week's lamp is lit, last week's place is nobody's any more.
Ptr<FlagPvpEntrySchema> FlagPvpView::EntryWithPlace() const {
    if (FlagPvpDeals::HasTier(*_entry, Now())) return _entry;
    return std::make_shared<FlagPvpEntrySchema>(FlagPvpEntrySchema{.teamId = _entry->teamId, .type = _entry->type});
}

void FlagPvpView::GetDailyReward() {
    if (!_entry) return;
    // Waiting, taken and none each have their own message, and the popup opens only for what is
    // left after these three.
    if (_entry->rewardRank == FlagPvpDeals::Waits) return UIAlert::Refuse("code.flagpvpview.19");
    if (_entry->rewardRank == FlagPvpDeals::Taken) return UIAlert::Refuse("code.flagpvpview.15");
    if (_entry->rewardRank == 0) return UIAlert::Refuse("code.flagpvpview.20");
    UIFlagPvpGetRewardPopup::Show(_entry, [self = Ref<FlagPvpView>(this)](UIPopupResult) {
        if (self && self->IsStarted()) self->Refresh();
    });
}
void FlagPvpView::ShowReward() {
    if (!IsIn()) return;
    const Ptr<FlagPvpEntrySchema> entry = EntryWithPlace();
    UIFlagPvpRewardPopup::Show(entry, entry->tier > 0 ? _totalRank : 0, _entry->tier);
}
void FlagPvpView::ShowRank() {
    if (!IsIn()) return;
    UIFlagPvpRankingPopup::Show(EntryWithPlace(), _entry->tier);
}
void FlagPvpView::ShowRecord() {
    if (!IsIn()) return;
    // Others attack while one looks at the page.
    AskServer<GameRequest::EnterFlagPvp>({Type()}, [self = Ref<FlagPvpView>(this), entry = _entry](const auto& answer) {
        // Only the two record lists are taken over; rank, points and the rest of the page stay as
        // they were until the next entering.
        entry->attacks = answer.entry->attacks;
        entry->defenses = answer.entry->defenses;
        if (self && self->IsStarted()) UIFlagPvpRecordPopup::Show(entry->attacks, entry->defenses, self->Param()->type);
    });
}
// No IsIn here: only the league is passed on, so this opens without squads or an entry too.
void FlagPvpView::ShowStat() { UIFlagPvpStatPopup::Show(Param()->type); }

}  // namespace game
