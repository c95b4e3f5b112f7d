#include "sandbox/Refusals.h"

#include <chrono>
#include <mutex>
#include <utility>

#include "engine/base/Log.h"

namespace game {
namespace {

/// Some of it may be a liar's own words: a line's end in them would begin a line that nobody has written.
std::string Plain(std::string_view text) {
    constexpr size_t Longest = 200;
    std::string plain(text.substr(0, Longest));
    for (char& c : plain)
        if (c < ' ' || c > '~') c = '?';
    return plain + (text.size() > Longest ? " ..." : "");
}

}  // namespace

void Refusals::Tell(std::string_view what) {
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
    engine::LogInfo("refused " + Plain(what));
}

}  // namespace game
