/*
 * Checks that the rank of a cleared stage is read as bits, one for each objective in the order of
 * the stage's list.
 */
#include "account/modes/ClearGrade.h"

#include <gtest/gtest.h>

#include "data/StageRecords.h"

using namespace game;

TEST(ClearGrade, AVictoryIsAnAAndEverythingElseMakesItBetter) {
    StageData stage;
    for (const auto condition : {GameObjectiveConditionType::StageVictory, GameObjectiveConditionType::WithinTimeLimit,
                                 GameObjectiveConditionType::AllPlayerAlived}) {
        stage.rankObjectives.push_back(std::make_shared<RankObjectiveData>());
        stage.rankObjectives.back()->condition = int32_t(condition);
    }
    struct {
        int32_t rank;
        ClearGrade::Grade grade;
    } cases[] = {{0, ClearGrade::NoRank}, {1, ClearGrade::A}, {5, ClearGrade::S}, {7, ClearGrade::SS}, {6, ClearGrade::NoRank}};
    // 5 is bits 0 and 2, victory and one more, so S; 7 is all three, so SS. 6 has both others but
    // no victory, and that is no rank at all.
    for (const auto& c : cases) EXPECT_EQ(ClearGrade::Of(stage, c.rank), c.grade) << c.rank;
}
