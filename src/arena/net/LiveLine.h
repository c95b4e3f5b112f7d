#pragma once

#include <memory>
#include <string>

#include "arena/net/NetworkClient.h"

namespace game {

/// One line to a live server, as the frames hear it: to a room or a yard, to a table of duels, to a room of the chat.
///
/// The network's thread reads what arrives; the main thread hears it in the next frame, in the order in which it came. Nothing is heard any
/// more once the line has ended, also not what had arrived before. A lost line never comes back: whoever connects again makes a new one.
class LiveLine {
public:
    using Work = Func<void()>;
    /// Runs on the network's thread, and gives what the main thread has to do about the packet; null: nothing.
    using Reader = Func<Work(const engine::SocketPacket&)>;
    struct Fate {
        Work opened;
        Work lost;  // by the network, the server, or Disconnect
        Work failed;
    };

    /// `owner` stays alive as long as something is heard for it, whatever that leads to.
    explicit LiveLine(std::weak_ptr<void> owner = {});
    ~LiveLine() { End(); }
    LiveLine(const LiveLine&) = delete;

    /// The address "vr" is the server inside this client.
    void Open(const String& ip, int32_t port, Fate fate);
    void Open(const std::string& url, int timeoutMs, Fate fate);
    bool IsOpen() const { return client.IsConnected(); }
    bool IsSolo() const { return client.IsVirtual(); }
    /// Without a word.
    void End();
    /// As if the server had hung up.
    void Disconnect() { client.Disconnect(); }

    /// What the server tells under this name; call it right after Open.
    void Hear(const std::string& event, Reader reader);
    // Nobody is told or asked while the line isn't open.
    void Tell(const std::string& event, engine::SocketArgs args);
    void Ask(const std::string& event, engine::SocketArgs args, Reader answered);
    /// In the next frame, while the line hasn't ended.
    void Later(Work work) { Post(ear, std::move(work)); }

    struct Pong {
        int64_t sent, received, serverTick;
    };
    /// Call it each frame while the line is open: it asks for a sign of life, and so many seconds after each one for the next.
    /// A line from before the device slept is lost: it may be dead on the way, and nobody would say so for most of a minute.
    void Ping(int64_t now, float pause, Func<void(const Pong&)> answered = {});
    /// Ms from a word to its answer. Grows while an answer is late.
    int32_t Latency() const { return latency; }
    /// Ms of frames in which nothing at all has come, though it was asked for.
    int64_t Silence() const { return silence; }

private:
    struct Ear;
    static void Post(const std::shared_ptr<Ear>& ear, Work work);
    // For the network's thread.
    Func<void()> Posting(Work work) const;
    INetworkClientImpl::PacketCallback Posting(Reader reader) const;

    std::shared_ptr<Ear> ear;  // shared with everything on its way
    NetworkClient client;
    int32_t latency = 0;
    int64_t pingSince = 0, nextPing = 0, lastLook = 0, silence = 0;
    bool isPinging = false;
};

}  // namespace game
