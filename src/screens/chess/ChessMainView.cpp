/*
 * Shows the player's chess standing and the season's best teams, and leads to a game. OnStartup
 * asks for the standing and starts two routines; Enter passes the answer through the team cache,
 * then opens the view or closes it until the season is ready. EachSecond drives what depends on
 * time: it asks again when the cache is old or the season ends, and refreshes the countdowns. The
 * top teams need both their answer and the background, and whichever comes last draws them.
 * ClickBattle fetches an entry for the matching view.
 */
#include "screens/chess/ChessMainView.h"

#include <algorithm>

#include "account/modes/ChessDescTool.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "account/progress/UnlockManager.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "chess/net/ChessGame.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/FeatureRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UISprite.h"
#include "screens/chess/ChessMatchingView.h"
#include "screens/chess/ChessMgrViewParam.h"
#include "screens/chess/UIChessLeaguePopups.h"
#include "screens/event/UIUnifiedEventPopup.h"
#include "screens/parts/startup/EnterMainViewsUtil.h"
#include "screens/parts/team/TeamWidgets.h"
#include "screens/rank/RankLight.h"
#include "server/AskServer.h"
#include "server/GameClient.h"
#include "showcase/CampCharacterMaker.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/TimeFormatter.h"
#include "text/Words.h"
#include "ui/AskPlayer.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ChessMainView, labelCloseReason, labelSeasonRemainedTime, labelTierNotice, labelLp, labelBestScore, labelWinningStreak,
        labelFreeCoin, labelFreeCoinTime, chessRankEntryInfo, barLp, indicatorDemotion, switcherIsOpen, switcherByHasRank,
        switcherByHasTopRankers, switcherHasEventAchievementSet, switcherGameGoesOn, btnChangeCountry, labelNextRanks, topRankingConfigs)
METHODS(ChessMainView, ClickBattle, MoveToMgr, MoveToShop, ShowRanking, ShowReward, NextTopRankPage, ClickChangeTeamCountry,
        ClickOpenEventPopup, OnCenterTouchEnter, OnLeftTouchEnter, OnRightTouchEnter)
RECORD_IN(ChessMainView, TopRankingConfig, root, infoCountry, labelRank, labelRegionName, labelTeamName)

namespace {

const Screen<ChessMainView> screen({.title = "code.uitopbar.67", .music = SoundCategory::ChessMainView, .hasPurses = false});

/// Each turn waits for half a minute only, and an end is kept for five: whoever comes sooner finds one or the other.
const EnterMainViewsUtil::Resumes tornAway(EnterMainViewsUtil::Unfinished::PiecesGame, [](Func<void(bool)> done) {
    constexpr int64_t Kept = 5 * 60'000;
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    ViewBase* view = ViewLoader::Instance().CurrentView();
    // Set by the matching view when a draft begins. It is wiped here so that a broken draft is
    // told of once.
    if (saved && saved->IsChoosingPieces()) {
        saved->SetIsChoosingPieces(false);
        UIAlert::Show(Localizer::LT("ui.chess.brokeoff"));
    }
    // UnseenChessGame is a time in milliseconds; 0 stands for none, as the difference is then far
    // beyond five minutes. Agreeing opens the main view with sitsDown, which EachSecond turns into
    // ClickBattle.
    if (view && saved && Now() - saved->UnseenChessGame() < Kept)
        AskPlayer(*view, Localizer::LT("ui.chess.torn"), [] {
            const auto param = std::make_shared<ChessMainViewParam>();
            param->sitsDown = true;
            ViewLoader::Instance().Push(ViewType::ChessMainView, param);
        });
    done(false);
});

constexpr int32_t TopRankers = 9;
// Fresh is in milliseconds, so ten minutes. A tick of -1 is old whatever the clock says. The
// matching view also sets the tick, so that the standing turns old at a moment of its choice.
bool IsOld(const TeamCache& cache) {
    return cache.LastRequestEnterChessMainViewTick == -1 || Now() - cache.LastRequestEnterChessMainViewTick > ChessMainView::Fresh;
}

}  // namespace

void ChessMainView::OnStartup() {
    _topRankers = Empty;
    _topRankPage = 0;
    _hasTopRankers = false;
    _untilCheer = 8;  // they are seen standing first
    // There is an entry even before the server has answered, and Enter replaces it with a cached
    // one that it has made sure exists. ShowRanking and ShowReward rely on this when they
    // dereference it.
    _myEntry = std::make_shared<ChessRankEntrySchema>();
    for (const auto& config : topRankingConfigs) Show(config->root, false);
    Switch(switcherByHasTopRankers, false);
    // The view may be gone by then, hence the Ref. ShowTopRankers does nothing while the stage is
    // changing, so a list that came too early is drawn from here.
    ViewBackgroundManager::Instance().ChangeBackground("ChessMain", [self = Ref<ChessMainView>(this)] {
        if (self) self->ShowTopRankers();
    });
    RequestEnterChessMainView();
    GetWorld().Start(*this, EachSecond());
    GetWorld().Start(*this, CheerInTurn());
    _event = nullptr;
    for (const auto& event : UnifiedEventKind::Running(Now()))
        if (!_event &&
            (event->eventType == UnifiedEventKind::EventType::DailyAchievementEvent ||
             event->eventType == UnifiedEventKind::EventType::SpecialAchievementReward) &&
            AchievementSetSchemaUtil::IsChessEventAchievementSetType(AchievementSetType(event->subType)))
            _event = event;
    Switch(switcherHasEventAchievementSet, _event != nullptr);
}
void ChessMainView::OnCleanup() { ViewBackgroundManager::Leave(); }

void ChessMainView::Close(const String& reason) {
    _isOpen = false;
    Switch(switcherIsOpen, false);
    Write(labelCloseReason, reason);
}

// ---- the season ----

void ChessMainView::RequestEnterChessMainView() {
    // 0 tells EachSecond that there is no hour to wait for. With Close below, it keeps the routine
    // from asking again while a request is on its way.
    _opens = 0;
    if (!UnlockManager::IsFeatureOpen(FeatureType::Chess)) return Close(Localizer::LT("code.chessmainview.4"));
    Close(Localizer::LT("Error_Requesting"));
    const TeamCache& cache = *Session::Instance().TeamCache();
    // The same flag goes on to Enter, because an answer to a request without rank data must not
    // overwrite an entry in the cache.
    const bool queriesRankData = IsOld(cache) || Now() >= cache.Chess_CachedNextSeasonStartTime;
    AskServer<GameRequest::EnterChessMainView>(this, {queriesRankData},
                                               [this, queriesRankData](const Standing& answer) { Enter(answer, queriesRankData); }, [] {
        UINoticePopup::Show(Localizer::LT("code.chessmainview.3"), [](UIPopupResult) { ViewLoader::Instance().BackToPrev(); });
        return true;
    });
}

void ChessMainView::Enter(const Standing& answer, bool hasRankData) {
    TeamCache& cache = *Session::Instance().TeamCache();
    if (answer.chess) Team().chess = answer.chess;
    if (hasRankData || !cache.Chess_MyRankEntry) {
        cache.LastRequestEnterChessMainViewTick = Now();
        const auto entry = std::make_shared<ChessRankEntrySchema>();
        entry->leagueTier = answer.myLeagueTier;
        entry->lp = answer.myLp;
        entry->rank = answer.myRank;
        entry->battleCnt = answer.myBattleCnt;
        entry->winCnt = answer.myWinCnt;
        cache.Chess_MyRankEntry = entry;
        cache.Chess_CachedCurSeasonStartTime = answer.curSeasonStartTime;
        cache.Chess_CachedNextSeasonStartTime = answer.nextSeasonStartTime;
    }
    _myEntry = cache.Chess_MyRankEntry;
    _myEntry->teamName = Format("{0}#{1}#{2}", Team().name, Team().nameNo, Team().country);  // it may have changed since
    _curSeasonStartTime = cache.Chess_CachedCurSeasonStartTime;
    _nextSeasonStartTime = cache.Chess_CachedNextSeasonStartTime;
    RefreshFreeCoin();
    // A season begins with a time of preparation: if it starts at 10:00 and needs half an hour,
    // whoever comes at 10:10 finds the view closed and is told 10:30. EachSecond asks again once
    // _opens is reached.
    _opens = _curSeasonStartTime + ChessRows().seasonPrepareDuration;
    if (Now() < _opens) {
        _topRankers = Empty;  // theirs was the season that is over
        _hasTopRankers = false;
        ShowTopRankers();
        return Close(Format(Localizer::LT("code.chessmainview.1").View(), TimeFormatter::GetHourHere(_opens)));
    }
    _isOpen = true;
    Switch(switcherIsOpen, true);
    RefreshSeasonTime();
    TellOfTier();
    constexpr int64_t Longest = 30 * 60'000;  // ms that a game lasts, whoever plays it to its end
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    const bool mayGoOn = saved && Now() - saved->UnseenChessGame() < Longest;
    Switch(switcherGameGoesOn, mayGoOn);
    Show(btnChangeCountry, !mayGoOn && (Team().country.empty() || Team().country == "NIL"));
    RefreshRankInfo();
    // Once the list is there the regular refresh keeps it. The preparation of a new season clears
    // the flag, and then it is asked for again.
    if (!_hasTopRankers) RequestTopRankers();
}

// Compares the standing with the save data and then stores it, so that a change is announced once.
// A stored -1 means no tier is remembered, and the first one known brings no popup. From 3 to 4
// the popup gets true, from 4 to 3 false. A negative tier in the entry leaves the stored one as it
// was.
void ChessMainView::TellOfTier() {
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    if (!saved) return;
    if (_myEntry->leagueTier >= 0) {
        const int32_t before = saved->LastChessLeagueTier();
        if (before != -1 && before != _myEntry->leagueTier) UIChessLeagueTierChangedPopup::Show(before < _myEntry->leagueTier, _myEntry);
        saved->SetLastChessLeagueTier(_myEntry->leagueTier);
    }
    // Both values are kept under the season's start. The best score can only rise, while the
    // losses are set anew: 10 battles with 6 wins give 4.
    if (saved->GetChessBestScore(_curSeasonStartTime) < _myEntry->lp) saved->SetChessBestScore(_myEntry->lp, _curSeasonStartTime);
    saved->SetChessLosses(_myEntry->battleCnt - _myEntry->winCnt, _curSeasonStartTime);
}

// Closed, it waits for _opens, if there is one. Open, it first checks whether the standing must be
// asked for again; that request closes the view at once, so the next second does not send another.
Routine ChessMainView::EachSecond() {
    while (true) {
        co_await UnscaledSeconds(1);
        if (!_isOpen) {
            if (_opens > 0 && Now() >= _opens) RequestEnterChessMainView();  // the new season has been prepared
            continue;
        }
        if (Now() >= _nextSeasonStartTime || IsOld(*Session::Instance().TeamCache())) {
            const GameClient::Glance glance;  // he may be reading his cards
            RequestEnterChessMainView();
            continue;
        }
        // The order matters: while a view is loading the flag is not touched, so the wish outlasts
        // the loading. The exchange then clears it, and ClickBattle is called for it just once.
        if (!ViewLoader::Instance().IsLoading() && std::exchange(Param()->sitsDown, false)) ClickBattle();
        RefreshSeasonTime();
        RefreshFreeCoin();
    }
}
void ChessMainView::RefreshSeasonTime() {
    Write(labelSeasonRemainedTime,
          Format(Localizer::LT("code.chessmainview.2").View(), TimeFormatter::GetRemainTimeString(_nextSeasonStartTime - Now())));
}

// ---- the player ----

void ChessMainView::RefreshRankInfo() {
    const ChessRankEntrySchema& entry = *_myEntry;
    Switch(switcherByHasRank, entry.rank > 0);
    if (entry.rank < 1) return;
    if (chessRankEntryInfo) chessRankEntryInfo->SetSource(_myEntry);
    const ChessBalanceData& rows = ChessRows();
    const ChessLeagueTierData *last = rows.GetLastLeagueTierData(), *row = rows.FindLeagueTierData(entry.leagueTier, entry.lp),
                              *next = rows.FindNextLeagueTierData(entry.leagueTier, entry.lp);
    const bool isTop = last && row == last;
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    const int32_t streak = saved ? saved->GetChessWinningStreak(_curSeasonStartTime) : 0;
    Write(labelWinningStreak, streak >= 2 ? Format(Localizer::LT("code.chessmainview.8").View(), streak) : String(Empty));
    Write(labelBestScore, Localizer::LTFormat("Fixed_Points", saved ? saved->GetChessBestScore(_curSeasonStartTime) : entry.lp));
    if (!isTop && !next) return;
    const int32_t goal = isTop ? rows.challengerLp : next->upLp;
    // With a challengerRank of 300, rank 350 is told of the 50 places still missing, and rank 120
    // of its own place.
    if (isTop && entry.rank > rows.challengerRank)
        Write(labelTierNotice, Format(Localizer::LT("code.chessmainview.6").View(), entry.rank - rows.challengerRank));
    else if (isTop) Write(labelTierNotice, Format(Localizer::LT("code.chessmainview.5").View(), entry.rank));
    else  // whether he would be a Challenger there is decided by his place, too
        Write(labelTierNotice,
              Format(Localizer::LT("code.chessmainview.7").View(),
                     ChessDescTool::BuildLeagueTierName(next->leagueTier, next->upLp, entry.rank, true), next->upLp - entry.lp));
    Write(labelLp, Localizer::LTFormat("Fixed_Points", entry.lp));
    if (!row) return;
    // The bar starts at dnLp if the tier has one, else at upLp. With dnLp 950, upLp 1000 and a
    // goal of 1100, a score of 1025 fills 75 / 150, or half. If the goal is not above the base,
    // the bar is full and nothing is divided.
    const int32_t base = row->dnLp >= 1 ? row->dnLp : row->upLp;
    if (barLp) barLp->SetFillAmount(goal > base ? Clamp01(float(entry.lp - base) / float(goal - base)) : 1);
    if (!indicatorDemotion) return;
    // Where upLp lies within the same bar: in that example 50 / 150, or a third. A tier without
    // dnLp gives 0, and the mark is hidden.
    const float fall = row->dnLp >= 1 && goal > row->dnLp ? float(row->upLp - row->dnLp) / float(goal - row->dnLp) : 0;
    indicatorDemotion->Object().SetActive(fall > 0 && fall < 1);
    if (barLp && fall > 0 && fall < 1) {
        const Vec3 place = indicatorDemotion->Object().LocalPosition();
        indicatorDemotion->Object().SetLocalPosition(
            {barLp->Object().LocalPosition().x + (fall - 0.5f) * float(barLp->Width()), place.y, place.z});
    }
}

// Works the coins out from the last charge and the clock without asking the server, so EachSecond
// can afford it. With a charge at 12:00 and an interval of 30 minutes, 12:10 shows 20 minutes.
void ChessMainView::RefreshFreeCoin() {
    const Ptr<ChessSchema> chess = Team().chess;
    if (!chess) return;
    const ChessBalanceData& rows = ChessRows();
    const auto coins = rows.CalcFreeCoinRewardAmount(Now(), chess->lastFreeCoinChargeTime, chess->chargedFreeCoin, 0);
    Write(labelFreeCoin, Format("{0}", coins.charged));
    Write(labelFreeCoinTime,
          coins.charged >= rows.maxFreeCoinChargeAmount
              ? Localizer::LTFormat("ui.chess.full", rows.maxFreeCoinChargeAmount)
              : Localizer::LTFormat("ui.chess.more", rows.freeCoinChargeAmountPerInterval,
                                    TimeFormatter::GetMinAndSecString(coins.lastChargeTime + rows.freeCoinChargeInterval - Now())));
}

// ---- the best of the season ----

void ChessMainView::RequestTopRankers() {
    using Top = GameRequest::GetChessTopRanking;
    const GameClient::Glance glance;  // he may go on meanwhile
    AskServer<Top>(this, {1, TopRankers}, [this](const auto& answer) {
        _topRankers = answer.rankEntries;
        _hasTopRankers = true;
        ShowTopRankers();
    });
}

void ChessMainView::NextTopRankPage() {
    const int32_t size = int32_t(topRankingConfigs.size()), count = int32_t(_topRankers.size());
    if (size < 1 || count <= size) return;
    // Pages are rounded up: 8 teams on 3 places make (8 + 2) / 3 = 3 pages, and after the third
    // comes the first again.
    _topRankPage = (_topRankPage + 1) % ((count + size - 1) / size);
    ShowTopRankers();
}

void ChessMainView::ShowTopRankers() {
    ViewBackgroundManager& stage = ViewBackgroundManager::Instance();
    if (stage.IsChanging()) return;
    stage.ClearActors();
    const int32_t size = int32_t(topRankingConfigs.size());
    const int32_t count = int32_t(_topRankers.size());
    Switch(switcherByHasTopRankers, count > size);
    if (count > size) {
        // Back to 0 after the last page. With 8 teams on 3 places, page 1 gives 6 % 9 = 6 and
        // announces ranks 7 to 8; page 2 gives 9 % 9 = 0 and announces 1 to 3.
        const int32_t next = (_topRankPage + 1) * size % ((count + size - 1) / size * size);
        Write(labelNextRanks, Localizer::LTFormat("code.uirankrewardinfo.3", next + 1, std::min(next + size, count)));
    }
    List<String> teamIds = Empty;
    for (const auto& entry : _topRankers) teamIds.push_back(entry->teamId);
    const bool tellsRegions = ChessGameUtil::AreOfSeveralRegions(teamIds);
    for (int32_t place = 0; place < size; ++place) {
        const TopRankingConfig& config = *topRankingConfigs[size_t(place)];
        const int32_t index = _topRankPage * size + place;
        const Ptr<ChessRankEntrySchema> entry = _topRankers.ValueAt(index);
        Show(config.root, entry != nullptr);
        if (!entry) continue;
        const auto name = ChessGameUtil::SplitTeamName(entry->teamName);
        if (config.infoCountry) config.infoCountry->SetSource(TeamRows().GetCountryDataByCode(name.country.View()));
        Write(config.labelRank, Format(Localizer::LT("code.chessmainview.9").View(), index + 1));
        if (config.labelTeamName) config.labelTeamName->SetPlainText(name.name);
        Write(config.labelRegionName,
              tellsRegions ? Format(Localizer::LT("code.chessmainview.10").View(), ChessGameUtil::GetRegionNameFromTeamId(entry->teamId))
                           : String(Empty));
        // The figure is made of the race and costume that the team's name carries, and goes by the
        // team's id, which LightRank is given too.
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = entry->teamId;
        hero->race = name.repActorRace;
        hero->costume = name.repActorCostume;
        CampModelSideKick::ShowOf(stage.CreateActor(place, hero, false, TeamFlagType::None, int32_t(EquipPresetIdx::Default)), false);
        LightRank(hero->_id, index + 1);
    }
}

/// One after the other, so that the board is never quite still.
Routine ChessMainView::CheerInTurn() {
    while (true) {
        co_await UnscaledSeconds(0.25f);
        if ((_untilCheer -= 0.25f) < 0) Cheer(_cheering);
    }
}
// Called by the routine for the next in turn, and by a touch for a fixed place. Either way a new
// wait of 6 to 8 seconds begins and the turn goes on from there. Without actors it returns before
// the modulo and leaves the wait run out, so the routine tries again a quarter of a second later.
void ChessMainView::Cheer(int32_t place) {
    const auto* actors = ViewBackgroundManager::Instance().GetActors();
    const int32_t count = actors ? int32_t(actors->size()) : 0;
    if (place >= count) place = 0;
    if (count == 0) return;
    if (Character* ranker = (*actors)[size_t(place)].Get()) ranker->AnimationSystem().ForceChangeState(AnimationStateType::Victory1);
    _untilCheer = 6 + 2 * MersenneTwister::Instance().NextFloat();
    _cheering = (place + 1) % count;
}

// ---- ways ----

void ChessMainView::ClickChangeTeamCountry() { ViewLoader::Instance().Push(ViewType::TeamView); }
void ChessMainView::ClickOpenEventPopup() {
    if (_event) UIUnifiedEventPopup::Show(_event, nullptr);
}

void ChessMainView::ClickBattle() {
    if (!_isOpen || !Team().chess) return;
    using Prepare = GameRequest::PrepareChessBattle;
    // The answer is handled without touching the view: the lambda holds just the season, as it was
    // when the battle was asked for.
    AskServer<Prepare>({}, [season = _curSeasonStartTime](const auto& answer) {
        if (answer.entryServerIp.empty() || answer.entryServerPort == 0 || answer.teamId.empty() || answer.token.empty())
            return UIAlert::Refuse("code.chessmainview.4");
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) {
            saved->SetLastChessGameSeason(season);
            saved->SetUnseenChessGame(0);  // if his game goes on he is led there now
        }
        const auto param = std::make_shared<ChessMatchingViewParam>();
        param->entryServerIp = answer.entryServerIp;
        param->entryServerPort = answer.entryServerPort;
        param->teamId = answer.teamId;
        param->token = answer.token;
        ViewLoader::Instance().Push(ViewType::ChessMatchingView, param);
    });
}
void ChessMainView::MoveToMgr() { ViewLoader::Instance().Push(ViewType::ChessMgrView, std::make_shared<ChessMgrViewParam>()); }
void ChessMainView::MoveToShop() { ViewLoader::Instance().Push(ViewType::ChessShopView); }
void ChessMainView::ShowRanking() { UIChessRankingPopup::Show(*_myEntry); }
void ChessMainView::ShowReward() { UIChessRewardPopup::Show(*_myEntry); }

}  // namespace game
