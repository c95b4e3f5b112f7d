/*
 * Turns the player's wishes into messages for the duels' server, and the server's notices into
 * calls on the listeners. Each Request method fills one message and hands it to Send; news comes
 * in through Hear, TellError and TellDisconnected, which go round the listeners by way of Tell.
 * The two directions share who the player is: RequestGameReady notes _myTeamId, the next ready
 * step that names this team gives _myClientId, and emoticons and medals carry that id.
 */
#include "chess/net/ChessNetClient.h"

#include <arena.pb.h>

#include "engine/base/Log.h"

namespace game {

using enum ArenaPacketId;
namespace wire = ::Arena::Protocol;

namespace {

template <class Wire>
List<ChessGameActor> ActorsOf(const Wire& from) {
    List<ChessGameActor> actors = Empty;
    // Reads what ChessServer::Write has written, attr as a plain number included; a field added to
    // one must be added to the other.
    for (const auto& each : from) actors.push_back({each.id(), each.race(), each.level(), ChessAttr(each.attr())});
    return actors;
}
template <class Wire>
List<int32_t> Numbers(const Wire& from) {
    return List<int32_t>(from.begin(), from.end());
}
// A template because a new match and a resumed one come as different message types with the same
// fields.
template <class Wire>
IChessNetClientListener::Match MatchOf(const Wire& msg) {
    return {msg.serverguid(), msg.serverip(), msg.serverport(), msg.gameid(), msg.ateamid(), msg.bteamid()};
}
// Serves both the records inside a ready step and a single use told during the battle, so the two
// can't drift apart.
template <class Wire>
ChessGameUseSkillRecord UseOf(const Wire& msg) {
    return {msg.gameactorid(), msg.turn(), msg.skilltype(), Numbers(msg.targetgameactorids())};
}

}  // namespace

// The same nineteen ids that Hear has cases for. A new notice belongs in both places: an id that
// is only listed here would end in Hear's default and be dropped.
const std::vector<ArenaPacketId>& ChessNetClient::Notices() {
    static const std::vector<ArenaPacketId> all = {NET_CHESS_MATCH_CREATED_NOTIFY,
                                                   NET_CHESS_MATCH_RECONNECTED_NOTIFY,
                                                   NET_CHESS_MATCH_CANCELLED_NOTIFY,
                                                   NET_CHESS_READY_PICK_NOTIFY,
                                                   NET_CHESS_START_PICK_NOTIFY,
                                                   NET_CHESS_CHANGE_PICK_NOTIFY,
                                                   NET_CHESS_CONFIRM_PICK_NOTIFY,
                                                   NET_CHESS_PICK_COMPLETED_NOTIFY,
                                                   NET_CHESS_PICK_CANCELLED_NOTIFY,
                                                   NET_CHESS_INIT_STEP_NOTIFY,
                                                   NET_CHESS_READY_STEP_NOTIFY,
                                                   NET_CHESS_BATTLE_STEP_NOTIFY,
                                                   NET_CHESS_OVER_STEP_NOTIFY,
                                                   NET_CHESS_SELECT_SKILL_NOTIFY,
                                                   NET_CHESS_USE_SKILL_NOTIFY,
                                                   NET_ACTOR_SHOW_EMOTICON_NOTIFY,
                                                   NET_ACTOR_SHOW_MEDAL_NOTIFY,
                                                   NET_CHESS_GAME_TEAM_DISCONNECTED_NOTIFY,
                                                   NET_CHESS_GAME_TEAM_RECONNECTED_NOTIFY};
    return all;
}

// Forgets who the player is, so an id from an earlier duel isn't sent with the next emoticon. The
// listeners stay.
void ChessNetClient::Shutdown() {
    _myTeamId = nullptr;
    _myClientId = 0;
}

// ---- what the player asks ----

void ChessNetClient::RequestTryMatch(const String& teamId, const String& token) {
    wire::ChessTryMatchMsg msg;
    msg.set_teamid(teamId);
    msg.set_token(token);
    Send(NET_CHESS_TRY_MATCH_REQUEST, msg.SerializeAsString());
}
// The picks go out in the order given, and it matters: MakeGame lines up the team in the order of
// its picks, and the first piece leads.
void ChessNetClient::RequestChangePick(const String& teamId, const List<int32_t>& picks) {
    wire::ChessChangePickMsg msg;
    msg.set_teamid(teamId);
    for (const int32_t pick : picks) msg.add_picks(pick);
    Send(NET_CHESS_CHANGE_PICK_REQUEST, msg.SerializeAsString());
}
void ChessNetClient::RequestConfirmPick(const String& teamId, const List<int32_t>& picks) {
    wire::ChessConfirmPickMsg msg;
    msg.set_teamid(teamId);
    for (const int32_t pick : picks) msg.add_picks(pick);
    Send(NET_CHESS_CONFIRM_PICK_REQUEST, msg.SerializeAsString());
}
// A client also sends this for an AI that it plays, and that id must not replace the player's own.
// Call it for the player first: the server refuses an AI's ready from a line that has no seat yet.
// _myTeamId is set before sending, so it is there when the ready step comes.
void ChessNetClient::RequestGameReady(const String& serverGuid, const String& gameId, const String& teamId, const String& token) {
    if (!ChessGameUtil::IsAiTeamId(teamId)) _myTeamId = teamId;
    wire::ChessGameReadyMsg msg;
    msg.set_serverguid(serverGuid);
    msg.set_gameid(gameId);
    msg.set_teamid(teamId);
    msg.set_token(token);
    Send(NET_CHESS_GAME_READY_REQUEST, msg.SerializeAsString());
}
void ChessNetClient::RequestSelectSkill(int32_t gameActorId, int32_t turn, int32_t skillType) {
    wire::ChessSelectSkillMsg msg;
    msg.set_gameactorid(gameActorId);
    msg.set_turn(turn);
    msg.set_skilltype(skillType);
    Send(NET_CHESS_SELECT_SKILL_REQUEST, msg.SerializeAsString());
}
// Nothing is played here. The use counts once the server tells it back through OnUseSkill, perhaps
// with another skill than the one asked for.
void ChessNetClient::RequestUseSkill(const ChessGameUseSkillRecord& use) {
    wire::ChessUseSkillMsg msg;
    msg.set_gameactorid(use.gameActorId);
    msg.set_turn(use.turn);
    msg.set_skilltype(use.skillType);
    for (const int32_t target : use.targetGameActorIds) msg.add_targetgameactorids(target);
    Send(NET_CHESS_USE_SKILL_REQUEST, msg.SerializeAsString());
}
// _myClientId is 0 until a ready step has named the player's team. The server goes by the seat and
// doesn't read this id.
void ChessNetClient::RequestShowEmoticon(int32_t emoticonType) {
    wire::ShowEmoticonMsg msg;
    msg.set_id(_myClientId);
    msg.set_type(emoticonType);
    Send(NET_ACTOR_SHOW_EMOTICON_REQUEST, msg.SerializeAsString());
}
void ChessNetClient::RequestShowMedal(int32_t medalType) {
    wire::ShowEmoticonMsg msg;  // a medal's message has the same two fields
    msg.set_id(_myClientId);
    msg.set_type(medalType);
    Send(NET_ACTOR_SHOW_MEDAL_REQUEST, msg.SerializeAsString());
}
// For the server this says that the battle has been played to its end here; its BattleResult isn't
// handed the winner named in the message.
void ChessNetClient::RequestBattleResult(int32_t winClientId) {
    wire::ChessBattleResultMsg msg;
    msg.set_winclientid(winClientId);
    Send(NET_CHESS_BATTLE_RESULT_REQUEST, msg.SerializeAsString());
}
void ChessNetClient::RequestGiveUp() { Send(NET_CHESS_GIVEUP_REQUEST, {}); }

// ---- what the server tells ----

template <class Call>
void ChessNetClient::Tell(Call call) {
    // A copy, so a listener may add or remove listeners while it is being called without upsetting
    // the loop. One removed during the round is still called in it, so it must live until the
    // round is over.
    const std::vector<IChessNetClientListener*> told = _listeners;
    for (IChessNetClientListener* listener : told) call(*listener);
}
void ChessNetClient::TellDisconnected() {
    Tell([](IChessNetClientListener& listener) { listener.OnDisconnected(); });
}
void ChessNetClient::TellError(int32_t resultCode) {
    Tell([resultCode](IChessNetClientListener& listener) { listener.OnError(resultCode); });
}

void ChessNetClient::Hear(ArenaPacketId id, const std::string& message) {
    using Listener = IChessNetClientListener;
    // The empty msg is passed for its type alone and is then filled from the bytes. It is read
    // once, before anybody is told, so either all listeners hear of a notice or, if it can't be
    // read, none does and a line goes to the log.
    const auto read = [&]<class Msg>(Msg msg, auto call) {
        if (!msg.ParseFromString(message)) return LogError("a notice of the duels' server can't be read: " + std::to_string(int32_t(id)));
        Tell([&](Listener& listener) { call(listener, msg); });
    };
    switch (id) {
        case NET_CHESS_MATCH_CREATED_NOTIFY:
            return read(wire::ChessMatchCreatedNotifyMsg(), [](Listener& l, const auto& msg) { l.OnMatchCreated(MatchOf(msg)); });
        case NET_CHESS_MATCH_RECONNECTED_NOTIFY:
            return read(wire::ChessMatchReconnectedNotifyMsg(), [](Listener& l, const auto& msg) { l.OnMatchReconnected(MatchOf(msg)); });
        case NET_CHESS_MATCH_CANCELLED_NOTIFY:
            // This notice carries nothing, so the bytes aren't looked at and there is no reading
            // that could fail.
            return Tell([](Listener& l) { l.OnMatchCancelled(); });
        case NET_CHESS_READY_PICK_NOTIFY:
            return read(wire::ChessReadyPickNotifyMsg(), [](Listener& l, const auto& msg) {
                // The client ids are 0 because nobody has one while picking; MakeGame deals out 1
                // and 2 later. isDisconnected isn't given and keeps its default, false.
                l.OnReadyPick({0, msg.ateamid(), msg.ateamname(), ActorsOf(msg.ateampickactors()), msg.ateamlp(), msg.ateamrank(),
                               msg.ateamleaguetier()},
                              {0, msg.bteamid(), msg.bteamname(), ActorsOf(msg.bteampickactors()), msg.bteamlp(), msg.bteamrank(),
                               msg.bteamleaguetier()});
            });
        case NET_CHESS_START_PICK_NOTIFY:
            return read(wire::ChessStartPickNotifyMsg(),
                        [](Listener& l, const auto& msg) { l.OnStartPick(msg.curteamid(), msg.curorder()); });
        case NET_CHESS_CHANGE_PICK_NOTIFY:
            return read(wire::ChessChangePickNotifyMsg(),
                        [](Listener& l, const auto& msg) { l.OnChangePick(msg.teamid(), Numbers(msg.picks())); });
        case NET_CHESS_CONFIRM_PICK_NOTIFY:
            return read(wire::ChessConfirmPickNotifyMsg(),
                        [](Listener& l, const auto& msg) { l.OnConfirmPick(msg.teamid(), Numbers(msg.picks())); });
        case NET_CHESS_PICK_COMPLETED_NOTIFY:
            return Tell([](Listener& l) { l.OnPickCompleted(); });
        case NET_CHESS_PICK_CANCELLED_NOTIFY:
            return Tell([](Listener& l) { l.OnPickCancelled(); });
        case NET_CHESS_INIT_STEP_NOTIFY:
            return read(wire::ChessInitStepNotifyMsg(), [](Listener& l, const auto& msg) { l.OnInitStep(msg.timeout()); });
        case NET_CHESS_READY_STEP_NOTIFY:
            // The step is put together for the first listener and kept in the lambda, so the
            // others get the same one without the work; gameTeams being empty marks the first
            // round. This needs mutable, and it needs read to pass on the one call object instead
            // of a copy for each listener. With no listeners the lambda doesn't run, and
            // _myClientId isn't learnt either.
            return read(wire::ChessReadyStepNotifyMsg(), [this, ready = Listener::ReadyStep()](Listener& l, const auto& msg) mutable {
                if (ready.gameTeams.empty()) {
                    ready.randSeed = msg.randseed();
                    ready.step = ChessGameStep(msg.step());
                    ready.timeOutElapsed = msg.timeoutelapsed();
                    for (const auto& team : msg.gameteams()) {
                        ready.gameTeams.push_back({team.clientid(), team.teamid(), team.teamname(), ActorsOf(team.gameactors()), team.lp(),
                                                   team.rank(), team.leaguetier(), team.isdisconnected()});
                        // If the player is team "A" and the teams come as 1 "B" and 2 "A", this
                        // gives 2. It has to be done before myClientId is filled in below; if no
                        // team matches, the earlier id stays.
                        if (_myTeamId == team.teamid()) _myClientId = team.clientid();
                    }
                    for (const auto& use : msg.useskillrecords()) ready.useSkillRecords.push_back(UseOf(use));
                    ready.myClientId = _myClientId;
                }
                l.OnReadyStep(ready);
            });
        case NET_CHESS_BATTLE_STEP_NOTIFY:
            return Tell([](Listener& l) { l.OnBattleStep(); });
        case NET_CHESS_OVER_STEP_NOTIFY:
            // After a draw the server sets neither id, so listeners get 0 for both and must not
            // look for a team by it.
            return read(wire::ChessOverStepNotifyMsg(),
                        [](Listener& l, const auto& msg) { l.OnOverStep(msg.winclientid(), msg.loseclientid(), msg.overreason()); });
        case NET_CHESS_SELECT_SKILL_NOTIFY:
            return read(wire::ChessSelectSkillNotifyMsg(), [](Listener& l, const auto& msg) {
                l.OnSelectSkill(msg.clientid(), msg.gameactorid(), msg.turn(), msg.skilltype());
            });
        case NET_CHESS_USE_SKILL_NOTIFY:
            // clientid is whoever sent the choice, which needn't be the owner of the piece: the
            // rival's client may choose for a side that is away or out of time.
            return read(wire::ChessUseSkillNotifyMsg(), [](Listener& l, const auto& msg) { l.OnUseSkill(msg.clientid(), UseOf(msg)); });
        case NET_ACTOR_SHOW_EMOTICON_NOTIFY:
            return read(wire::ShowEmoticonNotifyMsg(), [](Listener& l, const auto& msg) { l.OnShowEmoticon(msg.id(), msg.type()); });
        case NET_ACTOR_SHOW_MEDAL_NOTIFY:
            return read(wire::ShowMedalNotifyMsg(), [](Listener& l, const auto& msg) { l.OnShowMedal(msg.id(), msg.type()); });
        case NET_CHESS_GAME_TEAM_DISCONNECTED_NOTIFY:
            return read(wire::ChessGameTeamDisconnectedNotifyMsg(),
                        [](Listener& l, const auto& msg) { l.OnGameTeamDisconnected(msg.clientid()); });
        case NET_CHESS_GAME_TEAM_RECONNECTED_NOTIFY:
            return read(wire::ChessGameTeamReconnectedNotifyMsg(),
                        [](Listener& l, const auto& msg) { l.OnGameTeamReconnected(msg.clientid()); });
        // An id without a case is passed over in silence, with no call and no line in the log.
        default:
            break;
    }
}

}  // namespace game
