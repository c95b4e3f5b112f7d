#include <benchmark/benchmark.h>

#include <algorithm>

#include "account/economy/GotchaDataUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/economy/ShopSchemaUtil.h"
#include "data/ItemRecords.h"
#include "data/RewardRecords.h"
#include "engine/base/Sort.h"
#include "screens/economy/ViewCommonUtil.h"
#include "tests/data/GameData.h"
#include "ui/resource/UIGameResourceList.h"

using namespace game;

namespace {

const char* const Always = R"({"startDate":0,"endDate":9999999999999,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]})";

/// One thing whose first ten pieces cost more and more.
std::string RisingPrice() {
    return std::string(R"({"shopDatas":[{"shopType":1,"resetData":{"refreshPlan":)") + Always +
           R"(},"groups":[{"productCandidateTables":[{"products":[{"stock":99999,"stockPriceIncRate":[0,5,10,15,20,25,30,35,40,50],
               "price":{"type":101,"op":1,"point":100},"point":{"min":1,"max":1}}]}]}]}]})";
}

/// As fast as ten.
void PriceManyPieces(benchmark::State& state) {
    const GameData data{{"ItemBalanceData", RisingPrice()}};
    const ShopData& shop = *BalanceManager::GetItemBalanceData()->FindShopData(1);
    for (auto _ : state) benchmark::DoNotOptimize(ShopSchemaUtil::GetPrices(shop, 0, 99999, int32_t(state.range(0)), 1));
}
BENCHMARK(PriceManyPieces)->Arg(10)->Arg(99999)->Unit(benchmark::kMicrosecond);

/// 500 costumes in the order of the wardrobe, beside sorting their ranks alone.
template <bool OnlyRanks>
void SortCostumes(benchmark::State& state) {
    std::string groups;
    for (int i = 0; i < 500; ++i)
        groups += (i ? "," : "") + (R"({"dispPriority":)" + std::to_string(i * 7 % 31)) + R"(,"startTime":)" + std::to_string(i % 3) +
                  R"(,"endTime":9999999999999,"productCandidateTables":[{"products":[{}]}]})";
    const GameData data{{"ItemBalanceData", R"({"shopDatas":[{"shopType":20,"groups":[)" + groups + "]}]}"}};
    GameResources costumes = Empty;
    List<int32_t> ranks = Empty;
    for (int i = 0; i < 500; ++i) {
        costumes.push_back(std::make_shared<GameResourceData>());
        costumes.back()->tag = ShopData::MakeProductId(i * 37 % 500, 0, 0);
        ranks.push_back(UIGameResourceListSorter::GetCostumeShopSortPriority(*costumes.back()));
    }
    for (auto _ : state) {
        if constexpr (OnlyRanks) {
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

/// Whether the bag has room for a draw with 2,000 different things, beside making them.
template <bool OnlyMake>
void CheckBagForDraw(benchmark::State& state) {
    std::string units;
    for (int i = 0; i < 2000; ++i) units += (i ? "," : "") + std::string(R"({"type":101,"chance":1,"point":{"min":1,"max":1}})");
    const GameData data{
        {"GotchaBalanceData", R"({"gotchas":[{"gotchaId":1,"table":{"groupPacks":[{"groups":[{"units":[)" + units + "]}]}]}}]}"},
        {"ItemBalanceData", "{}"}};
    const GotchaData& gotcha = *BalanceManager::GetGotchaBalanceData()->FindGotchaData(1);
    for (auto _ : state) {
        if constexpr (OnlyMake)
            benchmark::DoNotOptimize(
                RewardMaker::MakeMaxGameResourcesFromRewardGenDatas(GotchaDataUtil::GetRewardGensFromGotchaData(gotcha)));
        else benchmark::DoNotOptimize(ViewCommonUtil::GetMaxGameResources(gotcha));
    }
}
BENCHMARK(CheckBagForDraw<false>)->Name("LargestRewardsOfADraw")->Unit(benchmark::kMicrosecond);
BENCHMARK(CheckBagForDraw<true>)->Name("LargestRewardsOfADraw/made each time")->Unit(benchmark::kMicrosecond);

}  // namespace
