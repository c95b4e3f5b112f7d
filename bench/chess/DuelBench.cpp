#include <benchmark/benchmark.h>

#include "tests/battle/BattleRunner.h"
#include "tests/chess/DuelRunner.h"

namespace game {

/// Duels of five against five, undrawn, from the first turn to the last.
static void Duels(benchmark::State& state) {
    const BattleContent rows;
    int32_t seed = 0;
    int64_t turns = 0, events = 0;
    for (auto _ : state) {
        DuelRunner duel(++seed);
        duel.Play();
        turns += duel.world.GlobalTurn();
        events += int64_t(duel.world.Events().size());
    }
    state.SetItemsProcessed(state.iterations());
    state.counters["turns"] = benchmark::Counter(double(turns), benchmark::Counter::kAvgIterations);
    state.counters["events/s"] = benchmark::Counter(double(events), benchmark::Counter::kIsRate);
}
BENCHMARK(Duels)->Unit(benchmark::kMillisecond);

}  // namespace game
