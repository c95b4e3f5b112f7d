#include <benchmark/benchmark.h>

#include <thread>

#include "core/MainThreadWorker.h"
#include "core/MersenneTwister.h"
#include "core/PlanSchemaUtil.h"
#include "core/TimeUtil.h"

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
    for (int i = 0; i < 4; ++i) PlanSchemaUtil::AddTimeRange(plan, i * 600000, i * 600000 + 300000);
    int64_t tick = 1704067200000;
    for (auto _ : state) benchmark::DoNotOptimize(PlanSchemaUtil::GetLastTimeRangeOfPlan(&plan, tick += 61003));
}
BENCHMARK_CAPTURE(LastRange, hourly, PlanRepeatType::Hourly);
BENCHMARK_CAPTURE(LastRange, daily, PlanRepeatType::Daily);
BENCHMARK_CAPTURE(LastRange, weekly, PlanRepeatType::Weekly);
BENCHMARK_CAPTURE(LastRange, monthly, PlanRepeatType::Monthly);

void ServerTime(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(TimeUtil::GetCurrentServerTick());
}
BENCHMARK(ServerTime);

void DrawFromRange(benchmark::State& state) {
    MersenneTwister random(1);
    for (auto _ : state) benchmark::DoNotOptimize(random.Next(0, 999));
}
BENCHMARK(DrawFromRange);

}  // namespace
