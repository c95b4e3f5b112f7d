/*
 * Checks the league's table of matches for four members, and that three or none get an empty one.
 */
#include "account/modes/FlagPvpLeagueMatchTableMaker.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(FlagPvpLeagueMatchTableMakerTest, EverybodyMeetsEverybodyOnce) {
    using Maker = FlagPvpLeagueMatchTableMaker;
    // D stays in its place while A, B and C take turns against it; the other two meet in the same
    // round.
    const std::vector<std::vector<Maker::Match>> rounds{{{"A", "D"}, {"B", "C"}}, {{"B", "D"}, {"C", "A"}}, {{"C", "D"}, {"A", "B"}}};
    EXPECT_EQ(Maker::CreateMatchTable({"A", "B", "C", "D"}), rounds);
    EXPECT_TRUE(Maker::CreateMatchTable({"A", "B", "C"}).empty());
    EXPECT_TRUE(Maker::CreateMatchTable({}).empty());
}

}  // namespace
}  // namespace game
