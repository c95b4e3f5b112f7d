#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Words that the region doesn't want to read in chat, and those that look like them and may stay. One pattern a line.
struct WordLists {
    /// Those that are built in, until the content network has brought its own.
    static void Fetch();

    static inline String banned = Empty, allowed = Empty;
};

}  // namespace game
