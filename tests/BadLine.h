/*
 * Relays TCP connections between clients and a server on the loopback address, and lets a test
 * slow, freeze or break them. One thread does the work in Run: it opens ways and moves bytes
 * between their ends through Pass. It needs no lock for `ways`, since nobody else touches them
 * until it has ended. The test steers it through atomic switches, which Run looks at in each
 * round.
 */
#pragma once

#include <arpa/inet.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <atomic>
#include <chrono>
#include <cstdint>
#include <stdexcept>
#include <string>
#include <thread>
#include <vector>

namespace engine {

/// A way to a server on this machine, on which the weather can be bad. It passes on what both sides say, as long as it may.
class BadLine {
public:
    explicit BadLine(int server) : server(server), listener(socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0)) {
        // Port 0 lets the system choose a free one; getsockname then tells which.
        sockaddr_in place = PlaceOf(0);
        socklen_t size = sizeof place;
        if (bind(listener, reinterpret_cast<sockaddr*>(&place), size) != 0 || listen(listener, 16) != 0 ||
            getsockname(listener, reinterpret_cast<sockaddr*>(&place), &size) != 0)
            throw std::runtime_error("no port is free");
        port = ntohs(place.sin_port);
        thread = std::thread([this] { Run(); });
    }
    ~BadLine() {
        isEnding = true;
        // The thread must end first, because CutAll changes the `ways` that Run works on.
        thread.join();
        CutAll();
        close(listener);
    }
    int Port() const { return port; }

    /// Nothing gets through, and both sides believe that the line stands.
    std::atomic<bool> isFrozen{false};
    /// Nobody gets a new line.
    std::atomic<bool> isDown{false};
    /// Bytes that the server may still send. All who wait for them get equal shares.
    std::atomic<int64_t> mayCome{INT64_MAX};
    // This only asks for the cut: Run does it at the start of its next round, even while the line
    // is frozen.
    void Cut() { isCut = true; }

private:
    struct Way {
        std::array<int, 2> ends;
        std::array<std::string, 2> waiting = {};  // for each end
    };
    static sockaddr_in PlaceOf(int port) {
        sockaddr_in place{};
        place.sin_family = AF_INET;
        place.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        place.sin_port = htons(uint16_t(port));
        return place;
    }
    void Run() {
        while (!isEnding) {
            if (isCut.exchange(false)) CutAll();
            if (isFrozen || mayCome <= 0) {
                std::this_thread::sleep_for(isFrozen ? std::chrono::milliseconds(5) : std::chrono::microseconds(100));
                continue;
            }
            // The listener has entry 0, way i has 2i + 1 and 2i + 2. An end is asked for input
            // only while nothing waits for the other, so a slow receiver holds back its sender.
            // POLLOUT with nothing to send would end nearly every poll at once.
            std::vector<pollfd> ready{{listener, POLLIN, 0}};
            for (const Way& way : ways)
                for (const size_t end : {0u, 1u})
                    ready.push_back(
                        {way.ends[end], short((way.waiting[1 - end].empty() ? POLLIN : 0) | (way.waiting[end].empty() ? 0 : POLLOUT)), 0});
            poll(ready.data(), ready.size(), 5);
            // From the back, since Cut(i) moves later ways down, away from their entries in
            // `ready`. Open follows because its new way has no entry yet.
            for (size_t i = ways.size(); i-- > 0;)
                if (!Pass(ways[i], ready[2 * i + 1].revents, 0) || !Pass(ways[i], ready[2 * i + 2].revents, 1)) Cut(i);
            if (ready[0].revents) Open();
        }
    }
    void Open() {
        const int near = accept4(listener, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
        const int far = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
        const sockaddr_in place = PlaceOf(server);
        // While the line is down, a client is accepted and closed at once.
        if (near < 0 || isDown || connect(far, reinterpret_cast<const sockaddr*>(&place), sizeof place) != 0) {
            close(near);
            close(far);
            return;
        }
        ways.push_back({{near, far}});
    }
    /// False: the line has ended.
    bool Pass(Way& way, short can, size_t from) {
        if (can & (POLLERR | POLLNVAL)) return false;
        if (can & (POLLIN | POLLHUP)) {
            char bytes[16384];
            const ssize_t count = recv(way.ends[from], bytes, sizeof bytes, MSG_DONTWAIT);
            if (count == 0 || (count < 0 && errno != EAGAIN)) return false;
            if (count > 0) way.waiting[1 - from].append(bytes, size_t(count));
        }
        for (const size_t end : {0u, 1u}) {
            std::string& waiting = way.waiting[end];
            if (waiting.empty()) continue;
            constexpr int64_t Share = 250;
            // Only bytes for the client are counted, and only once mayCome has been set below half
            // its maximum.
            const bool isSlow = end == 0 && mayCome < INT64_MAX / 2;
            // With 600 left, three full sends take 250, 250 and 100. At 0 nothing is sent and the
            // bytes stay in `waiting`.
            const size_t most = isSlow ? size_t(std::clamp<int64_t>(mayCome, 0, Share)) : waiting.size();
            // A full buffer must not block the one thread that serves all ways, nor a closed peer
            // end the process with SIGPIPE.
            const ssize_t count = send(way.ends[end], waiting.data(), std::min(most, waiting.size()), MSG_DONTWAIT | MSG_NOSIGNAL);
            if (count < 0 && errno != EAGAIN) return false;
            if (count > 0) waiting.erase(0, size_t(count));
            if (count > 0 && isSlow) mayCome -= count;
        }
        return true;
    }
    void Cut(size_t i) {
        for (const int end : ways[i].ends) close(end);
        ways.erase(ways.begin() + ptrdiff_t(i));
    }
    /// Nobody takes what he has for all there was.
    void CutAll() {
        // Lingering for 0 seconds makes close reset the connection, so the reader gets an error
        // and not an orderly end.
        const linger atOnce{1, 0};
        for (const Way& way : ways)
            for (const int end : way.ends) setsockopt(end, SOL_SOCKET, SO_LINGER, &atOnce, sizeof atOnce);
        while (!ways.empty()) Cut(ways.size() - 1);
    }

    const int server, listener;
    int port = 0;
    std::vector<Way> ways;
    std::atomic<bool> isEnding{false}, isCut{false};
    std::thread thread;
};

}  // namespace engine
