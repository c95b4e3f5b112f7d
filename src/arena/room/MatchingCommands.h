#pragma once

#include "arena/net/ArenaNet.h"
#include "core/RecordBasics.h"
#include "engine/base/Hook.h"

namespace Arena::Protocol {
class MatchingAcceptNotifyMsg;
class MatchingCancelNotifyMsg;
class MatchingCreatedNotifyMsg;
class MatchingSuccessNotifyMsg;
}  // namespace Arena::Protocol

namespace game {

class NetworkService;
struct Arena_GameToken;

/// Games that the yard's server puts together of those who wait for one: a line, a proposal that everybody has to accept, the way there.
namespace ArenaNet {

/// Nothing happens, and nobody hears, when the player already waits.
struct StartMatchMaking : Command<ArenaPacketId::NET_LOBBY_START_MATCH_MAKING_REQUEST> {
    void Request(int32_t gameType, Func<void(Arena::ResultCode)> callback);
};
/// Whoever has registered on the command hears that he no longer waits.
struct StopMatchMaking : Command<ArenaPacketId::NET_LOBBY_STOP_MATCH_MAKING_REQUEST> {
    void Request();
};
struct AcceptMatching : Command<ArenaPacketId::NET_LOBBY_ACCEPT_MATCHING_REQUEST> {
    void Request(Func<void(Arena::ResultCode)> callback) { EmitAck(nullptr, std::move(callback)); }
};
struct RejectMatching : Command<ArenaPacketId::NET_LOBBY_REJECT_MATCHING_REQUEST> {
    void Request() { EmitAck(nullptr, Func<void(Arena::ResultCode)>()); }
};
/// How many wait; 0 when it couldn't be had.
struct GetWaitingLineCount : Command<ArenaPacketId::NET_LOBBY_GET_WAITING_LINE_COUNT_REQUEST> {
    void Request(Func<void(int32_t)> callback);
};
/// To the game in which the player has a place. Null: there is none.
struct GetToken : Command<ArenaPacketId::NET_LOBBY_GET_TOKEN_REQUEST> {
    void Request(Func<void(const Ptr<Arena_GameToken>&)> callback);
};

/// A game is proposed: the service's MatchingInfo has it, and the player is asked.
struct OnMatchingCreate : ResponseEx<ArenaPacketId::NET_LOBBY_MATCHING_CREATED, ::Arena::Protocol::MatchingCreatedNotifyMsg> {
    void Process(const ::Arena::Protocol::MatchingCreatedNotifyMsg& told) override;
    static inline Hook<void(NetworkService&)> ask{"OnMatchingCreate::ask", "games that are put together"};
};
/// One more has accepted.
struct OnMatchingAccept : ResponseEx<ArenaPacketId::NET_LOBBY_MATCHING_ACCEPTED, ::Arena::Protocol::MatchingAcceptNotifyMsg> {};
/// All have: GetToken leads there.
struct OnMatchingSuccess : ResponseEx<ArenaPacketId::NET_LOBBY_MATCHING_SUCCEED, ::Arena::Protocol::MatchingSuccessNotifyMsg> {
    void Process(const ::Arena::Protocol::MatchingSuccessNotifyMsg& told) override;
};
/// Somebody hasn't.
struct OnMatchingCancel : ResponseEx<ArenaPacketId::NET_LOBBY_MATCHING_CANCELED, ::Arena::Protocol::MatchingCancelNotifyMsg> {
    void Process(const ::Arena::Protocol::MatchingCancelNotifyMsg& told) override;
};

}  // namespace ArenaNet
}  // namespace game
