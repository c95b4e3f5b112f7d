/*
 * Measures the game's data from file to use: decoding and copying containers, loading the authored
 * files with several workers, finding and walking rows, and the sums that screens ask for. The
 * large cases grow authored rows to 20,000 so that size matters, and several benchmarks have a
 * twin doing the same work in a simpler way. BattleContent is set up at the top of the benchmarks
 * that use the authored rows, before anything reads them.
 */
#include <benchmark/benchmark.h>

#include <thread>
#include <unordered_map>

#include "data/BalanceDataLoader.h"
#include "data/BalanceDataSerializer.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/ColorTable.h"
#include "engine/json/Json.h"
#include "engine/record/Copy.h"
#include "engine/record/RecordJson.h"
#include "tests/battle/BattleRunner.h"

using namespace game;

namespace {

/// The authored rows of a map, again and again under new keys, until there are 20,000.
template <class Container, class Row>
Ptr<Container> Of20000Rows(const Container& authored, Dict<int32_t, Ptr<Row>> Container::* map, int32_t Row::* key) {
    // Works on a clone, so the authored container stays as it was for the other benchmarks.
    const Ptr<Container> grown = Clone(authored);
    std::vector<Ptr<Row>> sources;
    for (const auto& [id, row] : authored.*map) sources.push_back(row);
    // The limit is on the map's size, so authored rows count too: with 300 of them, 19,700 are
    // added under keys from 100000000 on. The authored map must have at least one row, or the
    // modulo would divide by zero.
    for (int32_t i = 0; (*grown.*map).size() < 20000; ++i) {
        // Each entry needs a row of its own, since its key is written into it next.
        const Ptr<Row> row = Clone(sources[size_t(i) % sources.size()]);
        (*row).*key = 100000000 + i;
        (*grown.*map).Add((*row).*key, row);
    }
    return grown;
}
Ptr<ItemBalanceData> ManyItems() { return Of20000Rows(ItemRows(), &ItemBalanceData::itemDataMap, &ItemData::itemType); }
Ptr<StageBalanceData> ManyStages() { return Of20000Rows(StageRows(), &StageBalanceData::stageDataMap, &StageData::stageId); }

/// A container from its file, beside a copy of the same record in memory.
template <auto Make>
void Decode(benchmark::State& state) {
    // Comes before Make(), which reads the authored rows. That is also why the container's maker
    // is a template argument and not a finished container.
    const BattleContent rows;
    const auto container = Make();
    // Compiled once ahead of the loop; its size is also the number of bytes reported per
    // iteration.
    const List<uint8_t> file = BalanceDataSerializer::WriteCompiled(container->Type, container.get());
    for (auto _ : state) {
        const RecordType* type = nullptr;
        benchmark::DoNotOptimize(BalanceDataSerializer::ReadCompiled(file, &type));
    }
    state.SetBytesProcessed(state.iterations() * int64_t(file.size()));
}
BENCHMARK(Decode<ManyItems>)->Name("DecodeItems")->Unit(benchmark::kMillisecond);
BENCHMARK(Decode<ManyStages>)->Name("DecodeStages")->Unit(benchmark::kMillisecond);

template <auto Make>
void CopyInMemory(benchmark::State& state) {
    const BattleContent rows;
    const auto container = Make();
    // Copies the same containers that Decode reads, which shows how much of decoding is merely
    // building the rows.
    for (auto _ : state) benchmark::DoNotOptimize(Clone(container));
}
BENCHMARK(CopyInMemory<ManyItems>)->Name("CopyItems")->Unit(benchmark::kMillisecond);
BENCHMARK(CopyInMemory<ManyStages>)->Name("CopyStages")->Unit(benchmark::kMillisecond);

/// What the sign-in does with all files of the authored world.
void LoadAllFiles(benchmark::State& state) {
    RawBalanceData files;
    // Turns each authored JSON file into a record, then into compiled bytes with a coding header,
    // the form LoadMulti is given. None of this is timed. Each name must belong to a known record
    // type, because the result of Find is used directly.
    for (const String& name : BalanceManager::GetFileNames()) {
        const RecordType& type = *RecordType::Find(name);
        const Ptr<void> record = type.create();
        ReadJson(*Json::Load("content/data/" + name + ".json"), type, record.get());
        const auto body = BalanceDataSerializer::WriteCompiled(type, record.get());
        files.Add(name, BalanceDataSerializer::AddCodingHeaderToBytes(body, BalanceDataSerializer::Lib::Compiled));
    }
    for (auto _ : state) {
        // The request is polled until isDone is set, and only then asked for errors. The acquire
        // load makes what the workers wrote before setting the flag visible here, provided they
        // set it with release.
        const auto request = BalanceDataLoader::LoadMulti(files, int(state.range(0)));
        while (!request->isDone.load(std::memory_order_acquire)) std::this_thread::yield();
        if (request->IsError()) state.SkipWithError("a file can't be read");
    }
}
// Wall time, as the loading is shared among workers while this thread only waits.
BENCHMARK(LoadAllFiles)->ArgName("workers")->Arg(1)->Arg(4)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);

/// The dictionary that keeps its file's order, beside the library's that doesn't.
void FindRows(benchmark::State& state) {
    const BattleContent rows;
    const auto items = ManyItems();
    uint32_t i = 0;
    // Jumps through the first 10,000 added keys: offsets 7919, 5838, 3757 and so on. As 7919 and
    // 10000 share no factor, each offset comes up once before the round starts again, and
    // neighbouring lookups are far apart.
    for (auto _ : state) benchmark::DoNotOptimize(items->itemDataMap.Find(int32_t(100000000 + (i += 7919) % 10000)));
}
BENCHMARK(FindRows);

void FindRows_HashTable(benchmark::State& state) {
    const BattleContent rows;
    const auto source = ManyItems();
    std::unordered_map<int32_t, Ptr<ItemData>> items;
    // Takes over the same row pointers, so only the dictionary differs from FindRows. The keys are
    // drawn in the same order too.
    for (const auto& [type, row] : source->itemDataMap) items[type] = row;
    uint32_t i = 0;
    for (auto _ : state) benchmark::DoNotOptimize(items.find(int32_t(100000000 + (i += 7919) % 10000)));
}
BENCHMARK(FindRows_HashTable);

void WalkRows(benchmark::State& state) {
    const BattleContent rows;
    const auto items = ManyItems();
    for (auto _ : state) {
        int64_t sum = 0;
        // Reads a field of each row, so the cost of reaching the rows is included and not just
        // that of stepping through the map.
        for (const auto& [type, row] : items->itemDataMap) sum += row->kindType;
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(WalkRows)->Unit(benchmark::kMicrosecond);

void WalkRows_HashTable(benchmark::State& state) {
    const BattleContent rows;
    const auto source = ManyItems();
    std::unordered_map<int32_t, Ptr<ItemData>> items;
    // The rows are the same objects as in the ordered dictionary; what changes is the map's layout
    // and the order in which they are visited.
    for (const auto& [type, row] : source->itemDataMap) items[type] = row;
    for (auto _ : state) {
        int64_t sum = 0;
        for (const auto& [type, row] : items) sum += row->kindType;
        benchmark::DoNotOptimize(sum);
    }
}
BENCHMARK(WalkRows_HashTable)->Unit(benchmark::kMicrosecond);

void IndexItems(benchmark::State& state) {  // once after each load
    const BattleContent rows;
    const auto items = ManyItems();
    for (auto _ : state) items->PostProcess();
}
BENCHMARK(IndexItems)->Unit(benchmark::kMillisecond);

/// What screens work out while the player's finger is on a slider.
void EnchantPreview(benchmark::State& state) {  // 500 materials of a high level
    const BattleContent rows;
    const ItemBalanceData& items = ItemRows();
    List<Ptr<ItemSchema>> materials = Empty;
    // The 500 materials are alike but separate objects, as a list of chosen items would be.
    for (int i = 0; i < 500; ++i) {
        materials.push_back(std::make_shared<ItemSchema>());
        materials.back()->type = 11;
        materials.back()->grade = materials.back()->rarity = 3;
        materials.back()->level = 100;
    }
    for (auto _ : state) {
        // The experience from the materials feeds both the gold cost and the resulting level, so
        // one iteration is a whole preview.
        const int32_t exp = items.CalcEnchantTotalMaterialExpAmount(11, materials);
        benchmark::DoNotOptimize(items.CalcEnchantGoldCost(11, exp, 3));
        benchmark::DoNotOptimize(items.CalcNewItemLevelAndExp(11, 3, 3, 1, 0, exp));
    }
}
BENCHMARK(EnchantPreview)->Unit(benchmark::kMicrosecond);

// A team whose means don't run out early: the highest gold and honor an int32_t can hold, and a
// million of each item it owns. It reads the item and actor rows while being built, so
// BattleContent has to exist first.
struct RichTeam : TeamSchema {
    RichTeam() {
        gold = honor = INT32_MAX;
        const ActorBalanceData& heroes = ActorRows();
        for (const auto& [type, data] : ItemRows().itemDataMap) {
            // Type 24999 is left out and 25000 is the first taken.
            if (type < 25000) continue;
            items.push_back(std::make_shared<ItemSchema>());
            items.back()->type = type;
            items.back()->count = 1000000;
        }
        for (int i = 0; i < 300; ++i) {
            actors.push_back(std::make_shared<ActorSchema>());
            // Goes round the hero races: with seven of them, hero 7 has the same race as hero 0.
            actors.back()->race = heroes.CachedHeroRaceType()[size_t(i) % heroes.CachedHeroRaceType().size()];
            actors.back()->grade = 6;
            actors.back()->level = 100;
        }
    }
};
void PayableSteps(benchmark::State& state) {  // enchantments and levels of a skill, for somebody who can pay for all
    const BattleContent rows;
    const RichTeam team;
    // RichTeam makes 300 actors, so the first one exists. The skill is the first in its race's
    // list, which must not be empty.
    const ActorSchema& hero = *team.actors[0];
    const int32_t skill = hero.CachedRaceData()->actorSkillList[0]->skillType;
    int64_t steps = 0;
    for (auto _ : state) {
        steps += ActorRows().CalcEnchantTimesByCosts(hero, team, 0);
        steps += SkillRows().GetMaxSkillLevelUpCount(team, hero, skill, 0);
    }
    // Shows the steps found per iteration, which helps to judge the time: more payable steps can
    // mean more work.
    state.counters["steps"] = benchmark::Counter(double(steps), benchmark::Counter::kAvgIterations);
}
BENCHMARK(PayableSteps)->Unit(benchmark::kMicrosecond);

void BornAbilities(benchmark::State& state) {  // of 300 heroes
    const BattleContent rows;
    const RichTeam team;
    // One iteration covers the whole team, so the time shown is for 300 heroes and not for one.
    for (auto _ : state)
        for (const auto& hero : team.actors) benchmark::DoNotOptimize(ActorRows().CalcTotalBornAbility(ActorAbilityType::Stm, *hero));
}
BENCHMARK(BornAbilities)->Unit(benchmark::kMicrosecond);

/// Colours by name, beside a walk through the table's rows.
void FindColours(benchmark::State& state) {
    // The loader is set before Changed() and before the first lookup, so the colours come from the
    // authored table files.
    TableFiles::load = [](const String& name) { return Json::Load("content/table/" + name + ".json"); };
    TableFiles::Changed();
    for (auto _ : state) benchmark::DoNotOptimize(ColorTable::GetColor(ColorType::UI_Text_1));
    // Loader and table are both reset, so nothing set up here carries over into the next
    // benchmark.
    TableFiles::load = nullptr;
    ColorTable::Forget();
}
BENCHMARK(FindColours);

void FindColours_Walking(benchmark::State& state) {
    TableFiles::load = [](const String& name) { return Json::Load("content/table/" + name + ".json"); };
    TableFiles::Changed();
    // Fetched once, after the loader is in place. The reference must not be used after Forget()
    // below.
    const auto& rows = ColorTable::Instance().datas;
    // Compares row by row until the colour turns up, so the cost depends on how far down the table
    // it stands.
    for (auto _ : state)
        benchmark::DoNotOptimize(
            std::find_if(rows.begin(), rows.end(), [](const ColorConfig& row) { return row.type == ColorType::UI_Text_1; }));
    TableFiles::load = nullptr;
    ColorTable::Forget();
}
BENCHMARK(FindColours_Walking);

}  // namespace
