#include <benchmark/benchmark.h>

#include <filesystem>

#include "sandbox/Sandbox.h"
#include "tests/sandbox/LivePlayer.h"

namespace game::live {
namespace {

/// Servers of their own, whose writes are counted.
struct Weighed {
    explicit Weighed(benchmark::State& state) : state(state) { std::filesystem::remove_all(home); }
    ~Weighed() {
        state.counters["writes"] = benchmark::Counter(double(writes), benchmark::Counter::kAvgIterations);
        servers.reset();
        std::filesystem::remove_all(home);
    }
    template <class Act>
    void Count(Act act) {
        const int64_t before = servers->GetAccounts().TimesChanged();
        act();
        writes += servers->GetAccounts().TimesChanged() - before;
    }
    benchmark::State& state;
    const std::filesystem::path home = std::filesystem::temp_directory_path() / ("lantern-weight-" + std::to_string(getpid()));
    std::unique_ptr<Sandbox> servers = std::make_unique<Sandbox>(Sandbox::Options{.state = home.string()});
    int64_t writes = 0;
};

void EnteringTheYard(benchmark::State& state) {
    Weighed weighed(state);
    Player anna(*weighed.servers, "anna");
    Protocol::EnterPlazaAckMsg yard;
    anna.Connect();
    anna.Visit(yard);
    for (auto _ : state) weighed.Count([&] { anna.Say(NET_LOBBY_ENTER_PLAZA_REQUEST, Protocol::EnterPlazaMsg(), &yard); });
}
BENCHMARK(EnteringTheYard)->Unit(benchmark::kMillisecond);

void OpeningARoom(benchmark::State& state) {
    Weighed weighed(state);
    Player anna(*weighed.servers, "anna");
    Protocol::EnterPlazaAckMsg yard;
    anna.Connect();
    anna.Visit(yard);
    Protocol::CreateCustomGameMsg raid;
    raid.set_type(GameType::Make(GameCategoryType::Raid, 1, 1));
    for (auto _ : state) weighed.Count([&] { anna.Say(NET_LOBBY_CREATE_CUSTOM_GAME_REQUEST, raid); });
}
BENCHMARK(OpeningARoom)->Unit(benchmark::kMillisecond);

/// As the chat does for each who isn't there; and the whole company of each, to compare with.
void AskingForAHundredFriends(benchmark::State& state) {
    Weighed weighed(state);
    std::vector<std::unique_ptr<Player>> friends;
    for (int i = 0; i < 100; ++i) friends.push_back(std::make_unique<Player>(*weighed.servers, "friend " + std::to_string(i)));
    for (auto _ : state)
        weighed.Count([&] {
            for (const auto& one : friends)
                if (state.range(0)) weighed.servers->See(one->teamId, [](const TeamSchema&) {});
                else benchmark::DoNotOptimize(weighed.servers->NickOf(one->teamId));
        });
}
BENCHMARK(AskingForAHundredFriends)->ArgName("wholly")->Arg(0)->Arg(1)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game::live
