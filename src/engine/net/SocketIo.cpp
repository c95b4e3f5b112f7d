#include "engine/net/SocketIo.h"

#include <atomic>
#include <chrono>
#include <deque>
#include <mutex>
#include <thread>
#include <unordered_map>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/signal_set.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core.hpp>
#include <boost/beast/ssl.hpp>
#include <boost/beast/websocket.hpp>
#include <boost/beast/websocket/ssl.hpp>

#include "engine/base/Guard.h"

namespace engine {
namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace websocket = beast::websocket;
using boost::system::error_code;
using tcp = asio::ip::tcp;
using std::chrono::milliseconds;

constexpr size_t MaxMessage = 4 << 20;    // of one frame's text or bytes
constexpr size_t MaxAttached = 16 << 20;  // of all that belong to one packet
constexpr size_t MaxUnsent = 16 << 20;    // a peer that doesn't read any more is cut off
constexpr milliseconds PingInterval{25000}, PingTimeout{20000};

// What the first letter of a message, or the first byte of a binary one, says.
enum Wrapping : char { Open = '0', CloseLink = '1', Ping = '2', Pong = '3', Message = '4', BinaryMessage = 4 };

/// The WebSocket beneath a peer, plain or encrypted.
struct Link {
    Func<void(bool isBytes, std::string_view message)> received;
    Func<void(const std::string& why)> ended;  // once, also when it never began
    size_t unsent = 0;

    virtual ~Link() = default;
    virtual void Send(std::string message, bool isBytes) = 0;
    virtual void Close() = 0;
};

template <class Stream>
struct LinkOver final : Link, std::enable_shared_from_this<LinkOver<Stream>> {
    websocket::stream<Stream> socket;
    beast::flat_buffer buffer;
    std::deque<std::pair<std::string, bool>> queue;
    bool closing = false, isReady = false;

    template <class... Args>
    explicit LinkOver(Args&&... args) : socket(std::forward<Args>(args)...) {
        socket.read_message_max(MaxMessage);
    }

    void End(const std::string& why) {
        beast::get_lowest_layer(socket).cancel();
        received = nullptr;
        if (const auto report = std::exchange(ended, nullptr)) report(why);
    }
    /// The WebSocket stands.
    void Begin() {
        beast::get_lowest_layer(socket).expires_never();
        isReady = true;
        websocket::stream_base::timeout limits{std::chrono::seconds(5), websocket::stream_base::none(), false};
        socket.set_option(limits);
        beast::get_lowest_layer(socket).socket().set_option(tcp::no_delay(true));
        Read();
        if (!queue.empty()) Write();
        else if (closing) Finish();
    }
    void Read() {
        socket.async_read(buffer, [self = this->shared_from_this()](error_code error, size_t) {
            if (error) return self->End(error.message());
            const auto data = self->buffer.cdata();
            if (const auto report = self->received) report(self->socket.got_binary(), {static_cast<const char*>(data.data()), data.size()});
            self->buffer.clear();
            self->Read();
        });
    }
    void Send(std::string message, bool isBytes) override {
        if (closing) return;
        unsent += message.size();
        queue.emplace_back(std::move(message), isBytes);
        if (queue.size() == 1 && isReady) Write();
    }
    void Write() {
        socket.binary(queue.front().second);
        socket.async_write(asio::buffer(queue.front().first), [self = this->shared_from_this()](error_code error, size_t) {
            if (error) return self->End(error.message());
            self->unsent -= self->queue.front().first.size();
            self->queue.pop_front();
            if (!self->queue.empty()) self->Write();
            else if (self->closing) self->Finish();
        });
    }
    void Finish() {
        socket.async_close(websocket::close_code::normal, [self = this->shared_from_this()](error_code) {});
    }
    void Close() override {
        if (std::exchange(closing, true)) return;
        if (!isReady) End("closed");
        else if (queue.empty()) Finish();
    }
};
using PlainLink = LinkOver<beast::tcp_stream>;
using SafeLink = LinkOver<beast::ssl_stream<beast::tcp_stream>>;

/// Both sides alike. Everything but the public calls runs on the network's thread.
class Peer final : public SocketPeer, public std::enable_shared_from_this<Peer> {
public:
    Peer(std::shared_ptr<asio::io_context> context, bool isServer) : io(std::move(context)), timer(*io), isServer(isServer) {}
    ~Peer() override {
        if (!link) return;
        if (io->stopped()) Release(link);
        else asio::post(*io, [link = link] { Release(link); });
    }

    SocketHandlers handlers;
    Func<void()> gone;  // hears every end, also one of our own making

    bool IsOpen() const override { return isOpen; }

    void Emit(std::string_view name, SocketArgs args, Answered answered) override {
        asio::post(*io,
                   [self = shared_from_this(), name = std::string(name), args = std::move(args), answered = std::move(answered)]() mutable {
                       if (!self->link) return;
                       int64_t id = -1;
                       if (answered) self->waiting.emplace(id = self->nextId++, std::move(answered));
                       self->Send(SocketPacket::Type::Event, name, id, std::move(args));
                   });
    }
    void Acknowledge(int64_t id, SocketArgs args) override {
        if (id < 0) return;
        asio::post(*io, [self = shared_from_this(), id, args = std::move(args)]() mutable {
            if (self->link) self->Send(SocketPacket::Type::Ack, {}, id, std::move(args));
        });
    }
    void Close() override {
        {
            const std::lock_guard wait(calls);  // for the call that is running, unless it is the one that closes
            silent = true;
            isOpen = false;
        }
        asio::post(*io, [self = shared_from_this()] {
            if (self->link) self->link->Send(std::string{Message, char('0' + int(SocketPacket::Type::Disconnect))}, false);
            self->Drop();
            self->Forget();
        });
    }

    void Attach(std::shared_ptr<Link> to) {
        link = std::move(to);
        link->received = [weak = weak_from_this()](bool isBytes, std::string_view message) {
            if (const auto self = weak.lock()) self->Take(isBytes, message);
        };
        link->ended = [weak = weak_from_this()](const std::string& why) {
            if (const auto self = weak.lock()) self->Ended(why);
        };
    }
    /// The server's greeting. The client waits for it.
    void Greet(uint64_t session) {
        JsonWriter hello;
        hello.BeginObject().Name("sid").Text(std::to_string(session)).Name("upgrades").BeginList().EndList();
        hello.Name("pingInterval").Int(PingInterval.count()).Name("pingTimeout").Int(PingTimeout.count()).EndObject();
        link->Send(char(Open) + hello.Result(), false);
        link->Send(std::string{Message, '0'}, false);
        Opened();
        Expect(PingInterval + PingTimeout);
    }
    void Expect(milliseconds within) {
        timer.expires_after(within);
        timer.async_wait([weak = weak_from_this()](error_code error) {
            const auto self = weak.lock();
            if (!error && self) self->Ended("no answer");
        });
    }
    void Ended(const std::string& why) {
        if (!link) return;
        const bool wasOpen = isOpen.exchange(false);
        Drop();
        Call([&] {
            if (wasOpen && handlers.closed) handlers.closed();
            if (!wasOpen && handlers.failed) handlers.failed(why);
        });
        Forget();
    }

private:
    static void Release(const std::shared_ptr<Link>& link) {
        link->received = nullptr;
        link->ended = nullptr;
        link->Close();
    }
    /// Whatever the handlers hold is let go.
    void Forget() {
        const std::lock_guard wait(calls);
        handlers = {};
        if (const auto report = std::exchange(gone, nullptr)) report();
    }

    template <class F>
    void Call(F&& call) {
        const std::lock_guard lock(calls);
        if (!silent) Guarded("socket", call);
    }

    void Opened() {
        isOpen = true;
        Call([&] {
            if (handlers.opened) handlers.opened();
        });
    }

    void Send(SocketPacket::Type type, std::string_view name, int64_t id, SocketArgs args) {
        std::vector<std::string> attachments;
        link->Send(char(Message) + SocketPacket::Write(type, name, id, std::move(args), attachments), false);
        for (const std::string& bytes : attachments) link->Send(char(BinaryMessage) + bytes, true);
        if (link->unsent > MaxUnsent) Ended("the other side doesn't read");
    }

    void Drop() {
        timer.cancel();
        waiting.clear();
        missing = 0;
        if (const auto old = std::exchange(link, nullptr)) Release(old);
    }

    void Take(bool isBytes, std::string_view message) {
        if (message.empty()) return;
        const char kind = message[0];
        message.remove_prefix(1);
        if (isBytes) {
            if (kind != BinaryMessage || missing == 0) return Ended("bytes that belong to nothing");
            if ((attached += message.size()) > MaxAttached) return Ended("too many bytes");
            packet.attachments.emplace_back(message);
            if (--missing == 0) Deliver();
            return;
        }
        switch (kind) {
            case Open: {
                if (isServer) return;
                const auto hello = Json::Parse(message);
                if (!hello) return Ended("an unreadable greeting");
                interval = milliseconds(std::clamp<int64_t>((*hello)["pingInterval"].Int64(PingInterval.count()), 100, 600000));
                timeout = milliseconds(std::clamp<int64_t>((*hello)["pingTimeout"].Int64(PingTimeout.count()), 100, 600000));
                return;
            }
            case Ping:
                link->Send(char(Pong) + std::string(message), false);
                if (isServer) Expect(PingInterval + PingTimeout);
                return;
            case Pong:
                if (!isServer) PingLater();
                return;
            case CloseLink:
                return Ended("closed by the other side");
            case Message:
                if (missing > 0 || !packet.Read(message, missing)) return Ended("an unreadable message");
                attached = 0;
                if (missing == 0) Deliver();
                return;
            default:
                return;
        }
    }

    void Deliver() {
        using Type = SocketPacket::Type;
        switch (packet.type) {
            case Type::Connect:
                if (isServer || isOpen) return;
                Opened();
                if (link) PingLater();
                return;
            case Type::Disconnect:
                return Ended("closed by the other side");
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
                const Answered answered = std::move(found->second);
                waiting.erase(found);
                return Call([&] { answered(packet); });
            }
        }
    }

    void PingLater() {
        timer.expires_after(interval);
        timer.async_wait([weak = weak_from_this()](error_code error) {
            const auto self = weak.lock();
            if (error || !self || !self->link) return;
            self->link->Send(std::string{Ping}, false);
            self->Expect(self->timeout);
        });
    }

    const std::shared_ptr<asio::io_context> io;
    asio::steady_timer timer;
    const bool isServer;
    std::atomic<bool> isOpen{false};
    std::recursive_mutex calls;  // held during every call to a handler
    bool silent = false;

    std::shared_ptr<Link> link;  // absent once the connection has ended
    milliseconds interval = PingInterval, timeout = PingTimeout;
    std::unordered_map<int64_t, Answered> waiting;
    int64_t nextId = 0;
    SocketPacket packet;  // being received
    size_t missing = 0, attached = 0;
};

/// One thread for all connections of the client. It never ends: a connection may outlive every static object.
const std::shared_ptr<asio::io_context>& Network() {
    static const auto& io = *new std::shared_ptr<asio::io_context>([] {
        const auto context = std::make_shared<asio::io_context>(1);
        std::thread([context] {
            const auto work = asio::make_work_guard(*context);
            context->run();
        }).detach();
        return context;
    }());
    return io;
}

struct Address {
    std::string host, port, path;
    bool isSafe = false;
};

bool ReadAddress(std::string_view url, Address& address) {
    if (url.starts_with("https://")) address.isSafe = true;
    else if (!url.starts_with("http://")) return false;
    url.remove_prefix(url.find("//") + 2);
    const size_t slash = std::min(url.find('/'), url.size());
    address.path = slash < url.size() ? std::string(url.substr(slash)) : "/socket.io/";
    const std::string_view place = url.substr(0, slash);
    const size_t colon = place.rfind(':');
    const bool hasPort = colon != place.npos && place.find(']', colon) == place.npos;
    address.port = hasPort ? std::string(place.substr(colon + 1)) : address.isSafe ? "443" : "80";
    std::string_view host = place.substr(0, hasPort ? colon : place.size());
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    address.host = std::string(host);
    return !address.host.empty() && address.path.find_first_of(" \r\n") == address.path.npos;
}

/// From a name to a WebSocket. It is kept alive by what it waits for.
template <class Stream>
void Connect(const std::shared_ptr<LinkOver<Stream>>& link, const Address& address, int timeoutMs) {
    const auto failed = [link](error_code error) {
        if (error) link->End(error.message());
        return bool(error);
    };
    const auto resolver = std::make_shared<tcp::resolver>(link->socket.get_executor());
    const auto greet = [link, address, failed] {
        link->socket.async_handshake(address.host + ":" + address.port,
                                     address.path + (address.path.find('?') == std::string::npos ? "?" : "&") + "EIO=3&transport=websocket",
                                     [link, failed](error_code error) {
                                         if (!failed(error)) link->Begin();
                                     });
    };
    resolver->async_resolve(address.host, address.port, [=](error_code error, const tcp::resolver::results_type& places) {
        if (failed(error) || !link->ended) return;
        beast::get_lowest_layer(link->socket).expires_after(milliseconds(timeoutMs));
        beast::get_lowest_layer(link->socket).async_connect(places, [=, keep = resolver](error_code error, const tcp::endpoint&) {
            if (failed(error)) return;
            if constexpr (std::is_same_v<Stream, beast::tcp_stream>) greet();
            else {
                auto& safe = link->socket.next_layer();
                SSL_set_tlsext_host_name(safe.native_handle(), address.host.c_str());
                SSL_set1_host(safe.native_handle(), address.host.c_str());
                safe.async_handshake(asio::ssl::stream_base::client, [=](error_code error) {
                    if (!failed(error)) greet();
                });
            }
        });
    });
}

}  // namespace

std::shared_ptr<SocketPeer> ConnectSocket(const std::string& url, SocketHandlers handlers, int timeoutMs) {
    asio::io_context& io = *Network();
    const auto peer = std::make_shared<Peer>(Network(), false);
    peer->handlers = std::move(handlers);
    asio::post(io, [peer, url, timeoutMs, &io] {
        Address address;
        const bool isAddress = ReadAddress(url, address);
        if (isAddress && address.isSafe) {
            static asio::ssl::context trust = [] {
                asio::ssl::context context(asio::ssl::context::tls_client);
                context.set_default_verify_paths();
                context.set_verify_mode(asio::ssl::verify_peer);
                return context;
            }();
            const auto link = std::make_shared<SafeLink>(io, trust);
            peer->Attach(link);
            Connect(link, address, timeoutMs);
        } else {
            const auto link = std::make_shared<PlainLink>(io);
            peer->Attach(link);
            if (isAddress) Connect(link, address, timeoutMs);
        }
        if (isAddress) peer->Expect(milliseconds(timeoutMs));
        else peer->Ended("no address: " + url);
    });
    return peer;
}

struct SocketServer::Impl {
    std::shared_ptr<asio::io_context> io = std::make_shared<asio::io_context>(1);
    tcp::acceptor acceptor{*io};
    Handlers handlers;
    std::unordered_map<uint64_t, std::shared_ptr<Peer>> peers;
    uint64_t nextSession = 1;
    std::thread thread;

    void Accept() {
        acceptor.async_accept([this](error_code error, tcp::socket socket) {
            if (error) return;
            Welcome(std::move(socket));
            Accept();
        });
    }
    void Welcome(tcp::socket socket) {
        const auto link = std::make_shared<PlainLink>(std::move(socket));
        beast::get_lowest_layer(link->socket).expires_after(std::chrono::seconds(10));
        link->socket.async_accept([this, link](error_code error) {
            if (error) return;
            const uint64_t session = nextSession++;
            const auto peer = std::make_shared<Peer>(io, true);
            peers.emplace(session, peer);
            peer->handlers = {
                .opened =
                    [this, raw = peer.get()] {
                        if (handlers.opened) handlers.opened(raw->shared_from_this());
                    },
                .closed =
                    [this, raw = peer.get()] {
                        if (handlers.closed) handlers.closed(raw->shared_from_this());
                    },
                .failed = {},
                .event =
                    [this, raw = peer.get()](const SocketPacket& packet) {
                        if (handlers.event) handlers.event(raw->shared_from_this(), packet);
                    },
            };
            peer->gone = [this, session] { peers.erase(session); };
            peer->Attach(link);
            link->Begin();
            peer->Greet(session);
        });
    }
};

SocketServer::SocketServer(int port, Handlers handlers) : impl(std::make_unique<Impl>()) {
    impl->handlers = std::move(handlers);
    const tcp::endpoint place(asio::ip::address_v4::loopback(), uint16_t(port));
    impl->acceptor.open(place.protocol());
    impl->acceptor.set_option(tcp::acceptor::reuse_address(true));
    impl->acceptor.bind(place);
    impl->acceptor.listen();
    impl->Accept();
    impl->thread = std::thread([this] { impl->io->run(); });
}

SocketServer::~SocketServer() {
    impl->io->stop();
    impl->thread.join();
    for (const auto& [session, peer] : impl->peers) peer->gone = nullptr;  // somebody may still hold one
}

int SocketServer::Port() const { return impl->acceptor.local_endpoint().port(); }

}  // namespace engine
