#pragma once

#include "engine/base/PerWorld.h"

namespace game {

/// As long as it lives, what happens is no deed of the player's: something has come, a time is up, or a list only shows what has come of a
/// deed. Lists that are renewed meanwhile stay where he has pulled them, and a popup that opens doesn't take the touch that was meant for
/// what lay there before.
class ByItself {
public:
    ByItself() { ++*count; }
    ~ByItself() { --*count; }
    ByItself(const ByItself&) = delete;
    static bool Happens() { return *count > 0; }

private:
    static inline engine::PerWorld<int32_t> count;
};

}  // namespace game
