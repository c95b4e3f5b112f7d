/*
 * Runs the live server on one thread, which alone touches the peers, their unheard words and the
 * parts. Sockets and other threads only put arrivals and work into queues under the lock and wake
 * it. Each round of Run empties the queues, does the posted work, sorts the arrivals to their
 * lines with Take, hears words until the next step is due, and then steps the parts. Hear gives a
 * word to the line's listener, if it has one, or else to the handler in the packet table.
 */
#include "sandbox/live/LiveServer.h"

#include <google/protobuf/message_lite.h>

#include "arena/net/NetworkClient.h"
#include "arena/net/PacketTable.h"
#include "core/TimeUtil.h"
#include "core/crypto/BasicCrypto.h"
#include "core/crypto/Cipher.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "sandbox/Refusals.h"
#include "sandbox/RoadNames.h"
#include "sandbox/Sandbox.h"

namespace game {
namespace {

using engine::SocketArg;
using engine::SocketArgs;
using engine::SocketPacket;

// About thirty steps a second.
constexpr auto StepTime = std::chrono::microseconds(33'333);
// Even when steps are late, words get this much time in each round, so that slow parts can't
// silence the lines.
constexpr auto LeastTimeToHear = std::chrono::milliseconds(5);
constexpr size_t MostUnheard = 10'000, MostUnheardBytes = 4 << 20;  // of one line, which is cut then
constexpr size_t MostSent = 256 << 10;                              // bytes of a packet: what clients tell of a battle takes a few hundred

using Packets = PacketTable<void(const LiveCaller& caller, const std::string& data)>;
constexpr uint32_t Stranger = 1, KnownTeam = 2;

// Handlers register from static objects in several files, whose order of construction isn't fixed.
// A static within the function is there as soon as the first of them asks for it.
Packets& Table() {
    static Packets table;
    return table;
}

}  // namespace

SocketArg LivePeer::Told(const std::string& data) const { return SocketArg::Bytes(readsKorean ? RoadNames::MessageInKorean(data) : data); }
// Take sets spokeAt for every packet, so a ping also breaks the silence.
int64_t LivePeer::SilentFor() const { return server.Now() - spokeAt; }
void LivePeer::End() {
    if (std::exchange(hasEnded, true)) return;
    socket->Close();
    // The peer isn't removed here but by Take in a later round, so End may be called while
    // somebody goes through the peers. If the socket reports its closing as well, the second end
    // finds no peer and does nothing.
    server.Push({socket, {}, true});
}
void LivePeer::Send(ArenaPacketId notice, const std::string& data) const {
    socket->Emit(ArenaExtensions::ConvertToString(notice), {Told(data)});
}
void LivePeer::Send(ArenaPacketId notice, const google::protobuf::MessageLite& message) const { Send(notice, message.SerializeAsString()); }

void LiveCaller::Answer(Arena::ResultCode result, const std::string& reply) const {
    if (result != Arena::ResultCode::Ok)
        Refusals::Tell(ArenaExtensions::ConvertToString(packet) + " to " + std::string(TeamId().View()) + ": " +
                       std::string(EnumNames(&result)->NameOf(int32_t(result))));
    if (question < 0) return;  // a plain word, for which nobody waits
    SocketArgs args{SocketArg::Int(int32_t(result))};
    // An empty reply is left out, and the client gets the result alone. The overload for messages
    // sends its reply even when it serializes to nothing.
    if (!reply.empty()) args.push_back(peer->Told(reply));
    peer->socket->Acknowledge(question, std::move(args));
}
void LiveCaller::Answer(Arena::ResultCode result, const google::protobuf::MessageLite& reply) const {
    if (question < 0) return;
    peer->socket->Acknowledge(question, {SocketArg::Int(int32_t(result)), peer->Told(reply.SerializeAsString())});
}

LiveAnswerBase::LiveAnswerBase(ArenaPacketId packet, Handler handler, bool isLogin) {
    // Words that aren't for logging in need a known team; from anybody else they get Auth as their
    // answer.
    Table().Add({packet, isLogin ? Packets::Always : KnownTeam, std::move(handler), Arena::ResultCode::Auth});
}

LiveServer::LiveServer(Sandbox& sandbox, int port) : sandbox(sandbox) {
    socket =
        std::make_unique<engine::SocketServer>(port,
                                               engine::SocketServer::Handlers{
                                                   .opened = {},
                                                   .closed = [this](const auto& peer) { Push({peer, {}, true}); },
                                                   .event = [this](const auto& peer, const SocketPacket& packet) { Push({peer, packet}); },
                                               },
                                               MostSent, patience);
    // The thread starts last, when the socket is there. Whatever arrives before that waits in the
    // queue.
    thread = std::thread([this] { Run(); });
}
LiveServer::~LiveServer() {
    {
        // Set under the lock, or Run could check it just before and then sleep through the call.
        // The socket outlives the thread, which may still be answering; queued words aren't heard
        // any more.
        const std::lock_guard guard(lock);
        isEnding = true;
    }
    news.notify_one();
    thread.join();
    socket = nullptr;  // nothing arrives any more
}

String LiveServer::NewKey(const String& teamId, bool readsKorean) {
    const String key = BasicCrypto::BytesToHexString(RandomBytes(16));
    const std::lock_guard guard(lock);
    // One key for each team: a new one replaces the old. 16 random bytes make 32 hex digits.
    keys[std::string(teamId.View())] = {std::string(key.View()), readsKorean};
    return key;
}
bool LiveServer::Opens(const String& teamId, std::string_view key) const {
    const std::lock_guard guard(lock);
    const auto found = keys.find(std::string(teamId.View()));
    // The key isn't used up, so a team may open several lines with it. An empty one never fits.
    return !key.empty() && found != keys.end() && found->second.word == key;
}
void LiveServer::EndLinesOf(const String& teamId) {
    {
        const std::lock_guard guard(lock);
        // The key goes first, so that no new line can log in with it while the work below waits
        // for its turn.
        if (keys.erase(std::string(teamId.View())) == 0) return;  // it never came
    }
    // The peers belong to the live server's thread, so they are searched there and not by the
    // caller.
    Post([this, teamId] {
        std::vector<LivePeerPtr> lines;
        for (const auto& [socket, peer] : peers)
            if (peer->teamId == teamId) lines.push_back(peer);
        for (const LivePeerPtr& line : lines) line->End();
    });
}
void LiveServer::Post(Func<void()> work) {
    {
        const std::lock_guard guard(lock);
        posted.push_back(std::move(work));
    }
    news.notify_one();
}
void LiveServer::Push(Arrival arrival) {
    {
        const std::lock_guard guard(lock);
        arrivals.push_back(std::move(arrival));
    }
    news.notify_one();
}

int64_t LiveServer::Now() const { return TimeUtil::GetCurrentServerTick(); }
bool LiveServer::With(const String& teamId, const Func<void(TeamSchema&)>& change) const { return sandbox.Change(teamId, change); }
bool LiveServer::See(const String& teamId, const Func<void(const TeamSchema&)>& look) const { return sandbox.See(teamId, look); }
bool LiveServer::LogIn(const LiveCaller& caller, const String& teamId, std::string_view key) const {
    if (!Opens(teamId, key)) return false;
    caller.peer->LetIn();
    // From here on Hear takes the line for a known team. A wrong key has left everything as it
    // was.
    caller.peer->teamId = teamId;
    SpeakTo(*caller.peer, teamId);
    return true;
}
void LiveServer::SpeakTo(LivePeer& peer, const String& teamId) const {
    // Takes the lock itself, so nobody may call this while holding it.
    const std::lock_guard guard(lock);
    const auto found = keys.find(std::string(teamId.View()));
    peer.readsKorean = found != keys.end() && found->second.readsKorean;
}

void LiveServer::Run() {
    auto next = Clock::now() + StepTime;
    std::vector<Arrival> arrived;
    std::vector<Func<void()>> work;
    while (true) {
        {
            std::unique_lock guard(lock);
            // Words left over from the last round count as news, so the thread doesn't sleep on
            // them.
            const auto hasNews = [this] { return isEnding || !speaking.empty() || !arrivals.empty() || !posted.empty(); };
            // Without parts there are no steps to make, and it sleeps until something comes.
            if (order.empty()) news.wait(guard, hasNews);  // nothing goes on here yet
            else news.wait_until(guard, next, hasNews);
            if (isEnding) return;
            // Swapping keeps the lock short: the sockets can go on filling the queues while this
            // round works through its own lists.
            arrived.swap(arrivals);
            work.swap(posted);
        }
        // Each item is guarded by itself, so that a failure in one doesn't take the others with
        // it.
        for (const Func<void()>& item : work) Guarded("work for the live server", [&] { item(); });
        for (Arrival& arrival : arrived) Guarded("line to the live server", [&] { Take(std::move(arrival)); });
        work.clear();
        arrived.clear();
        HearUntil(std::max(next, Clock::now() + LeastTimeToHear));
        const auto now = Clock::now();
        if (now < next) continue;
        // Due at 100 ms and reached at 110, the next step is due at about 133. Reached at 150, it
        // is due at 150 at once, and the missed steps aren't made up.
        next = std::max(next + StepTime, now);  // whoever was late doesn't run after the time
        const int64_t tick = Now();
        // By index and with the size read anew, so the loop holds even if order grows during a
        // step.
        for (size_t i = 0; i < order.size(); ++i) Guarded("step of the live server", [&] { order[i]->Step(tick); });
    }
}

void LiveServer::Take(Arrival arrival) {
    const auto known = peers.find(arrival.from.get());
    if (arrival.isEnd) {
        if (known == peers.end()) return;
        // This copy keeps the peer alive for OnLeft after the map has let go of it.
        const LivePeerPtr peer = known->second;
        peers.erase(known);
        std::erase(speaking, peer);
        for (size_t i = 0; i < order.size(); ++i) order[i]->OnLeft(peer);
        return;
    }
    // A line becomes a peer with its first packet, not when it opens. One that closes without a
    // word is unknown to the parts.
    const LivePeerPtr peer = known != peers.end() ? known->second : std::make_shared<LivePeer>(*this, arrival.from);
    if (known == peers.end()) peers.emplace(arrival.from.get(), peer);
    if (peer->hasEnded) return;
    peer->spokeAt = Now();
    for (const std::string& bytes : arrival.packet.attachments) peer->unheardBytes += bytes.size();
    // A peer stands in speaking exactly once while it has unheard words, so this must be asked
    // before the new one is added.
    if (peer->unheard.empty()) speaking.push_back(peer);
    peer->unheard.push_back(std::move(arrival.packet));
    if (peer->unheard.size() > MostUnheard || peer->unheardBytes > MostUnheardBytes) peer->End();
}

/// At least one word, however late it is.
void LiveServer::HearUntil(Clock::time_point end) {
    while (!speaking.empty()) {
        const LivePeerPtr peer = std::move(speaking.front());
        speaking.pop_front();
        if (peer->hasEnded) continue;
        const SocketPacket packet = std::move(peer->unheard.front());
        peer->unheard.pop_front();
        for (const std::string& bytes : packet.attachments) peer->unheardBytes -= bytes.size();
        // Lines take turns, a word each: with three words from one and one from another, the order
        // is first, second, first, first. The place in the queue is taken before the word is
        // heard, so it isn't lost if that fails.
        if (!peer->unheard.empty()) speaking.push_back(peer);
        Guarded("word to the live server", [&] { Hear(peer, packet); });
        if (Clock::now() >= end) return;
    }
}

void LiveServer::Hear(const LivePeerPtr& peer, const SocketPacket& packet) {
    // This and the ping are answered for strangers, too, and never reach a listener.
    if (packet.name == "policy")
        return peer->socket->Acknowledge(packet.id, {SocketArg::Text(R"({"localLag":)" + std::to_string(localLag) + "}")});
    const ArenaPacketId id = ArenaExtensions::ToPacketId(packet.name);
    if (id == ArenaPacketId::NET_PING) return peer->socket->Acknowledge(packet.id, {SocketArg::Int(Now())});
    const LiveCaller caller(*this, peer, id, packet.id);
    const std::string* sent = PacketHelper::GetData(packet);
    const std::string data = sent ? *sent : std::string();
    // A listener gets everything else, even words that the table doesn't know; it has to answer
    // them itself.
    if (peer->listener) return peer->listener(caller, id, data);
    const Packets::Row* row = Table().Find(id);
    if (!row) {
        Refusals::Tell("a word that the live server doesn't know: " + packet.name);
        return caller.Answer(Arena::ResultCode::Error);
    }
    // An empty teamId means that the line hasn't logged in through LogIn.
    if (!row->IsHeardIn(peer->teamId.empty() ? Stranger : KnownTeam)) return caller.Answer(row->otherwise);
    row->handler(caller, data);
}

}  // namespace game
