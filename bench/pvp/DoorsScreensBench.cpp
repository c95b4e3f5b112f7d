#include "bench/startup/Visits.h"

using namespace game;

namespace {

/// The House of Shut Doors from outside, the way into its ring until the first opponents have come, and the wait between two doors.
void LookAtDoors(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.See("House", ViewType::SurvivalPvpView);
        player.GoHome();
        player.See("ring", [&] { player.Play("door 1 60 1 4 7 2 3"); }, "wait UIBattleSurvivalPvp 60\nsleep 4");
        player.Play("tap \"Auto\"\nwait waitForNextCycleObj 200");
        constexpr int CountsUp = 140, Frames = 120;  // the score; it ends soon afterwards
        for (int i = 0; i < CountsUp; ++i) player.Frame();
        const uint64_t before = allocations;
        for (int i = 0; i < Frames; ++i) player.Frame();
        player.Tell("wait", "allocations", double(allocations - before) / Frames);
    }
}
BENCHMARK(LookAtDoors)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
