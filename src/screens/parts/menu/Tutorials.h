#pragma once

#include <utility>

#include "core/Game.h"
#include "engine/base/Hook.h"

namespace game {

struct TeamSchema;

/// What screens ask about lessons that lead the player by the hand. Whoever gives the lessons sets the answers; without him there are none.
struct Tutorials {
    static inline Hook<bool()> hasRunningOrDelayed{"Tutorials::hasRunningOrDelayed", "lessons"};
    /// Offers the rewards of a lesson that a lost connection kept back; false when there are none.
    static inline Hook<bool(TeamSchema&)> tryRecoverRewards{"Tutorials::tryRecoverRewards", "lessons"};
    /// Whether the company has just lost a battle of the road, and nobody has spoken of it yet. Null while there is no road.
    static inline Hook<bool*()> defeatToExplain{"Tutorials::defeatToExplain", "the field"};
    /// The lamp that the popup on top is about, as area and order.
    static inline Hook<std::pair<int32_t, int32_t>()> lampOfEntry{"Tutorials::lampOfEntry", "the field"};
    /// The forge plays how one of its special things is made, and tells whether it came to its end. False: not now.
    static inline Hook<bool(int32_t itemType, Func<void(bool)> done)> playCraftEffect{"Tutorials::playCraftEffect", "the forge"};

    static bool HasRunningOrDelayedTutorial() { return hasRunningOrDelayed && hasRunningOrDelayed(); }
    static bool TryRecoveryTutorialRewards(TeamSchema& team) { return tryRecoverRewards && tryRecoverRewards(team); }
};

}  // namespace game
