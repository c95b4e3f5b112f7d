#pragma once

#include "engine/base/Hook.h"
#include "engine/base/String.h"

namespace game {

/// What the companion tells whoever comes into the camp, before all chatter. A tap on it leads there.
struct CompanionNews {
    String words = Empty;  // empty: nothing
    Func<void()> way;

    static inline Hook<CompanionNews()> latest{"CompanionNews::latest", "the road"};
};

/// Where the story stands, for whoever comes back to it. A tap goes on with it.
struct StorySoFar {
    String words = Empty;  // empty: nobody has told any, or nothing is new since
    Func<void()> way;

    static inline Hook<StorySoFar()> ask{"StorySoFar::ask", "the road"};
};

}  // namespace game
