/*
 * Times how a list of 300 heroes is ranked by battle power, and takes that cost apart: the sort
 * with fresh and with known heroes, the powers alone, and an order of ready integers alone. A last
 * benchmark picks gear for one hero out of 3,000 items. Made-up heroes and fixed seeds stand in
 * for a player's data, so runs can be compared with each other.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "account/economy/RewardSources.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/hero/OutfitChoice.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "engine/text/Format.h"
#include "screens/parts/hero/HeroPower.h"
#include "screens/parts/hero/UIActorListSorter.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

// Race, grade and level cycle at different lengths, and 12 and 50 first meet again at 300, so no
// two of the first 300 heroes agree in all three. The hero with i = 13 gets race 2, grade 2 and
// level 14.
List<Ptr<ActorSchema>> Heroes(int count) {
    List<Ptr<ActorSchema>> heroes = Empty;
    for (int i = 0; i < count; ++i) {
        const auto hero = std::make_shared<ActorSchema>();
        hero->_id = Format("{0}", i + 1);
        hero->race = 1 + i % 12;
        hero->grade = 1 + i % 6;
        hero->level = 1 + i % 50;
        heroes.push_back(hero);
    }
    return heroes;
}

/// 300 heroes by their power, as a list shows them: the first time, and again when nothing has changed.
template <bool Again>
void SortByPower(benchmark::State& state) {
    const BattleContent content;
    const auto sort = UIActorListSorter::BattlePowerSorter({}, false);
    const List<Ptr<ActorSchema>> known = Heroes(300);
    for (auto _ : state) {
        // The known heroes are the same objects in each pass, so whatever was kept in them before
        // is still there. Fresh ones are built within the timed loop, and their making counts.
        List<Ptr<ActorSchema>> heroes = Again ? known : Heroes(300);
        sort(heroes);
        benchmark::DoNotOptimize(heroes);
    }
}
BENCHMARK(SortByPower<false>)->Unit(benchmark::kMillisecond);
BENCHMARK(SortByPower<true>)->Unit(benchmark::kMillisecond);
/// The same without an order: only the powers.
void PowerOf300Heroes(benchmark::State& state) {
    const BattleContent content;
    const List<Ptr<ActorSchema>> heroes = Heroes(300);
    for (auto _ : state)
        for (const auto& hero : heroes) benchmark::DoNotOptimize(ActorSchemaUtil::CalcBattlePower(*hero, 0, 15));
}
BENCHMARK(PowerOf300Heroes)->Unit(benchmark::kMillisecond);
/// And only the order, of numbers that are ready.
void SortReadyNumbers(benchmark::State& state) {
    MersenneTwister random(1);
    std::vector<int> numbers(300);
    for (int& number : numbers) number = random.Next(0, 100000);
    for (auto _ : state) {
        // Each pass needs its own unsorted copy; otherwise the second would sort what is already
        // in order.
        std::vector<int> sorted = numbers;
        std::ranges::sort(sorted);
        benchmark::DoNotOptimize(sorted);
    }
}
BENCHMARK(SortReadyNumbers)->Unit(benchmark::kMillisecond);

/// What to wear out of 3,000 things.
void ChooseBestGear(benchmark::State& state) {
    const BattleContent content;
    MersenneTwister random(1);
    constexpr int32_t Kinds[] = {21, 24, 5011, 5014, 5021, 5031, 10011, 10021};
    List<Ptr<ItemSchema>> items = Empty;
    for (int i = 0; i < 3000; ++i) {
        // Eight kinds and six rarities share the factor 2, so a kind meets three rarities: 21
        // comes with 1, 3 and 5, and 24 with 2, 4 and 6.
        items.push_back(ItemSchemaUtil::CreateDefaultEquipment({.itemType = Kinds[i % 8], .rarity = 1 + i % 6, .level = 1}, random));
        items.back()->_id = Format("{0}", i + 1);
    }
    const Ptr<ActorSchema> hero = Heroes(1)[0];
    for (auto _ : state) benchmark::DoNotOptimize(OutfitChoice::BestGear(*hero, items, 0));
}
BENCHMARK(ChooseBestGear)->Unit(benchmark::kMillisecond);

}  // namespace
