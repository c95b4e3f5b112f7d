/*
 * Drives one company from a test, blocking until the servers have answered, so that a test reads
 * as a plain sequence of steps. Game requests go straight to the Sandbox as JSON, while arena and
 * lobby packets need Connect first and then a login through Visit, Join or Return. Notices that
 * the live server sends unasked are gathered in heard by the socket's callbacks, and Hear takes
 * them out again, oldest first. The Sandbox is held by reference and has to outlive the player.
 */
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <chrono>
#include <condition_variable>
#include <future>
#include <map>
#include <mutex>
#include <thread>

#include "arena/net/ArenaExtensions.h"
#include "arena/net/Messages.h"
#include "arena/net/NetworkClient.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/TeamRecords.h"
#include "engine/record/RecordJson.h"
#include "sandbox/Sandbox.h"
#include "sandbox/live/LiveServer.h"
#include "server/requests/AccountRequests.h"
#include "server/requests/ArenaRequests.h"
#include "server/requests/TeamRequests.h"

namespace game::live {

using namespace Arena;
using enum ArenaPacketId;
using engine::SocketArg;
using engine::SocketPacket;

/// A company that plays by written messages: over a socket to the live server, without one to the game server.
class Player {
public:
    Player(Sandbox& servers, const String& name) : servers(servers) {
        teamId =
            FromJson<GameRequest::LoginTeam::ResponseData>(
                servers.Ask(GameRequest::LoginTeam::Path, Empty, ToJson(GameRequest::LoginTeam::RequestData{1, name, "secret", "", name})))
                ->team->_id;
        const Ptr<TeamState> state = servers.GetAccounts().Load(teamId);
        const auto hero = std::make_shared<ActorSchema>();
        // The hero isn't earned by any request but written straight into the stored account. Visit
        // and Choose name it later by this id.
        heroId = hero->_id = Global::CreateObjectId();
        hero->teamId = teamId;
        hero->race = hero->grade = hero->level = 1;
        state->actors.push_back(hero);
        servers.GetAccounts().Save(*state);
    }
    // Members are destroyed in reverse order, so without this heard, news and lock would be gone
    // before the sockets whose callbacks use them.
    ~Player() { Hang(); }

    void Connect() {
        client = std::make_unique<NetworkClient>();
        std::promise<void> opened;
        client->Open("127.0.0.1", servers.Live().Port(), [&] { opened.set_value(); }, {}, {});
        opened.get_future().wait();
        // Subscribed before Connect returns, and so before the caller can log in on this socket.
        for (const ArenaPacketId notice :
             {NET_ARENA_GAME_READY, NET_ARENA_GAME_START, NET_ARENA_PLAYER_DISCONNECT, NET_ACTOR_APPEAR_NOTIFY, NET_ACTOR_DISAPPEAR_NOTIFY,
              NET_ACTOR_SHOW_MEDAL_NOTIFY, NET_ACTOR_EXEC_CMD, NET_ARENA_GAME_END, NET_ARENA_GAME_DESTROY, NET_ARENA_ADD_BOT_NOTIFY,
              NET_LOBBY_MATCHING_CREATED, NET_LOBBY_MATCHING_SUCCEED, NET_ARENA_CHANGE_MASTER, NET_ARENA_PLAYER_CONNECT})
            client->On(ArenaExtensions::ConvertToString(notice), [this, notice](const SocketPacket& packet) {
                const std::lock_guard guard(lock);
                // Kept as bytes, because only the caller of Hear knows which message type they
                // hold.
                heard[notice].push_back(*PacketHelper::GetData(packet));
                news.notify_all();
            });
    }
    void Hang() {
        if (client) client->Shutdown();
        client = nullptr;
        others.clear();
    }
    /// In a tunnel.
    void LoseLine() { client->Disconnect(); }
    /// By another device: nobody has hung up on the one before.
    void ConnectAgain() {
        // Connect assigns a new client, which would destroy the old one. Moving it away first
        // keeps its line open, as if the other device were still on.
        others.push_back(std::move(client));
        Connect();
    }

    /// The server has hung up on all devices before this one.
    bool HasLeftOthers() const {
        // Looks every millisecond for up to two minutes. With no earlier devices the answer is
        // true at once.
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(2);
        while (std::ranges::any_of(others, [](const auto& other) { return other->IsConnected(); }))
            if (std::chrono::steady_clock::now() > end) return false;
            else std::this_thread::sleep_for(std::chrono::milliseconds(1));
        return true;
    }

    template <class Message = Protocol::EnterGameMsg>
    ResultCode Say(ArenaPacketId packet, const Message& message = {}, google::protobuf::MessageLite* reply = nullptr) {
        // The callback refers to this promise and to reply, both owned by the waiting side.
        // Waiting for the answer below keeps them alive until it has run, and reply is filled
        // before the result is set.
        std::promise<ResultCode> answer;
        client->EmitAck(ArenaExtensions::ConvertToString(packet), [&](const SocketPacket& packet) {
            const std::string* data = PacketHelper::GetData(packet);
            if (reply && data) reply->ParseFromString(*data);
            answer.set_value(PacketHelper::GetResultCode(&packet));
        }, {SocketArg::Bytes(message.SerializeAsString())});
        return answer.get_future().get();
    }
    // Takes raw bytes, so a test can also send what isn't a proper message, and doesn't wait for
    // an answer.
    void Shout(ArenaPacketId packet, std::string bytes) {
        client->Emit(ArenaExtensions::ConvertToString(packet), {SocketArg::Bytes(std::move(bytes))});
    }
    template <class R>
    Ptr<typename R::ResponseData> Ask(const typename R::RequestData& data) {
        return FromJson<typename R::ResponseData>(servers.Ask(R::Path, teamId, ToJson(data)));
    }
    template <class Message>
    Message Hear(ArenaPacketId notice) {
        std::unique_lock guard(lock);
        // The wait gives up the lock, so callbacks can add notices meanwhile.
        EXPECT_TRUE(news.wait_for(guard, std::chrono::minutes(2), [&] { return !heard[notice].empty(); })) << int(notice);
        Message message;
        // After two minutes without a notice the test has already failed; an empty message is
        // returned, as there is no front to read.
        if (heard[notice].empty()) return message;
        message.ParseFromString(heard[notice].front());
        heard[notice].erase(heard[notice].begin());
        return message;
    }

    /// Others do the same meanwhile.
    template <class Message>
    Message HearOf(int32_t actor, ArenaPacketId notice) {
        // Notices about other actors are taken out and dropped, so a later call won't find them.
        // The check for a failure ends the loop when Hear has timed out: its empty message has id
        // 0, and would otherwise be passed over again and again.
        for (;;)
            if (Message message = Hear<Message>(notice); message.id() == actor || testing::Test::HasFailure()) return message;
    }

    ResultCode Visit(Protocol::EnterPlazaAckMsg& yard) {
        Ask<GameRequest::SetActorInfo>({heroId, 2});
        const auto way = Ask<GameRequest::GetLobbyServerInfo>({});
        Protocol::LobbyLoginMsg login;
        login.set_teamid(teamId);
        login.set_authkey(way->authKey);
        login.set_ver(BalanceManager::Version());
        // The yard can only be asked for after the login, so a refused login is returned as it is
        // and yard stays untouched.
        if (const ResultCode result = Say(NET_LOBBY_LOGIN_REQUEST, login); result != ResultCode::Ok) return result;
        return Say(NET_LOBBY_ENTER_PLAZA_REQUEST, Protocol::EnterPlazaMsg(), &yard);
    }
    ResultCode Join(const String& gameId, Protocol::ArenaLoginAckMsg* room = nullptr) {
        Protocol::ArenaLoginByGameIdMsg login;
        login.set_teamid(teamId);
        // A key for a reader of Korean is made directly at the live server with the flag set; all
        // others ask for theirs by request.
        login.set_authkey(readsKorean ? servers.Live().NewKey(teamId, true) : Ask<GameRequest::GetArenaAuthKey>({})->authKey);
        login.set_gameid(gameId);
        login.set_ishelper(isHelper);
        return Say(NET_ARENA_LOGIN_BY_GAMEID_REQUEST, login, room);
    }
    // Names only the company and its key, no game id, so it fits a player who already has a place
    // in a room.
    ResultCode Return() {
        Protocol::ArenaLoginByTokenMsg login;
        login.set_teamid(teamId);
        login.set_authkey(Ask<GameRequest::GetArenaAuthKey>({})->authKey);
        return Say(NET_ARENA_LOGIN_BY_TOKEN_REQUEST, login);
    }
    /// Opens a room, and sits in it.
    String Open(int32_t type) {
        Protocol::EnterPlazaAckMsg yard;
        Connect();
        EXPECT_EQ(Visit(yard), ResultCode::Ok);
        Protocol::CreateCustomGameMsg wanted;
        wanted.set_type(type);
        wanted.set_ishelper(isHelper);
        Protocol::CreateCustomGameAckMsg opened;
        EXPECT_EQ(Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, wanted, &opened), ResultCode::Ok);
        // The room gets a line of its own. Connect replaces the client, which closes the one used
        // in the yard.
        Connect();
        EXPECT_EQ(Return(), ResultCode::Ok);
        return opened.token().gameid();
    }
    /// From the room onto the field.
    void Enter() { EXPECT_EQ(Say(NET_ARENA_ENTER_REQUEST), ResultCode::Ok); }
    ResultCode Choose() {
        Ask<GameRequest::SetActorInfo>({heroId, 1});
        Protocol::SelectHeroMsg message;
        message.set_actorid(heroId);
        return Say(NET_ARENA_SELECT_HERO_REQUEST, message);
    }

    String teamId, heroId;
    // Set these before logging in: Join reads both, and Open passes on isHelper when it creates
    // the room.
    bool readsKorean = false, isHelper = false;

private:
    Sandbox& servers;
    std::unique_ptr<NetworkClient> client;
    std::vector<std::unique_ptr<NetworkClient>> others;
    std::mutex lock;
    std::condition_variable news;
    // Notices by kind, in order of arrival and guarded by lock. Hanging up or connecting again
    // doesn't clear them, so Hear may return one from an earlier line.
    std::map<ArenaPacketId, std::vector<std::string>> heard;
};

}  // namespace game::live
