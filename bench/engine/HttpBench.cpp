/*
 * Measures small posts over loopback, with the project's HTTP client and server in one process.
 * Each round starts a batch of transfers, waits until the last is done and looks at one body for
 * its length.
 */
#include <benchmark/benchmark.h>

#include <thread>

#include "engine/net/Http.h"
#include "engine/net/HttpServer.h"

namespace engine {

/// Small requests, answered with `range` bytes, so many at a time. What a second over loopback carries.
static void RequestsOverLoopback(benchmark::State& state) {
    const std::string body(size_t(state.range(0)), 'x');
    // Port 0 leaves the choice to the system; the requests ask the server for the port it got.
    HttpServer server(0, [&](const HttpCall&) { return HttpAnswer{200, body}; });
    std::vector<std::shared_ptr<HttpTransfer>> running(size_t(state.range(1)));
    const auto send = [&] {
        HttpRequest request;
        request.method = HttpRequest::Method::Post;
        request.url = "http://127.0.0.1:" + std::to_string(server.Port()) + "/";
        request.body = "{}";
        return SendHttp(std::move(request));
    };
    for (auto _ : state) {
        for (auto& transfer : running) transfer = send();
        for (const auto& transfer : running)
            while (!transfer->IsDone()) std::this_thread::yield();
        if (running.back()->Body().size() != body.size()) state.SkipWithError("a body is missing");
    }
    // A round is a whole batch: 16 at once with 51,200 bytes each count as 16 items and 819,200
    // bytes.
    state.SetItemsProcessed(state.iterations() * state.range(1));
    state.SetBytesProcessed(state.iterations() * state.range(0) * state.range(1));
}
BENCHMARK(RequestsOverLoopback)->ArgNames({"bytes", "at once"})->ArgsProduct({{1 << 10, 50 << 10}, {1, 16}})->UseRealTime();

}  // namespace engine
