/*
 * Plays the same battle from one seed by bare steps and in frames of several lengths, and expects
 * the same hash and result each time. Another seed must give another hash.
 */
#include <gtest/gtest.h>

#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

struct Course {
    uint64_t hash;
    BattleResult result;
    float seconds;
};

constexpr int32_t FirstRoad = 101110;
// Seconds of battle after which a fight counts as undecided, so the loop surely ends.
constexpr float Patience = 300;

/// `frame` 0: step by step, without an application around it.
Course Fight(int32_t seed, float frame) {
    BattleRunner battle(FirstRoad, seed);
    while (battle.Result() == BattleResult::None && battle.Seconds() < Patience) frame > 0 ? battle.Frame(frame) : battle.Step();
    return {battle.Hash(), battle.Result(), battle.Seconds()};
}

TEST(UndrawnBattle, ASeedDecidesABattleToTheBitHoweverItIsPlayed) {
    const BattleContent content;
    const Course first = Fight(7, 0);
    EXPECT_NE(first.result, BattleResult::None) << "nobody has won after " << first.seconds << " s";
    EXPECT_GT(first.seconds, 5);
    // The 0 repeats the first run unchanged, which tells a battle that can't be repeated from one
    // that depends on its frames.
    for (const float frame : {0.0f, 1 / 60.0f, 0.07f}) {
        const Course again = Fight(7, frame);
        EXPECT_EQ(again.hash, first.hash) << "in frames of " << frame << " s, which took " << again.seconds << " s";
        EXPECT_EQ(again.result, first.result);
    }
    EXPECT_NE(Fight(8, 0).hash, first.hash);
}

}  // namespace
}  // namespace game
