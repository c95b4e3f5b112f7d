/*
 * Leads the turns of a duel on the screen and sends what is chosen. Events of the player open a
 * turn in _choice; a press on a button or the timer in OnUpdate then sends a use to the server.
 * Sending doesn't close the turn: that happens when the use comes back through OnUseSkill and the
 * duel takes it. Init gives the view and OnSetupNewSystem the player, and StartBattle does nothing
 * before there is a player with a world.
 */
#include "screens/chess/UIChessGameStepBattle.h"

#include <algorithm>
#include <cmath>

#include "chess/battle/ChessBattleSkillSelector.h"
#include "chess/show/ChessHudRoot.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "screens/chess/ChessBattleView.h"
#include "screens/chess/UIChessGameStepBattleStats.h"
#include "screens/chess/UIChessSkillController.h"
#include "screens/chess/UIChessTurnOrder.h"
#include "text/Words.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChessGameStepBattle, root, rootTimer, labelMsg, labelTimer, switcherTurn, stats, skillController, turnOrder)

static constexpr float Quick = 0.5f;  // seconds in which a choice is usually heard

void UIChessGameStepBattle::Init(ChessBattleView& view) {
    _view = &view;
    if (stats) stats->Init(view);
    StopBattle();
}
void UIChessGameStepBattle::OnSetupNewSystem(ChessBattlePlayer& player) {
    // Clears what the last duel left, above all _used: the same piece and turn numbers can occur
    // again and would be taken for repeats.
    StopBattle();
    _player = &player;
    player.SelectSkillEvent.Add(this, [this](int32_t id) { OnSelectSkill(id); });
    player.TurnStartEvent.Add(this, [this](int32_t id, int32_t) { OnTurnStart(id); });
    player.TurnEndEvent.Add(this, [this](int32_t id) { OnTurnEnd(id); });
    player.CreateSkillEndEvent.Add(this, [this] {
        if (stats) stats->Renew();
    });
}

void UIChessGameStepBattle::StartBattle(int32_t timeOutElapsed) {
    if (!_player || !_player->World()) return;
    Show(root, true);
    // The turn may have been opened by its event before the start. Then its message and circle are
    // shown now; 0 means that nobody is in turn.
    const int32_t inTurn = _choice ? _player->World()->ActorIdInTurn() : 0;
    if (turnOrder) turnOrder->Show(*_player, inTurn);
    if (inTurn > 0) OnTurnStart(inTurn);
    // Of 30 seconds with 12 over, 18 remain. The result may fall below 0, and OnUpdate then treats
    // the turn as late from its first pass.
    if (_choice) _choice->remainedTime -= float(timeOutElapsed);
}
void UIChessGameStepBattle::StopBattle() {
    _used.clear();
    _msgTime = 0;
    if (labelMsg) labelMsg->Object().SetActive(false);
    StopSelectSkill();
    if (turnOrder) turnOrder->Hide();
    HideStats();
    Show(root, false);
}
void UIChessGameStepBattle::OnToggleStats() {
    if (stats) stats->Toggle();
}
bool UIChessGameStepBattle::HideStats() { return stats && stats->Hide(); }

// ---- turns ----

void UIChessGameStepBattle::OnTurnStart(int32_t battleActorId) {
    const ChessActorBody* body = _player ? _player->FindBodyByBattleActorId(battleActorId) : nullptr;
    if (!body) return;
    constexpr float ReadFor = 1.6f;
    const bool isOwn = body->ClientId() == _player->MyClientId();
    Write(labelMsg, Localizer::LT(isOwn ? "code.uichessgamestepbattle.1" : "code.uichessgamestepbattle.2"));
    if (labelMsg) labelMsg->Object().SetActive(true);
    _msgTime = ReadFor;
    if (skillController) skillController->ShowBodyCircle(*_player, battleActorId);
    if (turnOrder) turnOrder->OnTurnStart(battleActorId);
    if (stats) stats->Renew();
}
void UIChessGameStepBattle::OnTurnEnd(int32_t battleActorId) {
    if (turnOrder) turnOrder->OnTurnEnd(battleActorId);
    if (skillController) skillController->HideBodyCircle();
    if (stats) stats->Renew();
}

// ---- a choice ----

void UIChessGameStepBattle::OnSelectSkill(int32_t battleActorId) {
    if (!_player || !_player->World() || !_view) return;
    const ChessBattleActor* actor = _player->World()->FindBattleActorById(battleActorId);
    const ChessGameTeam* team = actor ? _view->GameSystem().FindGameTeamOfGameActor(actor->ExternalId()) : nullptr;
    if (!team || !_player->IsUpToDate()) return;  // the other client is ahead: this turn is decided already
    const bool isOwn = _view->IsOwn(team->clientId);
    // A fresh value drops the timers, the computer's pick and the sent mark of the turn before.
    _choice = Choice();
    Choice& choice = *_choice;
    choice.gameActorId = actor->ExternalId();
    choice.clientId = team->clientId;
    choice.turn = actor->Turn();
    choice.remainedTime = float(ChessRows().turnDuration);
    choice.autoDelay = float(ChessRows().autoSkillDelay);
    // A computer team waits a random time between the two limits, so with 1 and 3 seconds and a
    // draw of 0.25 it waits 1.5.
    if (ChessGameUtil::IsAiTeamId(team->teamId))
        choice.autoDelay =
            Lerp(float(ChessRows().aiAutoSkillMinDelay), float(ChessRows().aiAutoSkillMaxDelay), MersenneTwister::Instance().NextFloat());
    Show(rootTimer, true);
    Switch(switcherTurn, isOwn ? "my" : "enemy");
    RefreshTimer();
    if (!skillController) return;
    // Both callbacks run later, on a press, so choice and client are looked up anew each time.
    skillController->ShowSkillButtons(*_player, battleActorId, isOwn, [this](int32_t skillType) {
        ChessNetClient* client = _view && _view->CanRequest(true) ? _view->NetClient() : nullptr;
        if (_choice && client) client->RequestSelectSkill(_choice->gameActorId, _choice->turn, skillType);
    }, [this](int32_t skillType, const std::vector<int32_t>& targets) { Use(skillType, targets); });
}

void UIChessGameStepBattle::StopSelectSkill() {
    // Past Quick the label holds the message about the slow line, which has no time limit and must
    // go here. Otherwise it may still tell whose turn it is, and runs out by itself.
    if (_choice && _choice->sent > Quick && labelMsg) labelMsg->Object().SetActive(false);
    _choice.reset();
    // No real second equals -1, so the next choice writes its label even if it begins at the
    // number shown last.
    _shownSeconds = -1;
    Show(rootTimer, false);
    Switch(switcherTurn, Empty);
    if (skillController) skillController->HideAll();
}

void UIChessGameStepBattle::Use(int32_t skillType, const std::vector<int32_t>& battleActorIds) {
    ChessNetClient* client = _view && _view->CanRequest(true) ? _view->NetClient() : nullptr;
    if (!_choice || !client) return;
    // The duel on this client knows pieces by battle id, the server by external id, so targets are
    // translated; an id that isn't found is left out.
    ChessGameUseSkillRecord use{_choice->gameActorId, _choice->turn, skillType};
    for (const int32_t id : battleActorIds)
        if (const ChessBattleActor* target = _player->World()->FindBattleActorById(id))
            use.targetGameActorIds.push_back(target->ExternalId());
    // Starts the count of seconds without an answer. The choice stays open until the use comes
    // back.
    _choice->sent = 0;
    client->RequestUseSkill(use);
}

void UIChessGameStepBattle::ChooseAutomatically(bool tells) {
    ChessBattleWorld& world = *_player->World();
    ChessBattleActor* actor = world.FindBattleActorByExternalId(_choice->gameActorId);
    if (!actor) return;
    const auto chosen = ChessBattleSkillSelector::SelectSkill(world, *actor);
    _choice->isChosen = true;
    _choice->use = {_choice->gameActorId, _choice->turn, chosen.targetIds.empty() ? 0 : chosen.skillType};  // whoever reaches nobody passes
    for (const int32_t id : chosen.targetIds)
        if (const ChessBattleActor* target = world.FindBattleActorById(id)) _choice->use.targetGameActorIds.push_back(target->ExternalId());
    // This only tells which skill is picked; the use itself is sent by OnUpdate once the delay is
    // over.
    if (tells && _view->NetClient()) _view->NetClient()->RequestSelectSkill(_choice->gameActorId, _choice->turn, _choice->use.skillType);
}

void UIChessGameStepBattle::OnUseAIChanged() {
    // Puts the timer right at its limit, so the next update passes it and plays without waiting.
    if (_choice && _view && _view->IsOwn(_choice->clientId) && _view->UsesAI()) _choice->autoTimer = _choice->autoDelay;
}

void UIChessGameStepBattle::MirrorSkill(int32_t gameActorId, int32_t turn, int32_t skillType) {
    const ChessGameTeam* team = _view ? _view->GameSystem().FindGameTeamOfGameActor(gameActorId) : nullptr;
    // One's own pick isn't mirrored, since the press that made it was here.
    if (team && !_view->IsOwn(team->clientId) && skillController) skillController->SelectSkillButton(gameActorId, turn, skillType);
}

void UIChessGameStepBattle::OnUseSkill(const ChessGameUseSkillRecord& use) {
    const std::pair turn{use.gameActorId, use.turn};
    if (!_player || !_player->World() || std::ranges::find(_used, turn) != _used.end()) return;
    // A use that can't be reserved isn't noted in _used, so the same turn can still be decided by
    // a later one.
    if (!ReserveUse(*_player->World(), use)) return;
    _used.push_back(turn);
    // A use for another piece or turn is reserved all the same, but leaves the open choice alone.
    if (!_choice || _choice->gameActorId != use.gameActorId || _choice->turn != use.turn) return;
    StopSelectSkill();
}

void UIChessGameStepBattle::RefreshTimer() {
    // Rounded up, so 2.1 seconds read 3 and the text for no time left appears only at 0.
    const int32_t seconds = int32_t(std::ceil(std::max(0.0f, _choice->remainedTime)));
    if (seconds == _shownSeconds) return;
    _shownSeconds = seconds;
    Write(labelTimer, seconds < 1 ? Localizer::LT("code.uichessgamestepbattle.3") : Format("{0}", seconds));
}

void UIChessGameStepBattle::OnUpdate() {
    const float seconds = GetWorld().Clock().delta;
    // Stands before the return below, because the message must run out even when no choice is
    // open.
    if (_msgTime > 0 && (_msgTime -= seconds) <= 0 && labelMsg) labelMsg->Object().SetActive(false);
    if (!_choice || !_player || !_player->IsPlaying() || !_view || !_view->NetClient()) return;
    Choice& choice = *_choice;
    const bool isOwn = _view->IsOwn(choice.clientId), isAway = _view->GameSystem().IsGameTeamDisconnected(choice.clientId);
    if (choice.remainedTime > 0) {
        choice.remainedTime -= seconds;
        // One's own time has run out, so the wait is skipped: with a delay of 2 and a step of 0.02
        // the timer reaches 2.02 in this same pass and goes over the limit.
        if (choice.remainedTime <= 0 && isOwn) choice.autoTimer = choice.autoDelay;
    }
    RefreshTimer();
    // True just once, in the step that crosses Quick, as from 0.49 to 0.51. While sent is -1 the
    // test stops early and nothing is added.
    if (const float before = choice.sent; before >= 0 && (choice.sent += seconds) > Quick && before <= Quick) {
        // At 0 the countdown above doesn't touch the label, so the message stays until
        // StopSelectSkill hides it.
        _msgTime = 0;
        Write(labelMsg, Localizer::LT("code.networkservice.3"));
        if (labelMsg) labelMsg->Object().SetActive(true);
    }
    const bool isLate = choice.remainedTime <= 0;
    // One's own piece is played when late or when the computer is switched on, the other's when
    // late or when he is disconnected.
    const bool runs = isOwn ? isLate || _view->UsesAI() : isLate || isAway;
    // When the reason goes, as when he comes back in time, the wait starts over from 0.
    choice.autoTimer = runs ? choice.autoTimer + seconds : 0;
    // For somebody who is away the pick is shown at half the delay and used at the end: with a
    // delay of 2, at 1 and after 2 seconds.
    if (isAway && !isOwn && !choice.isChosen && choice.autoTimer >= choice.autoDelay / 2) ChooseAutomatically(true);
    if (choice.autoTimer <= choice.autoDelay) return;
    // Chosen once for a turn, so a repeated request sends the same use again.
    if (!choice.isChosen) ChooseAutomatically(false);
    choice.autoTimer = 0;  // once more, if nothing comes of it
    // Copied before the request: should the use come back within that call, OnUseSkill resets
    // _choice and the reference to it is dead. The check of _choice at the end is there for the
    // same reason.
    const ChessGameUseSkillRecord use = choice.use;
    // Whoever has chosen himself and waits on a slow line has a sent of 0 or more, and doesn't
    // count as asleep.
    const bool hasSlept = isOwn && choice.sent < 0;
    _view->NetClient()->RequestUseSkill(use);
    if (!hasSlept || _view->UsesAI()) return;
    _view->SetUsesAI(true);  // who has slept through a turn may sleep on
    UIAlert::Tell("ui.chess.slept");
    // Switching the computer on may lead to OnUseAIChanged, which puts the timer at its limit;
    // without this the same use would go out again in the next update.
    if (_choice) _choice->autoTimer = 0;
}

}  // namespace game
