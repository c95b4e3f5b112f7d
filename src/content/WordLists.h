#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Words that the region doesn't want to read in chat, and those that look like them and may stay. One pattern a line.
struct WordLists {
    /// Brings both from the content network, or from this device while they haven't changed. Without them everything may be said.
    static void Fetch();

    static inline String banned = Empty, allowed = Empty;
};

}  // namespace game
