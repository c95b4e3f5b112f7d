/*
 * Compares the time of a frame with and without fog of war. It builds a world of twelve walls and
 * eight fighters, moves the fighters by hand and times each application frame by itself. The
 * sorted times give the median and the slow end, which an average would hide.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "battle/rules/actor/ActorManager.h"
#include "battle/rules/actor/ModelData.h"
#include "battle/rules/fog/FogOfWar.h"
#include "core/VantorHelper.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/render/Renderer.h"
#include "tests/battle/Fighter.h"

namespace game {
namespace {

/// A frame while eight walk about between walls, and the same without fog.
void FogOverWalkers(benchmark::State& state) {
    constexpr int Walkers = 8, Measured = 2000;
    // Declared before the application, which refers to it and so must be destroyed first.
    const auto renderer = MakeNullRenderer();
    Application app{*renderer};
    World& world = app.GetWorld();
    for (int i = 0; i < 12; ++i) {
        GameObject& wall = world.Create("Wall");
        wall.SetLayer(LayerWall);
        // Four columns and three rows, from (-7.5, -6) to (7.5, 6).
        wall.SetPosition({float(i % 4) * 5 - 7.5f, 0, float(i / 4) * 6 - 6});
        wall.Add<Collider>().Set({}, {0.5f, 4, 3}, 0);
    }
    std::vector<Fighter*> fighters;
    for (int i = 0; i < Walkers; ++i) {
        GameObject& object = world.Create("Fighter");
        object.SetLayer(LayerActor);
        Fighter& one = object.Add<Fighter>();
        // Four on each side.
        one.TeamFlag = i % 2 == 0 ? TeamFlagType::Red : TeamFlagType::Blue;
        one.ModelData().SetupColliders();
        ActorManager::Instance().Add(one);
        fighters.push_back(&one);
    }
    if (state.range(0) != 0) FogOfWar::Begin(TeamFlagType::Red);
    std::vector<double> times(Measured);
    for (auto _ : state)
        for (int frame = 0; frame < Measured; ++frame) {
            for (int i = 0; i < Walkers; ++i) {
                // Walker i circles the origin at radius i + 2, starting i radians along. At 0.01
                // radians a frame, 2000 frames make 20 radians, a little over three rounds.
                const float turn = float(frame) * 0.01f + float(i);
                fighters[size_t(i)]->Object().SetPosition({std::sin(turn) * float(i + 2), 0, std::cos(turn) * float(i + 2)});
            }
            // Starts after the walkers have been placed, so that isn't counted.
            const auto start = std::chrono::steady_clock::now();
            app.Frame(1 / 60.0f);
            times[size_t(frame)] = std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
        }
    std::ranges::sort(times);
    state.counters["median ms"] = times[Measured / 2];
    // Index 1980 of 2000: only 19 frames come behind it.
    state.counters["ms of the slowest hundredth"] = times[Measured * 99 / 100];
}
// One iteration holds all measured frames, so the benchmark's own time is for 2000 of them; the
// counters are for one.
BENCHMARK(FogOverWalkers)->ArgName("fog")->Arg(0)->Arg(1)->Iterations(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
