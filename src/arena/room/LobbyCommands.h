#pragma once

#include "arena/net/ArenaNet.h"
#include "engine/base/Hook.h"
#include "engine/base/String.h"

namespace Arena::Protocol {
class ActorInfo;
class EventInfoList;
}  // namespace Arena::Protocol

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}

namespace game {

class IActor;
class NetworkService;

/// What people ask of the yards: the one of everybody, and a house's own.
namespace ArenaNet {

/// Both tell the game server first whom the yard will show, then connect. Why somebody isn't let in is told him.
struct LoginToLobbyServer : Command<ArenaPacketId::NET_LOBBY_LOGIN_REQUEST> {
    void Request(const String& ip, int32_t port, Func<void(Arena::ResultCode)> callback);
};
struct LoginToGuildServer : Command<ArenaPacketId::NET_GUILD_LOGIN_REQUEST> {
    void Request(const String& ip, int32_t port, int32_t squareType, Func<void(Arena::ResultCode)> callback);
};

/// `Execute` tells the game server first, when another hero is to be shown than before.
struct EnterPlaza : Command<ArenaPacketId::NET_LOBBY_ENTER_PLAZA_REQUEST> {
    void Execute();
    void Request(bool updateActor);
};
struct MovePlaza : Command<ArenaPacketId::NET_LOBBY_MOVE_PLAZA_REQUEST> {
    void Request(int32_t channel);
};
struct LeavePlaza : Command<ArenaPacketId::NET_LOBBY_LEAVE_PLAZA_REQUEST> {
    void Request();
};
struct EnterGuildSquare : Command<ArenaPacketId::NET_GUILD_ENTER_SQUARE_REQUEST> {
    void Execute();
    void Request(bool updateActor);
};
/// He goes, but his line stays for when he comes back.
struct LeaveGuildSquare : Command<ArenaPacketId::NET_GUILD_LEAVE_SQUARE_REQUEST> {
    void Request();
};
/// A room into which one can go.
struct OpenRoom {
    String id, sourceId;
    int32_t type, randSeed, randBoss;
    String ip;
    int32_t port;
    String creatorId, creatorName, creatorGuildName;
    int32_t creatorRaceType, creatorCostume, creatorLevel, creatorGuildMark;
    int32_t reqBattlePower;
    int64_t createdTime, endTime;
    String lobbyServerName;  // where it was opened
    int32_t plazaId;
};
/// Null: they couldn't be had.
struct GetGameList : Command<ArenaPacketId::NET_LOBBY_GET_GAME_LIST_REQUEST> {
    void Request(Func<void(const std::vector<OpenRoom>*)> callback);
};
struct OnEventUpdateNotify : ResponseEx<ArenaPacketId::NET_LOBBY_UPDATE_EVENT_NOTIFY, ::Arena::Protocol::EventInfoList> {
    void Process(const ::Arena::Protocol::EventInfoList& told) override;
};

/// What yards leave to those who know fighters and events.
struct Yards {
    using People = google::protobuf::RepeatedPtrField<::Arena::Protocol::ActorInfo>;
    /// These stand there now, and nobody else.
    static inline Hook<void(NetworkService&, const People&)> showPeople{"Yards::showPeople", "battles on live servers"};
    /// Somebody has come with a pet of that race.
    static inline Hook<void(IActor&, int32_t)> makePet{"Yards::makePet", "pets in yards"};
    static inline Hook<void(const ::Arena::Protocol::EventInfoList&)> setEvents{"Yards::setEvents", "the yard"};
};

}  // namespace ArenaNet
}  // namespace game
