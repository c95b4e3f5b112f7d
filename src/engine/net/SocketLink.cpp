/*
 * Carries messages over a WebSocket, with Boost.Beast on top of a SocketStream, for both ends of a
 * connection. Connect and Accept each make a Link and do the handshake; Begin then starts a chain
 * of reads and sends what has queued up, one write at a time. Waiting operations hold a reference
 * to the Link, so it lives at least as long as they do. There is no lock: whoever uses a Link has
 * to do so on the thread that runs its io_context.
 */
#include "engine/net/SocketLink.h"

#include <algorithm>
#include <deque>

#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket.hpp>

#include "engine/net/SocketStream.h"

namespace engine {
namespace {

namespace asio = boost::asio;
namespace websocket = boost::beast::websocket;
using boost::system::error_code;

constexpr size_t MaxMessage = 4 << 20;  // of one frame's text or bytes
// So that empty messages count too: a thousand of them weigh 64,000 bytes.
constexpr size_t Overhead = 64;         // of the queue, for each message
constexpr std::chrono::seconds GreetingTime{10}, ClosingTime{5};

struct Link final : SocketLink, std::enable_shared_from_this<Link> {
    websocket::stream<SocketStream, false> socket;
    boost::beast::flat_buffer buffer;
    // The front is being written while the connection stands; a deque leaves it in place when more
    // are added behind.
    std::deque<std::pair<std::string, bool>> queue;
    asio::steady_timer deadline;
    bool closing = false, isReady = false;

    explicit Link(asio::ip::tcp::socket to) : socket(std::move(to)), deadline(socket.get_executor()) {
        socket.read_message_max(MaxMessage);
        SetLimit(GreetingTime);
    }

    // Takes what was never sent off the shared count, or it would weigh on the other links for
    // good.
    ~Link() override { *together -= unsent; }

    void SetLimit(std::chrono::seconds greeting) {
        // Beast applies the first limit to the closing handshake as well, which is why Begin sets
        // it anew. Silence in between has no limit, and no pings are sent.
        socket.set_option(websocket::stream_base::timeout{greeting, websocket::stream_base::none(), false});
    }
    void End(const std::string& why) {
        Cut();
        received = nullptr;
        // Emptied before the call, so that a read and a write that both fail report only once.
        if (const auto report = std::exchange(ended, nullptr)) report(why);
    }
    /// The WebSocket stands.
    void Begin() {
        isReady = true;
        SetLimit(ClosingTime);
        Read();
        if (!queue.empty()) Write();
        else if (closing) Finish();
    }
    void Read() {
        socket.async_read(buffer, [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->End(error.message());
            const auto data = self->buffer.cdata();
            // The bytes lie in the buffer, which is cleared next: the receiver has to copy what it
            // keeps.
            if (const auto report = self->received) report(self->socket.got_binary(), {static_cast<const char*>(data.data()), data.size()});
            self->buffer.clear();
            self->Read();
        });
    }
    void Send(std::string message, bool isBytes) override {
        if (closing) return;
        unsent += message.size() + Overhead;
        *together += message.size() + Overhead;
        queue.emplace_back(std::move(message), isBytes);
        // With more in the queue a write is under way, and its handler takes the next; Beast
        // allows one at a time.
        if (queue.size() == 1 && isReady) Write();
    }
    void Write() {
        socket.binary(queue.front().second);
        socket.async_write(asio::buffer(queue.front().first), [self = shared_from_this()](error_code error, size_t) {
            if (error) return self->End(error.message());
            const size_t sent = self->queue.front().first.size() + Overhead;
            self->unsent -= sent;
            *self->together -= sent;
            self->queue.pop_front();
            if (!self->queue.empty()) self->Write();
            else if (self->closing) self->Finish();
        });
    }
    void Finish() {
        socket.async_close(websocket::close_code::normal, [self = shared_from_this()](error_code) { self->Cut(); });
    }
    void Close() override {
        if (std::exchange(closing, true)) return;
        if (!isReady) return End("closed");
        if (queue.empty()) return Finish();
        // The last write's handler goes on to Finish; if the other side doesn't read, this cuts
        // the connection after 5 seconds.
        deadline.expires_after(ClosingTime);
        deadline.async_wait([self = shared_from_this()](error_code error) {
            if (!error) self->Cut();
        });
    }
    void Cut() override {
        deadline.cancel();
        socket.next_layer().Cut();
    }
};

struct Address {
    std::string host, port, path;
    bool isSafe = false;
};

bool ReadAddress(std::string_view url, Address& address) {
    const size_t colons = std::min(url.find("://"), url.size());
    std::string scheme(url.substr(0, colons));
    for (char& c : scheme) c |= 0x20;
    if (scheme != "http" && scheme != "https") return false;
    address.isSafe = scheme == "https";
    url.remove_prefix(colons + 3);
    const size_t slash = std::min(url.find('/'), url.size());
    address.path = slash < url.size() ? std::string(url.substr(slash)) : "/socket.io/";
    const std::string_view place = url.substr(0, slash);
    const size_t colon = place.rfind(':');
    // In "[::1]" the last colon stands before the bracket and starts no port; "[::1]:8080" gives
    // port 8080 and host "::1".
    const bool hasPort = colon != place.npos && place.find(']', colon) == place.npos;
    address.port = hasPort ? std::string(place.substr(colon + 1)) : address.isSafe ? "443" : "80";
    std::string_view host = place.substr(0, hasPort ? colon : place.size());
    if (host.starts_with('[') && host.ends_with(']')) host = host.substr(1, host.size() - 2);
    address.host = std::string(host);
    return !address.host.empty() && address.path.find_first_of(" \r\n") == address.path.npos;
}

}  // namespace

std::shared_ptr<SocketLink> SocketLink::Connect(asio::io_context& io, const std::string& url) {
    const auto link = std::make_shared<Link>(asio::ip::tcp::socket(io));
    Address address;
    if (!ReadAddress(url, address)) {
        // Posted, so that the caller can set `ended` on the link before it is called.
        asio::post(io, [link, url] { link->End("no address: " + url); });
        return link;
    }
    link->socket.next_layer().Connect(address.host, address.port, address.isSafe, [link, address](error_code error) {
        if (error) return link->End(error.message());
        link->socket.async_handshake(address.host + ":" + address.port,
                                     address.path + (address.path.find('?') == std::string::npos ? "?" : "&") + "EIO=3&transport=websocket",
                                     [link](error_code error) {
            if (error) link->End(error.message());
            else link->Begin();
        });
    });
    return link;
}

void SocketLink::Accept(asio::ip::tcp::socket socket, size_t mostBytes, Func<void(const std::shared_ptr<SocketLink>&)> opened) {
    error_code ignored;
    socket.set_option(asio::ip::tcp::no_delay(true), ignored);
    const auto link = std::make_shared<Link>(std::move(socket));
    link->socket.read_message_max(mostBytes);
    link->socket.async_accept([link, opened](error_code error) {
        if (error) return;
        // The first read completes only after this handler has returned, so `opened` still has
        // time to set `received`.
        link->Begin();
        opened(link);
    });
}

}  // namespace engine
