#include "sandbox/Refusals.h"

#include <chrono>
#include <mutex>
#include <utility>

#include "engine/base/Log.h"

namespace game {

void Refusals::Tell(const std::string& what) {
    using Clock = std::chrono::steady_clock;
    constexpr int Most = 100;
    static std::mutex lock;
    static Clock::time_point begin;
    static int count = 0;
    int untold = 0;
    {
        const std::lock_guard guard(lock);
        if (const auto now = Clock::now(); now > begin + std::chrono::minutes(1)) {
            begin = now;
            untold = std::exchange(count, 0) - Most;
        }
        if (++count > Most) return;
    }
    if (untold > 0) engine::LogInfo("refused " + std::to_string(untold) + " more");
    engine::LogInfo("refused " + what);
}

}  // namespace game
