/*
 * Checks that rare outcomes drawn through Luck keep to their stated rate from the first draws on.
 */
#include "sandbox/Luck.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(Luck, RareThingsComeAsOftenAsToldAlsoInTheFirstDrawsAfterAStart) {
    const List<int32_t> chances{700, 200, 80, 15, 5};  // of a thousand; the last two are the rare ones
    constexpr int Companies = 800, FirstDraws = 20;
    MersenneTwister random(1);
    Luck luck;
    int rare = 0;
    for (int company = 0; company < Companies; ++company)
        for (int i = 0; i < FirstDraws; ++i)
            rare += luck.Of(std::to_string(company), random).GetDistributedPartition("box", chances, 1.0f, random) >= 3;
    // Indexes 3 and 4 hold 15 + 5 of 1000, so 800 * 20 draws should give 320; the 64 allowed
    // either way shuts out 480.
    constexpr double Told = Companies * FirstDraws * 0.02;
    EXPECT_NEAR(rare, Told, Told * 0.2) << "fresh tables give them half again as often";
}

}  // namespace
}  // namespace game
