#include <benchmark/benchmark.h>

#include "arena.pb.h"
#include "arena/server/Actor.h"
#include "arena/server/Game.h"
#include "bench/Allocations.h"
#include "core/MersenneTwister.h"
#include "data/RewardRecords.h"
#include "tests/arena/ServedBattle.h"

namespace game::Arena::Virtual {
namespace {

struct Client : IVirtualNetwork {
    std::string line;  // as a socket takes it over
    void Send(ArenaPacketId, const std::string& data) override { line.assign(data); }
};
struct Host : GameHost {
    int64_t now = 1'000'000'000;
    int64_t Now() const override { return now; }
    Ptr<ActorInfo> HeroOf(const String&) override { return nullptr; }
};

}  // namespace

/// A thirtieth of a second of a raid of sixty who all act, on the live server. Without clients: the same world by itself.
static void LiveStep(benchmark::State& state) {
    const BattleContent rows;
    Host host;
    const auto room = std::make_shared<Arena_GameInfo>();
    room->type = GameType::Make(GameCategoryType::Raid, 1, 1);
    room->randBoss = 10002;
    room->randSeed = 1;
    std::vector<Client> clients(size_t(state.range(0)));
    for (Client& client : clients) {
        client.teamId = std::to_string(&client - clients.data());
        const auto entry = std::make_shared<Arena_GameEntryInfo>();
        entry->id = client.teamId;
        room->entries.push_back(entry);
    }
    room->creatorId = room->master = "0";
    Game game(host, room, 1);
    std::string reply;
    for (Client& client : clients) game.Take(client, ArenaPacketId::NET_ARENA_LOGIN_BY_TOKEN_REQUEST, {}, reply);

    std::vector<std::string> batches;
    for (int i = 0; i < 60; ++i) {
        const auto schema = std::make_shared<ActorSchema>();
        schema->teamId = Empty;
        schema->race = 10001;
        schema->level = schema->grade = 1;
        ActorTraits traits;
        traits.type = NetActorType::Npc;
        Protocol::ExecCmd batch;
        batch.set_id(game.GetWorld().AddActor(std::make_shared<Actor>(game.GetWorld(), traits, schema, 1'000'000'000), false).Id());
        for (const int32_t order : {1, 0, 5, 0}) batch.add_orders(order);
        batch.add_move()->set_cx(float(i));
        auto& hit = *batch.add_damage();
        hit.set_target(i % 60 + 1);
        hit.set_hpdmg(10);
        batches.push_back(batch.SerializeAsString());
    }
    uint64_t taken = 0;
    for (auto _ : state) {
        const uint64_t before = allocations;
        host.now += 33;
        if (!clients.empty())
            for (const std::string& batch : batches)
                if (game.Take(clients[0], ArenaPacketId::NET_ACTOR_EXEC_CMD, batch, reply) != ResultCode::Ok)
                    state.SkipWithError("refused");
        game.Step(0.033f);
        taken += allocations - before;
    }
    state.counters["allocations"] = benchmark::Counter(double(taken), benchmark::Counter::kAvgIterations);
}
BENCHMARK(LiveStep)->ArgName("clients")->Arg(4)->Arg(0)->Unit(benchmark::kMicrosecond);

/// A whole battle, undrawn, whose orders all go by the server inside this client; and the same one without it.
static void PlayedBattle(benchmark::State& state) {
    const BattleContent rows;
    int64_t steps = 0;
    for (auto _ : state) {
        if (state.range(0)) {
            ServedBattle battle(101120, 5);
            for (; !battle.IsOver(); ++steps) battle.Step();
        } else {
            BattleRunner battle(101120, 5);
            for (; battle.Result() == BattleResult::None && battle.Seconds() < 60; ++steps) battle.Step();
        }
    }
    state.counters["step"] = benchmark::Counter(double(steps), benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(PlayedBattle)->ArgName("served")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

}  // namespace game::Arena::Virtual
