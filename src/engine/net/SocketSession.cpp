/*
 * Runs one end of a connection: it greets, keeps watch over silence, and passes packets between
 * the link and the handlers. Calls of other threads are posted to the network's thread, where Send
 * and Push hand them to the link; what arrives goes through Take, which gathers a packet with its
 * attachments, and then Deliver. The link's presence marks a running session, and the ways to end
 * it meet in Drop and Forget. Where both locks are held, `calls` is taken before `posts`, since a
 * handler that emits already holds the first.
 */
#include "engine/net/SocketSession.h"

#include <algorithm>

#include <boost/asio/post.hpp>

#include "engine/base/Guard.h"

namespace engine {
namespace {

namespace asio = boost::asio;
using boost::system::error_code;
using std::chrono::milliseconds;

constexpr size_t MaxUnsent = 16 << 20;  // a peer that doesn't read any more is cut off
constexpr milliseconds PingInterval{25000}, PingTimeout{20000};

// What the first letter of a message, or the first byte of a binary one, says.
enum Wrapping : char { Open = '0', CloseLink = '1', Ping = '2', Pong = '3', Message = '4', BinaryMessage = 4 };

// The callbacks go first, so that the link's own end is no longer reported to a session that has
// let go of it.
void Release(const std::shared_ptr<SocketLink>& link) {
    link->received = nullptr;
    link->ended = nullptr;
    link->Close();
}

}  // namespace

SocketSession::SocketSession(std::shared_ptr<asio::io_context> context, bool isServer, size_t mostAttached)
    : io(std::move(context)),
      timer(*io),
      stranger(*io),
      isServer(isServer),
      mostAttached(mostAttached),
      interval(PingInterval),
      timeout(PingTimeout),
      patience(0) {}

SocketSession::~SocketSession() {
    if (!link) return;
    // A stopped context would not run what is posted, so the link is released here; otherwise that
    // is left to the network's thread, which owns it.
    if (io->stopped()) Release(link);
    else asio::post(*io, [link = link] { Release(link); });
}

/// Nothing comes after the last word: it would wait for ever where a server has gone.
template <class F>
void SocketSession::Later(F&& work) {
    const std::lock_guard lock(posts);
    if (!isSilent) asio::post(*io, std::forward<F>(work));
}

void SocketSession::Emit(std::string_view name, SocketArgs args, Answered answered) {
    Later([self = shared_from_this(), name = std::string(name), args = std::move(args), answered = std::move(answered)]() mutable {
        if (!self->link) return;
        int64_t id = -1;
        // Ids are given out on the network's thread, so the counter needs no lock. The first is 0;
        // an event that wants no answer keeps -1, which Write leaves out.
        if (answered) self->waiting.emplace(id = self->nextId++, std::move(answered));
        self->Send(SocketPacket::Type::Event, name, id, std::move(args));
    });
}

void SocketSession::Acknowledge(int64_t id, SocketArgs args) {
    if (id < 0) return;
    Later([self = shared_from_this(), id, args = std::move(args)]() mutable {
        if (self->link) self->Send(SocketPacket::Type::Ack, {}, id, std::move(args));
    });
}

void SocketSession::Close() { CloseAfter(std::string{Message, char('0' + int(SocketPacket::Type::Disconnect))}); }
void SocketSession::CloseAfter(std::string lastWord) {
    // Call looks at `isSilent` under this lock, so once this returns to another thread, no handler
    // is running or will start. The lock is recursive because a handler may close its own session.
    const std::lock_guard wait(calls);  // for the call that is running, unless it is the one that closes
    const std::lock_guard lock(posts);
    // Only the first call posts the farewell. It was queued behind everything that Later accepted
    // before, so that still goes out ahead of it.
    if (isSilent.exchange(true)) return;
    isOpen = false;
    asio::post(*io, [self = shared_from_this(), lastWord = std::move(lastWord)]() mutable {
        if (self->link && !lastWord.empty()) self->link->Send(std::move(lastWord), false);
        self->Drop();
        self->Forget();
    });
}

void SocketSession::Cut() {
    {
        const std::lock_guard lock(posts);
        isSilent = true;
    }
    isOpen = false;
    if (link) link->Cut();
    Drop();
    Forget();
}

void SocketSession::Attach(std::shared_ptr<SocketLink> to) {
    link = std::move(to);
    // The session owns the link and the link owns these callbacks: a shared pointer in them would
    // keep both alive for ever.
    link->received = [weak = weak_from_this()](bool isBytes, std::string_view message) {
        if (const auto self = weak.lock()) self->Take(isBytes, message);
    };
    link->ended = [weak = weak_from_this()](const std::string& why) {
        if (const auto self = weak.lock()) self->Ended(why);
    };
}

void SocketSession::Greet(uint64_t number) {
    JsonWriter hello;
    hello.BeginObject().Name("sid").Text(std::to_string(number)).Name("upgrades").BeginList().EndList();
    hello.Name("pingInterval").Int(PingInterval.count()).Name("pingTimeout").Int(PingTimeout.count()).EndObject();
    // The order matters: the client first learns the intervals, then hears that it is connected,
    // and only then may the handler's own messages follow.
    Push(char(Open) + hello.Result());
    Push(std::string{Message, '0'});
    Opened();
    // 25 s between pings and 20 s of grace: a client that stays silent for 45 s is given up.
    Expect(PingInterval + PingTimeout);
}

void SocketSession::ExpectKnown(milliseconds within) {
    stranger.expires_after(within);
    stranger.async_wait([weak = weak_from_this()](error_code error) {
        const auto self = weak.lock();
        if (!error && self && !self->isKnown) self->Ended("nobody knows him");
    });
}

template <class F>
void SocketSession::Call(F&& call) {
    const std::lock_guard lock(calls);
    if (!isSilent) Guarded("socket", call);
}

void SocketSession::Opened() {
    isOpen = true;
    Call([&] {
        if (handlers.opened) handlers.opened();
    });
}

void SocketSession::Ended(const std::string& why) {
    // Drop takes the link away before the handlers are called, so an end that is noticed again
    // meanwhile stops here and is reported once.
    if (!link) return;
    const bool wasOpen = isOpen.exchange(false);
    Drop();
    Call([&] {
        if (wasOpen && handlers.closed) handlers.closed();
        if (!wasOpen && handlers.failed) handlers.failed(why);
    });
    Forget();
}

void SocketSession::Drop() {
    timer.cancel();
    stranger.cancel();
    // Whoever still waits for an answer isn't called any more.
    waiting.clear();
    missing = 0;
    if (const auto old = std::exchange(link, nullptr)) Release(old);
}

/// Whatever the handlers hold is let go.
void SocketSession::Forget() {
    const std::lock_guard wait(calls);
    handlers = {};
    // Forget can run twice, as when the `closed` handler calls Close. The exchange lets `gone`
    // hear of it once.
    if (const auto report = std::exchange(gone, nullptr)) report();
}

void SocketSession::Push(std::string message, bool isBytes) {
    if (!link) return;
    link->Send(std::move(message), isBytes);
    // GiveUp ends the session, so the link may be absent after any Push. Callers that go on have
    // to look again.
    if (link->unsent > MaxUnsent) GiveUp();
    else if (sent) sent();
}
void SocketSession::GiveUp() {
    if (link) link->Cut();
    Ended("the other side doesn't read");
}

void SocketSession::Send(SocketPacket::Type type, std::string_view name, int64_t id, SocketArgs args) {
    std::vector<std::string> attachments;
    // The text goes first because it tells the receiver how many binary messages belong to it.
    // Each of those starts with the byte 4, not the letter '4'.
    Push(char(Message) + SocketPacket::Write(type, name, id, std::move(args), attachments));
    for (const std::string& bytes : attachments) Push(char(BinaryMessage) + bytes, true);
}

void SocketSession::Take(bool isBytes, std::string_view message) {
    if (message.empty()) return;
    // Before the session is open nothing prolongs the wait, so ExpectOpen is a firm limit even for
    // a peer that keeps talking.
    if (isOpen) heard = Clock::now();
    const char kind = message[0];
    message.remove_prefix(1);
    if (isBytes) {
        if (kind != BinaryMessage || missing == 0) return Ended("bytes that belong to nothing");
        // The sum runs over all attachments of a packet and starts at 0 with the next text.
        // Exactly `mostAttached` bytes still pass.
        if ((attached += message.size()) > mostAttached) return Ended("too many bytes");
        packet.attachments.emplace_back(message);
        if (--missing == 0) Deliver();
        return;
    }
    switch (kind) {
        case Open:
            if (!isServer) TakeGreeting(message);
            return;
        case Ping:
            return Push(char(Pong) + std::string(message));
        case Pong:
            if (!isServer) PingLater();
            return;
        case CloseLink:
            return TakeGoodbye();
        case Message:
            // No other packet may come between a text and its attachments, though pings may.
            // `missing` is tested first, since Read would wipe the unfinished packet.
            if (missing > 0 || !packet.Read(message, missing)) return Ended("an unreadable message");
            attached = 0;
            if (missing == 0) Deliver();
            return;
        default:
            return;
    }
}

void SocketSession::TakeGreeting(std::string_view message) {
    const auto hello = Json::Parse(message);
    if (!hello) return Ended("an unreadable greeting");
    // Absent values keep our defaults. The limits are 100 ms and 10 minutes: an interval of 0
    // would become 100, not an endless run of pings.
    interval = milliseconds(std::clamp<int64_t>((*hello)["pingInterval"].Int64(PingInterval.count()), 100, 600000));
    timeout = milliseconds(std::clamp<int64_t>((*hello)["pingTimeout"].Int64(PingTimeout.count()), 100, 600000));
}

void SocketSession::TakeGoodbye() {
    // Set before Ended, so that the `closed` handler can already ask for it.
    hasSaidGoodbye = true;
    Ended("closed by the other side");
}

void SocketSession::Deliver() {
    using Type = SocketPacket::Type;
    if (!packet.space.empty()) {
        // Only the nameless space is served. A client that wants to join another gets a refusal;
        // other packets for one are dropped, and the session goes on.
        if (isServer && packet.type == Type::Connect)
            Push(std::string{Message, char('0' + int(Type::Error))} + packet.space + R"(,"Invalid namespace")");
        return;
    }
    switch (packet.type) {
        case Type::Connect:
            if (isServer || isOpen) return;
            Opened();
            // The handler may have ended the session.
            if (link) PingLater();
            return;
        case Type::Disconnect:
            return TakeGoodbye();
        case Type::Error:
            return Ended("refused");
        case Type::Event:
        case Type::BinaryEvent:
            return Call([&] {
                if (handlers.event) handlers.event(packet);
            });
        case Type::Ack:
        case Type::BinaryAck: {
            const auto found = waiting.find(packet.id);
            if (found == waiting.end()) return;
            // Taken out before the call, so a second answer with the same id finds nothing and is
            // ignored.
            const Answered answered = std::move(found->second);
            waiting.erase(found);
            return Call([&] { answered(packet); });
        }
    }
}

void SocketSession::PingLater() {
    // Setting the expiry cancels the wait that was pending. A pong thus replaces the wait for an
    // answer with the pause before the next ping.
    timer.expires_after(interval);
    timer.async_wait([weak = weak_from_this()](error_code error) {
        const auto self = weak.lock();
        if (error || !self || !self->link) return;
        self->Push(std::string{Ping});
        if (self->link) self->Expect(self->timeout);
    });
}

/// Whatever arrives at an open connection begins the wait anew.
void SocketSession::Expect(milliseconds within) {
    patience = within;
    heard = Clock::now();
    Watch();
}

void SocketSession::Watch() {
    timer.expires_at(heard + patience);
    timer.async_wait([weak = weak_from_this()](error_code error) {
        const auto self = weak.lock();
        if (error || !self) return;
        // Arrivals only move `heard`; the timer isn't touched for each message. With 45 s of
        // patience from 0 and a message at 10, it fires at 45, sees that 55 is the limit and waits
        // on until then.
        if (Clock::now() < self->heard + self->patience) self->Watch();
        else self->Ended("no answer");
    });
}

}  // namespace engine
