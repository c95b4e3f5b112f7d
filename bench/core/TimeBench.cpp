/*
 * Measures small pieces of timekeeping and scheduling: posting work to the main thread, finding a
 * plan's last time range, reading the clock, drawing random numbers, and stepping a world full of
 * timed events. Setup stays outside the loops; the starting of the four posting threads does not.
 */
#include <benchmark/benchmark.h>

#include <thread>

#include "bench/Allocations.h"
#include "core/MainThreadWorker.h"
#include "core/MersenneTwister.h"
#include "core/TimeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/TimeEventSystem.h"
#include "engine/object/World.h"

using namespace game;

namespace {

void WorkFromFourThreads(benchmark::State& state) {  // 10,000 actions posted and run
    MainThreadWorker worker;
    int64_t ran = 0;
    for (auto _ : state) {
        std::thread posters[4];
        for (std::thread& poster : posters)
            poster = std::thread([&] {
                for (int i = 0; i < 2500; ++i) worker.Queue([&ran] { ++ran; });
            });
        // All posters are joined before the queue is run, so 4 * 2500 actions are waiting and none
        // is left for the next iteration. They run on this thread, so ran can be a plain integer.
        for (std::thread& poster : posters) poster.join();
        worker.RunPending();
    }
    state.SetItemsProcessed(ran);
}
BENCHMARK(WorkFromFourThreads)->UseRealTime()->Unit(benchmark::kMicrosecond);

void LastRange(benchmark::State& state, PlanRepeatType repeat) {
    PlanSchema plan;
    plan.repeatType = int32_t(repeat);
    plan.startDate = -1;
    // Ranges cover the first half of each step: 0 to 300000, 600000 to 900000, up to 1800000 to
    // 2100000.
    for (int i = 0; i < 4; ++i) PlanSchemaUtil::AddTimeRange(plan, i * 600000, i * 600000 + 300000);
    int64_t tick = 1704067200000;
    const uint64_t before = allocations;
    // The tick moves on with each call, so the answers come from different places inside and
    // between the ranges.
    for (auto _ : state) benchmark::DoNotOptimize(PlanSchemaUtil::GetLastTimeRangeOfPlan(&plan, tick += 61003));
    // This is the sum over the whole run, not an average per call.
    state.counters["allocations"] = double(allocations - before);
}
BENCHMARK_CAPTURE(LastRange, hourly, PlanRepeatType::Hourly);
BENCHMARK_CAPTURE(LastRange, daily, PlanRepeatType::Daily);
BENCHMARK_CAPTURE(LastRange, weekly, PlanRepeatType::Weekly);
BENCHMARK_CAPTURE(LastRange, monthly, PlanRepeatType::Monthly);

void ServerTime(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Now());
}
BENCHMARK(ServerTime);

void DrawFromRange(benchmark::State& state) {
    MersenneTwister random(1);
    for (auto _ : state) benchmark::DoNotOptimize(random.Next(0, 999));
}
BENCHMARK(DrawFromRange);

/// A frame in which all 200 systems, with five events each, are due for a pass; and one in which none is.
void TimedEvents(benchmark::State& state, float frameSeconds) {
    World world;
    const auto plan = PlanSchemaUtil::CreateDailyPlan("shop");
    PlanSchemaUtil::AddDailyTimeRange(*plan, 10, 12);
    int64_t told = 0;
    for (int i = 0; i < 200; ++i) {
        auto& events = TimeEventSystem::Attach(world.Create("Screen"));
        // All 1000 events share one plan.
        for (int e = 0; e < 5; ++e)
            events.SetPlanStartTime("event " + std::to_string(e), TimeEventPriority::Medium, plan).SetOnUpdate([&](int64_t ms) {
                told += ms;
            });
    }
    // A first step before the clock starts keeps first-time work out of the result.
    world.Step(2);
    for (auto _ : state) world.Step(frameSeconds);
    benchmark::DoNotOptimize(told);
}
BENCHMARK_CAPTURE(TimedEvents, all_200_pass, 2.0f)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(TimedEvents, none_passes, 0.0f)->Unit(benchmark::kMicrosecond);

}  // namespace
