/*
 * Times the engine's core: records written, read and cloned, frames of an idle world, and looks
 * through references. The record benchmarks share one store and its compiled bytes, each made on
 * first use and kept for the process. Engine paths stand beside code written by hand for the one
 * class, and the idle and look-up benchmarks beside the barest form of the same work, so the
 * difference is the price of the general way.
 */
#include <benchmark/benchmark.h>

#include <cstring>

#include "bench/Allocations.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/record/Compiled.h"
#include "engine/record/Copy.h"
#include "engine/record/Record.h"
#include "engine/record/RecordJson.h"

using namespace engine;

namespace {

// ---- 50 MB of records, through the type table and by code for this one class ----

struct Ware {
    int32_t type = 1, group = 2, level = 3, count = 4, rarity = 5, chance = 6, cost = 7, power = 8, heal = 9, speed = 10;
    int64_t begins = 1704067200000, ends = 1735689600000, bought = 0;
    float weight = 1.5f, size = 0.25f;
    String name = "Stained Mill Ring", about = "Smells of wet thread. It creaks when you lie.", sign = "ring-mill-3";
    static const RecordType Type;
};
struct Store {
    List<Ptr<Ware>> wares = Empty;
    static const RecordType Type;
};

}  // namespace

// RecordsDecodedByHand reads the fields in this order and at these sizes, so a change here or in
// Ware has to be made there too.
RECORD(Ware, type, group, level, count, rarity, chance, cost, power, heal, speed, begins, ends, bought, weight, size, name, about, sign)
RECORD(Store, wares)

namespace {

constexpr size_t Bytes = 50'000'000;

const Store& FullStore() {
    static const Store store = [] {
        // One ware is written alone to learn its size. By the layout read below it takes 155
        // bytes, which makes about 322,000 wares.
        CompiledWriter one;
        one.Write(std::make_shared<Ware>().get());
        Store made;
        // Each ware is an object of its own, so that readers and cloners face as many allocations
        // as real records would bring.
        for (size_t i = 0; i < Bytes / one.Bytes().size(); ++i) made.wares.push_back(std::make_shared<Ware>());
        return made;
    }();
    return store;
}
const std::vector<uint8_t>& Compiled() {
    static const std::vector<uint8_t> bytes = [] {
        CompiledWriter writer;
        writer.Write(&FullStore());
        return writer.Take();
    }();
    return bytes;
}

// Clones are also counted in compiled bytes, which puts them on one scale with reading and
// writing. Only the JSON benchmark counts its own text instead.
void Report(benchmark::State& state) { state.SetBytesProcessed(state.iterations() * int64_t(Compiled().size())); }

void RecordsPlainCopy(benchmark::State& state) {
    Compiled();  // made before the time runs
    for (auto _ : state) {
        // One allocation and one block copy: the mark against which the decoders can be held.
        std::vector<uint8_t> copy = Compiled();
        benchmark::DoNotOptimize(copy.data());
    }
    Report(state);
}
void RecordsDecoded(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(CompiledReader(Compiled()).Read<Store>());
    Report(state);
}
void RecordsDecodedByHand(benchmark::State& state) {
    for (auto _ : state) {
        const uint8_t* at = Compiled().data() + 4;  // the store's marker
        const auto take = [&](auto& value) {
            // Copied bytewise, because the texts between the numbers leave them at addresses that
            // need not be aligned.
            std::memcpy(&value, at, sizeof value);
            at += sizeof value;
        };
        const auto text = [&](String& value) {  // marker, then a length below 128
            // The length is a single byte, so a text of 128 bytes or more would be misread.
            // \"Stained Mill Ring\" takes 2 + 17 = 19 bytes.
            value = std::string_view(reinterpret_cast<const char*>(at) + 2, at[1]);
            at += 2 + at[1];
        };
        // Steps over the one byte that stands before the list's count.
        ++at;
        int32_t count = 0;
        take(count);
        Store store;
        for (int32_t i = 0; i < count; ++i) {
            const auto ware = std::make_shared<Ware>();
            // Each ware has a marker of four bytes, as the store has.
            at += 4;
            // The comma operator works strictly from left to right, so the reads follow the order
            // of the bytes.
            take(ware->type), take(ware->group), take(ware->level), take(ware->count), take(ware->rarity), take(ware->chance);
            take(ware->cost), take(ware->power), take(ware->heal), take(ware->speed);
            take(ware->begins), take(ware->ends), take(ware->bought), take(ware->weight), take(ware->size);
            text(ware->name), text(ware->about), text(ware->sign);
            store.wares.push_back(ware);
        }
        // Catches a field that was added or resized on one side only, since the end is then
        // missed. Two swapped fields of equal size would pass unnoticed.
        if (at != Compiled().data() + Compiled().size()) state.SkipWithError("read otherwise than written");
        benchmark::DoNotOptimize(store);
    }
    Report(state);
}
void RecordsEncoded(benchmark::State& state) {
    for (auto _ : state) {
        CompiledWriter writer;
        writer.Write(&FullStore());
        benchmark::DoNotOptimize(writer.Bytes().data());
    }
    Report(state);
}
void RecordsCloned(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(Clone(FullStore()));
    Report(state);
}
void RecordsClonedByHand(benchmark::State& state) {
    for (auto _ : state) {
        Store copy;
        // Copies the ware itself and not just the pointer, so that the copy shares none with the
        // store.
        for (const auto& ware : FullStore().wares) copy.wares.push_back(std::make_shared<Ware>(*ware));
        benchmark::DoNotOptimize(copy);
    }
    Report(state);
}
void RecordsFromJson(benchmark::State& state) {
    // Written once before the loop, so only the reading is timed.
    const std::string json = ToJson(FullStore());
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<Store>(json));
    state.SetBytesProcessed(state.iterations() * int64_t(json.size()));
}
BENCHMARK(RecordsPlainCopy)->Unit(benchmark::kMillisecond);
BENCHMARK(RecordsDecoded)->Unit(benchmark::kMillisecond);
BENCHMARK(RecordsDecodedByHand)->Unit(benchmark::kMillisecond);
BENCHMARK(RecordsEncoded)->Unit(benchmark::kMillisecond);
BENCHMARK(RecordsCloned)->Unit(benchmark::kMillisecond);
BENCHMARK(RecordsClonedByHand)->Unit(benchmark::kMillisecond);
BENCHMARK(RecordsFromJson)->Unit(benchmark::kMillisecond);

// ---- what waits and moves while nothing else happens ----

class Bystander : public Component {
    COMPONENT(Bystander, Component)
public:
    float value = 0;
};
MEMBERS(Bystander)

Routine WaitForFrames() {
    while (true) co_await NextFrame();
}

/// 1,000 of them; 0: the world alone.
template <bool hasRoutines, bool hasTweens>
void IdleFrames(benchmark::State& state) {
    World world;
    for (int i = 0; i < 1000; ++i) {
        Bystander& one = world.Create("one").Add<Bystander>();
        if (hasRoutines) world.Start(one, WaitForFrames());
        // At 0.016 s a step, a tween of a million seconds lasts 62.5 million frames, so none ends
        // while the time runs.
        if (hasTweens) world.GetTweens().Run(&one, 0, 1, {.seconds = 1e6f}, [&one](float value) { one.value = value; });
    }
    // What happens only in the first frames is over before allocations are counted.
    for (int i = 0; i < 3; ++i) world.Step(0.016f);
    const uint64_t before = allocations;
    for (auto _ : state) world.Step(0.016f);
    // The sum over all timed frames, not a figure for one frame.
    state.counters["allocations"] = double(allocations - before);
}
BENCHMARK(IdleFrames<false, false>)->Name("FrameOfObjectsAlone")->Unit(benchmark::kMicrosecond);
BENCHMARK(IdleFrames<true, false>)->Name("FrameWithRoutines")->Unit(benchmark::kMicrosecond);
BENCHMARK(IdleFrames<false, true>)->Name("FrameWithTweens")->Unit(benchmark::kMicrosecond);

// ---- 100,000 looks through references ----

template <class Reference>
void LookUps(benchmark::State& state) {
    World world;
    std::vector<Reference> all;
    all.reserve(100'000);
    // The pointer is stored as it is or turned into a Ref, depending on the template argument; the
    // loop below is the same for both.
    for (int i = 0; i < 100'000; ++i) all.push_back(&world.Create("one").Add<Bystander>());
    for (auto _ : state) {
        float sum = 0;
        for (const Reference& one : all)
            if (one) sum += one->value;
        // The values are all 0, so the sum means nothing; it is used here only to keep the looks
        // from being removed.
        benchmark::DoNotOptimize(sum);
    }
    state.SetItemsProcessed(state.iterations() * int64_t(all.size()));
}
BENCHMARK(LookUps<Ref<Bystander>>)->Name("LookUpsByRef")->Unit(benchmark::kMicrosecond);
BENCHMARK(LookUps<Bystander*>)->Name("LookUpsByPointer")->Unit(benchmark::kMicrosecond);

// ---- 2,000 questions for something that there is once: as many as a full frame asks ----

Ref<Bystander> ofProcess;
PerWorld<Ref<Bystander>> ofWorld;

// Takes the variable itself as a template argument, which needs static storage; hence the two
// stand outside any function.
template <auto& variable>
void Ask(benchmark::State& state) {
    World world;
    // Set anew in each run, because the object lives in that run's own world.
    variable = &world.Create("one").Add<Bystander>();
    for (auto _ : state)
        for (int i = 0; i < 2000; ++i) {
            Bystander* found = variable.Get();
            benchmark::DoNotOptimize(found);
            // Makes the compiler take memory as changed, so it must look the variable up again
            // each time instead of once for all 2,000.
            benchmark::ClobberMemory();
        }
}
BENCHMARK(Ask<ofProcess>)->Name("AskForTheOneOfTheProcess")->Unit(benchmark::kMicrosecond);
BENCHMARK(Ask<ofWorld>)->Name("AskForTheOneOfTheWorld")->Unit(benchmark::kMicrosecond);

}  // namespace
