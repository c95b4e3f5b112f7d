/*
 * Handles what surrounds a duel: the countdown before it, the choices open during it and the
 * closing sequence after it. The parts used during and after the duel reach it through the
 * ChessBattleView given to their Init, while the countdown runs by itself. The closing is one
 * routine that shows a message, sends the outcome to the server, waits for both reading time and
 * answer, and then swaps the message for the result. A shared Result carries the answer from the
 * server callback into that routine.
 */
#include "screens/chess/UIChessGameSteps.h"

#include <algorithm>
#include <cmath>

#include "account/modes/ChessDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamCache.h"
#include "account/team/TeamSaveData.h"
#include "chess/show/ChessBattlePlayer.h"
#include "chess/show/ChessHudRoot.h"
#include "core/TimeUtil.h"
#include "data/tables/SoundTables.h"
#include "engine/object/World.h"
#include "engine/ui/UILabel.h"
#include "platform/FirebaseHelper.h"
#include "screens/chess/ChessBattleView.h"
#include "screens/chess/ChessSceneFader.h"
#include "server/ApplyAnswer.h"
#include "server/AskServer.h"
#include "server/requests/ChessRequests.h"
#include "showcase/UIEffectUtil.h"
#include "sound/BackgroundSoundManager.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"
#include "ui/UIMessagePopup.h"

namespace game {

MEMBERS(UIChessGameStatus, root, switcherUseAI)
METHODS(UIChessGameStatus, ToggleUseAI, ToggleStats, GiveUp)
MEMBERS(UIChessGameStepInit, root, labelMsg)
MEMBERS(UIChessGameStepOver, root, rootMsg, rootResult, rootStats, effectRoot, labelMsg, labelLp, switcherByWinState, switcherByHasRewards,
        listRewards, listStats, tabTeam)
METHODS(UIChessGameStepOver, ExitGame, OnTeamSelected)

// ---- at any time ----

void UIChessGameStatus::Init(ChessBattleView& view) {
    _view = &view;
    Hide();
}
void UIChessGameStatus::Show() {
    game::Show(root, true);
    OnUseAIChanged();
}
void UIChessGameStatus::Hide() { game::Show(root, false); }
// ToggleUseAI changes only the view and leaves the switch alone; the switch is drawn here from
// what the view says, so it can't drift into a state of its own.
void UIChessGameStatus::OnUseAIChanged() {
    if (_view) Switch(switcherUseAI, _view->UsesAI());
}
void UIChessGameStatus::ToggleUseAI() {
    if (_view) _view->SetUsesAI(!_view->UsesAI());
}
void UIChessGameStatus::ToggleStats() {
    if (_view) _view->OnToggleStats();
}
// The duel can end while the question is still open, so the view, its permission and its client
// are checked after the answer and not before the popup.
void UIChessGameStatus::GiveUp() {
    UIMessagePopup::Show(Empty, Localizer::LT("code.uichessgamestatus.1"), Empty, UIMessagePopup::OwnNo,
                         [view = _view](UIPopupResult result) {
        if (result != UIPopupResult::Yes || !view || !view->CanRequest(true) || !view->NetClient()) return;
        view->NetClient()->RequestGiveUp();
        constexpr float Quick = 0.5f;  // seconds in which the end usually comes
        // If a request is still possible after half a second, the end hasn't come yet and the
        // player gets a notice. Unscaled time keeps this delay independent of the speed of the
        // game.
        view->GetWorld().GetTweens().After(view.Get(), Quick, [view] {
            if (view && view->CanRequest(false)) UIAlert::Tell("code.networkservice.3");
        }, TweenClock::Unscaled);
    });
}

// ---- before it begins ----

void UIChessGameStepInit::StartInit(int32_t timeOut) {
    _left = float(timeOut);
    // The seconds never fall below 0, so -1 matches none of them and the first update writes the
    // label, even if the last countdown stopped at the same number.
    _shown = -1;
    Show(root, true);
}
void UIChessGameStepInit::StopInit() { Show(root, false); }
void UIChessGameStepInit::OnUpdate() {
    if (!root || !root->ActiveSelf()) return;
    // Stops at 0 and does nothing more there; the panel stays until StopInit hides it.
    _left = std::max(0.0f, _left - GetWorld().Clock().delta);
    // Rounded up: 9.2 seconds left show as 10, 0.1 as 1, and 0 appears only when the time has run
    // out.
    const int32_t seconds = int32_t(std::ceil(_left));
    // The exchange stores the new number and compares the old one, so the text is built once a
    // second and not in each frame.
    if (std::exchange(_shown, seconds) != seconds) Write(labelMsg, Format(Localizer::LT("code.uichessgamestepinit.1").View(), seconds));
}

// ---- the end ----

void UIChessGameStepOver::Init(ChessBattleView& view) {
    _view = &view;
    Hide();
}
void UIChessGameStepOver::Hide() {
    // Stopped first, or a closing that still waits would go on and bring up its result after the
    // panel was hidden.
    _over.Stop();
    Show(root, false);
}
void UIChessGameStepOver::ExitGame() {
    if (_view) _view->ExitGame();
}

void UIChessGameStepOver::StartOver(int32_t winClientId, int32_t loseClientId, const String& overReason) {
    Show(root, true);
    Show(rootMsg, true);
    Show(rootResult, false);
    UIPopupBase::CloseAllPopup();
    BackgroundSoundManager::Instance().OnChessBattleOverStep(_view->IsOwn(winClientId));
    // The handle is kept so that Hide can break the routine off at any of its waits.
    _over = GetWorld().Start(*this, Over(winClientId, loseClientId, overReason));
}

// The reason is taken by value because the routine outlives the call that started it; a reference
// could dangle after the first wait.
Routine UIChessGameStepOver::Over(int32_t winClientId, int32_t loseClientId, String overReason) {
    constexpr float ToBeRead = 2.2f, Fade = 0.2f;
    // The duel never began, so there is no winner to name and nothing to report: the message
    // stands for its time and the view is left.
    if (overReason == ChessNetClient::OverReason_InitTimeOut) {
        Write(labelMsg, Localizer::LT("code.uichessgamestepover.1"));
        co_await Seconds(ToBeRead);
        ExitGame();
        co_return;
    }
    // Shared between the routine and the server callbacks, so an answer that arrives after the
    // routine was stopped still has somewhere to write.
    const auto result = std::make_shared<Result>();
    result->isWin = _view->IsOwn(winClientId);
    const bool isGivenUp = overReason == ChessNetClient::OverReason_BattleGiveUp;
    // Giving up is looked at before winning: then the text depends on whether the loser is
    // oneself, otherwise on who has won.
    Write(labelMsg, Localizer::LT(isGivenUp       ? _view->IsOwn(loseClientId) ? "code.uichessgamestepover.3" : "code.uichessgamestepover.4"
                                  : result->isWin ? "code.uichessgamestepover.5"
                                                  : "code.uichessgamestepover.6"));
    ChessBattlePlayer* player = _view->BattlePlayer();
    if (player) player->Bow(winClientId);
    // Sent before the wait, so reading time and request overlap: an answer after 1 second costs no
    // extra time, one after 3 seconds makes the message stay for 3 instead of 2.2.
    TellServer(result, player ? player->KillCount() : 0);
    co_await Seconds(ToBeRead);
    // Ends only when isAnswered is set, so each way through TellServer has to set it, failure
    // included.
    co_await Until([result] { return result->isAnswered; });
    if (ChessSceneFader* fader = _view->Fader()) {
        // The panels change places right after the screen is covered, in the same step that starts
        // the fade back in, so the swap itself isn't seen.
        fader->FadeOut(Fade);
        co_await UnscaledSeconds(Fade);
        fader->FadeIn(Fade);
    }
    Show(rootMsg, false);
    Show(rootResult, true);
    ShowResult(*result);
}

/// Whatever comes back, the result is shown; what isn't known is left out.
void UIChessGameStepOver::TellServer(const std::shared_ptr<Result>& result, int32_t killCount) {
    // Nothing is sent for these duels; rank stays 0, which ShowResult takes as points unknown.
    if (_view->Param()->isTrial || !Session::Instance().IsOnlineMode) {
        result->isAnswered = true;
        return;
    }
    AskServer<GameRequest::EndChessBattle>({result->isWin, killCount}, [result, killCount](const auto& answer) {
        result->isAnswered = true;
        ApplyAnswer(answer, ChessDeals::EndDuel(Team(), result->isWin, killCount, Now()));
        result->lp = answer.lp;
        result->rank = answer.rank;
        FirebaseHelper::PlayChess(answer.rank);
        result->rewards = answer.rewards;
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetChessWinningStreak(result->isWin);
        if (TeamCache* cache = Session::Instance().TeamCache()) cache->LastRequestEnterChessMainViewTick = -1;
    }, [result] { return result->isAnswered = true; });
}

void UIChessGameStepOver::ShowResult(const Result& result) {
    if (ChessHudRoot* hud = ChessHudRoot::Instance()) hud->Clear();  // nobody aims any more
    const ChessBattlePlayer* player = _view->BattlePlayer();
    Switch(switcherByWinState, result.isWin);
    if (effectRoot)
        UIEffectUtil::AttachEffect(result.isWin ? "Effect/UX/TacticsBattle/Effect_UI_TacticsBattle_Victory_01"
                                                : "Effect/UX/TacticsBattle/Effect_UI_TacticsBattle_Defeat_01",
                                   *effectRoot, effectRoot->Layer());
    UISoundTable::PlaySound(result.isWin ? UISoundType::Victory : UISoundType::Defeat);
    // This team still carries the points from the duel itself, which serve as the base for the
    // gain or loss below.
    const ChessGameTeam* own = player ? _view->GameSystem().FindGameTeam(player->MyClientId()) : nullptr;
    String points = _view->Param()->isTrial   ? String(Empty)
                    : result.rank != 0 && own ? Localizer::LTFormat("Fixed_Points", result.lp)
                                              : Localizer::LT("code.uichessgamestepover.7");
    // The new season begins with fewer points: next to those of the old one a victory would look like a loss.
    const TeamCache* cache = Session::Instance().TeamCache();
    const int64_t nextSeason = cache ? cache->Chess_CachedNextSeasonStartTime : 0;  // 0: he has come back into a game by signing in
    const bool isSameSeason = nextSeason == 0 || Now() < nextSeason;
    // With 1200 points before and 1215 now this adds " (+15)"; a loss shows its minus, and no
    // change shows +0.
    if (result.rank != 0 && own && isSameSeason) points += Format(" ({0:+#;-#;+0})", result.lp - own->lp);
    Write(labelLp, points);
    Switch(switcherByHasRewards, !result.rewards.empty());
    if (listRewards) listRewards->SetSourceList(result.rewards).Renew();
    // of a duel that ended without him nobody here knows who did what
    Show(rootStats, player && std::ranges::any_of(player->Stats(), [](const ChessActorStat& stat) { return stat.atk > 0; }));
    // Without tabs nobody would choose a side, so one's own is listed directly.
    if (tabTeam) tabTeam->Init("Mine");
    else OnTeamSelected("Mine");
}

// Any key other than "Mine" means the other side.
void UIChessGameStepOver::OnTeamSelected(const String& key) {
    const ChessBattlePlayer* player = _view ? _view->BattlePlayer() : nullptr;
    const bool isMine = key == "Mine";
    if (!listStats || !player) return;
    List<Ptr<ChessStatRow>> rows = Empty;
    // Starts at 1 so that a share of it can be taken even when nobody has dealt damage. It spans
    // both sides: with 300 as one's own best and 500 as the other's, both lists measure against
    // 500.
    int32_t most = 1;
    for (const ChessActorStat& stat : player->Stats()) most = std::max(most, stat.atk);
    for (const ChessActorStat& stat : player->Stats())
        if (_view->IsOwn(stat.clientId) == isMine)
            rows.push_back(std::make_shared<ChessStatRow>(ChessStatRow{stat, ChessStatRow::Page::Stat, isMine, most}));
    // Highest damage first; being stable, the sort leaves pieces with equal damage in the order of
    // the player's stats.
    std::ranges::stable_sort(rows, std::greater(), [](const auto& row) { return row->stat.atk; });
    listStats->SetSourceList(rows).Renew();
}

}  // namespace game
