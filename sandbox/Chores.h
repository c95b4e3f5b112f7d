#pragma once

#include <condition_variable>
#include <deque>
#include <mutex>
#include <string>
#include <thread>

#include "engine/base/Func.h"

namespace game {

/// What takes longer than an answer may: done beside the servers, one after the other.
class Chores {
public:
    /// Ends early when it is told to stop.
    using Work = Func<void(const std::stop_token&)>;
    /// `eachMinute` is a chore of its own; none: nothing is done unasked.
    void Begin(Work eachMinute);
    /// What is being done ends early, what waits is forgotten.
    void End() { thread = {}; }

    /// Dropped when one of that name waits or is being done.
    void Add(const std::string& name, Work work);
    bool Has(const std::string& name);
    /// Waits until nothing is left. For tests.
    void Rest();

private:
    struct Chore {
        std::string name;
        Work work;
    };
    void Run(const std::stop_token& stop);

    Work eachMinute;
    std::deque<Chore> waiting;  // the first one is being done
    std::mutex lock;
    std::condition_variable_any changed;
    std::jthread thread;  // last, so that it ends first
};

}  // namespace game
