#include "bench/startup/Visits.h"

using namespace game;

namespace {

/// Of the game's own thread: sounds are read by others, and a picture drawn in software would be most of it.
double OwnMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}

/// The House of Shut Doors from outside, the way into its ring until the first opponents have come, and the wait between two doors.
void LookAtDoors(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.See("House", ViewType::SurvivalPvpView);
        player.GoHome();
        player.Play("door 1 60 1 4 7 2 3");
        player.FramesUntil([] { return ViewLoader::Instance().CurrentViewType() == ViewType::BattleView && !ViewLoader::Instance().IsLoading(); });
        player.DrawOneOf(1'000'000);
        double longest = 0;
        for (int i = 0; i < 600; ++i) {  // the first opponents step out meanwhile
            const double before = OwnMilliseconds();
            player.Frame();
            longest = std::max(longest, OwnMilliseconds() - before);
        }
        player.Tell("ring", "ms longest, undrawn", longest);
        player.DrawOneOf(8);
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
