#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game {

struct RaceData_CostumeCondData;
struct TeamSchema;

struct CostumeConditions {
    /// One of the things that the account's hero `raceType` must have done to earn a costume.
    static bool IsSatisfied(const RaceData_CostumeCondData& cond, int32_t raceType, const TeamSchema& team);
};

}  // namespace game
