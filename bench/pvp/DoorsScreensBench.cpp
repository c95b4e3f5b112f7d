#include "bench/startup/Visits.h"

using namespace game;

namespace {

/// Of the game's own thread: others read sounds, and fill the picture where no graphics card does.
double OwnMilliseconds() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) * 1000 + double(time.tv_nsec) / 1e6;
}

/// Until opponents have stepped out.
void SeeThemCome(Visits& player, const char* door, size_t frames) {
    player.DrawOneOf(1);
    std::vector<double> times(frames);
    for (double& time : times) {
        const double before = OwnMilliseconds();
        player.Frame();
        time = OwnMilliseconds() - before;
    }
    std::ranges::sort(times);
    player.Tell(door, "ms usual", times[frames / 2]);
    player.Tell(door, "ms longest", times.back());
    player.DrawOneOf(8);
}

/// The House of Shut Doors from outside, the way into its ring until the first opponents have come, the wait between two doors, and who
/// comes out of the next one.
void LookAtDoors(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.See("House", ViewType::SurvivalPvpView);
        player.GoHome();
        player.DrawOneOf(1);  // the place is painted a little in every frame that is drawn
        player.Play("door 1 60 1 4 7 2 3");
        player.FramesUntil(
            [] { return ViewLoader::Instance().CurrentViewType() == ViewType::BattleView && !ViewLoader::Instance().IsLoading(); });
        SeeThemCome(player, "ring", 260);
        player.Play("tap \"Auto\"\nwait waitForNextCycleObj 200");
        constexpr int CountsUp = 140, Frames = 120;  // the score; it ends soon afterwards
        for (int i = 0; i < CountsUp; ++i) player.Frame();
        const uint64_t before = allocations;
        for (int i = 0; i < Frames; ++i) player.Frame();
        player.Tell("wait", "allocations", double(allocations - before) / Frames);
        SeeThemCome(player, "next door", 400);
    }
}
BENCHMARK(LookAtDoors)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
