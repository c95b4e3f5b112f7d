#include "account/economy/GameResourceDataUtil.h"
#include "bench/startup/Visits.h"
#include "screens/economy/GotchaPickView.h"
#include "screens/parts/economy/ShopViewParam.h"

using namespace game;

namespace {

/// The market, a counter of it, and twelve heroes on Orrela's table: what a frame costs while all of them turn, beside the same cards at
/// rest.
void LookAtTheMarket(benchmark::State& state) {
    for (auto _ : state) {
        Visits player(state);
        const auto counter = std::make_shared<ShopViewParam>();
        counter->startupMode = "Honor";
        player.See("counter", ViewType::ShopView, counter);
        player.See("Orrela", ViewType::ShopView);

        const auto cards = std::make_shared<GotchaPickViewParam>();
        for (int32_t i = 0; i < 12; ++i)
            (i < 10 ? cards->rewardDatas : cards->bonusRewardDatas).push_back(GameResourceDataUtil::MakeActorReward(1 + i, 1 + i % 6));
        cards->isOneTime = true;
        player.See("cards face down", ViewType::GotchaPickView, cards, "sleep 5");
        auto& table = *ViewLoader::Instance().GetView<GotchaPickView>(ViewType::GotchaPickView);
        player.Work("cards turning", 60, [&table](int frame) {
            if (frame == 0) table.OnAutoPickBtn();
        });
        player.Play("sleep 3");
        player.Rest("turned cards");
    }
}
BENCHMARK(LookAtTheMarket)->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace
