/*
 * Checks how a running degree number is cut into a higher and a lower degree and back, and how the
 * higher degrees are grouped by difficulty.
 */
#include <gtest/gtest.h>

#include "data/MissionRecords.h"

namespace game {

TEST(MissionRules, DegreesAreCutIntoHigherOnesAndDifficulties) {
    MissionData mission;
    mission.lowerDegreeNums = {3, 3, 5};
    using Place = MissionData::HigherAndLower;
    // The 3 + 3 + 5 lower degrees are numbered 0 to 10 in one run: 10 - 3 - 3 leaves lower degree
    // 4 of the third.
    const struct {
        int32_t degree;
        std::optional<Place> place;
    } places[] = {{0, Place{0, 0}}, {2, Place{0, 2}}, {3, Place{1, 0}}, {10, Place{2, 4}}, {11, std::nullopt}, {-1, std::nullopt}};
    for (const auto& c : places) {
        EXPECT_EQ(mission.GetHigherAndLowerDegree(c.degree), c.place) << c.degree;
        if (c.place) EXPECT_EQ(mission.GetDegreeByHigherAndLower(c.place->higher, c.place->lower), c.degree);
    }

    using Position = MissionData::DifficultyPosition;
    // A position holds the difficulty, how many degrees it has in total, and the place in the
    // current stretch. With 0, 1, 0 the total is 3 + 5 = 8.
    const struct {
        List<int32_t> difficulties;
        int32_t degree;
        Position position;
    } positions[] = {
        {{0, 0, 1}, 4, {0, 6, 4}},
        {{0, 0, 1}, 7, {1, 5, 1}},
        {{0, 1, 0}, 7, {0, 8, 1}},  // counted anew after another difficulty
        {{}, 7, {0, 0, 0}},
    };
    for (const auto& c : positions) {
        mission.difficultiesByDegree = c.difficulties;
        EXPECT_EQ(mission.GetDifficultyAndDifficultyDegree(c.degree), c.position) << c.degree;
    }
    mission.difficultiesByDegree = {0, 0, 1};
    EXPECT_EQ(mission.GetHigherDegreeRangeOfDifficulty(0), std::pair(0, 1));
    const auto none = mission.GetHigherDegreeRangeOfDifficulty(2);
    // A difficulty that does not occur gives a range whose first exceeds its second, so a loop
    // over it does not run.
    EXPECT_GT(none.first, none.second);
}

}  // namespace game
