/*
 * Pins down with fixed numbers what the seeded generator draws, and how a weighted lottery picks a
 * place and lowers the modifier of the entry it hit. The generator tests compare against known
 * outputs and keep two equally seeded generators in step to count the numbers used. The lottery
 * tests feed in scripted or seeded numbers and pass the same modifier list from call to call,
 * since that list is the lottery's memory.
 */
#include <gtest/gtest.h>

#include "core/KnockBackLottery.h"
#include "engine/base/List.h"

using namespace game;

namespace {

// Replays the given numbers in order. at() throws once they run out, so a lottery that drew more
// numbers than the script holds would fail its test.
struct Scripted : RandomGenerator {
    explicit Scripted(std::vector<double> values) : values(std::move(values)) {}
    double NextDouble() override { return values.at(next++); }
    std::vector<double> values;
    size_t next = 0;
};

}  // namespace

TEST(SeededRandom, DrawsWhatEveryOtherGameDraws) {
    MersenneTwister reference(5489);
    EXPECT_EQ(reference.genrand_int32(), 3499211612u);
    // One number is already gone and this drops 9,998 more, which makes the next one the 10,000th.
    for (int i = 2; i < 10000; ++i) reference.genrand_int32();
    EXPECT_EQ(reference.genrand_int32(), 4123659995u);  // the 10,000th, as the generator's authors give it

    MersenneTwister seeded(1);
    for (const int expected : {4, 9, 7, 9, 0, 1, 3, 9, 1, 2}) EXPECT_EQ(seeded.Next(0, 9), expected);
}

TEST(SeededRandom, RangesHoldBothEndsAndTakeOneNumberEach) {
    MersenneTwister a(7), b(7);
    bool sawLow = false, sawHigh = false;
    for (int i = 0; i < 1000; ++i) {
        const int drawn = a.Next(3, -2);
        EXPECT_TRUE(drawn >= -2 && drawn <= 3);
        sawLow |= drawn == -2;
        sawHigh |= drawn == 3;
        // Equal bounds must still use up a number, or b would fall behind a and the comparison
        // after the loop would fail.
        EXPECT_EQ(b.Next(5, 5), 5);
    }
    EXPECT_TRUE(sawLow && sawHigh);
    EXPECT_EQ(a.Next(), b.Next());

    List<int> order = {1, 2, 3, 4}, one = {1};
    Shuffle(a, order);
    Shuffle(a, one);
    // Shuffling four entries takes three numbers and shuffling one takes none, so b draws three to
    // catch up.
    for (int i = 0; i < 3; ++i) b.Next();
    EXPECT_EQ(a.Next(), b.Next());
    std::sort(order.begin(), order.end());
    EXPECT_EQ(order, (List<int>{1, 2, 3, 4}));
}

TEST(KnockBack, DampsWhatWasDrawnAndLetsItRecover) {
    // The running sums 1, 2, 4 describe the same weights as 1, 1, 2, so both forms must give the
    // same places and modifiers.
    const float weights[] = {1, 1, 2}, sums[] = {1, 2, 4};
    for (const bool incremental : {false, true}) {
        const Func<float(int)> at = [&](int i) { return incremental ? sums[i] : weights[i]; };
        Scripted half({0.5, 0.5});
        List<float> mods = KnockBackLottery::GenerateModTable(3);
        // Half of 4 ends the second entry; its modifier falls to 0 and recovers by its share of the weights.
        EXPECT_FLOAT_EQ(KnockBackLottery::Oracle(incremental, 3, at, mods, 1, half), 2);
        EXPECT_EQ(mods, (List<float>{1, 0.25f, 1}));
        // Half of 3.25 lies 0.375 beyond the second entry, on the third.
        EXPECT_FLOAT_EQ(KnockBackLottery::Oracle(incremental, 3, at, mods, 1, half), 2.375f);
        EXPECT_EQ(mods, (List<float>{1, 0.5f, 0.5f}));
    }
}

TEST(KnockBack, EntriesThatAreAllDownRecoverTogether) {
    const Func<float(int)> one = [](int) { return 1.0f; };
    List<float> mods = {-0.25f, -0.75f};
    // The place is measured in undamped weight: half of the total 0.25 is 0.125, which is halfway
    // through the first entry, hence 0.5.
    Scripted half({0.5});
    // One step of 0.5 brings the first to 0.25; it is drawn, falls to -0.75, and both recover once more.
    EXPECT_FLOAT_EQ(KnockBackLottery::Oracle(false, 2, one, mods, 1, half), 0.5f);
    EXPECT_EQ(mods, (List<float>{-0.25f, 0.25f}));
}

TEST(KnockBack, EachEntryComesAsOftenAsItWeighs) {
    MersenneTwisterGenerator generator(3);
    const Func<float(int)> weights = [](int i) { return float(i + 1); };
    List<float> mods;
    int drawn[4] = {};
    for (int i = 0; i < 10000; ++i) {
        const float place = KnockBackLottery::Oracle(false, 4, weights, mods, 1, generator);
        // Weights 1, 2, 3 and 4 end at 1, 3, 6 and 10, so the place alone tells the entry.
        ++drawn[place < 1 ? 0 : place < 3 ? 1 : place < 6 ? 2 : 3];
    }
    for (int i = 0; i < 4; ++i) EXPECT_NEAR(drawn[i], 1000 * (i + 1), 50) << i;
}

TEST(KnockBack, NothingToDrawIsAnError) {
    MersenneTwisterGenerator generator(1);
    List<float> mods;
    EXPECT_THROW(KnockBackLottery::Oracle(false, 0, [](int) { return 1.0f; }, mods, 1, generator), std::logic_error);
    EXPECT_THROW(KnockBackLottery::Oracle(false, 2, [](int) { return 0.0f; }, mods, 1, generator), std::logic_error);
}
