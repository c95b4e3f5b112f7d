/*
 * Times three pieces of economy code on data made in place: stock-dependent prices, sorting of
 * costumes, and the largest rewards of a draw. The last two also run in a second form picked by a
 * template flag, so that a part can be read beside the whole. Rows are parsed from JSON text
 * before the timed loops, so parsing is not in the figures.
 */
#include <benchmark/benchmark.h>

#include <algorithm>

#include "account/economy/GotchaDataUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/economy/ShopSchemaUtil.h"
#include "data/GotchaRecords.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "engine/base/Sort.h"
#include "engine/record/RecordJson.h"
#include "tests/battle/BattleRunner.h"
#include "ui/resource/UIGameResourceList.h"

using namespace game;

namespace {

template <class T>
T Row(const std::string& json) {
    T row;
    // The parse result is used without a check, so the text must be valid JSON. T has to bring a
    // static Type that tells the reader its fields.
    ReadJson(*Json::Parse(json), T::Type, &row);
    return row;
}

/// One thing whose first ten pieces cost more and more. 99,999 should be priced as fast as ten.
void PriceManyPieces(benchmark::State& state) {
    const BattleContent content;
    const ShopData shop = Row<ShopData>(
        R"({"shopType":1,"groups":[{"productCandidateTables":[{"products":[{"stock":99999,"stockPriceIncRate":[0,5,10,15,20,25,30,35,40,50],
            "price":{"type":101,"op":1,"point":100},"point":{"min":1,"max":1}}]}]}]})");
    // The argument sets the number of pieces: 10 ends with the listed rates, 99999 goes far past
    // them.
    for (auto _ : state) benchmark::DoNotOptimize(ShopSchemaUtil::GetPrices(shop, 0, 99999, int32_t(state.range(0)), 1));
}
BENCHMARK(PriceManyPieces)->Arg(10)->Arg(99999)->Unit(benchmark::kMicrosecond);

/// 500 costumes in the order of the wardrobe, beside sorting their ranks alone.
template <bool OnlyRanks>
void SortCostumes(benchmark::State& state) {
    const BattleContent content;
    const size_t groups = RowOf::Shop(int32_t(ShopType::Costume))->groups.size();
    GameResources costumes = Empty;
    List<int32_t> ranks = Empty;
    for (size_t i = 0; i < 500; ++i) {
        costumes.push_back(std::make_shared<GameResourceData>());
        // Steps of 37 scatter the costumes over the groups: with 100 groups they go 0, 37, 74, 11.
        // The shop needs at least one group, or the modulo divides by zero.
        costumes.back()->tag = ShopData::MakeProductId(int32_t(i * 37 % groups), 0, 0);
        // Ranks are worked out before timing, so the ranks-alone form measures comparing and
        // moving numbers only.
        ranks.push_back(UIGameResourceListSorter::GetCostumeShopSortPriority(*costumes.back()));
    }
    for (auto _ : state) {
        if constexpr (OnlyRanks) {
            // Each pass sorts a fresh copy, because sorting an already sorted list would be
            // different work. The copy is timed too, in both forms.
            List<int32_t> sorted = ranks;
            engine::Sort(sorted, std::less<>());
        } else {
            GameResources sorted = costumes;
            UIGameResourceListSorter::ShopCostumeProductSorter()(sorted);
        }
    }
}
BENCHMARK(SortCostumes<false>)->Name("SortCostumes")->Unit(benchmark::kMicrosecond);
BENCHMARK(SortCostumes<true>)->Name("SortCostumes/ranks alone")->Unit(benchmark::kMicrosecond);

/// The largest that a draw with 2,000 different things can give: what each look at it asks the bag about. Beside making it each time.
template <bool OnlyMake>
void LargestRewardsOfADraw(benchmark::State& state) {
    const BattleContent content;
    std::string units;
    for (int i = 0; i < 2000; ++i) units += (i ? "," : "") + std::string(R"({"type":101,"chance":1,"point":{"min":1,"max":1}})");
    const GotchaData gotcha = Row<GotchaData>(R"({"gotchaId":1,"table":{"groupPacks":[{"groups":[{"units":[)" + units + "]}]}]}}");
    for (auto _ : state) {
        if constexpr (OnlyMake)
            benchmark::DoNotOptimize(
                RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(GotchaDataUtil::GetRewardGensFromGotchaData(gotcha)));
        else benchmark::DoNotOptimize(GotchaDataUtil::GetMaxGameResources(gotcha));
    }
}
BENCHMARK(LargestRewardsOfADraw<false>)->Name("LargestRewardsOfADraw")->Unit(benchmark::kMicrosecond);
BENCHMARK(LargestRewardsOfADraw<true>)->Name("LargestRewardsOfADraw/made each time")->Unit(benchmark::kMicrosecond);

}  // namespace
