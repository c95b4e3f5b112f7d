/*
 * Runs queued chores one by one on a thread of its own. Add puts them at the end and wakes the
 * thread; Run takes the first, works without holding the lock, then removes it.
 */
#include "sandbox/Chores.h"

#include <algorithm>
#include <chrono>
#include <exception>

#include "engine/base/Log.h"

namespace game {

void Chores::Begin(Work each) {
    eachMinute = std::move(each);
    // Queued before the thread starts, so the first round comes at once and not after a minute.
    if (eachMinute) Add("each minute", eachMinute);
    thread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
}

void Chores::Add(const std::string& name, Work work) {
    {
        const std::lock_guard guard(lock);
        if (std::ranges::find(waiting, name, &Chore::name) != waiting.end()) return;
        waiting.push_back({name, std::move(work)});
    }
    changed.notify_all();
}
bool Chores::Has(const std::string& name) {
    const std::lock_guard guard(lock);
    return std::ranges::find(waiting, name, &Chore::name) != waiting.end();
}
void Chores::Rest() {
    std::unique_lock guard(lock);
    changed.wait(guard, [this] { return waiting.empty(); });
}

void Chores::Run(const std::stop_token& stop) {
    for (std::unique_lock guard(lock); !stop.stop_requested();) {
        if (!changed.wait_for(guard, stop, std::chrono::minutes(1), [this] { return !waiting.empty(); })) {
            if (eachMinute && !stop.stop_requested()) waiting.push_back({"each minute", eachMinute});
            continue;
        }
        // It stays in the queue while it is done, so Add, Has and Rest still see it.
        const Chore chore = waiting.front();
        guard.unlock();
        try {
            chore.work(stop);
        } catch (const std::exception& error) {
            LogWarning(chore.name + ": " + error.what());
        }
        guard.lock();
        // Also after a failure, or Rest would wait forever.
        waiting.pop_front();
        changed.notify_all();
    }
}

}  // namespace game
