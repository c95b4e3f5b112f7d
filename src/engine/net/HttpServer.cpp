/*
 * Serves HTTP/1.1 on the loopback address with blocking sockets and one thread for each
 * connection. The accepting thread hands a new socket to Begin, which sets its time limits and
 * starts its thread; there Hear reads a call, runs the handler and writes the answer, over and
 * over until one of these steps ends the connection. The list of open sockets and the count of
 * threads are shared under one lock, and the destructor needs both to wake the connections and to
 * wait for the last of them.
 */
#include "engine/net/HttpServer.h"

#include <arpa/inet.h>
#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <charconv>
#include <chrono>
#include <condition_variable>
#include <cstring>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "engine/base/Guard.h"
#include "engine/base/LetterCase.h"
#include "engine/net/Handles.h"

namespace engine {
namespace {

constexpr size_t MaxHead = 64 << 10;
constexpr int FirstCallMs = 10'000;  // by then a new connection has asked for something, or makes way for others

/// One connection, which may carry many calls.
struct Connection {
    using Clock = std::chrono::steady_clock;

    int socket;
    Clock::time_point firstCallBy;
    std::string buffer = {};
    bool hasCalled = false;

    bool Fill() {
        // The deadline is a fixed moment, so a client that sends its head byte by byte gains no
        // time. Once a head is complete, only the socket's receive timeout counts.
        if (!hasCalled) {
            pollfd waiting{socket, POLLIN, 0};
            const auto left = std::chrono::duration_cast<std::chrono::milliseconds>(firstCallBy - Clock::now()).count();
            if (left <= 0 || poll(&waiting, 1, int(left)) <= 0) return false;
        }
        char chunk[16384];
        const ssize_t n = recv(socket, chunk, sizeof chunk, 0);
        if (n <= 0) return false;
        buffer.append(chunk, size_t(n));
        return true;
    }

    /// False at the end of the connection and for whatever is no call.
    bool Read(HttpCall& call, size_t maxBody) {
        size_t end;
        while ((end = buffer.find("\r\n\r\n")) == buffer.npos)
            if (buffer.size() > MaxHead || !Fill()) return false;
        hasCalled = true;
        // These views point into the buffer, which Fill may move: what is needed later is copied
        // into the call before the body is read.
        const std::string_view head(buffer.data(), end);
        size_t line = head.find("\r\n");
        const std::string_view first = head.substr(0, line);
        const size_t a = first.find(' '), b = first.find(' ', a + 1);
        if (a == first.npos || b == first.npos) return false;
        call = {std::string(first.substr(0, a)), std::string(first.substr(a + 1, b - a - 1)), {}, {}};
        // `line` stands on the line break before a header. The last header has none after it, so
        // `next` becomes npos and ends the loop.
        while (line != head.npos) {
            const size_t next = head.find("\r\n", line + 2);
            const std::string_view text = head.substr(line + 2, next == head.npos ? next : next - line - 2);
            if (const size_t colon = text.find(':'); colon != text.npos) {
                std::string_view value = text.substr(colon + 1);
                while (value.starts_with(' ')) value.remove_prefix(1);
                call.headers.emplace_back(text.substr(0, colon), value);
            }
            line = next;
        }
        const std::string_view lengthText = call.Header("Content-Length");
        size_t length = 0;
        std::from_chars(lengthText.data(), lengthText.data() + lengthText.size(), length);
        // Bodies in pieces aren't decoded, and without a length the next call couldn't be found in
        // the stream.
        if (!call.Header("Transfer-Encoding").empty()) return false;
        if (length > maxBody) {
            using Clock = std::chrono::steady_clock;
            static std::atomic<Clock::rep> told = 0;  // whoever fills the log with them is told of once a minute
            const Clock::rep now = Clock::now().time_since_epoch().count(), last = told.load();
            if (last == 0 || now > last + Clock::duration(std::chrono::minutes(1)).count()) {
                told = now;
                LogWarning("a call of " + std::to_string(length) + " bytes is refused");
            }
            return false;
        }
        while (buffer.size() < end + 4 + length)
            if (!Fill()) return false;
        call.body = buffer.substr(end + 4, length);
        // With the head's end at 40 and a body of 10 bytes, 54 go; whatever follows belongs to the
        // next call.
        buffer.erase(0, end + 4 + length);
        return true;
    }

    // send may take only a part, so the rest is offered again. MSG_NOSIGNAL turns a connection
    // closed by the client into an error instead of a signal that would end the process.
    bool Write(std::string_view data) {
        while (!data.empty()) {
            const ssize_t n = send(socket, data.data(), data.size(), MSG_NOSIGNAL);
            if (n <= 0) return false;
            data.remove_prefix(size_t(n));
        }
        return true;
    }
};

// The chunked coding, with lengths in hexadecimal: 2,500 bytes become pieces of 3e8, 3e8 and 1f4,
// then the empty piece of length 0 that marks the end. An empty body gives just that last one.
std::string InPieces(std::string_view body) {
    std::string out;
    char length[16];
    while (true) {
        const std::string_view piece = body.substr(0, 1000);
        out.append(length, std::to_chars(length, length + sizeof length, piece.size(), 16).ptr).append("\r\n");
        out.append(piece).append("\r\n");
        if (piece.empty()) return out;
        body.remove_prefix(piece.size());
    }
}

}  // namespace

std::string_view HttpCall::Header(std::string_view name) const {
    for (const auto& [key, value] : headers)
        if (SameIgnoringCase(key, name)) return value;
    return {};
}

struct HttpServer::Impl {
    Func<HttpAnswer(const HttpCall&)> handler;
    Limits limits;
    int listener = -1, port = 0;
    std::atomic<bool> stopping{false};
    std::thread accepting;
    std::mutex handling;  // where it is one call at a time
    std::mutex lock;
    std::condition_variable gone;
    std::vector<int> open;  // under the lock, like `threads`
    int threads = 0;
    const size_t most = MostConnections();

    void Listen(int wanted) {
        listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        const int on = 1;
        setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(uint16_t(wanted));
        socklen_t size = sizeof address;
        if (listener < 0 || bind(listener, reinterpret_cast<sockaddr*>(&address), size) != 0 || listen(listener, SOMAXCONN) != 0 ||
            getsockname(listener, reinterpret_cast<sockaddr*>(&address), &size) != 0) {
            const std::string why = std::strerror(errno);
            if (listener >= 0) close(listener);
            throw std::runtime_error("can't listen on port " + std::to_string(wanted) + ": " + why);
        }
        // For port 0 getsockname has filled in the one the system chose.
        port = ntohs(address.sin_port);
    }

    size_t CountConnections() {
        const std::lock_guard guard(lock);
        return size_t(threads);
    }
    void Accept() {
        while (!stopping) {
            if (CountConnections() >= most) {
                std::this_thread::sleep_for(std::chrono::milliseconds(50));
                continue;
            }
            pollfd waiting{listener, POLLIN, 0};
            if (poll(&waiting, 1, -1) <= 0 || stopping) continue;
            const int socket = accept4(listener, nullptr, nullptr, SOCK_CLOEXEC);
            // A connection that can't be accepted stays in the queue and makes poll return at
            // once; the pause keeps the loop from spinning.
            if (socket < 0 || !Begin(socket)) std::this_thread::sleep_for(std::chrono::milliseconds(50));  // others end meanwhile
        }
    }

    /// False when the machine has no thread left for it.
    bool Begin(int socket) {
        const int on = 1;
        setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
        // 1,500 ms become 1 second and 500,000 microseconds.
        const timeval limit{limits.patienceMs / 1000, limits.patienceMs % 1000 * 1000};
        setsockopt(socket, SOL_SOCKET, SO_RCVTIMEO, &limit, sizeof limit);
        setsockopt(socket, SOL_SOCKET, SO_SNDTIMEO, &limit, sizeof limit);
        // Held until the thread is counted: Serve needs the same lock to leave, so it can't take
        // itself off the count first.
        const std::lock_guard guard(lock);
        try {
            open.push_back(socket);
            std::thread([this, socket] { Serve(socket); }).detach();
        } catch (const std::exception&) {
            std::erase(open, socket);
            close(socket);
            return false;
        }
        ++threads;
        return true;
    }

    void Serve(int socket) {
        Guarded("a connection to the server", [&] { Hear(socket); });
        // Removed and closed under one lock, or the destructor could shut down a descriptor that
        // already belongs to something else. The notice is given under it too, so `gone` can't be
        // destroyed meanwhile.
        const std::lock_guard guard(lock);
        std::erase(open, socket);
        close(socket);
        --threads;
        gone.notify_all();
    }
    void Hear(int socket) {
        Connection connection{socket, Connection::Clock::now() + std::chrono::milliseconds(std::min(limits.patienceMs, FirstCallMs))};
        HttpCall call;
        while (!stopping && connection.Read(call, limits.body)) {
            HttpAnswer answer{500, "", "text/plain"};
            {
                // Released before the answer is written, so that a slow reader doesn't hold up the
                // other calls.
                std::unique_lock guard(handling, std::defer_lock);
                if (limits.isOneByOne) guard.lock();
                if (stopping) break;
                Guarded("a call to the server", [&] { answer = handler(call); });
            }
            if (!Answer(connection, call, answer)) break;
        }
    }

    /// False: the connection is over.
    bool Answer(Connection& connection, const HttpCall& call, const HttpAnswer& answer) {
        if (answer.fault == HttpFault::LoseAnswer) return false;
        std::string head = "HTTP/1.1 " + std::to_string(answer.status) + (answer.status < 400 ? " OK" : " Error") + "\r\n";
        if (!answer.type.empty()) head += "Content-Type: " + answer.type + "\r\n";
        for (const auto& [name, value] : answer.headers) head += name + ": " + value + "\r\n";
        // WrongLength adds 1 as a bool: a body of 10 bytes is announced as 11.
        if (answer.fault == HttpFault::NoLength) head += "Connection: close\r\n";
        else if (answer.fault == HttpFault::Chunked) head += "Transfer-Encoding: chunked\r\n";
        else head += "Content-Length: " + std::to_string(answer.body.size() + (answer.fault == HttpFault::WrongLength)) + "\r\n";
        head += "\r\n";
        if (call.method == "HEAD") return connection.Write(head);
        if (answer.fault == HttpFault::Chunked) return connection.Write(head + InPieces(answer.body));
        const bool half = answer.fault == HttpFault::StallBody || answer.fault == HttpFault::CloseInBody;
        head.append(answer.body, 0, half ? answer.body.size() / 2 : answer.body.npos);
        if (!connection.Write(head)) return false;
        if (answer.fault == HttpFault::StallBody)
            while (connection.Fill()) {
            }  // until the client, or our own end, closes it
        // The other faults need the end of the connection: it marks the end of the body or leaves
        // it incomplete.
        return answer.fault == HttpFault::None;
    }
};

HttpServer::HttpServer(int port, Func<HttpAnswer(const HttpCall&)> handler, Limits limits) : impl(std::make_unique<Impl>()) {
    // All of this is in place before the thread that reads it starts. Listen may throw, and then
    // there is no thread to join.
    impl->handler = std::move(handler);
    impl->limits = limits;
    impl->Listen(port);
    impl->accepting = std::thread([this] { impl->Accept(); });
}

HttpServer::~HttpServer() {
    impl->stopping = true;
    // Wakes the poll without freeing the descriptor, which the thread may still use. After the
    // join no connection is added, so the list only shrinks.
    shutdown(impl->listener, SHUT_RDWR);
    impl->accepting.join();
    std::unique_lock guard(impl->lock);
    for (const int socket : impl->open) shutdown(socket, SHUT_RD);  // an answer on its way still arrives
    const auto areGone = [this] { return impl->threads == 0; };
    if (!impl->gone.wait_for(guard, std::chrono::seconds(2), areGone)) {  // unless nobody takes it
        for (const int socket : impl->open) shutdown(socket, SHUT_RDWR);
        // No limit here: a handler still running is waited for, as its thread uses this object.
        impl->gone.wait(guard, areGone);
    }
    close(impl->listener);
}

int HttpServer::Port() const { return impl->port; }

}  // namespace engine
