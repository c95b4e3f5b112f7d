/*
 * Leads the player from the search for an opponent through the draft of pieces into the battle.
 * ChangeState moves between Search, Prepare and Pick, and restarts the clock that OnUpdate
 * advances. The server's messages arrive through the On... methods once Connected has added the
 * view as a listener; a broken line or a cancelled draft leads back to the search. In the arrays
 * of teams and figures, side 0 is the player and side 1 the opponent. Exit and EnterBattle both
 * end the view, and _isLeaving lets just the first of them through.
 */
#include "screens/chess/ChessMatchingView.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "account/modes/ResultCode.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "battle/show/effect/EffectLoader.h"
#include "chess/net/ChessServer.h"
#include "core/ByItself.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "core/VantorHelper.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "screens/chess/ChessBattleView.h"
#include "screens/chess/ChessLine.h"
#include "screens/chess/ChessMainView.h"
#include "screens/chess/UIChessPiecePopups.h"
#include "screens/chess/UIChessSkillInfo.h"
#include "showcase/UIEffectUtil.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UIMessagePopup.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ChessMatchingView, switcherByState, labelSearchMsg, labelSearchElapsedTime, labelPrepareCountdown, labelPickMsg, labelPickCountdown,
        labelSortButton, searchCancelDelay, pickTimeOutDuration, switcherByCanCancelSearch, switcherByMyOrder, switcherByCanConfirmPicks,
        switcherBySelectedActor, teamHeads, pickActorListFilterTab, listPickActors, infoSelectedActor, listSelectedSkills,
        infoSelectedSkill, effectRoot)
METHODS(ChessMatchingView, Cancel, OnSelectActor, OnUnselectActor, OnSkillSelected, OnPickConfirm, OnSelectActorListFilterTab, OnToggleSort,
        ShowAttrInfo)

namespace {

const Screen<ChessMatchingView> screen({.needsParam = true, .music = SoundCategory::ChessMatchingView, .bar = Bar::None});

// A race without a row counts as tier 0, which puts the piece behind the others when the strongest
// come first.
int32_t TierOf(const ChessGameActor& actor) {
    const ChessRaceData* race = ChessRows().FindChessRaceData(actor.race);
    return race ? race->tier : 0;
}
ViewBackgroundManager& Stage() { return ViewBackgroundManager::Instance(); }

/// Whoever is torn away then hears at his next sign-in that it counts as a lost game.
void NoteDraft(bool isGoingOn) {
    if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetIsChoosingPieces(isGoingOn);
}

}  // namespace

void ChessMatchingView::OnStartup() {
    _isLeaving = _entering = false;
    _state = State::None;
    _line = &ChessLine::On(Object());
    for (auto& side : _figures) side.clear();
    Stage().ChangeBackground("ChessMatching");
    // While RenewPool restores the selection everything passes. CanSelect would find the quota
    // already filled by _curPicks and refuse the player's own choice with an alert.
    if (listPickActors)
        listPickActors->selectionValidator = [this](UIChessGameActorListElem& elem) { return _renews || CanSelect(*elem.Source()); };
    ChangeState(State::Search);
}
void ChessMatchingView::OnCleanup() {
    // Set before the line is closed, so that whatever is still heard from it finds a view that no
    // longer reacts.
    _isLeaving = true;
    _aiPicker.Stop();
    if (_line) _line->Close();
    ViewBackgroundManager::Leave();
}

// A change to the same state does nothing. That is why those who want a new search while in Search
// call TryReconnect instead. Names is indexed by the state's number, so its order must follow the
// enum.
void ChessMatchingView::ChangeState(State state) {
    constexpr const char* Names[] = {"None", "Search", "Prepare", "Pick"};
    if (_state == state || _isLeaving) return;
    _state = state;
    _elapsed = 0;
    NoteDraft(state != State::Search);
    // This also closes the question from Cancel, which no longer fits once the draft has moved on.
    UIPopupBase::CloseAllPopup();
    if (switcherByState) switcherByState->Switch(Names[size_t(state)]);
    Stage().ChangeBgMat(state == State::Pick ? "Pick" : "Matching");
    if (state == State::Search) Search();
    if (state == State::Prepare) _duration = float(ChessRows().readyDuration);
    if (state == State::Pick) ShowPick();
}

// The answer is false at once, whatever the state. During the draft the player gets Cancel's
// question instead, and a yes there leaves through Exit.
void ChessMatchingView::CheckWhenBack(Func<void(bool)> callback) {
    callback(false);
    if (_state == State::Pick) Cancel();
}
// In Search it is refused until searchCancelDelay has passed, in Prepare nothing happens, and in
// Pick the player is first told the price. The opponent is reckoned as the winner: if 1200 points
// would become 1185, the question names 15.
void ChessMatchingView::Cancel() {
    if (_state == State::Search) {
        if (_elapsed < searchCancelDelay) return UIAlert::Refuse("code.chessmatchingview.14");
        return Exit();
    }
    if (_state != State::Pick) return;
    const int32_t points = _teams[0].team.lp, after = ChessRows().CalcLpInc(_teams[1].team.lp, points).newLoseTeamLp;
    UIMessagePopup::Show(Empty, Localizer::LTFormat("code.chessmatchingview.15", points - after), Empty, UIMessagePopup::OwnNo,
                         [self = Ref<ChessMatchingView>(this)](UIPopupResult result) {
        if (result != UIPopupResult::Yes || !self) return;
        constexpr int64_t TillItCounts = int64_t(ChessServer::DeserterPatience * 1000) + 2000;
        // The main view takes its standing for old once Fresh has passed since this tick. If the
        // loss takes 32 seconds to count, the tick is set 568 seconds into the past, and the
        // standing is asked for anew just after those 32 seconds, not before the loss is in it.
        if (TeamCache* cache = Session::Instance().TeamCache())
            cache->LastRequestEnterChessMainViewTick = Now() + TillItCounts - ChessMainView::Fresh;
        self->Exit();
    });
}
void ChessMatchingView::Exit(const String& notice) {
    // The flag is raised before the line closes, so OnDisconnected does not start a new search,
    // and a second call does nothing. With a notice, the way back waits until the notice is
    // closed.
    if (std::exchange(_isLeaving, true)) return;
    NoteDraft(false);
    _line->Close();
    const auto back = [](UIPopupResult) { ViewLoader::Instance().BackToPrev(Unasked()); };
    if (notice.IsNull()) back(UIPopupResult::Ok);
    else UINoticePopup::Show(notice, back);
}

void ChessMatchingView::OnUpdate() {
    ViewBaseEx<ChessMatchingViewParam>::OnUpdate();
    if (_isLeaving) return;
    const float seconds = GetWorld().Clock().unscaledDelta, before = _elapsed;
    if (_state == State::Pick) return UpdatePick(seconds);
    _elapsed += seconds;
    if (_state == State::Search) {
        // Written when the whole second changes, and in the first frame, when `before` is still 0.
        // 65.4 seconds read 01:05.
        if (int32_t(before) != int32_t(_elapsed) || before == 0)
            Write(labelSearchElapsedTime, Format("{0:00}:{1:00}", int32_t(_elapsed) / 60, int32_t(_elapsed) % 60));
        // True in the one frame in which the delay is crossed. TryReconnect does not reset
        // _elapsed, so a search that has to reconnect keeps its time and its right to cancel.
        if (before <= searchCancelDelay && searchCancelDelay < _elapsed) Switch(switcherByCanCancelSearch, true);
    }
    if (_state == State::Prepare) {
        Write(labelPrepareCountdown,
              Format(Localizer::LT("code.chessmatchingview.5").View(), int32_t(std::ceil(std::max(0.0f, _duration - _elapsed)))));
        if (_elapsed >= _duration) ChangeState(State::Pick);
    }
}

// ---- the search ----

void ChessMatchingView::Search() {
    // The view may come here from a broken draft, so what that left behind is cleared first.
    // _curTeamId must be empty before LightPlaces, which then puts out the old lights and sets no
    // new ones.
    _entering = false;
    _aiPicker.Stop();
    Stage().ClearActors();
    for (auto& side : _figures) side.clear();
    _curTeamId = Empty;
    LightPlaces();
    Switch(switcherByCanCancelSearch, false);
    Write(labelSearchMsg, Localizer::LT("code.chessmatchingview.1"));
    _line->Connect(Param()->entryServerIp, Param()->entryServerPort, [this](bool success) {
        if (success) Connected();
        else TryReconnect();
    });
}
void ChessMatchingView::Connected() {
    if (_isLeaving || !_line->Client()) return;
    Write(labelSearchMsg, Localizer::LT("code.chessmatchingview.4"));
    // Each connection brings a new client, so the listener has to be added every time, and before
    // the request whose answers it is to hear.
    _line->Client()->AddListener(*this);
    _line->Client()->RequestTryMatch(Param()->teamId, Param()->token);
}
void ChessMatchingView::TryReconnect() {
    if (_isLeaving) return;
    _line->TryAgain(Param()->entryServerIp, Param()->entryServerPort, [this](int32_t attempt, int32_t of) {
        Write(labelSearchMsg, Format(Localizer::LT("code.chessmatchingview.2").View(), attempt, of));
    }, [this](bool success) {
        // The callback may come twice: false after three failures, which brings up the question,
        // and true if a later try succeeds while the question is still open. A yes to the question
        // starts a new search with its count at one.
        if (success) return Connected();
        _line->AskToGoOn("code.chessmatchingview.3", [this](bool goesOn) { goesOn ? TryReconnect() : Exit(); });
    });
}

void ChessMatchingView::OnDisconnected() {
    if (_isLeaving) return;
    UIAlert::Refuse("code.chessmatchingview.17");
    // ChangeState would do nothing while already in Search, so the line is renewed directly. From
    // the other states the change itself runs Search, which connects again.
    if (_state == State::Search) TryReconnect();
    else ChangeState(State::Search);
}
void ChessMatchingView::OnError(int32_t resultCode) {
    if (_isLeaving) return;
    using Arena::ResultCode;
    const auto code = ResultCode(resultCode);
    // These codes end the visit, since another try is not made for them. Other errors restart the
    // line during the search, but during the draft they are merely shown and the draft goes on.
    if (code == ResultCode::NoArenaServer || code == ResultCode::DBError) return Exit(Localizer::LT("code.chessmatchingview.19"));
    if (code == ResultCode::Auth) return Exit(Localizer::LT("code.chessmatchingview.18"));
    if (_state == State::Search) TryReconnect();
    else UIAlert::Show(Format(Localizer::LT("code.chessmatchingview.21").View(), code));
}

void ChessMatchingView::OnMatchCreated(const Match& match) {
    // Kept for EnterBattle, which needs the server and the game's id long after this message.
    _match = match;
    UISoundTable::PlaySound(UISoundType::Encounter);
}
void ChessMatchingView::OnMatchReconnected(const Match& match) {
    constexpr float ToBeRead = 2;
    OnMatchCreated(match);
    Write(labelSearchMsg, Localizer::LT("code.chessmatchingview.22"));
    // Holds back input while the message can be read, since the view is about to change.
    // EnterBattle releases it as its first step, even if the view is already leaving.
    UIBlockerManager::HoldFor(*this);
    GetWorld().GetTweens().After(this, ToBeRead, [this] { EnterBattle(); }, TweenClock::Unscaled);
}
void ChessMatchingView::OnMatchCancelled() {
    UIAlert::Refuse("code.chessmatchingview.6");
    TryReconnect();
}
void ChessMatchingView::OnPickCancelled() {
    UIAlert::Refuse("code.chessmatchingview.6");
    if (_state == State::Search) TryReconnect();
    else ChangeState(State::Search);
}

void ChessMatchingView::EnterBattle() {
    UIBlockerManager::ReleaseFor(*this);
    if (std::exchange(_isLeaving, true)) return;
    // The draft has ended as it should, so the next sign-in must not speak of a broken one.
    NoteDraft(false);
    _line->Close();
    const auto param = std::make_shared<ChessBattleViewParam>();
    param->battleServerGuid = _match.serverGuid;
    param->battleServerIp = _match.serverIp;
    param->battleServerPort = _match.serverPort;
    param->gameId = _match.gameId;
    param->teamId = Param()->teamId;
    param->token = Param()->token;
    for (const String& id : {_match.bTeamId, _match.aTeamId})
        if (ChessGameUtil::IsAiTeamId(id)) param->aiTeamId = id;
    ViewLoader::Instance().ChangeCurrent(ViewType::ChessBattleView, param, Unasked());
}

// ---- the draft ----

void ChessMatchingView::OnReadyPick(const ChessGameTeam& aTeam, const ChessGameTeam& bTeam) {
    // Assigning a whole new context also drops the picks of an earlier draft. The teams come in
    // the server's order, and SideOf puts each on its side.
    for (const ChessGameTeam* team : {&aTeam, &bTeam}) _teams[SideOf(team->teamId)] = {*team};
    _curTeamId = Empty;
    _curOrder = 0;
    _curPicks = Empty;
    ChangeState(State::Prepare);
}

void ChessMatchingView::ShowPick() {
    const bool tellsRegions = ChessGameUtil::AreOfSeveralRegions({_teams[0].team.teamId, _teams[1].team.teamId});
    for (int32_t side = 0; side < 2; ++side) {
        if (const Ptr<ChessTeamHead>* head = teamHeads.At(side)) (*head)->Show(_teams[side].team, tellsRegions);
        RefreshTeam(side);
    }
    _sortType = ActorListSortType::TierDescending;
    if (pickActorListFilterTab) pickActorListFilterTab->Init("All");
    if (effectRoot) UIEffectUtil::FlashVersus("Effect/Ui/Versus", *effectRoot);
    UISoundTable::PlaySound(UISoundType::Lastline);
    ShowTurn();
}

// Reached from OnStartPick when the turn is announced during the draft, and from ShowPick when it
// was announced during the countdown before. Starting the AI's picks here and not in OnStartPick
// covers both cases without starting them too early.
void ChessMatchingView::ShowTurn() {
    _elapsed = _timeOutElapsed = 0;
    _duration = float(ChessRows().turnDuration);
    Write(labelPickMsg, IsMyTurn() ? Localizer::LTFormat("code.chessmatchingview.23", ChessRows().GetPickNumByOrder(_curOrder))
                                   : Localizer::LT("code.chessmatchingview.24"));
    Switch(switcherByMyOrder, IsMyTurn());
    Switch(switcherByCanConfirmPicks, false);
    ShowActor(nullptr);
    LightPlaces();
    // It may have been announced while the countdown still ran.
    if (ChessGameUtil::IsAiTeamId(_curTeamId)) _aiPicker = GetWorld().Start(*this, PickForAi(_curTeamId));
}

// The turn is stored even before the state is Pick; ShowPick then shows it.
void ChessMatchingView::OnStartPick(const String& curTeamId, int32_t curOrder) {
    _aiPicker.Stop();  // whatever he still had in mind was for the turn before
    _curTeamId = curTeamId;
    _curOrder = curOrder;
    _curPicks = Empty;
    _confirmed = false;
    if (_state != State::Pick) return;
    ShowTurn();
}

// A turn has two parts. Up to _duration the countdown runs, and the frame that crosses it acts
// once: it enters the battle, or confirms for a player who has not. After that the view waits for
// the server's next word. With 30 seconds for a turn and a pickTimeOutDuration of 10, it confirms
// at 30 and goes back to the search at 40.
void ChessMatchingView::UpdatePick(float seconds) {
    if (_elapsed >= _duration) {
        if (_entering || (_timeOutElapsed += seconds) < pickTimeOutDuration) return;
        UIAlert::Refuse("code.chessmatchingview.6");
        return ChangeState(State::Search);
    }
    const float before = _duration - _elapsed;
    _elapsed += seconds;
    const int32_t left = int32_t(std::ceil(std::max(0.0f, _duration - _elapsed)));
    // ShowTurn sets _elapsed to 0, so equality with `seconds` marks the first frame, in which the
    // number must be written although it may not have changed.
    if (left != int32_t(std::ceil(before)) || _elapsed == seconds) Write(labelPickCountdown, Format("{0}", left));
    if (_elapsed < _duration) return;
    if (_entering) return EnterBattle();
    if (IsMyTurn() && !_confirmed) Confirm(CompletePicks(_teams[0], _curPicks));
}

/// The strongest that are left; chance decides between equals.
List<int32_t> ChessMatchingView::CompletePicks(const TeamCtx& ctx, const List<int32_t>& begun) const {
    List<int32_t> picks = begun;
    std::vector<std::tuple<int32_t, int32_t, int32_t, int32_t>> free;
    for (const ChessGameActor& actor : ctx.team.gameActors)
        if (!picks.Contains(actor.id) && !ctx.picks.Contains(actor.id))
            free.emplace_back(-TierOf(actor), -actor.level, MersenneTwister::Instance().Next(), actor.id);
    std::sort(free.begin(), free.end());
    for (const auto& each : free)
        if (int32_t(picks.size()) < ChessRows().GetPickNumByOrder(_curOrder)) picks.push_back(std::get<3>(each));
    return picks;
}

// The choice is made at the start and then shown piece by piece: first [a], then [a, b], and at
// last the confirmation, with 1 to 1.5 seconds before each step. The client is fetched anew after
// every pause, as it may have been replaced or dropped. teamId is taken by value because the
// routine outlives the call.
Routine ChessMatchingView::PickForAi(String teamId) {
    const auto pause = [] { return UnscaledSeconds(1 + MersenneTwister::Instance().NextFloat() / 2); };
    const List<int32_t> picks = CompletePicks(_teams[1], Empty);
    for (size_t count = 1; count <= picks.size(); ++count) {
        co_await pause();
        if (_line->Client()) _line->Client()->RequestChangePick(teamId, List<int32_t>(picks.begin(), picks.begin() + ptrdiff_t(count)));
    }
    co_await pause();
    if (_line->Client()) _line->Client()->RequestConfirmPick(teamId, picks);
}

void ChessMatchingView::OnChangePick(const String& teamId, const List<int32_t>& picks) {
    // The player's own changes are already in _curPicks, and an echo could undo a newer one.
    if (SideOf(teamId) == 0) return;
    _curPicks = picks;
    if (_state == State::Pick) RefreshTeam(1);
}
void ChessMatchingView::OnConfirmPick(const String& teamId, const List<int32_t>& picks) {
    const int32_t side = SideOf(teamId);
    TeamCtx& ctx = _teams[side];
    // Confirm has already added the player's own picks, so their echo must not add them twice;
    // looking for the first one is enough to tell. Picks of the player that are not known here
    // were settled by the server, and then the turn counts as confirmed.
    const bool isKnown = !picks.empty() && ctx.picks.Contains(picks[0]);  // one's own were taken at once
    if (!isKnown) {
        _curPicks = Empty;
        for (const int32_t pick : picks) ctx.picks.push_back(pick);
    }
    UISoundTable::PlaySound(UISoundType::ActorEnchantSpecial);
    if (_state != State::Pick) return;
    if (!isKnown && side == 0) {
        _confirmed = true;
        RenewPool();
    }
    // The figures have to stand before CelebratePicks, which plays its effect on those it finds in
    // _figures.
    RefreshTeam(side);
    CelebratePicks(side, picks);
}
void ChessMatchingView::OnPickCompleted() {
    // The draft's clock is used once more for a last countdown. With _entering set, UpdatePick
    // enters the battle at its end and does not time out.
    _entering = true;
    _curTeamId = Empty;
    _elapsed = 0;
    _duration = float(ChessRows().readyDuration);
    Switch(switcherByMyOrder, false);
    Write(labelPickMsg, Localizer::LT("code.chessmatchingview.25"));
    LightPlaces();
}

// ---- one's own choice ----

bool ChessMatchingView::CanSelect(const ChessGameActor& actor) const {
    const char* why = !IsMyTurn() || _confirmed                                               ? "code.chessmatchingview.11"
                      : _teams[0].picks.Contains(actor.id)                                    ? "code.chessmatchingview.12"
                      : int32_t(_curPicks.size()) >= ChessRows().GetPickNumByOrder(_curOrder) ? "code.chessmatchingview.13"
                                                                                              : nullptr;
    if (why) UIAlert::Refuse(why);
    return !why;
}
void ChessMatchingView::OnSelectActor(UIChessGameActorListElem& elem) {
    if (_renews) return;
    _curPicks.push_back(elem.Source()->id);
    // The whole list is sent at every change, not the difference, so the receiver can replace what
    // it had.
    if (_line->Client()) _line->Client()->RequestChangePick(Param()->teamId, _curPicks);
    Switch(switcherByCanConfirmPicks, int32_t(_curPicks.size()) == ChessRows().GetPickNumByOrder(_curOrder));
    ShowActor(elem.Source());
    RefreshTeam(0);
}
void ChessMatchingView::OnUnselectActor(UIChessGameActorListElem& elem) {
    if (_renews || !elem.Source()) return;
    std::erase(_curPicks, elem.Source()->id);
    if (_line->Client()) _line->Client()->RequestChangePick(Param()->teamId, _curPicks);
    Switch(switcherByCanConfirmPicks, false);
    ShowActor(nullptr);
    RefreshTeam(0);
}
void ChessMatchingView::ShowActor(const Ptr<ChessGameActor>& actor) {
    Switch(switcherBySelectedActor, actor != nullptr);
    if (!actor) return;
    if (infoSelectedActor) infoSelectedActor->SetSource(actor);
    const ChessRaceData* race = ChessRows().FindChessRaceData(actor->race);
    if (listSelectedSkills && race) listSelectedSkills->ShowSkillsOf(*race);
}
void ChessMatchingView::OnSkillSelected(UIChessSkillListElem& elem) {
    const Ptr<ChessGameActor> actor = infoSelectedActor ? infoSelectedActor->Source() : nullptr;
    if (!actor || !infoSelectedSkill) return;
    const ChessPiece piece{actor->race, actor->level};
    infoSelectedSkill->SetSource(elem.Source(), std::make_shared<UIChessSkillInfoParam>(piece.Strength()));
}

void ChessMatchingView::OnPickConfirm() {
    if (!IsMyTurn() || _confirmed) return;
    // Fewer than the turn asks for are refused here; when time runs out, UpdatePick fills them up
    // with CompletePicks instead.
    if (int32_t(_curPicks.size()) != ChessRows().GetPickNumByOrder(_curOrder)) return UIAlert::Refuse("code.chessmatchingview.16");
    Confirm(_curPicks);
}
void ChessMatchingView::Confirm(const List<int32_t>& picks) {
    if (_line->Client()) _line->Client()->RequestConfirmPick(Param()->teamId, picks);
    for (const int32_t pick : picks) _teams[0].picks.push_back(pick);
    // `picks` may be _curPicks itself, as OnPickConfirm passes it, so it is emptied only after the
    // request and the loop above have read it.
    _curPicks = Empty;
    // Set before LightPlaces, which puts the lights out for a confirmed turn, and before
    // RenewPool.
    _confirmed = true;
    LightPlaces();
    Switch(switcherByCanConfirmPicks, false);
    ShowActor(nullptr);
    const ByItself happens;  // he goes on choosing where he was
    RenewPool();
    RefreshTeam(0);
}

void ChessMatchingView::OnSelectActorListFilterTab(const String& tab) {
    _filter = tab;
    RenewPool();
}
void ChessMatchingView::OnToggleSort() {
    // Goes round the four orders: after number 3 comes (3 + 1) % 4 = 0.
    _sortType = ActorListSortType((int32_t(_sortType) + 1) % 4);
    RenewPool();
}

void ChessMatchingView::ShowAttrInfo() { UIChessActorStrongWeakPopup::Show(); }

/// What is chosen stays chosen, and nobody is told.
void ChessMatchingView::RenewPool() {
    if (!listPickActors) return;
    using enum ActorListSortType;
    const bool byTier = _sortType == TierDescending || _sortType == TierAscending,
               ascends = _sortType == TierAscending || _sortType == LevelAscending;
    Write(labelSortButton, Localizer::LT(byTier ? "code.chessmatchingview.27" : "code.chessmatchingview.28") + (ascends ? " ↑" : " ↓"));
    List<Ptr<ChessGameActor>> shown = Empty;
    for (const ChessGameActor& actor : _teams[0].team.gameActors)
        if (_filter == "All" || Format("{0}", actor.attr) == _filter) shown.push_back(std::make_shared<ChessGameActor>(actor));
    // Only the first value turns with the direction; the second is highest first either way. By
    // tier, a piece of tier 3 and level 2 gives (-3, -2) descending and (3, -2) ascending. Equals
    // are then ordered by attr and by the higher race.
    const auto key = [&](const ChessGameActor& actor) {
        const int32_t first = byTier ? TierOf(actor) : actor.level, second = byTier ? actor.level : TierOf(actor);
        return std::tuple(ascends ? first : -first, -second, int32_t(actor.attr), -actor.race);
    };
    std::ranges::sort(shown, [&](const auto& a, const auto& b) { return key(*a) < key(*b); });
    // While this is set, OnSelectActor and OnUnselectActor return at once. Otherwise selecting
    // again would add to _curPicks in the middle of the loop over it, and send a request for each
    // piece.
    _renews = true;
    listPickActors->postProcessor = [this](UIChessGameActorListElem& elem) {
        elem.SetTagActive("disabled", elem.Source() && _teams[0].picks.Contains(elem.Source()->id));
    };
    listPickActors->SetSourceList(shown).Renew();
    for (const int32_t pick : _curPicks)
        listPickActors->Select([pick](UIChessGameActorListElem& elem) { return elem.Source() && elem.Source()->id == pick; });
    _renews = false;
}

/// On the board itself.
static GameObject* PlayOn(GameObject& place, const char* effect, Vec3 at) {
    const Ptr<const Template> prefab = EffectLoader::LoadPrefab(effect);
    if (!prefab) return nullptr;
    GameObject& played = prefab->Instantiate(place.GetWorld(), &place);
    VantorHelper::SetLayer(played, LayerShowcase);
    played.SetLocalPosition(at);
    return &played;
}
void ChessMatchingView::CelebratePicks(int32_t side, const List<int32_t>& picks) {
    constexpr Vec3 Breast{0, 1, 0.4f};
    for (const auto& [id, figure] : _figures[side])
        if (figure && picks.Contains(id))
            PlayOn(figure->Object(), "Effect/UX/TacticsBattle/Effect_UI_TacticsBattle_PickDecision_01", Breast);
}
void ChessMatchingView::LightPlaces() {
    for (const Ref<GameObject>& light : std::exchange(_lights, {}))
        if (light) light->Destroy();
    if (_curTeamId.empty() || _confirmed) return;
    // Each side has GetMaxPickNum places in a row, and the lights begin behind the confirmed
    // picks. With 5 places a side, the opponent with 2 picks and a turn of 2 gets lights at 7 and
    // 8.
    const int32_t side = SideOf(_curTeamId), first = side * ChessRows().GetMaxPickNum() + int32_t(_teams[side].picks.size());
    for (int32_t place = first; place < first + ChessRows().GetPickNumByOrder(_curOrder); ++place)
        if (GameObject* spot = Stage().GetActorPosition(place))
            _lights.push_back(PlayOn(*spot, side == 0 ? "Effect/Ui/Place_1" : "Effect/Ui/Place_2", {}));
}

/// The pieces themselves stand on the board: those that are chosen, and those that may be.
void ChessMatchingView::RefreshTeam(int32_t side) {
    const TeamCtx& ctx = _teams[side];
    // Confirmed picks come first, then those still being chosen, which belong to the side whose
    // turn it is. The first of them all decides the leader skill.
    List<int32_t> shown = ctx.picks;
    if (SideOf(_curTeamId) == side && !_curTeamId.empty())
        for (const int32_t pick : _curPicks) shown.push_back(pick);
    const auto raceOf = [&](int32_t id) {
        const ChessGameActor* actor = ctx.team.FindGameActor(id);
        return actor ? actor->race : 0;
    };
    if (const Ptr<ChessTeamHead>* head = teamHeads.At(side)) (*head)->ShowLeaderSkill(shown.empty() ? 0 : raceOf(shown[0]));
    auto& figures = _figures[side];
    const int32_t first = side * ChessRows().GetMaxPickNum();
    // Running to the longer of the two lists also clears places that are no longer used; id 0
    // marks an empty one. If 7, 9, 4 becomes 7, 4, the first figure stays, the second is replaced
    // by 4 and the third is removed.
    for (size_t i = 0; i < std::max(shown.size(), figures.size()); ++i) {
        const int32_t id = i < shown.size() ? shown[i] : 0;
        if (i < figures.size() && figures[i].first == id) continue;
        if (i >= figures.size()) figures.emplace_back();
        if (figures[i].second) Stage().DestroyActor(figures[i].second.Get());
        // The id is stored even if no figure follows, so a piece without a race row is not tried
        // again at each refresh. Those who read _figures must therefore expect null.
        figures[i] = {id, nullptr};
        const ChessRaceData* race = id ? ChessRows().FindChessRaceData(raceOf(id)) : nullptr;
        if (!race) continue;
        const auto hero = std::make_shared<ActorSchema>();
        hero->race = race->orgRace;
        figures[i].second = Stage().CreateActor(first + int32_t(i), hero, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default));
    }
}

}  // namespace game
