#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"

namespace game {

struct TeamSchema;

/// What screens ask about lessons that lead the player by the hand. Whoever gives the lessons sets the answers; without him there are none.
struct Tutorials {
    static inline Func<bool()> hasRunningOrDelayed;
    /// Offers the rewards of a lesson that a lost connection kept back; false when there are none.
    static inline Func<bool(TeamSchema&)> tryRecoverRewards;

    static bool HasRunningOrDelayedTutorial() { return hasRunningOrDelayed && hasRunningOrDelayed(); }
    static bool TryRecoveryTutorialRewards(TeamSchema& team) { return tryRecoverRewards && tryRecoverRewards(team); }
};

}  // namespace game
