#pragma once

#include <cstdint>

namespace game {

struct TeamSchema;

/// A young company finds something new on the festival's wall morning by morning: it can read all of it, and has something to come back
/// for.
struct Mornings {
    /// Which morning brings what. Gear is what lacks in the first days, a strong hero where the road grows steep.
    enum : int64_t {
        DoorFrame = 1,
        HoldTheStall = 1,
        Parcels = 2,
        Practice = 3,
        Season = 4,
        TurningPlate = 4,
        DailyList = 5,
        SecondWeek = 7,
        SortingNight = 8,
        ThirdWeek = 14,
        FourthWeek = 21,
        WeeksOfTheYear = 28
    };

    /// How many a company has seen since its first evening. Whoever has lit many lamps knows his way about, and has seen them all.
    static int64_t SeenBy(const TeamSchema& team, int64_t now);
};

}  // namespace game
