/*
 * Converts between the ways to count a mission's degrees and looks up what belongs to a degree. A
 * flat degree is split by lowerDegreeNums into a higher degree and a place within it. Despite its
 * name, difficultiesByDegree is indexed by the higher degree, while energy costs, stage ids and
 * battle powers go by the flat one.
 */
#include <algorithm>
#include <limits>

#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RewardRecords.h"

namespace game {

std::optional<MissionData::HigherAndLower> MissionData::GetHigherAndLowerDegree(int32_t degree) const {
    if (degree < 0) return std::nullopt;
    // With counts {3, 2}, degree 4 passes the first group as 4 - 3 = 1 and gives {1, 1}; degree 5
    // is past the end.
    for (int32_t higher = 0; higher < std::ssize(lowerDegreeNums); ++higher) {
        const int32_t count = lowerDegreeNums[size_t(higher)];
        if (degree < count) return HigherAndLower{higher, degree};
        degree -= count;
    }
    return std::nullopt;
}
int32_t MissionData::GetDegreeByHigherAndLower(int32_t higher, int32_t lower) const {
    // The inverse: {1, 1} gives 1 + 3 = 4. `lower` isn't checked against its group's size.
    for (int32_t i = 0; i < higher; ++i) lower += lowerDegreeNums.ValueAt(i, 0);
    return lower;
}

std::pair<int32_t, int32_t> MissionData::GetHigherDegreeRangeOfDifficulty(int32_t difficulty) const {
    std::pair range{std::numeric_limits<int32_t>::max(), std::numeric_limits<int32_t>::min()};
    for (int32_t higher = 0; higher < std::ssize(difficultiesByDegree); ++higher)
        if (difficultiesByDegree[size_t(higher)] == difficulty) range = {std::min(range.first, higher), higher};
    return range;
}

MissionData::DifficultyPosition MissionData::GetDifficultyAndDifficultyDegree(int32_t degree) const {
    const auto place = GetHigherAndLowerDegree(degree);
    if (difficultiesByDegree.empty() || !place) return {};
    const auto difficultyOf = [this](int32_t higher) { return difficultiesByDegree.ValueAt(higher, 0); };
    DifficultyPosition position{difficultyOf(place->higher), 0, place->lower};
    for (int32_t higher = 0; higher < std::ssize(lowerDegreeNums); ++higher)
        if (difficultyOf(higher) == position.difficulty) position.degreeCount += lowerDegreeNums[size_t(higher)];
    // Only the unbroken run before this one counts, so a difficulty's higher degrees must be
    // adjacent. With counts {3, 2, 4} and difficulties {1, 1, 2}, degree 4 becomes 1 + 3 = 4 of 5.
    for (int32_t higher = place->higher - 1; higher >= 0 && difficultyOf(higher) == position.difficulty; --higher)
        position.degree += lowerDegreeNums[size_t(higher)];
    return position;
}

int32_t MissionData::GetEnergyCostByDegree(int32_t degree) const {
    if (energyCostsByDegree.empty()) return 0;
    // The check for empty must come first, as clamp needs an upper bound of at least 0.
    return energyCostsByDegree[size_t(std::clamp<int64_t>(degree, 0, std::ssize(energyCostsByDegree) - 1))];
}
int32_t MissionData::GetDegreeByStageId(int32_t stageId) const {
    // If degrees share a stage, the lowest wins.
    const auto found = std::ranges::find(stageIdsByDegree, stageId);
    return found == stageIdsByDegree.end() ? -1 : int32_t(found - stageIdsByDegree.begin());
}
int32_t MissionData::GetStageIdByDegree(int32_t degree) const { return stageIdsByDegree.ValueAt(degree, -1); }
int32_t MissionData::GetBattlePower(int32_t degree) const { return suggestedBattlePowersByDegree.ValueAt(degree, -1); }

Ptr<GameResourceData> MissionData::GetChargeCost(int32_t charged) const {
    return chargeCosts.empty() ? nullptr : chargeCosts[size_t(std::clamp<int64_t>(charged, 0, std::ssize(chargeCosts) - 1))];
}

bool MissionData::IsActiveMission(int64_t now) const {
    if (!plan) return false;
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now);
    // The end is exclusive: a range from 100 to 200 is active at 100 but not at 200.
    return range.start <= now && now < range.end;
}

}  // namespace game
