/*
 * Times battle work that goes by the server or travels as bytes, next to a run without that
 * passage, so the gap between a benchmark's two arguments shows its price. Worlds, and orders
 * where they can be, are mostly made before the timed part. Three of the four benchmarks read the
 * shared allocation counter before and after the measured steps and report the difference. Each
 * function makes its BattleContent first, so it is destroyed last.
 */
#include <benchmark/benchmark.h>

#include "arena.pb.h"
#include "arena/battle/CmdBatch.h"
#include "arena/battle/NetworkActorBuilder.h"
#include "arena/net/NetworkService.h"
#include "arena/server/Actor.h"
#include "arena/server/Game.h"
#include "battle/rules/actor/Character.h"
#include "battle/rules/skill/DamageCmd.h"
#include "battle/rules/skill/MoveCmd.h"
#include "bench/Allocations.h"
#include "core/MersenneTwister.h"
#include "data/RewardRecords.h"
#include "tests/arena/ServedBattle.h"
#include "tests/battle/PlainBattle.h"

namespace game::Arena::Virtual {
namespace {

struct Client : IVirtualNetwork {
    std::string line;  // as a socket takes it over
    // The newest message overwrites the former one. The string keeps its capacity, so once it has
    // grown enough a message costs a copy and no allocation.
    void Send(ArenaPacketId, const std::string& data) override { line.assign(data); }
};
// Time stands still here until the benchmark moves it, and no team has a hero to bring.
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
    // Sized once and never grown, so the addresses of the clients stay put. They also give the
    // ids: four clients become "0" to "3", and the first is creator and master of the room.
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
        // The id that the world has just given out goes into the batch, so each batch speaks for
        // its own actor.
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
        // These 33 milliseconds go with the 0.033 seconds handed to Step, so the host's clock and
        // the world advance together.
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
    uint64_t taken = 0;
    // Counting starts once the battle stands, so its construction is left out of the allocations,
    // though not out of the measured time.
    const auto play = [&](auto& battle, auto isOver) {
        const uint64_t before = allocations;
        for (; !isOver(); ++steps) battle.Step();
        taken += allocations - before;
    };
    for (auto _ : state) {
        if (state.range(0)) {
            ServedBattle battle(101120, 5);
            play(battle, [&battle] { return battle.IsOver(); });
        } else {
            BattleRunner battle(101120, 5);
            play(battle, [&battle] { return battle.Result() != BattleResult::None || battle.Seconds() >= 60; });
        }
    }
    state.counters["allocations"] = double(taken) / double(steps);
    // A rate turned upside down is seconds per step: 1800 steps in 0.9 s give 0.0005.
    state.counters["step"] = benchmark::Counter(double(steps), benchmark::Counter::kIsRate | benchmark::Counter::kInvert);
}
BENCHMARK(PlayedBattle)->ArgName("served")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

/// Orders that go out as bytes and are done when they come back; or at once.
struct Echo : BattleLink {
    explicit Echo(bool travels) : travels(travels) {}
    bool HasControl(const IActor&) const override { return true; }
    void Send(IActor& actor, std::span<ActorCmd* const> commands) override {
        struct Anyone : ActorCmd {
            // Named through a derived type, OnRun can be reached even where it is protected. The
            // pointer belongs to the base, so it works on a command of whatever kind.
            static void Do(ActorCmd& command) { (command.*(&Anyone::OnRun))(); }
        };
        if (!travels) {
            for (ActorCmd* command : commands) Anyone::Do(*command);
            return;
        }
        // Batch and bytes are members so that their memory serves again on the next call. Clear is
        // needed because Add would otherwise append to the orders of the call before.
        batch.Clear();
        batch.set_id(actor.NetId);
        for (ActorCmd* command : commands) CmdBatch::Add(batch, *command);
        batch.SerializeToString(&bytes);
        batch.ParseFromString(bytes);
        CmdBatch::Run(batch, actor);
    }
    bool travels;
    Protocol::ExecCmd batch;
    std::string bytes;
};

constexpr int Fighters = 60;
constexpr int32_t Monster = 10001;
// Ten to a row, 3 apart: fighter 0 stands at x -13.5, z -13.5, and fighter 59 at x 13.5, z 1.5.
// The row comes from whole division, before the cast to float.
Vec3 PlaceOf(int i) { return {float(i % 10) * 3 - 13.5f, 0, float(i / 10) * 3 - 13.5f}; }

/// A step in which sixty walk and strike, each by orders that travel; and the same orders done on the spot.
static void ActingFighters(benchmark::State& state) {
    const BattleContent rows;
    PlainField field(1);
    Echo echo(state.range(0) != 0);
    std::vector<Character*> fighters;
    for (int i = 0; i < Fighters; ++i) {
        Character& fighter = field.Add(Monster, i % 2 ? TeamFlagType::Red : TeamFlagType::Blue, PlaceOf(i), false);
        fighter.FixedMaxHp = 1e9f;
        fighter.SetCurHp(1e9f);
        fighter.NetId = i + 1;
        fighter.SetLink(&echo);
        fighters.push_back(&fighter);
    }
    field.Begin();
    const auto act = [&](int step) {
        for (int i = 0; i < Fighters; ++i) {
            fighters[size_t(i)]->Exec(
                &MoveCmd::Create(*fighters[size_t(i)], PlaceOf(i) + Vec3{float(step % 2), 0, 0}, MoveType::Normal, false));
            // Everybody strikes the next one, and the last strikes the first. Teams alternate and
            // sixty is even, so the target is an opponent even there: 59 is red, 0 is blue.
            fighters[size_t(i)]->Exec(&DamageCmd::Create(fighters[size_t(i)], *fighters[size_t((i + 1) % Fighters)], 1, 0));
        }
        field.Step();
    };
    int step = 0;
    // A hundred steps go by unmeasured, so that what is allocated only at the beginning doesn't
    // count in the average.
    for (; step < 100; ++step) act(step);
    const uint64_t before = allocations;
    for (auto _ : state) act(++step);
    state.counters["allocations"] = double(allocations - before) / double(state.iterations());
}
BENCHMARK(ActingFighters)->ArgName("travels")->Arg(1)->Arg(0)->Unit(benchmark::kMicrosecond);

/// Whoever comes back finds sixty, as the server tells of them; and the same sixty made from their rows.
static void TakenOverWorld(benchmark::State& state) {
    const BattleContent rows;
    Protocol::GetWorldInfoAckMsg world;
    for (int i = 0; i < Fighters; ++i) {
        auto& told = *world.add_actors();
        told.set_id(i + 1);
        told.set_type(int32_t(NetActorType::Npc));
        told.set_enableai(true);
        told.set_hp(100);
        told.set_maxhp(100);
        told.set_x(PlaceOf(i).x);
        told.set_z(PlaceOf(i).z);
        auto& schema = *told.mutable_schema();
        schema.set_race(Monster);
        schema.set_level(1);
        schema.set_grade(1);
    }
    const std::string bytes = world.SerializeAsString();
    for (auto _ : state) {
        state.PauseTiming();
        {
            // The field lives in a scope of its own, so that it is destroyed while the clock is
            // still paused. Only parsing and building, or adding, are timed.
            PlainField field(1);
            NS_Arena& line = NetworkServiceManager::Create<NS_Arena>();
            field.Begin();
            state.ResumeTiming();
            if (state.range(0)) {
                world.ParseFromString(bytes);
                for (const auto& told : world.actors())
                    if (!NetworkActorBuilder::Build(told, line, false)) state.SkipWithError("nobody came of it");
            } else {
                for (int i = 0; i < Fighters; ++i) field.Add(Monster, TeamFlagType::Blue, PlaceOf(i));
            }
            state.PauseTiming();
            NetworkServiceManager::ShutdownAll();
        }
        state.ResumeTiming();
    }
}
BENCHMARK(TakenOverWorld)->ArgName("told")->Arg(1)->Arg(0)->Unit(benchmark::kMillisecond);

}  // namespace game::Arena::Virtual
