#pragma once

#include <condition_variable>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <unordered_map>
#include <vector>

#include "arena/chat/ChatProtocol.h"
#include "engine/net/HttpServer.h"
#include "engine/net/SocketIo.h"
#include "sandbox/chat/ChatRooms.h"

namespace game {

class Sandbox;

/// Where players talk: look-ups by HTTP, and a connection for each room that somebody is in.
///
/// Everything here happens under one lock. It may ask the accounts, which never ask it.
class ChatServer {
public:
    /// `port` 0 takes a free one.
    ChatServer(Sandbox& sandbox, int port);
    ~ChatServer();
    int Port() const { return desk->Port(); }

    /// How many connections are open, and how many rooms are known.
    size_t Connections() const;
    size_t Rooms() const;

private:
    using SocketPtr = std::shared_ptr<engine::SocketPeer>;

    HttpAnswer LookUp(const HttpCall& call);
    HttpAnswer LookUp(std::string_view path, std::string_view session);
    void Hear(const SocketPtr& socket, const engine::SocketPacket& packet);
    void Enter(const SocketPtr& socket, const Json& envelope);
    bool MayShow(const ChatGuest& guest, const List<String>& extras);
    void Say(ChatGuest& guest, const Json& said);
    void Whisper(ChatGuest& guest, const Json& said);
    void Shout(ChatGuest& guest, const Json& said);
    void Direct(ChatGuest& guest, const Json& said);
    void TellUserInfos(ChatGuest& guest, const Json& said);
    void Ping(ChatGuest& guest, const Json& said);
    void Type(ChatGuest& guest, const Json& said);
    void ChangeNick(ChatGuest& guest, const Json& said);
    void TellNotices(ChatGuest& guest, std::string_view known);
    void TellLogs(ChatGuest& guest);
    void Left(const engine::SocketPeer* socket);
    void Run();
    /// `over`: whose session has ended, and his line with it.
    void Step(int64_t now, std::vector<SocketPtr>& over);
    void TellCalledOff();
    void NeighbourShowsGear(ChatRoomState& room, int64_t now);
    void NeighbourSpeaks(ChatRoomState& room, ChatLine::Kind kind, int64_t now);

    bool MayEnter(const ChatGuest& guest, const ChatRoomState& room) const;
    /// He is signed in, and still belongs there.
    bool MayStay(const ChatGuest& guest) const;
    void PutOut(const std::vector<SocketPtr>& lines);
    /// Nobody talks without end, nor while others have silenced him. What his client tells others' has no words of his own.
    bool MaySpeak(ChatGuest& guest, bool hasWords = true) const;
    /// Each company opens a few new rooms a minute.
    bool MayOpen(const String& teamId);
    /// In whichever channel he is; null: nowhere.
    ChatGuest* InChannel(std::string_view teamId);
    static void Send(const ChatGuest& to, const char* event, const std::string& payload);
    static void SendToAll(const ChatRoomState& room, const char* event, const std::string& payload);
    static void Tell(const ChatRoomState& room, const ChatLine& line);

    Sandbox& sandbox;
    mutable std::mutex lock;  // of everything below
    std::condition_variable ended;
    bool isEnding = false;
    ChatRooms rooms;
    std::unordered_map<const engine::SocketPeer*, std::unique_ptr<ChatGuest>> guests;
    std::unordered_map<std::string, int64_t> freeToOpen;  // by company: some seconds later for each new room
    std::string notices, noticeSync;

    std::unique_ptr<engine::SocketServer> sockets;
    std::unique_ptr<HttpServer> desk;
    std::thread thread;
};

}  // namespace game
