/*
 * Feeds whole runs of ranked games into a fresh record and checks the lamp, points, series, rating
 * and streak they leave. After turns a string of letters into games, and each test compares the
 * record it returns with expected numbers. No battle is fought: the results go straight into
 * PlayRanked and then CountGame.
 */
#include "account/modes/DominionDeals.h"

#include <gtest/gtest.h>

#include "data/ArenaRecords.h"
#include "tests/battle/BattleRunner.h"

namespace game {
namespace {

enum Result : int32_t { Defeat, Victory, Draw };

/// Against equals, V won and D lost, from a company's first game on.
DominionSchema After(std::string_view games) {
    DominionSchema league;
    for (const char game : games) {
        // Whatever is neither V nor D counts as a draw, such as the = further down.
        const int32_t result = game == 'V' ? Victory : game == 'D' ? Defeat : Draw;
        DominionDeals::PlayRanked(league, result, DominionDeals::Expect(1500, 1500));
        DominionDeals::CountGame(league, result);
    }
    return league;
}

TEST(DominionDealsTest, LampsAreWonAndLostInSeriesOfThree) {
    const BattleContent content;
    const struct {
        const char* games;
        int32_t lamp, points;
        size_t promotion, demotion;
    } cases[] = {{"V", 1, 20, 0, 0},       {"VD", 1, 5, 0, 0},          {"D", 1, 0, 0, 0},  // nobody falls below the first
                 {"VVVVV", 1, 100, 3, 0},  {"VVVVVVV", 2, 0, 0, 0},     {"VVVVVVDV", 2, 0, 0, 0},   {"VVVVVDVD", 1, 70, 0, 0},
                 {"VVVVVVVD", 2, 0, 0, 3}, {"VVVVVVVDDD", 1, 70, 0, 0}, {"VVVVVVVDVV", 2, 40, 0, 0}};
    // A victory brings 20 points and a defeat takes 15, so VD leaves 5. Five victories make 100
    // and open a promotion series; two victories in it lift to lamp 2 with 0 points, two defeats
    // leave lamp 1 with 70.
    for (const auto& one : cases) {
        const DominionSchema league = After(one.games);
        EXPECT_EQ(league.tier, one.lamp) << one.games;
        EXPECT_EQ(league.lp, one.points) << one.games;
        EXPECT_EQ(league.promotionSeries.size(), one.promotion) << one.games;
        EXPECT_EQ(league.demotionSeries.size(), one.demotion) << one.games;
    }
    EXPECT_EQ(After("VV").mmr - After("V").mmr, 16);
    EXPECT_EQ(After("VD").mmr - After("V").mmr, -16);
}

TEST(DominionDealsTest, TheLastFiveGamesAndWhatComesInARowAreRemembered) {
    const BattleContent content;
    const DominionSchema league = After("VDVVDV");
    EXPECT_EQ(league.recentGames, (List<int32_t>{Defeat, Victory, Victory, Defeat, Victory}));
    EXPECT_EQ(league.winningStreak, 1);
    EXPECT_EQ(After("VVDD").winningStreak, -2);
    EXPECT_EQ(After("VV=").winningStreak, 0);
}

}  // namespace
}  // namespace game
