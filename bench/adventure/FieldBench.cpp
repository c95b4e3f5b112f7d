#include "account/adventure/AdventureMainSystem.h"
#include "battle/rules/stage/Stage.h"
#include "bench/startup/Visits.h"
#include "screens/adventure/field/AdventureEntityObject.h"
#include "screens/adventure/field/AdventureLayoutBuilder.h"

using namespace game;

namespace {

/// On the road in the Yard, on foot: from "Set out" to the first step, standing there, and what a change in the story costs.
void WalkInTheYard(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        player.See("road", ViewType::AdventureView);
        player.See("Yard", [] {}, "field 1\nsleep 4");

        int known = 0, placed = 0;
        AdventureMainSystem::Instance().EntityManager().ForEachEntity([&known](Entity&) { ++known; });
        AdventureEntityObject::ForEachEntityObject([&placed](const AdventureEntityObject&) { ++placed; });
        player.Tell("Yard", "entities of the story", known);
        player.Tell("Yard", "entities that stand there", placed);
        player.DrawOneOf(1'000'000);
        constexpr int Times = 100;
        double pass = 0, repair = 0, rest = 0;
        for (int i = 0; i < Times; ++i) {
            const auto took = [](const std::function<void()>& work) {
                const double start = ProcessorSeconds();
                work();
                return ProcessorSeconds() - start;
            };
            pass += took(AdventureLayoutBuilder::Invalidate);
            repair += took([&player] { player.Frame(); });  // sees to it that the party can get on
            rest += took([&player] { player.Frame(); });
        }
        player.Tell("Yard", "ms to place them", pass * 1000 / Times);
        player.Tell("Yard", "ms a frame that repairs", repair * 1000 / Times);
        player.Tell("Yard", "ms a frame undrawn", rest * 1000 / Times);
    }
}
BENCHMARK(WalkInTheYard)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
