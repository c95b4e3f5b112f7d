/*
 * Checks how summed marks become averages, per category and per hero.
 */
#include "screens/hero/ActorRatings.h"

#include <gtest/gtest.h>

#include "data/RankRecords.h"

namespace game {

TEST(ActorRatings, AMarkIsTheAverageOfThoseWhoGaveOne) {
    ActorRatingContext ratings;
    const auto total = [](int32_t type, int32_t sum, int32_t count) {
        return std::make_shared<ActorTotalRatingSchema>(ActorTotalRatingSchema{type, sum, count});
    };
    ratings.totals[3] = {total(0, 17, 2), total(1, 7, 1), total(2, 0, 0)};
    EXPECT_FLOAT_EQ(ratings.GetCategoryTotalRating(3, 0), 8.5f);
    EXPECT_FLOAT_EQ(ratings.GetCategoryTotalRating(3, 1), 7);
    // The categories give 17 / 2 = 8.5, 7 / 1 = 7 and 0, so a category without votes still counts
    // in the divisor of 3.
    EXPECT_FLOAT_EQ(ratings.GetFinalTotalRating(3), 15.5f / 3);
    EXPECT_EQ(ratings.GetFinalTotalRating(4), 0) << "nobody was asked";
}

}  // namespace game
