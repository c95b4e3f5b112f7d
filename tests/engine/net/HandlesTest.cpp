/*
 * Runs two servers in one process under a lowered limit of handles and crowds the first with
 * silent connections. The second must then still answer each new guest, which it can't if the
 * first has used up the handles they share.
 */
#include "engine/net/Handles.h"

#include <gtest/gtest.h>
#include <netinet/in.h>
#include <sys/resource.h>
#include <sys/socket.h>
#include <unistd.h>

#include <filesystem>
#include <string_view>
#include <thread>
#include <vector>

#include "engine/net/HttpServer.h"
#include "engine/net/SocketIo.h"

namespace engine {
namespace {

int Connect(int port) {
    const int line = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
    const sockaddr_in address{
        .sin_family = AF_INET, .sin_port = htons(uint16_t(port)), .sin_addr = {htonl(INADDR_LOOPBACK)}, .sin_zero = {}};
    if (line >= 0 && connect(line, reinterpret_cast<const sockaddr*>(&address), sizeof address) == 0) return line;
    // A failed socket gives -1, which close merely rejects, so both failures can end here.
    close(line);
    return -1;
}

// The directory being read is itself an open handle and is counted too.
size_t CountHandles() { return size_t(std::distance(std::filesystem::directory_iterator("/proc/self/fd"), {})); }

/// Both ends of all lines are this process's: of 1,600 handles the silent ones have 1,250, and their server may take 200 more.
TEST(Handles, WhoeverCrowdsOneServerKeepsNobodyFromTheOthers) {
    constexpr size_t Silent = 1250;
    rlimit former{};
    getrlimit(RLIMIT_NOFILE, &former);
    // Only the soft limit is lowered. The hard one stays, so the former value can be set again
    // without special rights.
    const rlimit few{1600, former.rlim_max};
    if (setrlimit(RLIMIT_NOFILE, &few) != 0) GTEST_SKIP() << "the system allows fewer";
    {
        const SocketServer live(0, {}, 1000);
        const HttpServer game(0, [](const HttpCall&) { return HttpAnswer{200, "here"}; });
        std::vector<int> lines;
        // A connection is made as soon as the system has queued it, before the server takes it.
        // Hence the wait that follows, until the server holds its full share.
        for (size_t i = 0; i < Silent; ++i) lines.push_back(Connect(live.Port()));
        while (CountHandles() < Silent + MostConnections()) std::this_thread::yield();
        for (int guest = 0; guest < 50; ++guest) {
            const int line = lines.emplace_back(Connect(game.Port()));
            constexpr char Asked[] = "GET / HTTP/1.1\r\n\r\n";
            const timeval patience{10, 0};
            // A guest who gets no answer fails after 10 s instead of hanging.
            setsockopt(line, SOL_SOCKET, SO_RCVTIMEO, &patience, sizeof patience);
            char answer[12] = {};
            ASSERT_EQ(send(line, Asked, sizeof Asked - 1, MSG_NOSIGNAL), ssize_t(sizeof Asked - 1)) << "guest " << guest;
            ASSERT_EQ(recv(line, answer, sizeof answer, MSG_WAITALL), ssize_t(sizeof answer)) << "guest " << guest;
            ASSERT_EQ(std::string_view(answer, sizeof answer), "HTTP/1.1 200");
        }
        for (const int line : lines) close(line);
    }
    setrlimit(RLIMIT_NOFILE, &former);
}

}  // namespace
}  // namespace engine
