#include <benchmark/benchmark.h>

#include "battle/rules/actor/ActorGroup.h"
#include "battle/rules/survival/GameMode_SurvivalPvp.h"
#include "sandbox/Strangers.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/KeptRun.h"

using namespace game;

namespace {

/// Whole runs from the first door on, by a company of that level that fights by itself, in plain gear of its level. The label says how many
/// have got past each door. So the levels of those who live behind the doors are set.
void GoThroughDoors(benchmark::State& state) {
    constexpr size_t Owned = 12, InRing = 5;
    const BattleContent content;
    std::vector<int> past;
    int runs = 0;
    for (auto _ : state)
        for (int32_t seed = 1; seed <= state.range(1); ++seed, ++runs) {
            const auto run = std::make_shared<KeptRun>();
            run->seed = seed * 1000;
            run->team = KeptRun::Company(int32_t(state.range(0)), Owned);
            MersenneTwister random(seed);
            for (const auto& hero : run->team->actors) Strangers::Dress(*hero, hero->level, random);
            for (size_t i = 0; i < InRing; ++i) run->SendIn(i, 1);
            run->standing.door = run->Open(1);
            const Ptr<BattleViewParam> param = SurvivalPvpBattle::ParamOf(run);
            param->battleSeed = seed;
            BattleRunner battle(param, "Kelmar_Stronghold");
            Stage::CurrentMode().SetAutoBattleMode(AutoBattleModeType::FullAuto);
            Stage::PlayerGroup()->ChangeControlActor(nullptr);
            while (battle.Result() == BattleResult::None) battle.Step();
            past.resize(std::max(past.size(), run->told.size()));
            for (size_t door = 0; door < run->told.size(); ++door) ++past[door];
        }
    std::string label = "of " + std::to_string(runs) + ":";
    for (const int count : past) label += " " + std::to_string(count);
    state.SetLabel(label);
}
BENCHMARK(GoThroughDoors)
    ->ArgNames({"level", "runs"})
    ->Args({15, 100})
    ->Args({30, 100})
    ->Args({45, 100})
    ->Iterations(1)
    ->Unit(benchmark::kSecond);

}  // namespace
