/*
 * Measures one setting being written and read in a store that already holds 5000 entries, with and
 * without waiting for Finish, beside a bare file write in the same folder. Each benchmark fills
 * its own FullStore before its loop, so the filling isn't timed.
 */
#include <benchmark/benchmark.h>

#include <filesystem>

#include "core/FileUtil.h"
#include "core/LocalSaveData.h"

using namespace game;

namespace {

// Opens the inherited GetInt and SetInt to the benchmarks.
class Settings : public LocalSaveData {
public:
    explicit Settings(KeyValueStore& store) : LocalSaveData(store, "0123456789abcdefgh") {}
    String Prefix() const override { return "Global_"; }
    using LocalSaveData::GetInt;
    using LocalSaveData::SetInt;
};

struct FullStore {
    std::filesystem::path folder = std::filesystem::absolute("build/bench-settings");  // on the disk, not in memory
    KeyValueStore store;
    Settings settings;

    // Members are initialized in the order they are declared: the folder is created before the
    // store gets a path in it, and the settings come last because they need the store.
    FullStore() : store((std::filesystem::create_directories(folder), folder / "settings")), settings(store) {
        for (int i = 0; i < 5000; ++i) store.SetString("entry number " + std::to_string(i), "SACahBevgKI=");
    }
    ~FullStore() { std::filesystem::remove_all(folder); }
};

void SetOneOf5000(benchmark::State& state) {
    FullStore full;
    // Rises with each write, so a set never repeats the value before it.
    int32_t value = 0;
    for (auto _ : state) full.settings.SetInt("UserVolume_Bgm", ++value);
}
BENCHMARK(SetOneOf5000)->Unit(benchmark::kMicrosecond);

void SetOneOf5000AndWaitForTheDisk(benchmark::State& state) {
    FullStore full;
    int32_t value = 0;
    for (auto _ : state) {
        full.settings.SetInt("UserVolume_Bgm", ++value);
        full.store.Finish();
    }
}
BENCHMARK(SetOneOf5000AndWaitForTheDisk)->Unit(benchmark::kMicrosecond);

/// What the disk alone takes for the smallest file.
void WriteOneByteFile(benchmark::State& state) {
    // Used here for its folder, so the file lands on the same disk as the store's.
    FullStore full;
    for (auto _ : state) WriteFileAtomically(full.folder / "byte", "1");
}
BENCHMARK(WriteOneByteFile)->Unit(benchmark::kMicrosecond);

void ReadAgain(benchmark::State& state) {
    FullStore full;
    for (auto _ : state) benchmark::DoNotOptimize(full.settings.GetInt("UserVolume_Bgm", 100));
}
BENCHMARK(ReadAgain);

}  // namespace
