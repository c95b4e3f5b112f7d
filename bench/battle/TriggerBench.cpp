/*
 * Measures what a stage step of 0.02 s costs while 60 fighters stand in 40 overlapping boxes. With
 * the argument 1 each box carries a StageTrigger; with 0 the bodies are tracked by bare
 * StageVolumes, which the step updates itself. The difference between the two is the price of the
 * triggers.
 */
#include <benchmark/benchmark.h>

#include "battle/rules/actor/Character.h"
#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageTrigger.h"
#include "bench/Allocations.h"
#include "engine/app/Application.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "tests/battle/PlainBattle.h"

using namespace game;

namespace {

/// 60 fighters stand in the boxes of 40 triggers that wait for somebody else. Beside the boxes alone, which only know who is there.
void StepTriggers(benchmark::State& state) {
    constexpr int Triggers = 40, Bodies = 60;
    const PlainContent content;
    PlainField field(1);
    // Ten columns and six rows: x runs from -4.5 to 4.5 and z from -2.5 to 2.5, so everybody is
    // within each box.
    for (int i = 0; i < Bodies; ++i) field.Add(10001, TeamFlagType::Blue, {float(i % 10) - 4.5f, 0, float(i / 10) - 2.5f}, false);
    std::vector<Collider*> boxes;
    std::vector<StageVolume> volumes(Triggers);
    World& world = Application::Instance()->GetWorld();
    for (int i = 0; i < Triggers; ++i) {
        Collider& box = world.Create("Box").Add<Collider>();
        box.Set({}, {20, 2, 20}, 0);
        boxes.push_back(&box);
        if (!state.range(0)) continue;
        StageTrigger& trigger = box.Object().Add<StageTrigger>();
        trigger.conditions.emplace_back().strParameter = "nobody";
        trigger.Init();
    }
    field.Begin();
    Stage& stage = *Stage::Instance();
    const auto step = [&] {
        stage.Stepped(0.02f);
        if (!state.range(0))
            for (int i = 0; i < Triggers; ++i) volumes[size_t(i)].Update(*boxes[size_t(i)]);
    };
    // The first steps fill lists that are kept afterwards, so they are taken before allocations
    // are counted.
    for (int i = 0; i < 10; ++i) step();
    const uint64_t before = allocations;
    for (auto _ : state) step();
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
    if (!state.range(0)) state.counters["inside"] = double(volumes[0].Inside().size());
}
BENCHMARK(StepTriggers)->ArgName("triggers")->Arg(0)->Arg(1)->Unit(benchmark::kMicrosecond);

}  // namespace
