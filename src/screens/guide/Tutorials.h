#pragma once

#include "core/Game.h"
#include "engine/base/Hook.h"

namespace game {

struct TeamSchema;

/// What screens ask about lessons that lead the player by the hand. Whoever gives the lessons sets the answers; without him there are none.
struct Tutorials {
    static inline Hook<bool()> hasRunningOrDelayed{"Tutorials::hasRunningOrDelayed", "lessons"};
    /// Offers the rewards of a lesson that a lost connection kept back; false when there are none.
    static inline Hook<bool(TeamSchema&)> tryRecoverRewards{"Tutorials::tryRecoverRewards", "lessons"};

    static bool HasRunningOrDelayedTutorial() { return hasRunningOrDelayed && hasRunningOrDelayed(); }
    static bool TryRecoveryTutorialRewards(TeamSchema& team) { return tryRecoverRewards && tryRecoverRewards(team); }
};

}  // namespace game
