#pragma once

#include <string_view>

namespace game {

/// What the servers have refused, and to whom, for whoever looks for a fault. Honest clients are hardly ever refused anything; liars are
/// without end, so that only some lines a minute are written, and short ones: whatever somebody else has worded belongs in here.
struct Refusals {
    static void Tell(std::string_view what);
};

}  // namespace game
