/*
 * Times what an account of many heroes and items costs: reading it from a login answer, setting
 * teams up from it, looking things up in it, and checking what it can pay or hold. Most figures
 * have a simpler counterpart to compare with, such as a bare parser, hash tables or one pass over
 * the items. The data come from MakeAnswer and MakeTeam and are made before the timed loop; a
 * BattleContent has to exist first and live as long as they are used.
 */
#include <benchmark/benchmark.h>

#include <unordered_map>

#include <simdjson.h>

#include "account/economy/GameResourceDataUtil.h"
#include "bench/Allocations.h"
#include "bench/team/BigAccount.h"
#include "data/RewardRecords.h"
#include "engine/json/Json.h"
#include "engine/record/LongJson.h"
#include "engine/record/RecordJson.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// Only the reading counts: a player keeps his account.
template <class Read>
void ReadAndKeep(benchmark::State& state, Read read) {
    for (auto _ : state) {
        auto result = read();
        benchmark::DoNotOptimize(result);
        // The clock stands still while the result is destroyed; otherwise freeing thousands of
        // records would count as reading. The result type must therefore allow assignment from {}.
        state.PauseTiming();
        result = {};
        state.ResumeTiming();
    }
}

/// An answer of 5 MB: into records, as a document, and through a parser that is known to be fast. On most machines all three cost
/// above all the memory that they touch.
void ReadLogin(benchmark::State& state) {
    // Made before MakeAnswer, which takes the races of its heroes from ActorRows().
    const BattleContent rows;
    const std::string text = ToJson(MakeAnswer(1, 300, 9000));
    ReadAndKeep(state, [&text] {
        auto answer = std::make_unique<LoginAnswer>();
        // A failed read ends the run instead of passing for a very fast one.
        if (!ReadLongJson(text, LoginAnswer::Type, answer.get())) throw std::runtime_error("it can't be read");
        return answer;
    });
    // Iterations times the length of the text, from which the library shows bytes per second.
    state.SetBytesProcessed(state.iterations() * int64_t(text.size()));
}
BENCHMARK(ReadLogin)->Unit(benchmark::kMillisecond);

void ReadLogin_Document(benchmark::State& state) {
    const BattleContent rows;
    const std::string text = ToJson(MakeAnswer(1, 300, 9000));
    ReadAndKeep(state, [&text] { return Json::Parse(text); });
    state.SetBytesProcessed(state.iterations() * int64_t(text.size()));
    const Ptr<const Json> json = Json::Parse(text);
    // The distance from the root to the end of its nodes, in bytes. It stands for the size of the
    // document only while the nodes lie in one block behind the root. A text of 5 MB that takes 20
    // MB would show as 4.
    const auto size = reinterpret_cast<const char*>(&*json->end()) - reinterpret_cast<const char*>(json.get());
    state.counters["bytes per byte"] = double(size) / double(text.size());
}
BENCHMARK(ReadLogin_Document)->Unit(benchmark::kMillisecond);

void ReadLogin_ParserAlone(benchmark::State& state) {
    const BattleContent rows;
    const std::string text = ToJson(MakeAnswer(1, 300, 9000));
    ReadAndKeep(state, [&text] {
        // A new parser each time, so that getting its memory counts as it does for the other two.
        // The parsed document lives in the parser, which is why the parser is what gets returned.
        auto parser = std::make_unique<simdjson::dom::parser>();
        if (parser->parse(text).error()) throw std::runtime_error("it can't be parsed");
        return parser;
    });
    state.SetBytesProcessed(state.iterations() * int64_t(text.size()));
}
BENCHMARK(ReadLogin_ParserAlone)->Unit(benchmark::kMillisecond);

/// One's own account from its answer, and a page of others' teams from theirs.
void SetUpTeams(benchmark::State& state) {
    const BattleContent rows;
    const int teams = int(state.range(0));
    // All teams come from one bulk, made once. The ids below must follow the same step of 100000
    // as in MakeAnswer: team 2 is 200000. One iteration sets up all the teams, not one.
    const auto bulk = TeamSchema::ServerBulkDatas::Of(MakeAnswer(teams, int(state.range(1)), int(state.range(2))));
    for (auto _ : state)
        for (int t = 0; t < teams; ++t) benchmark::DoNotOptimize(MakeTeam(bulk, int64_t(t) * 100000));
}
BENCHMARK(SetUpTeams)->ArgNames({"teams", "heroes", "items"})->Args({1, 300, 3000})->Args({100, 10, 80})->Unit(benchmark::kMillisecond);

/// What screens ask for each row of a list: a hero and an item by id, an item by type. Beside tables made for the purpose.
void AskAccount(benchmark::State& state) {
    const BattleContent rows;
    const auto team = MakeTeam(300, 3000);
    int i = 0;
    // Taken after the team has been made, so that only allocations of the lookups count.
    const uint64_t before = allocations;
    for (auto _ : state) {
        // 7919 shares no divisor with 3000, so i goes through all 3000 values before one repeats,
        // in scattered order: 0, 1919, 838 and so on.
        i = (i + 7919) % 3000;
        benchmark::DoNotOptimize(team->FindActor(team->actors[size_t(i) % 300]->_id));
        benchmark::DoNotOptimize(team->FindItemById(team->items[size_t(i) % team->items.size()]->_id));
        // MakeAnswer gives 3000 items the types 1 to 3000, the very range that is asked for here.
        benchmark::DoNotOptimize(team->FindItemByItemType(1 + i));
    }
    state.counters["allocations"] = benchmark::Counter(double(allocations - before), benchmark::Counter::kAvgIterations);
}
BENCHMARK(AskAccount);

void AskAccount_HashTables(benchmark::State& state) {
    const BattleContent rows;
    const auto team = MakeTeam(300, 3000);
    std::unordered_map<std::string, Ptr<ActorSchema>> heroes;
    std::unordered_map<std::string, Ptr<ItemSchema>> items;
    std::unordered_map<int32_t, Ptr<ItemSchema>> types;
    for (const auto& hero : team->actors) heroes[std::string(hero->_id.View())] = hero;
    // One pass fills both tables; if two items had the same type, the later one would stay in
    // types.
    for (const auto& item : team->items) items[std::string(item->_id.View())] = types[item->type] = item;
    int i = 0;
    for (auto _ : state) {
        i = (i + 7919) % 3000;
        // Making the key string is part of the measured cost. The result is used without a check
        // because the id comes from the same team that filled the table.
        benchmark::DoNotOptimize(heroes.find(std::string(team->actors[size_t(i) % 300]->_id.View()))->second);
        benchmark::DoNotOptimize(items.find(std::string(team->items[size_t(i) % team->items.size()]->_id.View()))->second);
        benchmark::DoNotOptimize(types.find(1 + i));
    }
}
BENCHMARK(AskAccount_HashTables);

/// Lists of squads are sorted by it.
void SquadBattlePower(benchmark::State& state) {
    const BattleContent rows;
    const auto team = MakeTeam(300, 3000);
    for (auto _ : state) benchmark::DoNotOptimize(team->CalcSquadBattlePower(0));
}
BENCHMARK(SquadBattlePower)->Unit(benchmark::kMicrosecond);

/// Whether 50 things can be paid, and whether 50 fit, by an account of 2,000 items. Beside one look at each item of the account.
GameResources FiftyThings(GameResourceOpType op) {
    // Half are gold in amounts 1, 3, up to 49, half are materials from 25000 to 25048, three of
    // each. Those numbers lie beyond the types 1 to 2000 that MakeAnswer gives an account of 2,000
    // items.
    GameResources things = Empty;
    for (int i = 0; i < 50; ++i)
        things.push_back(i % 2 ? GameResourceDataUtil::MakePoint(GameResourceType::Gold, op, i)
                               : GameResourceDataUtil::MakeMaterial(25000 + i, op, 3));
    return things;
}
void Payable(benchmark::State& state, GameResourceOpType op) {
    const BattleContent rows;
    const auto team = MakeTeam(100, 2000);
    // Made once outside the loop, so that only the check itself is timed.
    const GameResources things = FiftyThings(op);
    for (auto _ : state) benchmark::DoNotOptimize(GameResourceDataUtil::GetNotAppliableGameResources(things, *team, 0));
}
BENCHMARK_CAPTURE(Payable, costs, GameResourceOpType::Cost)->Unit(benchmark::kMicrosecond);
BENCHMARK_CAPTURE(Payable, rewards, GameResourceOpType::Reward)->Unit(benchmark::kMicrosecond);

void Payable_OneLookAtAllItems(benchmark::State& state) {
    const BattleContent rows;
    const auto team = MakeTeam(100, 2000);
    for (auto _ : state) {
        int64_t count = 0;
        for (const auto& item : team->items) count += item->count;
        // Without a use of the sum the compiler could drop the whole loop.
        benchmark::DoNotOptimize(count);
    }
}
BENCHMARK(Payable_OneLookAtAllItems)->Unit(benchmark::kMicrosecond);

}  // namespace
