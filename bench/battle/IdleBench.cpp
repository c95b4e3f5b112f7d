#include <benchmark/benchmark.h>

#include "battle/actor/BattleTime.h"
#include "battle/actor/GameCharacterMaker.h"
#include "bench/Allocations.h"
#include "data/TeamRecords.h"
#include "engine/object/World.h"
#include "engine/record/Copy.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// Steps of the application's world with fighters who stand about and mean nobody. The argument is how many; the battle behind them has
/// been decided. With none it shows what the rest costs.
void TickIdleActors(benchmark::State& state) {
    const BattleContent content;
    BattleRunner battle(101110, 1);
    while (battle.Result() == BattleResult::None) battle.Step();
    for (int i = 0; i < state.range(0); ++i) {
        GameCharacterCreateParam param;
        param.schema = std::make_shared<ActorSchema>();
        param.schema->race = 1 + i % 4;
        param.schema->level = 1;
        param.teamFlag = TeamFlagType::Yellow;
        param.useAI = param.firstCreated = false;
        param.pos = Vec3{float(i % 10) - 5, 0, float(i / 10) * 0.6f - 3};
        if (!GameCharacterMaker::Create(param)) state.SkipWithError("no such race");
    }
    for (int i = 0; i < 100; ++i) battle.Step();
    const uint64_t before = allocations;
    for (auto _ : state) battle.Step();
    state.counters["allocations a step"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(TickIdleActors)->Arg(0)->Arg(10)->Arg(100)->Unit(benchmark::kMicrosecond);

}  // namespace
