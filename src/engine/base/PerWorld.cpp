#include "engine/base/PerWorld.h"

#include <algorithm>
#include <cstdlib>
#include <mutex>
#include <stdexcept>

namespace engine {
namespace {

/// While something is made or ended. Whatever is made may ask for more.
std::recursive_mutex& Making() {
    static std::recursive_mutex& mutex = *new std::recursive_mutex;
    return mutex;
}

thread_local WorldValues* latest = nullptr;  // entered by this thread

}  // namespace

constinit thread_local WorldValues* WorldValues::current = nullptr;

WorldValues& WorldValues::OfProcess() {
    static WorldValues& values = *new WorldValues(nullptr);  // for good: each of them ends by itself, see Make
    return values;
}

WorldValues::~WorldValues() {
    EndAll();
    Leave();
    if (current == this) current = latest;
}

void WorldValues::Leave() {
    WorldValues** at = &latest;
    while (*at && *at != this) at = &(*at)->outer;
    if (*at) *at = outer;
}

void WorldValues::Enter() {
    Leave();
    outer = latest;
    current = latest = this;
}

void* WorldValues::Make(Slot& slot, void* (*make)(void* context), void* context, void (*end)(void* value)) {
    const std::lock_guard hold(Making());
    if (void* made = Find(slot)) return made;  // by another thread
    if (!slot) {
        static uint32_t last = 0;
        if (last + 1 == Most) throw std::length_error("too many variables per world");
        slot = ++last;
    }
    void* const value = make(context);
    kept.push_back({slot, end});
    values[slot].store(value, std::memory_order_release);
    // The process's end as other static objects do: before what they were made of.
    if (!world) std::atexit([] { OfProcess().EndLatest(); });
    return value;
}

void WorldValues::End(const Slot& slot) {
    if (Find(slot)) End(Kept{slot, nullptr});
}

void WorldValues::End(Kept which) {
    void* value = nullptr;
    {
        const std::lock_guard hold(Making());
        const auto found = std::find_if(kept.begin(), kept.end(), [&](const Kept& k) { return k.slot == which.slot; });
        if (found == kept.end()) return;
        which = *found;
        kept.erase(found);
        value = values[which.slot].exchange(nullptr);
    }
    which.end(value);  // it may wait for a thread that asks for others
}

void WorldValues::EndLatest() {
    if (!kept.empty()) End(kept.back());
}

void WorldValues::EndAll() {
    while (!kept.empty()) EndLatest();
}

}  // namespace engine
