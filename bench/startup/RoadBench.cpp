#include <benchmark/benchmark.h>

#include <chrono>
#include <cstdio>
#include <cstdlib>
#include <filesystem>
#include <memory>
#include <thread>

#include "battle/rules/actor/Character.h"
#include "bench/Allocations.h"
#include "client/Client.h"
#include "engine/app/Driver.h"
#include "engine/device/Window.h"
#include "sandbox/Sandbox.h"
#include "screens/camp/CampModelLocations.h"

using namespace game;

namespace {

namespace fs = std::filesystem;
using Clock = std::chrono::steady_clock;

double Since(Clock::time_point start) { return std::chrono::duration<double>(Clock::now() - start).count(); }

double MemoryInMb() {
    long pages = 0;
    if (std::FILE* file = std::fopen("/proc/self/statm", "r")) {
        if (std::fscanf(file, "%*d %ld", &pages) != 1) pages = 0;
        std::fclose(file);
    }
    return double(pages) * 4096 / 1e6;
}

/// A new player's first way into the camp, with pictures, on what `content make` has built.
class Road {
public:
    Road() {
        fs::remove_all(home);
        setenv("SDL_VIDEODRIVER", "offscreen", 0);
        servers = std::make_unique<Sandbox>(Sandbox::Options{.state = (home / "servers").string()});
        const auto start = Clock::now();
        client = std::make_unique<Client>(Window::Open({.visible = false}).Draw(),
                                          ClientOptions{.home = (home / "device").string(), .servers = servers->Ports()});
        Play("wait \"This one\"");
        toLogin = Since(start);
        Play(R"(
            tap "This one"
            wait "I agree to the terms"
            tap "I agree to the terms"
            tap "I agree to the privacy rules"
            wait "Step onto the road"
            tap "Step onto the road"
            wait "Play as a guest?" 120)");
        longestFrame = 0;
        const auto button = Clock::now();
        Play("tap \"Yes\"");
        for (int i = 0; Figures() < 5; ++i) {
            if (i > 10'000) throw std::runtime_error("the camp stays empty");
            FrameInTime();
        }
        toFifthFigure = Since(button);
        longestOnTheWay = longestFrame;
        for (int i = 0; i < 300; ++i) Frame();  // until notices and slides have come to rest
    }
    ~Road() { fs::remove_all(home); }

    void Frame() {
        const auto start = Clock::now();
        client->App().Frame(1 / 60.0f);
        longestFrame = std::max(longestFrame, Since(start));
    }

    double toLogin = 0, toFifthFigure = 0, longestOnTheWay = 0;

private:
    /// As on a screen: who waits for an answer has to wait for it.
    void FrameInTime() {
        Frame();
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    void Play(const char* script) {
        Driver hands(client->App());
        hands.Load(script);
        while (hands.Step()) FrameInTime();
        if (!hands.Error().empty()) throw std::runtime_error(hands.Error());
    }
    size_t Figures() const {
        const CampModelLocations* camp = CampModelLocations::Instance();
        return camp ? camp->ActorCount() : 0;
    }

    const fs::path home = fs::temp_directory_path() / "lantern-road-bench";
    std::unique_ptr<Sandbox> servers;
    std::unique_ptr<Client> client;
    double longestFrame = 0;
};

/// Each number once; what repeats is a frame in the camp, in which nothing happens but breathing.
void FirstWayToTheCamp(benchmark::State& state) {
    Road road;
    const uint64_t before = allocations;
    for (auto _ : state) road.Frame();
    state.counters["allocations a frame"] = double(allocations - before) / double(state.iterations());
    state.counters["s to the login"] = road.toLogin;
    state.counters["s from there to five figures"] = road.toFifthFigure;
    state.counters["ms of the longest frame"] = road.longestOnTheWay * 1000;
    state.counters["MB"] = MemoryInMb();
}
BENCHMARK(FirstWayToTheCamp)->Unit(benchmark::kMillisecond)->Iterations(1000);

}  // namespace
