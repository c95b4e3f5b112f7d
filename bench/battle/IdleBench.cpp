/*
 * Measures single steps of a battle in which 100 fighters have no enemy, and reports the median,
 * the worst step and the allocations per step. Each round builds a new field, lets it settle and
 * then times every step by itself, since an average would hide a rare slow one.
 */
#include <benchmark/benchmark.h>

#include <algorithm>
#include <chrono>

#include "battle/rules/actor/Character.h"
#include "bench/Allocations.h"
#include "tests/battle/PlainBattle.h"

using namespace game;

namespace {

/// 100 fighters of one side, 3 m apart, in a battle that goes on with nobody to fight. The argument: whether they think as monsters do, or
/// only stand.
void TickIdleActors(benchmark::State& state) {
    constexpr int Row = 10, WarmUp = 200, Measured = 1000;
    const PlainContent content;
    double median = 0, worst = 0, made = 0;
    for (auto _ : state) {
        PlainField field(1);
        for (int i = 0; i < Row * Row; ++i) {
            // Ten to a row and centred: both coordinates run from -13.5 to 13.5.
            const Vec3 place{float(i % Row) * 3 - 13.5f, 0, float(i / Row) * 3 - 13.5f};
            field.Add(10001, TeamFlagType::Blue, place).AISystem().ChangeBehaviorTree(state.range(0) ? "Npc_Common" : "Test_Idle");
        }
        field.Begin();
        for (int i = 0; i < WarmUp; ++i) field.Step();
        std::vector<double> times(Measured);
        const uint64_t before = allocations;
        for (double& time : times) {
            const auto start = std::chrono::steady_clock::now();
            field.Step();
            time = std::chrono::duration<double, std::micro>(std::chrono::steady_clock::now() - start).count();
        }
        // The vector of times is allocated before the count begins, so only the steps add to it.
        made = double(allocations - before) / Measured;
        std::ranges::sort(times);
        // Sorting puts the median at index 500 and the worst last. Each round overwrites these, so
        // the counters show the last round.
        median = times[Measured / 2];
        worst = times.back();
    }
    state.counters["median us"] = median;
    state.counters["worst us"] = worst;
    state.counters["allocations a step"] = made;
}
BENCHMARK(TickIdleActors)->ArgName("thinking")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
