#pragma once

#include <string>

namespace game {

/// What the servers have refused, and to whom, for whoever looks for a fault. Honest clients are hardly ever refused anything; liars are
/// without end, so that only some lines a minute are written.
struct Refusals {
    static void Tell(const std::string& what);
};

}  // namespace game
