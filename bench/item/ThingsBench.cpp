#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "bench/startup/Road.h"

using namespace game;

namespace {

/// Somebody with so many pieces of gear: how long each step of his lets him wait, and what a frame costs while he only looks.
void LookThroughAFullBag(benchmark::State& state) {
    Road road(int(state.range(0)));
    const auto idle = [&road, &state](const char* where) {
        constexpr int Frames = 300;
        const uint64_t before = allocations;
        for (int i = 0; i < Frames; ++i) road.Frame();
        state.counters[std::string("allocations a frame: ") + where] = double(allocations - before) / Frames;
    };
    for (auto _ : state) {
        road.Play("tap \"More\"\nsleep 1\ntap \"Heroes\"\nsleep 1");
        const struct {
            const char *what, *script;
        } steps[] = {
            {"bag", "tap \"Bag\"\nsleep 4"},
            {"all weapons", "tap \"Weapons\"\nsleep 4"},
            {"a thing", "tap 828 270\nsleep 1"},
            {"forge", "tap Forge\nsleep 1\ntap \"Strengthen\"\nsleep 4"},
            {"one material", "tap \"Gear\"\nsleep 2\ntap 916 200\nsleep 1"},
        };
        for (const auto& step : steps) {
            state.counters[std::string("ms: ") + step.what] = road.Play(step.script) * 1000;
            idle(step.what);
        }
    }
}
BENCHMARK(LookThroughAFullBag)->Unit(benchmark::kMillisecond)->Iterations(1)->Arg(100)->Arg(3000);

}  // namespace
