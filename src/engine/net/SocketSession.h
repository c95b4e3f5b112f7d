#pragma once

#include <atomic>
#include <chrono>
#include <mutex>
#include <unordered_map>

#include <boost/asio/io_context.hpp>
#include <boost/asio/steady_timer.hpp>

#include "engine/net/SocketIo.h"
#include "engine/net/SocketLink.h"

namespace engine {

/// One end of a connection, on either side. Everything but the calls of SocketPeer runs on the network's thread.
class SocketSession final : public SocketPeer, public std::enable_shared_from_this<SocketSession> {
public:
    /// `mostAttached`: bytes that may belong to one packet.
    SocketSession(std::shared_ptr<boost::asio::io_context> io, bool isServer, size_t mostAttached = 16 << 20);
    ~SocketSession() override;

    SocketHandlers handlers;
    Func<void()> gone;  // hears every end, also one of our own making
    Func<void()> sent;  // hears that more waits to be sent

    void Attach(std::shared_ptr<SocketLink> to);
    /// Ends the session unless it is open by then.
    void ExpectOpen(std::chrono::milliseconds within) { Expect(within); }
    /// Ends the session unless somebody has let it in by then.
    void ExpectKnown(std::chrono::milliseconds within);
    /// The server's greeting. The client waits for it.
    void Greet(uint64_t number);
    /// Memory that waits to be sent.
    size_t Unsent() const { return link ? link->unsent : 0; }
    /// He doesn't read what he is told. It is forgotten at once.
    void GiveUp();
    /// Without farewell, and without a word to the handlers.
    void Cut();

    bool IsOpen() const override { return isOpen; }
    void Emit(std::string_view name, SocketArgs args, Answered answered) override;
    void Acknowledge(int64_t id, SocketArgs args) override;
    void LetIn() override { isKnown = true; }
    void Close() override;
    void BreakOff() override { CloseAfter({}); }
    bool HasSaidGoodbye() const override { return hasSaidGoodbye; }

private:
    using Clock = std::chrono::steady_clock;

    void Take(bool isBytes, std::string_view message);
    void TakeGreeting(std::string_view message);
    void TakeGoodbye();
    void Deliver();
    void Opened();
    void Ended(const std::string& why);
    void CloseAfter(std::string lastWord);
    void Drop();
    void Forget();

    void Send(SocketPacket::Type type, std::string_view name, int64_t id, SocketArgs args);
    void Push(std::string message, bool isBytes = false);
    void PingLater();
    void Expect(std::chrono::milliseconds within);
    void Watch();

    template <class F>
    void Call(F&& call);
    template <class F>
    void Later(F&& work);

    const std::shared_ptr<boost::asio::io_context> io;
    boost::asio::steady_timer timer, stranger;
    const bool isServer;
    const size_t mostAttached;
    std::atomic<bool> isOpen{false}, isSilent{false}, isKnown{false}, hasSaidGoodbye{false};
    std::recursive_mutex calls;  // held during every call to a handler
    std::mutex posts;            // of others' threads, until isSilent

    std::shared_ptr<SocketLink> link;  // absent once the connection has ended
    std::chrono::milliseconds interval, timeout, patience;
    Clock::time_point heard;
    std::unordered_map<int64_t, Answered> waiting;
    int64_t nextId = 0;
    SocketPacket packet;  // being received
    size_t missing = 0, attached = 0;
};

}  // namespace engine
