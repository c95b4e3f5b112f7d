/*
 * Counts the world points whose rank in slot 0 is above zero and compares that number with a
 * threshold of five; a team without an adventure record counts none.
 */
#include "account/adventure/FirstSteps.h"

#include <algorithm>

#include "data/AdventureRecords.h"
#include "data/TeamRecords.h"

namespace game {

bool FirstSteps::AreDone(const TeamSchema& team) {
    constexpr int64_t Lamps = 5;
    return CountLamps(team) >= Lamps;
}
int64_t FirstSteps::CountLamps(const TeamSchema& team) {
    const auto isLit = [](const Ptr<WorldPointSchema>& point) { return point->GetRank(0) > 0; };
    return team.adventure ? std::ranges::count_if(team.adventure->points, isLit) : 0;
}

}  // namespace game
