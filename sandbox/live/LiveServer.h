#pragma once

#include <chrono>
#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <string>
#include <thread>
#include <typeindex>
#include <unordered_map>
#include <vector>

#include "account/modes/ResultCode.h"
#include "arena/net/ArenaPacketId.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"
#include "engine/net/SocketIo.h"
#include "sandbox/live/LiveDesk.h"

namespace google::protobuf {
class MessageLite;
}

namespace game {

class LiveServer;
class Sandbox;
struct TeamSchema;

class LiveCaller;

/// Somebody who is connected to the live server.
class LivePeer {
public:
    LivePeer(LiveServer& server, std::shared_ptr<engine::SocketPeer> socket) : server(server), socket(std::move(socket)) {}

    /// For whom he speaks, and for nobody else. Empty until a login has let him in.
    String teamId = Empty;
    /// Of the common yard, in which he is or was last: there others see the rooms that he opens.
    int32_t channel = 1;
    /// Hears all that he says from now on, in place of the answers to each kind of packet.
    Func<void(const LiveCaller& caller, ArenaPacketId packet, const std::string& data)> listener;
    void Send(ArenaPacketId notice, const std::string& data) const;
    void Send(ArenaPacketId notice, const google::protobuf::MessageLite& message) const;
    void LetIn() const { socket->LetIn(); }
    /// Milliseconds since his last word. Clients ask for the time several times a second, whatever else they do.
    int64_t SilentFor() const;
    /// He has left by himself; else his line was lost.
    bool HasSaidGoodbye() const { return socket->HasSaidGoodbye(); }
    /// Hangs up. Nothing that he has said is heard any more; OnLeft follows.
    void End();

private:
    friend LiveServer;
    friend class LiveCaller;
    engine::SocketArg Told(const std::string& data) const;
    LiveServer& server;
    const std::shared_ptr<engine::SocketPeer> socket;
    bool readsKorean = false;
    bool hasEnded = false;
    int64_t spokeAt = 0;
    std::deque<engine::SocketPacket> unheard;
    size_t unheardBytes = 0;
};
using LivePeerPtr = std::shared_ptr<LivePeer>;

/// Who asks what. Whoever answers later keeps a copy.
class LiveCaller {
public:
    LiveServer& server;
    const LivePeerPtr peer;
    const String& TeamId() const { return peer->teamId; }
    /// Once. What is told before it arrives before it.
    void Answer(Arena::ResultCode result) const { Answer(result, std::string()); }
    void Answer(Arena::ResultCode result, const std::string& reply) const;
    void Answer(Arena::ResultCode result, const google::protobuf::MessageLite& reply) const;

private:
    friend LiveServer;
    LiveCaller(LiveServer& server, LivePeerPtr peer, ArenaPacketId packet, int64_t question)
        : server(server), peer(std::move(peer)), packet(packet), question(question) {}
    const ArenaPacketId packet;
    const int64_t question;
};

/// What the live server does with one kind of packet. Made as a static object, beside the part of the server that it belongs to:
///
///     const LiveAnswers<Protocol::LeavePlazaMsg> leave(ArenaPacketId::NET_LOBBY_LEAVE_PLAZA_REQUEST, [](const LiveCaller& caller, const
///     auto& sent) { ... });
///
/// Whoever hasn't logged in is heard only where `isLogin` is given; all others speak for `caller.TeamId()`, whatever their message says.
class LiveAnswerBase {
public:
    using Handler = Func<void(const LiveCaller& caller, const std::string& data)>;
    LiveAnswerBase(ArenaPacketId packet, Handler handler, bool isLogin = false);
};
template <class Message>
struct LiveAnswers : LiveAnswerBase {
    using TypedHandler = void (*)(const LiveCaller& caller, const Message& sent);
    LiveAnswers(ArenaPacketId packet, TypedHandler typed, bool isLogin = false)
        : LiveAnswerBase(packet, [typed](const LiveCaller& caller, const std::string& data) {
              Message sent;
              if (sent.ParseFromString(data)) typed(caller, sent);
              else caller.Answer(Arena::ResultCode::Decode);
          }, isLogin) {}
};

/// Something that goes on at the live server as long as it runs: the rooms, the yards, the tables. Each exists once, from its first use.
struct LivePart {
    virtual ~LivePart() = default;
    /// Thirty times a second.
    virtual void Step(int64_t /*now*/) {}
    virtual void OnLeft(const LivePeerPtr&) {}
};

/// Lobby, rooms, yards and tables of the stand-in servers, behind one socket. One thread runs everything that is live: its steps come in
/// time, and between them the lines are heard in turn, a word of each, however much one of them says.
///
/// The game server's requests run on other threads, under the lock of the accounts: they hand over work by Post. The way back is With and
/// See. That lock is never held while something is sent.
class LiveServer {
public:
    static inline int localLag = 0;       // ms by which everybody begins his own walks later, so that all see them at one moment
    static inline int patience = 10'000;  // ms in which somebody has to sign in, here and in the chat

    /// `port` 0 takes a free one.
    LiveServer(Sandbox& sandbox, int port);
    ~LiveServer();
    int Port() const { return socket->Port(); }

    // From any thread.
    /// The key by which one team comes in, until it is given its next. Never written down.
    String NewKey(const String& teamId, bool readsKorean = false);
    bool Opens(const String& teamId, std::string_view key) const;
    /// Its key opens nothing any more, and its lines end: it has signed in anew, maybe elsewhere.
    void EndLinesOf(const String& teamId);
    void Post(Func<void()> work);
    LiveDesk desk;

    // On the live thread.
    template <class T>
    T& Part() {
        std::unique_ptr<LivePart>& part = parts[typeid(T)];
        if (!part) {
            part = std::make_unique<T>(*this);
            order.push_back(part.get());
        }
        return static_cast<T&>(*part);
    }
    int64_t Now() const;
    /// Changes an account, as it is now, and stores it. False when there is no such team.
    bool With(const String& teamId, const Func<void(TeamSchema&)>& change) const;
    /// Only looks at it.
    bool See(const String& teamId, const Func<void(const TeamSchema&)>& look) const;
    Sandbox& Servers() const { return sandbox; }
    /// Lets somebody in. Another connection of the same team to the same part of the server is that part's to end.
    bool LogIn(const LiveCaller& caller, const String& teamId, std::string_view key) const;
    /// From now on in the company's language.
    void SpeakTo(LivePeer& peer, const String& teamId) const;

private:
    friend LivePeer;
    using Clock = std::chrono::steady_clock;
    struct Arrival {
        std::shared_ptr<engine::SocketPeer> from;
        engine::SocketPacket packet;
        bool isEnd = false;
    };
    void Run();
    void Take(Arrival arrival);
    void HearUntil(Clock::time_point end);
    void Hear(const LivePeerPtr& peer, const engine::SocketPacket& packet);
    void Push(Arrival arrival);

    Sandbox& sandbox;
    mutable std::mutex lock;  // of what other threads bring
    std::condition_variable news;
    std::vector<Arrival> arrivals;
    std::vector<Func<void()>> posted;
    struct Key {
        std::string word;
        bool readsKorean = false;
    };
    std::unordered_map<std::string, Key> keys;  // by team
    bool isEnding = false;

    std::unordered_map<const engine::SocketPeer*, LivePeerPtr> peers;
    std::deque<LivePeerPtr> speaking;  // who has said what nobody has heard yet
    std::unordered_map<std::type_index, std::unique_ptr<LivePart>> parts;
    std::vector<LivePart*> order;
    std::unique_ptr<engine::SocketServer> socket;
    std::thread thread;
};

}  // namespace game
