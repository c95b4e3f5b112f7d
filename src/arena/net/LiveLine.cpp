/*
 * Moves what happens on a connection from the network's thread to the main one. Callbacks given to
 * the client wrap their work and queue it through Post; the shared Ear, which queued work keeps
 * alive, decides there whether it still runs. Ping, called each frame, measures latency and
 * silence.
 */
#include "arena/net/LiveLine.h"

#include <algorithm>
#include <atomic>
#include <utility>

#include "arena/net/ArenaPacketId.h"
#include "core/MainThreadWorker.h"
#include "core/TimeUtil.h"

namespace game {

using engine::SocketArg;
using engine::SocketPacket;

struct LiveLine::Ear {
    const std::weak_ptr<void> owner;
    MainThreadWorker& mainThread = MainThreadWorker::Instance();
    bool hears = true;  // only the main thread looks
    std::atomic<bool> hasNews{false};
};

LiveLine::LiveLine(std::weak_ptr<void> owner) : ear(std::make_shared<Ear>(std::move(owner))) {}
void LiveLine::End() {
    // Goes first, so work that is queued already or arrives during Shutdown is dropped.
    ear->hears = false;
    client.Shutdown();
}

void LiveLine::Post(const std::shared_ptr<Ear>& ear, Work work) {
    if (!work) return;
    ear->mainThread.Queue([ear, work = std::move(work)] {
        if (!ear->hears) return;
        // Holds the owner until work returns, even if work drops the last other reference to it.
        const std::shared_ptr<void> kept = ear->owner.lock();
        work();
    });
}
Func<void()> LiveLine::Posting(Work work) const {
    return [ear = ear, work = std::move(work)] { Post(ear, work); };
}
INetworkClientImpl::PacketCallback LiveLine::Posting(Reader reader) const {
    return [ear = ear, reader = std::move(reader)](const SocketPacket& packet) {
        ear->hasNews = true;
        Post(ear, reader(packet));
    };
}

void LiveLine::Open(const String& ip, int32_t port, Fate fate) {
    client.Open(ip, port, Posting(fate.opened), Posting(fate.lost), Posting(fate.failed));
}
void LiveLine::Open(const std::string& url, int timeoutMs, Fate fate) {
    client.OpenAt(url, timeoutMs, Posting(fate.opened), Posting(fate.lost), Posting(fate.failed));
}

void LiveLine::Hear(const std::string& event, Reader reader) { client.On(event, Posting(std::move(reader))); }
void LiveLine::Tell(const std::string& event, engine::SocketArgs args) {
    if (IsOpen()) client.Emit(event, std::move(args));
}
void LiveLine::Ask(const std::string& event, engine::SocketArgs args, Reader answered) {
    if (IsOpen()) client.EmitAck(event, Posting(std::move(answered)), std::move(args));
}

void LiveLine::Ping(int64_t now, float pause, Func<void(const Pong&)> answered) {
    constexpr int64_t Slept = 60'000, LongestFrame = 100;
    const int64_t last = std::exchange(lastLook, now);
    // A last look of 0 means there was none, so the first call can't be taken for a long sleep.
    if (last && now - last > Slept) return Disconnect();
    // A frame adds at most 100 ms, so a hitch of 900 ms doesn't count as 900 ms of silence.
    silence = ear->hasNews.exchange(false) ? 0 : silence + std::clamp<int64_t>(now - last, 0, LongestFrame);
    if (isPinging) {
        // An answer that is late shows at once: with 40 ms known and 200 ms waited, latency is
        // 200.
        latency = std::max(latency, int32_t(std::min<int64_t>(now - pingSince, INT32_MAX)));
        return;
    }
    if (now < nextPing) return;
    isPinging = true;
    pingSince = now;
    Ask(ArenaExtensions::ConvertToString(ArenaPacketId::NET_PING), {SocketArg::Int(latency)},
        [this, now, pause, answered = std::move(answered)](const SocketPacket& packet) -> Work {
        // Taken on the network's thread, so the wait for the next frame isn't part of the latency.
        const Pong pong{now, TimeUtil::GetCurrentClientTick(), packet.Count() > 0 ? packet.Arg(0).Int64() : 0};
        return [this, pong, pause, answered] {
            latency = int32_t(std::clamp<int64_t>(pong.received - pong.sent, 0, INT32_MAX));
            isPinging = false;
            nextPing = TimeUtil::GetCurrentClientTick() + int64_t(pause * 1000);
            if (answered) answered(pong);
        };
    });
}

}  // namespace game
