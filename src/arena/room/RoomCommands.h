#pragma once

#include "arena/net/ArenaNet.h"
#include "core/RecordBasics.h"

namespace Arena::Protocol {
class GameRecord;
}  // namespace Arena::Protocol

namespace game {

struct Arena_GameInfo;
struct Arena_GameToken;
struct RaidCardSchema;
class IActor;

/// What somebody asks of the room in which he is, and of the servers that lead into one. What comes of it is told by notices.
///
/// Where the game server has to agree first and refuses, it says so itself, and the callback never hears.
namespace ArenaNet {

using ResultCallback = Func<void(Arena::ResultCode)>;

// ---- into a room ----

/// `token` null: there is none.
struct CreateCustomGame : Command<ArenaPacketId::NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST> {
    using Callback = Func<void(Arena::ResultCode, const Ptr<Arena_GameToken>&)>;
    void Request(const RaidCardSchema& card, bool isPrivate, int32_t reqBattlePower, bool isSolo, Callback callback);
    void Request(int32_t gameType, bool isPrivate, int32_t reqBattlePower, bool isHelper, bool isSolo, Callback callback);
};
/// Both connect first. Afterwards the service knows the room.
struct LoginByToken : Command<ArenaPacketId::NET_ARENA_LOGIN_BY_TOKEN_REQUEST> {
    void Request(const String& ip, int32_t port, ResultCallback callback);
};
struct LoginByGameId : Command<ArenaPacketId::NET_ARENA_LOGIN_BY_GAMEID_REQUEST> {
    void Request(const String& ip, int32_t port, const String& gameId, bool isHelper, ResultCallback callback);
};

// ---- before the battle ----

/// `prevActorId`: whom he takes the place of; empty: nobody's.
struct SelectHero : Command<ArenaPacketId::NET_ARENA_SELECT_HERO_REQUEST> {
    void Request(const String& actorId, const String& prevActorId, int32_t equipPresetIdx, ResultCallback callback);
    /// The game server knows him already.
    void Send(const String& actorId, const String& prevActorId, ResultCallback callback);
};
struct UnSelectHero : Command<ArenaPacketId::NET_ARENA_UNSELECT_HERO_REQUEST> {
    void Request(const String& actorId, ResultCallback callback);
};
struct SelectRotationHero : Command<ArenaPacketId::NET_ARENA_SELECT_ROTATION_HERO_REQUEST> {
    void Request(int32_t gameType, int32_t raceType, ResultCallback callback);
};
struct PreReady : Command<ArenaPacketId::NET_ARENA_PRE_READY_REQUEST> {
    void Request(ResultCallback callback) { EmitAck(nullptr, std::move(callback)); }
};
struct Ready : Command<ArenaPacketId::NET_ARENA_READY_REQUEST> {
    /// After PreReady. Whoever has opened the room pays for all of it here; for a hired hero once, however often the room isn't ready after
    /// all. `others`: who was there when he said so. He doesn't set out when one of them has left meanwhile.
    void Execute(const List<String>& others);
    void Request();

private:
    List<String> paid = Empty;
};
struct ChangeTeam : Command<ArenaPacketId::NET_ARENA_CHANGE_TEAM_REQUEST> {
    void Request(int32_t flag, ResultCallback callback);
};
struct AddUserBot : Command<ArenaPacketId::NET_ARENA_ADD_USER_BOT_REQUEST> {
    void Request(ResultCallback callback) { EmitAck(nullptr, std::move(callback)); }
};
struct KickPlayer : Command<ArenaPacketId::NET_ARENA_KICK_PLAYER_REQUEST> {
    void Request(const String& teamId);
};
struct ChangeGameVisibility : Command<ArenaPacketId::NET_ARENA_CHANGE_GAME_VISIBILITY_REQUEST> {
    void Request(bool isPrivate, ResultCallback callback);
};
struct ChangeGameRequiredBattlePower : Command<ArenaPacketId::NET_ARENA_CHANGE_GAME_REQUIRED_BATTLEPOWER_REQUEST> {
    void Request(int32_t power, ResultCallback callback);
};

// ---- the battle ----

struct UpdateLoadingProgress : Command<ArenaPacketId::NET_ARENA_UPDATE_LOADING_PROGRESS> {
    void Request(int32_t percent);
};
/// Not `Ok`: the player has been told, and is led back.
struct EnterGame : Command<ArenaPacketId::NET_ARENA_ENTER_REQUEST> {
    void Request(ResultCallback callback);
};
/// Null: it couldn't be had.
struct GetRecord : Command<ArenaPacketId::NET_ARENA_GET_RECORD_REQUEST> {
    void Request(Func<void(const ::Arena::Protocol::GameRecord*)> callback);
};
struct Retire : Command<ArenaPacketId::NET_ARENA_RETIRE_REQUEST> {
    void Request(ResultCallback callback = {}) { EmitAck(nullptr, std::move(callback)); }
};
struct Revive : Command<ArenaPacketId::NET_ARENA_USE_REVIVE_TICKET_REQUEST> {
    void Request(const IActor& actor, int32_t deadCount);
};

}  // namespace ArenaNet
}  // namespace game
