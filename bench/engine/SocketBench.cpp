/*
 * Compares acknowledged events over the project's socket protocol with the same load on a bare
 * pair of sockets. Both send 36 messages of 60 bytes, wait for 36 answers and count messages as
 * items, so the difference for one item is the price of the protocol and its transport.
 */
#include <benchmark/benchmark.h>

#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <thread>

#include "bench/Allocations.h"
#include "engine/net/SocketIo.h"

namespace engine {

constexpr int AtOnce = 36;  // ten players' commands of a tenth of a second

/// Small events that are acknowledged, as live battles send 3,600 a second. Processor time is that of both ends.
static void SocketEvents(benchmark::State& state) {
    // The answer carries the packet's own id. The loop below counts these acknowledgements and
    // wouldn't end without them.
    SocketServer server(0, {.opened = {}, .closed = {}, .event = [](const auto& peer, const SocketPacket& packet) {
        peer->Acknowledge(packet.id, {SocketArg::Int(0)});
    }});
    // Atomic, because the callbacks that set them may run on another thread than the one that
    // waits.
    std::atomic<int> opened{0}, answered{0};
    const auto peer = ConnectSocket("http://127.0.0.1:" + std::to_string(server.Port()) + "/socket.io/",
                                    {.opened = [&] { opened = 1; }, .closed = {}, .failed = {}, .event = {}});
    while (!opened) std::this_thread::yield();
    const uint64_t before = allocations;
    for (auto _ : state) {
        // Can be reset without a race: the round before ended when its 36 answers were in.
        answered = 0;
        for (int i = 0; i < AtOnce; ++i)
            peer->Emit("1000", {SocketArg::Bytes(std::string(60, 'x'))}, [&](const SocketPacket&) { ++answered; });
        while (answered < AtOnce) std::this_thread::sleep_for(std::chrono::microseconds(20));
    }
    state.SetItemsProcessed(state.iterations() * AtOnce);
    state.counters["allocations"] = double(allocations - before) / double(state.iterations() * AtOnce);
    peer->Close();
}
BENCHMARK(SocketEvents)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMicrosecond);

/// The same bytes there and back without any protocol.
static void PlainSocket(benchmark::State& state) {
    int ends[2];
    // SOCK_SEQPACKET keeps the borders of messages, so one read gives exactly one write of 60
    // bytes, and the counts on both sides agree.
    if (socketpair(AF_UNIX, SOCK_SEQPACKET, 0, ends) != 0) return state.SkipWithError("no sockets");
    std::thread echo([end = ends[1]] {
        char data[64];
        for (ssize_t n; (n = read(end, data, sizeof data)) > 0;)
            if (write(end, data, size_t(n)) != n) break;
    });
    char data[60] = {};
    for (auto _ : state) {
        // All 36 are written before one is read back, so the sockets' buffers must hold a round,
        // 2,160 bytes each way. With a far larger AtOnce both ends could block in write.
        for (int i = 0; i < AtOnce; ++i)
            if (write(ends[0], data, sizeof data) < 0) state.SkipWithError("can't write");
        for (int i = 0; i < AtOnce; ++i)
            if (read(ends[0], data, sizeof data) <= 0) state.SkipWithError("can't read");
    }
    state.SetItemsProcessed(state.iterations() * AtOnce);
    // Ends the echo's read, which lets the thread finish. The ends are closed after the join, when
    // nobody reads from them.
    shutdown(ends[0], SHUT_RDWR);
    echo.join();
    close(ends[0]);
    close(ends[1]);
}
BENCHMARK(PlainSocket)->MeasureProcessCPUTime()->UseRealTime()->Unit(benchmark::kMicrosecond);

}  // namespace engine
