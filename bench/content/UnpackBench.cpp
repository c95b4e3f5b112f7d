/*
 * Compares the game's own LZMA unpacking with the xz command on the same eight containers, with
 * one worker and with eight. The containers are built on first use and shared by both benchmarks,
 * which ask for them before their timed loops so that packing is never measured. Both report speed
 * in unpacked bytes.
 */
#include <benchmark/benchmark.h>

#include <cstdlib>
#include <filesystem>
#include <thread>

#include "content/LzmaFileDecompressor.h"
#include "content/LzmaUtil.h"
#include "core/FileUtil.h"

namespace game {
namespace {

namespace fs = std::filesystem;

constexpr int Files = 8, FileSize = 4 << 20;

/// Containers of text that packs to about a third, made once.
const fs::path& Containers() {
    // A static local runs its initializer once, so later calls only return the path.
    static const fs::path folder = [] {
        const fs::path made = fs::temp_directory_path() / "lantern-unpack-bench";
        fs::create_directories(made);
        Bytes plain(FileSize);
        uint32_t state = 1;
        // The unsigned state wraps around, and its top byte picks one of eight letters: from state
        // 1 the first is 60 % 8 = 4, an 'e'. The fixed start gives the same text in each run.
        for (uint8_t& b : plain) b = uint8_t('a' + ((state = state * 1664525 + 1013904223) >> 24) % 8);
        const Bytes packed = LzmaUtil::Encode(plain);
        for (int i = 0; i < Files; ++i)
            WriteFileAtomically((made / (std::to_string(i) + ".lzma")).string(), std::string(packed.begin(), packed.end()));
        return made;
    }();
    return folder;
}

void Measure(benchmark::State& state) { state.SetBytesProcessed(state.iterations() * Files * int64_t(FileSize)); }

/// As a patch does it: eight bundles, checked and renamed, on so many threads.
void UnpackBundles(benchmark::State& state) {
    const fs::path work = Containers() / "work";
    for (auto _ : state) {
        state.PauseTiming();
        // Each iteration starts from fresh copies in an empty folder, so no result of the last one
        // is in the way.
        fs::remove_all(work);
        fs::create_directories(work);
        for (int i = 0; i < Files; ++i) fs::copy_file(Containers() / (std::to_string(i) + ".lzma"), work / std::to_string(i));
        state.ResumeTiming();
        LzmaFileDecompressor decompressor{int(state.range(0))};
        // All files are queued before the first poll. The naps between polls can lengthen the
        // measured time a little.
        for (int i = 0; i < Files; ++i)
            decompressor.QueueDecompress((work / std::to_string(i)).string(), (work / ("ready" + std::to_string(i))).string(), FileSize);
        while (decompressor.ProcessQueue()) std::this_thread::sleep_for(std::chrono::microseconds(200));
        if (decompressor.GetException()) state.SkipWithError(decompressor.GetException().Message());
    }
    fs::remove_all(work);
    Measure(state);
}
// The work happens on other threads, so wall time is what counts.
BENCHMARK(UnpackBundles)->ArgName("threads")->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);

/// The common command on the same files, so many at a time.
void UnpackWithXz(benchmark::State& state) {
    // The pattern stands outside the quotes so the shell expands it, and it doesn't match the
    // .lzma.out files of earlier iterations. Each file name reaches the inner shell as $0.
    const std::string command = "ls '" + Containers().string() + "'/*.lzma | xargs -n1 -P" + std::to_string(state.range(0)) +
                                " sh -c 'xz --format=lzma -dc \"$0\" > \"$0.out\"'";
    for (auto _ : state)
        if (std::system(command.c_str()) != 0) state.SkipWithError("xz isn't here");
    for (int i = 0; i < Files; ++i) fs::remove(Containers() / (std::to_string(i) + ".lzma.out"));
    Measure(state);
}
BENCHMARK(UnpackWithXz)->ArgName("threads")->Arg(1)->Arg(8)->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace game
