#pragma once

#include <cstdint>

namespace game {

class Quest;
struct WorldPointData;

/// A lamp of the road that one could light today: open, still dark, and asking for no more power than the company has.
struct DarkLamp {
    /// The story has come so far, in the main areas and beside them.
    static bool IsToldNow(const WorldPointData& lamp);
    /// The hardest of them, none of which is `except`. Null: there is none.
    static const WorldPointData* Find(int32_t except);
    /// The same where the main story doesn't lead, as long as its own next lamp is too much and this one is worth the walk: one passes
    /// such lamps by.
    static const WorldPointData* FindBesideTheStory();
    /// It asks for no more than the company has, whether it burns or not.
    static bool IsWithinReach(const WorldPointData& lamp);
    /// Whoever goes on can win the next fight, the story's or that one.
    static bool IsAnyWithinReach();
    /// It asks for so much that the company still gains something there.
    static bool IsWorthTheWalk(const WorldPointData& lamp);
    /// So does one of the quest's fights, or it has none.
    static bool IsWorthTheWalk(const Quest& quest);
};

}  // namespace game
