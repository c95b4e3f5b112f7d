#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game {

struct RaceData_CostumeCondData;
struct TeamSchema;

enum class CostumeType : int32_t {
    Default,
    Grade5,
    Awakening,
    Event01 = 101,
    Event02,
    Event03,
    Event04,
    Event05,
    Event06,
    Event07,
    Event08,
    Event09,
    Event10,
    All = 1000,
    Limit = 2000
};

/// Who may wear what. Costumes are named together with their race (RaceTypeUtil).
class CostumeManager {
public:
    /// Everybody owns the first costume of each race.
    static bool HasCostume(const TeamSchema& team, int32_t raceAndCostume) { return IsWearable(team, raceAndCostume, false); }
    /// `includeConditionCheck`: it is enough to have earned it.
    static bool IsWearable(const TeamSchema& team, int32_t raceAndCostume, bool includeConditionCheck);
    /// False for a costume without conditions: it can't be earned.
    static bool IsAllConditionsSatisfied(const TeamSchema& team, int32_t raceAndCostume);
    /// One of the things that the team's hero `raceType` must have done to earn a costume.
    static bool IsSatisfied(const RaceData_CostumeCondData& cond, int32_t raceType, const TeamSchema& team);
};

}  // namespace game
