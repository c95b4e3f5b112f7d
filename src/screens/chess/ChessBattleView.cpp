/*
 * Runs the screen of one chess duel, driven by the server's messages. OnStartup prepares the step
 * panels and opens the line; Connected then begins with an empty game system and a new battle
 * player and asks to be let into the game. After that the init, ready, battle and over steps
 * arrive as listener calls. _gameSystem holds what the server has told and _battlePlayer shows it;
 * DoBattle rebuilds the duel from the seed and the recorded skill uses. A lost line goes through
 * TryReconnect back to Connected, so both ways of entering share one path.
 */
#include "screens/chess/ChessBattleView.h"

#include <algorithm>

#include "account/modes/ResultCode.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/actor/ModelLoader.h"
#include "battle/show/effect/EffectLoader.h"
#include "chess/show/ChessBattleScene.h"
#include "chess/show/ChessCameraController.h"
#include "chess/show/ChessResourcePreloader.h"
#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/tables/SoundTables.h"
#include "engine/base/Log.h"
#include "engine/object/World.h"
#include "screens/chess/ChessLine.h"
#include "screens/chess/ChessSceneFader.h"
#include "screens/chess/UIChessGameStepBattle.h"
#include "screens/chess/UIChessGameSteps.h"
#include "screens/social/QuickMenus.h"
#include "showcase/ViewBackgroundManager.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/Screen.h"
#include "ui/UIAlert.h"
#include "ui/UIBlockerManager.h"
#include "ui/UINoticePopup.h"
#include "ui/ViewLoader.h"

namespace game {

MEMBERS(ChessBattleView, gameStatus, gameStepInit, gameStepReady, gameStepBattle, gameStepOver, fader, quickEmoticon, myEmotion, oppEmotion,
        sceneFadeInDuration)

namespace {

const Screen<ChessBattleView> screen({.needsParam = true,
                                      .music = SoundCategory::ChessBattleView,
                                      .scene = "Chess",
                                      .loadsSceneAnew = true,
                                      .bar = Bar::None,
                                      .beneath = {},
                                      .isQuiet = true});

constexpr const char* Appears = "Effect/Common/Effect_Common_MonsterSpawn_01";
// In seconds, counted by OnUpdate in unscaled time.
constexpr float LongestSilence = 30;

}  // namespace

// Null until OnStartup has set the line, and possibly afterwards, so the requests in this view
// test it first.
ChessNetClient* ChessBattleView::NetClient() const { return _line ? _line->Client() : nullptr; }

void ChessBattleView::OnStartup() {
    _isLeaving = false;
    _gameSystem = {};
    _line = &ChessLine::On(Object());
    RememberGame(Now());
    if (gameStatus) gameStatus->Init(*this);
    if (gameStepInit) gameStepInit->Init();
    Show(gameStepReady, false);
    if (gameStepBattle) gameStepBattle->Init(*this);
    if (gameStepOver) gameStepOver->Init(*this);
    if (quickEmoticon) quickEmoticon->Object().SetActive(!Param()->isTrial);
    if (quickEmoticon)
        quickEmoticon->send = [this](const Emoticons::Said& said) {
            if (!NetClient()) return;
            if (said.type == Emoticons::Said::Type::Medal) NetClient()->RequestShowMedal(said.value);
            else NetClient()->RequestShowEmoticon(said.value);
        };
    EffectLoader::Preload(Appears, 1);
    ShowProgress(Localizer::LT("code.chessbattleview.1"));
    // The first connection has one try here. If it fails, TryReconnect takes over with its own
    // progress text and its question whether to go on.
    _line->Connect(Param()->battleServerIp, Param()->battleServerPort, [this](bool success) {
        HideProgress();
        if (success) Connected();
        else TryReconnect();
    });
    if (fader) fader->FadeIn(sceneFadeInDuration);
}

// Startup and each skill use store the present time; the end of the duel and a refused entry store
// 0. A trial leaves the save data untouched.
void ChessBattleView::RememberGame(int64_t seenAt) const {
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    if (saved && !Param()->isTrial) saved->SetUnseenChessGame(seenAt);
}

void ChessBattleView::OnCleanup() {
    // Set before the line is closed: a disconnect reported during the cleanup then finds
    // TryReconnect returning at once.
    _isLeaving = true;
    ResetSystems();
}

// ---- the line ----

/// What stood before is forgotten: the server tells all of it again.
void ChessBattleView::Connected() {
    ChessNetClient* client = NetClient();
    if (!client || _isLeaving) return;
    if (_battlePlayer) _battlePlayer->Object().Destroy();
    _gameSystem = {};
    _silence = 0;
    ChessBattlePlayer& player = ChessBattlePlayer::Create(GetWorld());
    _battlePlayer = &player;
    // The local replay names the winner and the server is asked for the result. If the step is no
    // longer Battle by then, the request is dropped without a message.
    player.BattleDoneEvent.Add(this, [this](int32_t winClientId) {
        if (CanRequest(false) && NetClient()) NetClient()->RequestBattleResult(winClientId);
    });
    player.FailedEvent.Add(this, [this] { ExitGameForcefullyWithNotice(Format(Localizer::LT("code.chessbattleview.7").View(), "Data")); });
    if (gameStepBattle) gameStepBattle->OnSetupNewSystem(player);
    if (gameStatus) gameStatus->Hide();
    if (gameStepOver) gameStepOver->Hide();
    // This view's handlers read the teams, seed and records out of _gameSystem, which is therefore
    // registered ahead of the view.
    client->AddListener(_gameSystem);
    client->AddListener(*this);
    const ChessBattleViewParam& param = *Param();
    client->RequestGameReady(param.battleServerGuid, param.gameId, param.teamId, param.token);
    // For a side that nobody plays, this client reports ready a second time, under that side's
    // team id.
    if (!param.aiTeamId.empty()) client->RequestGameReady(param.battleServerGuid, param.gameId, param.aiTeamId, Empty);
}

void ChessBattleView::TryReconnect() {
    if (_isLeaving) return;
    if (_battlePlayer) _battlePlayer->Stop();
    // The first callback renews the progress text at each attempt, the second gets the outcome.
    // After a failure the player chooses between another round of attempts and leaving.
    _line->TryAgain(Param()->battleServerIp, Param()->battleServerPort, [this](int32_t attempt, int32_t of) {
        ShowProgress(Format(Localizer::LT("code.chessbattleview.2").View(), attempt, of));
    }, [this](bool success) {
        HideProgress();
        if (success) {
            Connected();
            return UIAlert::Tell("code.chessbattleview.3");
        }
        _line->AskToGoOn("code.chessbattleview.4", [this](bool goesOn) { goesOn ? TryReconnect() : ExitGame(); });
    });
}

void ChessBattleView::ResetSystems() {
    HideProgress();
    if (_line) _line->Close();
    if (gameStepBattle) gameStepBattle->StopBattle();
    if (_battlePlayer) _battlePlayer->Object().Destroy();
    _battlePlayer = nullptr;
}

void ChessBattleView::ShowProgress(const String& message) {
    // An older block is released first. Otherwise its id in _progress would be overwritten and it
    // could no longer be lifted.
    HideProgress();
    _progress = UIBlockerManager::BlockWithProgress(message);
    _isBlocked = true;
}
void ChessBattleView::HideProgress() {
    // The flag is cleared as it is read, so each block is released once, however often this is
    // called.
    if (std::exchange(_isBlocked, false)) UIBlockerManager::Unblock(_progress);
}

void ChessBattleView::ExitGame() {
    // Only the first call goes back; a second one, or one after OnCleanup, finds the flag set and
    // returns.
    if (std::exchange(_isLeaving, true)) return;
    ViewLoader::Instance().BackToPrev(Unasked());
}
void ChessBattleView::ExitGameForcefullyWithNotice(const String& text) {
    if (_isLeaving) return;
    // The line is closed and the playing stopped before the notice opens, while the exit waits for
    // the player's answer. The view may be gone by then, hence the test of self.
    if (_line) _line->Close();
    if (_battlePlayer) _battlePlayer->Stop();
    UINoticePopup::Show(text, [self = Ref<ChessBattleView>(this)](UIPopupResult) {
        if (self) self->ExitGame();
    });
}

void ChessBattleView::OnError(int32_t resultCode) {
    using Arena::ResultCode;
    const auto code = ResultCode(resultCode);
    // These two codes mean there is no duel to come back to, so the remembered time is cleared as
    // well. A failed Auth leaves too but keeps it; other codes are only shown and the duel goes
    // on.
    if (code == ResultCode::NoEntry || code == ResultCode::NoGame) {
        RememberGame(0);
        return ExitGameForcefullyWithNotice(Localizer::LT("code.chessbattleview.6"));
    }
    if (code == ResultCode::Auth) return ExitGameForcefullyWithNotice(Localizer::LT("code.chessbattleview.5"));
    UIAlert::Show(Format(Localizer::LT("code.chessbattleview.7").View(), code));
}

void ChessBattleView::OnUpdate() {
    ViewBaseEx<ChessBattleViewParam>::OnUpdate();
    // A server that takes us and then says nothing would keep the player here for ever.
    if (!NetClient() || !_battlePlayer || !_gameSystem.GameTeams().empty() || _isLeaving) return;
    // The count runs only while there is a client and a battle player but no teams are known yet.
    // Once the game system has teams, this limit no longer applies.
    if ((_silence += GetWorld().Clock().unscaledDelta) > LongestSilence) {
        _silence = 0;
        ExitGameForcefullyWithNotice(Localizer::LT("code.chessbattleview.6"));
    }
}

// ---- steps ----

bool ChessBattleView::CanRequest(bool tells) const {
    // Only the Battle step allows requests. When asked to tell, Over has its own message and all
    // other steps share one.
    const ChessGameStep step = _gameSystem.CurStep();
    if (step == ChessGameStep::Battle) return true;
    if (tells) UIAlert::Refuse(step == ChessGameStep::Over ? "code.uichessgamerequestutil.2" : "code.uichessgamerequestutil.1");
    return false;
}
bool ChessBattleView::UsesAI() const {
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    return Param()->isTrial ? Param()->playsItself : saved && saved->ChessUseAI();
}
void ChessBattleView::SetUsesAI(bool value) {
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    if (Param()->isTrial) Param()->playsItself = value;
    else if (saved) saved->SetChessUseAI(value);
    if (gameStatus) gameStatus->OnUseAIChanged();
    if (gameStepBattle) gameStepBattle->OnUseAIChanged();
}
void ChessBattleView::CheckWhenBack(Func<void(bool)> callback) {
    // The back key's own action is refused at once, and then one thing at most is done. Open stats
    // are put away first; otherwise a shown result leads out, and during the Battle step the
    // player is asked about giving up.
    callback(false);
    if (gameStepBattle && gameStepBattle->HideStats()) return;
    if (gameStepOver && gameStepOver->ShowsResult()) ExitGame();
    else if (gameStatus && CanRequest(false)) gameStatus->GiveUp();  // which asks
}
void ChessBattleView::OnToggleStats() {
    if (gameStepBattle) gameStepBattle->OnToggleStats();
}

void ChessBattleView::OnInitStep(int32_t timeOut) {
    // The wait of the init step is granted on top of the limit: with a timeOut of 20 the count
    // starts at -20, and OnUpdate gives up after 50 seconds instead of 30.
    _silence = -float(timeOut);
    if (gameStepInit) gameStepInit->StartInit(timeOut);
}

void ChessBattleView::OnReadyStep(const ReadyStep& ready) {
    if (!_battlePlayer) return;
    // Must come before PlaceBodies and DoBattle, since IsOwn and the scene's setup tell the two
    // sides apart by this id.
    _battlePlayer->SetMyClientId(ready.myClientId);
    if (gameStepInit) gameStepInit->StopInit();
    ChessCameraController* camera = ChessCameraController::Instance();
    // The step in this message may be a later one than Ready, as after a reconnect. Ready places
    // the bodies and lets them appear; any other step ends the camera's opening and fades in at
    // once. Battle then goes straight to DoBattle and hands on the time already elapsed, and Over
    // only places the bodies.
    const bool isReady = ready.step == ChessGameStep::Ready;
    Show(gameStepReady, isReady);
    if (camera && isReady) camera->PlayStartAnim();
    else if (camera) camera->ForceEndAnim();
    for (const ChessGameTeam& team : ready.gameTeams)
        for (const ChessGameActor& actor : team.gameActors) ChessResourcePreloader::Preload(actor.race);
    if (isReady) {
        PlaceBodies(ready.gameTeams);
        return Appear();
    }
    if (fader) fader->FadeIn(0);
    if (ready.step == ChessGameStep::Over) PlaceBodies(ready.gameTeams);
    if (ready.step != ChessGameStep::Battle) return;
    DoBattle();
    if (gameStatus) gameStatus->Show();
    if (gameStepBattle) gameStepBattle->StartBattle(ready.timeOutElapsed);
}

/// One after the other, until the duel begins.
void ChessBattleView::Appear() {
    const auto& bodies = _battlePlayer->Bodies();
    // Spreads the entrances over the ready step, from second 1 on. With a readyDuration of 11 and
    // 10 bodies, time is 10 and the delays are 1, 2 and so on up to 10, so the last one still
    // falls inside the step.
    const float time = float(ChessRows().readyDuration - 1);
    for (size_t i = 0; i < bodies.size(); ++i) {
        bodies[i]->Show(false);
        // The tween is tied to the body, which lets DoBattle cancel the entrances that are still
        // waiting.
        GetWorld().GetTweens().After(bodies[i].Get(), 1 + float(i) * time / float(bodies.size()), [body = bodies[i]] {
            if (!body) return;
            UISoundTable::PlaySound(UISoundType::NpcSpawn);
            body->AttachCommonGroundFx(Appears);
            body->Show(true);
        });
    }
}

void ChessBattleView::PlaceBodies(const List<ChessGameTeam>& teams) {
    List<int32_t> ids = Empty;
    int32_t own = 0, others = 0;
    for (const ChessGameTeam& team : teams) {
        for (const ChessGameActor& actor : team.gameActors) ids.push_back(actor.id);
        (IsOwn(team.clientId) ? own : others) = int32_t(team.gameActors.size());
    }
    // Can be run again over a board already filled: bodies missing from the new teams go, known
    // ones only change their order, and new ones are spawned.
    _battlePlayer->DespawnAllBodyNotIn(ids);
    if (ChessBattleScene* scene = ChessBattleScene::Instance()) scene->Setup(_battlePlayer->MyClientId(), own, others);
    for (const ChessGameTeam& team : teams)
        for (int32_t order = 0; order < int32_t(team.gameActors.size()); ++order) {
            const ChessGameActor& actor = team.gameActors[size_t(order)];
            if (_battlePlayer->FindBodyByExternalId(actor.id)) _battlePlayer->ChangeBodyOrder(actor.id, order);
            else _battlePlayer->SpawnBody(actor.id, team.clientId, order, actor.race, actor.level, actor.attr, order == 0);
        }
}

/// From the seed and all uses so far: what is known already is there at once.
void ChessBattleView::DoBattle() {
    PlaceBodies(_gameSystem.GameTeams());
    for (const auto& body : _battlePlayer->Bodies()) {
        GetWorld().GetTweens().CancelAllOf(body.Get());  // it may still have been to appear
        body->Show(true);
    }
    auto world = BuildChessWorld(_gameSystem.RandSeed(), _gameSystem.GameTeams());
    bool isAny = false;
    const auto& records = _gameSystem.UseSkillRecords();
    for (size_t i = 0; i < records.size(); ++i) {
        const auto isSame = [&](const ChessGameUseSkillRecord& use) {
            return use.gameActorId == records[i].gameActorId && use.turn == records[i].turn;
        };
        // For the actor and turn pairs (7, 1), (8, 1), (7, 1) the third record is skipped, because
        // the first has the same pair.
        if (std::any_of(records.begin(), records.begin() + ptrdiff_t(i), isSame)) continue;  // only the first use of a turn counts
        isAny |= ReserveUse(*world, records[i]);
    }
    try {
        // With no use reserved there is nothing to catch up on and the world stays at its start.
        // If the replay throws, the duel is not shown and the player leaves after a notice.
        if (isAny) world->Advance();
    } catch (const std::exception& error) {
        LogError(std::string("this duel can't be taken up again: ") + error.what());
        return ExitGameForcefullyWithNotice(Format(Localizer::LT("code.chessbattleview.7").View(), "Data"));
    }
    // Counted before the world is moved into the player, as it can't be asked afterwards. The
    // number tells the player how many events belong to the past.
    const int32_t known = int32_t(world->Events().size());
    _battlePlayer->SetupWorld(std::move(world), known);
    _battlePlayer->Play();
}

void ChessBattleView::OnBattleStep() {
    if (!_battlePlayer || _battlePlayer->World()) return;  // we came back while it was being told
    Show(gameStepReady, false);
    DoBattle();
    if (gameStatus) gameStatus->Show();
    if (!Param()->isTrial && UsesAI()) UIAlert::Tell("ui.chess.auto");  // he may have slept through the last one
    if (gameStepBattle) gameStepBattle->StartBattle(0);
}

void ChessBattleView::OnShowEmoticon(int32_t clientId, int32_t emoticonType) { ShowEmotion(clientId, false, emoticonType); }
void ChessBattleView::OnShowMedal(int32_t clientId, int32_t medalType) { ShowEmotion(clientId, true, medalType); }
void ChessBattleView::ShowEmotion(int32_t clientId, bool isMedal, int32_t type) const {
    // Ignoring emoticons silences the other side only; the player's own are still shown.
    if (!IsOwn(clientId) && Emoticons::Ignores()) return;
    using Said = Emoticons::Said;
    if (const auto& bubble = IsOwn(clientId) ? myEmotion : oppEmotion)
        bubble->Say({isMedal ? Said::Type::Medal : Said::Type::Emoticon, type});
}

void ChessBattleView::OnOverStep(int32_t winClientId, int32_t loseClientId, const String& overReason) {
    RememberGame(0);
    // The server's word ends the duel, however far the local showing has come. It stops where it
    // is, the other panels are put away, and the result uses the ids and the reason from the
    // server.
    if (_battlePlayer) _battlePlayer->Stop();
    _line->Close();
    Show(gameStepReady, false);
    if (gameStepInit) gameStepInit->StopInit();
    if (gameStatus) gameStatus->Hide();
    if (gameStepBattle) gameStepBattle->StopBattle();
    if (gameStepOver) gameStepOver->StartOver(winClientId, loseClientId, overReason);
}

void ChessBattleView::OnSelectSkill(int32_t, int32_t gameActorId, int32_t turn, int32_t skillType) {
    if (gameStepBattle) gameStepBattle->MirrorSkill(gameActorId, turn, skillType);
}
void ChessBattleView::OnUseSkill(int32_t, const ChessGameUseSkillRecord& use) {
    // Each use moves the remembered time forward, so it follows the latest sign of play and not
    // the start of the duel.
    RememberGame(Now());
    if (gameStepBattle) gameStepBattle->OnUseSkill(use);
}

void ChessBattleView::TellOfTeam(const char* key, int32_t clientId) const {
    const ChessGameTeam* team = _gameSystem.FindGameTeam(clientId);
    // An unknown client id is passed over in silence. The name is escaped so that markup
    // characters in it appear as plain text.
    if (team)
        UIAlert::Show(
            Format(Localizer::LT(key).View(), EscapeMarkup(ChessGameUtil::GetNameAndNameNoFromChessTeamName(team->teamName).View())));
}

}  // namespace game
