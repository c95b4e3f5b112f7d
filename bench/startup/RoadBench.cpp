#include <benchmark/benchmark.h>

#include "bench/Allocations.h"
#include "bench/startup/Road.h"

using namespace game;

namespace {

/// Each number once; what repeats is a frame in the camp, in which nothing happens but breathing.
void FirstWayToTheCamp(benchmark::State& state) {
    Road road;
    const uint64_t before = allocations;
    for (auto _ : state) road.Frame();
    state.counters["allocations a frame"] = double(allocations - before) / double(state.iterations());
    state.counters["s to the login"] = road.toLogin;
    state.counters["s from there onto the road"] = road.toRoad;
    state.counters["ms of the longest frame"] = road.longestOnTheWay * 1000;
    state.counters["MB"] = MemoryInMb();
}
BENCHMARK(FirstWayToTheCamp)->Unit(benchmark::kMillisecond)->Iterations(100);

}  // namespace
