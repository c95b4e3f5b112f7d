/*
 * Puts the player into the line for a game, takes him out again, and reacts when the lobby's
 * server proposes, settles or cancels one. The service's MatchMakingGameType ties these together:
 * above 0 he waits, at 0 he doesn't. An Ok to the start sets it; an Ok to the stop, a success or a
 * cancel clears it. A proposal goes into the service's MatchingInfo before the `ask` hook runs.
 */
#include "arena/room/MatchingCommands.h"

#include "arena/net/ArenaProtocolConverter.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkService.h"

namespace game::ArenaNet {

using Arena::ResultCode;
namespace Protocol = Arena::Protocol;

const Known<StartMatchMaking> startMatchMaking(AtLobby);
const Known<StopMatchMaking> stopMatchMaking(AtLobby);
const Known<AcceptMatching> acceptMatching(AtLobby);
const Known<RejectMatching> rejectMatching(AtLobby);
const Known<GetWaitingLineCount> getWaitingLineCount(AtLobby);
const Known<GetToken> getToken(AtLobby);
const Known<OnMatchingCreate> onMatchingCreate(AtLobby);
const Known<OnMatchingAccept> onMatchingAccept(AtLobby);
const Known<OnMatchingSuccess> onMatchingSuccess(AtLobby);
const Known<OnMatchingCancel> onMatchingCancel(AtLobby);

void StartMatchMaking::Request(int32_t gameType, Func<void(ResultCode)> callback) {
    if (Service().MatchMakingGameType > 0) return;
    Protocol::StartMatchmakingMsg message;
    message.set_gametype(gameType);
    // The type is kept after an Ok, not when the request goes out, so a refused start leaves the
    // field at 0 and he can try again.
    EmitAck(&message, [this, gameType, callback](ResultCode result) {
        if (result == ResultCode::Ok) Service().MatchMakingGameType = gameType;
        callback(result);
    });
}
void StopMatchMaking::Request() {
    if (Service().MatchMakingGameType == 0) return;
    EmitAck(nullptr, [this](ResultCode result) {
        if (result == ResultCode::Ok) Service().MatchMakingGameType = 0;
    });
}
void GetWaitingLineCount::Request(Func<void(int32_t)> callback) {
    EmitAck(nullptr, Answer([callback](ResultCode result, const std::string& reply) {
        Protocol::GetWaitingLineCountAckMsg answer;
        callback(result == ResultCode::Ok && Read(reply, answer) ? answer.count() : 0);
    }));
}
void GetToken::Request(Func<void(const Ptr<Arena_GameToken>&)> callback) {
    EmitAck(nullptr, Answer([callback](ResultCode result, const std::string& reply) {
        Protocol::GetTokenAckMsg answer;
        // An Ok may still bring an empty game id. That counts as no token.
        const bool isThere = result == ResultCode::Ok && Read(reply, answer) && !answer.token().gameid().empty();
        callback(isThere ? ArenaProtocolConverter::ConvertTo(answer.token()) : nullptr);
    }));
}

void OnMatchingCreate::Process(const Protocol::MatchingCreatedNotifyMsg& told) {
    if (!told.has_info()) return;  // nothing to say yes to
    Service().MatchingInfo = std::make_shared<Arena_MatchingInfo>(ArenaProtocolConverter::ConvertTo(told.info()));
    if (ask) ask(Service());
}
// Success ends the wait just as a cancel does. Without this reset the next StartMatchMaking would
// return at its first check and send nothing.
void OnMatchingSuccess::Process(const Protocol::MatchingSuccessNotifyMsg&) { Service().MatchMakingGameType = 0; }
void OnMatchingCancel::Process(const Protocol::MatchingCancelNotifyMsg&) { Service().MatchMakingGameType = 0; }

}  // namespace game::ArenaNet
