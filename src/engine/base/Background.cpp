/*
 * Counts the running threads under one mutex: InBackground adds one before its thread starts,
 * Leave takes it off, and FinishBackground sleeps until none is left.
 */
#include "engine/base/Background.h"

#include <condition_variable>
#include <mutex>
#include <thread>

#include "engine/base/Guard.h"
#include "engine/base/PerWorld.h"

namespace engine {
namespace {

struct Works {
    std::mutex mutex;
    std::condition_variable ended;
    int running = 0;
};

Works& All() {
    static Works& works = *new Works;  // for good: the last thread still leaves it while the program ends
    return works;
}

void Leave() {
    const std::lock_guard lock(All().mutex);
    if (--All().running == 0) All().ended.notify_all();
}

}  // namespace

void InBackground(Func<void()> work) {
    {
        const std::lock_guard lock(All().mutex);
        ++All().running;
    }
    try {
        std::thread([work = std::move(work), world = WorldValues::Place()]() mutable {
            const WorldValues::Scope scope(world);
            Guarded("work in the background", work);
            // Comes before Leave, so that the captures are destroyed while FinishBackground still
            // waits.
            work = nullptr;  // what it holds goes with it
            Leave();
        }).detach();
    } catch (...) {
        // No thread has started to do this itself; with the count left up, FinishBackground would
        // wait for ever.
        Leave();
        throw;
    }
}

void FinishBackground() {
    std::unique_lock lock(All().mutex);
    All().ended.wait(lock, [] { return All().running == 0; });
}

}  // namespace engine
