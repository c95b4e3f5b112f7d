/*
 * Renders the authored sounds and tunes into .ogg files on all cores. The tables are flattened
 * into a list of jobs, one for each file, and the threads draw from it through a shared counter
 * until it is used up. A job that throws only adds its text to the failures, so the other files
 * still get made, and the run as a whole fails once the threads have joined. The static objects at
 * the end offer this work, and a check of the scores, by name.
 */
#include "tools/content/sound/MakeSounds.h"

#include <malloc.h>
#include <algorithm>
#include <atomic>
#include <chrono>
#include <cstdio>
#include <ctime>
#include <filesystem>
#include <mutex>
#include <stdexcept>
#include <thread>

#include "tools/content/Command.h"
#include "tools/content/sound/Band.h"
#include "tools/content/sound/SoundFile.h"

namespace content {
namespace {

struct Job {
    std::string name;
    // Points into the tables, which must outlive the jobs.
    const Json* entry;
    enum { Sound, Tune, Stinger } kind;
    int take = 0;
};

/// Long ones first, so that all hands are busy to the end.
std::vector<Job> ListJobs(const SoundTables& tables) {
    std::vector<Job> jobs;
    const auto tunes = [&](const char* table, const std::string& prefix, auto kind) {
        for (const Json& tune : (*tables.music)[table])
            if (tune.IsObject()) jobs.push_back({prefix + std::string(tune.Name()), &tune, kind});
    };
    tunes("tunes", "bgm_", Job::Tune);
    tunes("variations", "bgm_", Job::Tune);
    tunes("stingers", "ui_tune_", Job::Stinger);
    for (const bool loops : {true, false})
        for (const Json& sound : (*tables.sounds)["sounds"]) {
            const std::string name(sound.Name());
            if (name.starts_with("kit_") || sound.Has("loop") != loops) continue;
            // Takes count from 0 but file names from 2: three takes of "step" become step, step_2
            // and step_3. Without "takes" there is one.
            for (int take = 0; take < sound["takes"].Int(1); ++take)
                jobs.push_back({take ? name + "_" + std::to_string(take + 1) : name, &sound, Job::Sound, take});
        }
    return jobs;
}

struct Cost {
    std::atomic<double> sound = 0, making = 0, writing = 0;  // seconds; the last two of one core
};

// Computing time of the calling thread, so waiting for a core doesn't count. Both readings of a
// difference must come from the same thread.
double CoreSeconds() {
    timespec now;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &now);
    return double(now.tv_sec) + double(now.tv_nsec) * 1e-9;
}

void Make(const SoundTables& tables, const Job& job, const std::string& folder, Cost& cost) {
    const double began = CoreSeconds();
    // Tunes always loop and stingers never do; a sound loops if its entry has "loop".
    const bool loops = job.kind == Job::Tune || (job.kind == Job::Sound && job.entry->Has("loop"));
    const Stereo sound = job.kind == Job::Sound
                             ? MakeSound(tables, job.entry->Name(), job.take)
                             : PlayTune(tables, Tune(*tables.music, *job.entry), loops ? TuneEnd::Loops : TuneEnd::Fades);
    const double made = CoreSeconds();
    WriteSound(sound, loops, folder + "/" + job.name + ".ogg");
    cost.sound += double(sound.Frames()) / SampleRate;
    cost.making += made - began;
    cost.writing += CoreSeconds() - made;
}

}  // namespace

void MakeSounds(const std::string& sourceFolder, const std::string& outputFolder, const std::vector<std::string>& only) {
    const SoundTables tables = SoundTables::Load(sourceFolder);
    std::vector<Job> jobs = ListJobs(tables);
    // Compares whole file names without the ending, so a tune needs its "bgm_" and a further take
    // its number.
    if (!only.empty()) std::erase_if(jobs, [&](const Job& job) { return std::find(only.begin(), only.end(), job.name) == only.end(); });
    std::filesystem::create_directories(outputFolder);
    // Tunes take 30 MB buffers one after the other. Handing them back to the system each time costs a fifth of all the work.
    mallopt(M_ARENA_MAX, 1);
    // Blocks below 32 MiB now come from the heap, and up to 1 GiB of free heap is kept. With a
    // single arena, one thread can reuse what another has freed.
    mallopt(M_MMAP_THRESHOLD, 32 << 20);
    mallopt(M_TRIM_THRESHOLD, 1 << 30);

    std::atomic<size_t> next = 0;
    std::mutex mutex;
    std::string failures;
    Cost cost;
    const auto work = [&] {
        // The atomic step gives each index to one thread only. Every thread runs past the end once
        // and stops there.
        for (size_t i; (i = next++) < jobs.size();) {
            try {
                Make(tables, jobs[i], outputFolder, cost);
            } catch (const std::exception& error) {
                const std::lock_guard lock(mutex);
                failures += jobs[i].name + ": " + error.what() + "\n";
            }
        }
    };
    std::vector<std::thread> hands;
    // Counts from 1 because the calling thread works too: 8 cores and 3 jobs start 2 more threads.
    // The core count may be reported as 0, hence the lower bound of 1.
    for (size_t i = 1; i < std::min<size_t>(std::max(std::thread::hardware_concurrency(), 1u), jobs.size()); ++i) hands.emplace_back(work);
    work();
    for (std::thread& hand : hands) hand.join();
    if (!failures.empty()) throw std::runtime_error(failures);
    if (only.empty())
        std::printf("%zu sounds, %.0f s long: made in %.0f s of one core, written in %.0f s\n", jobs.size(), cost.sound.load(),
                    cost.making.load(), cost.writing.load());
}

static const Maker sounds("sound", {"sound"},
                          [](const std::string& source, const std::string& output) { MakeSounds(source + "/sound", output); });

static const Checker wrongNotes("music", [](const std::string& source) {
    const SoundTables tables = SoundTables::Load(source + "/sound");
    std::vector<std::string> faults;
    for (const char* table : {"tunes", "variations", "stingers"})
        for (const Json& tune : (*tables.music)[table])
            if (tune.IsObject())
                for (std::string& fault : FindWrongNotes(Tune(*tables.music, tune)))
                    faults.push_back("sound/music.json: " + std::move(fault));
    return faults;
});

static const Command play("sound", "SOURCE OUTPUT [NAME...]", "makes sounds and tunes of SOURCE (content/sound) into OUTPUT",
                          [](Arguments arguments) {
                              if (arguments.size() < 2) throw std::runtime_error("needs SOURCE and OUTPUT");
                              MakeSounds(arguments[0], arguments[1], {arguments.begin() + 2, arguments.end()});
                              return 0;
                          });

}  // namespace content
