/*
 * Times two questions about kettles without any screen: which heroes suit one best, and how six of
 * them stand. Both work on a small company built by hand, whose first kettle already has a recipe.
 * A plain sort of 300 integers stands beside the choice, to show how much of it could be mere
 * ordering.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "account/inn/AlchemyDeals.h"
#include "core/MersenneTwister.h"
#include "data/ForgeRecords.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

TeamSchema Company(int heroes) {
    TeamSchema team;
    // The recipe comes with the company because ChooseActors is later asked about this very
    // kettle, number 0.
    AlchemyDeals::ChangeRecipe(team, 0, int32_t(GameResourceType::Gold), 0);
    for (int i = 0; i < heroes; ++i) {
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = Format("{0}", i + 1);
        hero->race = i + 1;
        hero->grade = 1 + i % 6;
        // Grade and awkLevel repeat together after 30 heroes: the 31st has the same pair as the
        // first, but a race of his own.
        hero->awkLevel = i % 5;
        team.actors.push_back(hero);
    }
    return team;
}

/// Who stirs best, out of 300.
void ChooseForAKettle(benchmark::State& state) {
    const BattleContent content;
    const TeamSchema team = Company(300);
    for (auto _ : state) benchmark::DoNotOptimize(AlchemyDeals::ChooseActors(team, 0));
}
BENCHMARK(ChooseForAKettle)->Unit(benchmark::kMicrosecond);
/// Beside it: the order alone, of numbers that are ready.
void SortReadyBonuses(benchmark::State& state) {
    MersenneTwister random(1);
    std::vector<int> known(300);
    for (int& bonus : known) bonus = random.Next(5, 50);
    for (auto _ : state) {
        std::vector<int> bonuses = known;
        std::ranges::sort(bonuses);
        benchmark::DoNotOptimize(bonuses);
    }
}
BENCHMARK(SortReadyBonuses)->Unit(benchmark::kMicrosecond);

/// How six kettles stand, as their screen asks once a second.
void LookAtSixKettles(benchmark::State& state) {
    const BattleContent content;
    TeamSchema team = Company(3);
    team.alcLevel = 20;
    for (int32_t i = 0; i < 6; ++i) {
        AlchemyDeals::ChangeRecipe(team, i, int32_t(GameResourceType::Gold), 0);
        // Start and question use fixed times, 1000 and 2000, so the answer doesn't depend on when
        // the benchmark runs.
        AlchemyDeals::Start(team, i, 1, 1000);
    }
    // One iteration asks about all six kettles, so the reported time is for six calls.
    for (auto _ : state)
        for (int32_t i = 0; i < 6; ++i) benchmark::DoNotOptimize(AlchemyDeals::StateOf(team, i, 2000));
}
BENCHMARK(LookAtSixKettles)->Unit(benchmark::kMicrosecond);

}  // namespace
