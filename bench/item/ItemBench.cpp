/*
 * Weighs the costly ways of making and ordering items against cheaper ones that set a lower bound.
 * Draws that even out luck stand beside plain draws, rolled swords beside empty records, and a
 * sort that asks for the potential at each comparison beside one that asks beforehand. Generators
 * start from seed 1, so each pass of a benchmark begins with the same random state.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "account/economy/DistributedTables.h"
#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "engine/base/Sort.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

// The five numbers add up to 1000; both kinds of draw share them, so the two times can be
// compared.
const List<int32_t> chances{700, 200, 80, 15, 5};

/// 100,000 draws that even out luck, beside as many plain ones.
void DrawEvenly(benchmark::State& state) {
    for (auto _ : state) {
        MersenneTwister random(1);
        // Made anew in each pass, so that nothing kept under "normal" carries over from the
        // 100,000 draws before.
        DistributedTables tables;
        for (int i = 0; i < 100000; ++i) benchmark::DoNotOptimize(tables.GetDistributedPartition("normal", chances, 1.01f, random));
    }
}
BENCHMARK(DrawEvenly)->Unit(benchmark::kMillisecond);
void DrawPlainly(benchmark::State& state) {
    for (auto _ : state) {
        MersenneTwister random(1);
        for (int i = 0; i < 100000; ++i) benchmark::DoNotOptimize(GotchaSelector::SelectIndex(random, chances));
    }
}
BENCHMARK(DrawPlainly)->Unit(benchmark::kMillisecond);

/// 100,000 swords with all their options, beside as many records without any.
void RollItems(benchmark::State& state) {
    const BattleContent content;
    for (auto _ : state) {
        MersenneTwister random(1);
        for (int i = 0; i < 100000; ++i)
            benchmark::DoNotOptimize(ItemSchemaUtil::CreateDefaultEquipment({.itemType = 21, .rarity = 5, .level = 1}, random));
    }
}
BENCHMARK(RollItems)->Unit(benchmark::kMillisecond);
void MakeEmptyItems(benchmark::State& state) {
    for (auto _ : state)
        for (int i = 0; i < 100000; ++i) benchmark::DoNotOptimize(std::make_shared<ItemSchema>());
}
BENCHMARK(MakeEmptyItems)->Unit(benchmark::kMillisecond);

/// 3,000 items by their potential: asked at every comparison, or once for each item.
template <bool AskOnce>
void SortByPotential(benchmark::State& state) {
    const BattleContent content;
    MersenneTwister random(1);
    List<Ptr<ItemSchema>> items = Empty;
    for (int i = 0; i < 3000; ++i)
        items.push_back(ItemSchemaUtil::CreateDefaultEquipment({.itemType = 21, .rarity = 5, .level = 1}, random));
    for (auto _ : state) {
        if constexpr (AskOnce) {
            std::vector<std::pair<float, const ItemSchema*>> sorted;
            // The 3,000 questions are asked inside the timed loop, so their cost is part of the
            // result. The bare pointers stay valid because items owns the things until the end.
            for (const auto& item : items) sorted.emplace_back(ItemSchemaUtil::GetItemPotentialAvgRate(*item), item.get());
            // Only the rate is compared, highest first, and equal rates keep the order of the bag.
            // Without this comparison, pairs would be sorted lowest first, and equal rates by
            // address.
            std::stable_sort(sorted.begin(), sorted.end(), [](const auto& a, const auto& b) { return a.first > b.first; });
            benchmark::DoNotOptimize(sorted);
        } else {
            List<Ptr<ItemSchema>> sorted = items;
            // Each comparison asks twice. Sorting 3,000 items takes roughly 3,000 times log2 of
            // 3,000, some 35,000 comparisons, so about 70,000 questions instead of 3,000.
            Sort(sorted, [](const Ptr<ItemSchema>& a, const Ptr<ItemSchema>& b) {
                return ItemSchemaUtil::GetItemPotentialAvgRate(*a) > ItemSchemaUtil::GetItemPotentialAvgRate(*b);
            });
            benchmark::DoNotOptimize(sorted);
        }
    }
}
// Both get a name of their own, so the reports show these instead of the template arguments.
BENCHMARK(SortByPotential<false>)->Name("SortByPotential")->Unit(benchmark::kMicrosecond);
BENCHMARK(SortByPotential<true>)->Name("SortByPotential_AskedOnce")->Unit(benchmark::kMicrosecond);

}  // namespace
