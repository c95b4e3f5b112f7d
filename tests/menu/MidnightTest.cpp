#include "core/TimeUtil.h"
#include "data/Almanac.h"
#include "tests/startup/RoadFixture.h"

namespace game {
namespace {

/// Some never close the game. What they look at when a day ends is that day's, and a moment later the next one's.
class MidnightTest : public RoadFixture {
protected:
    void TurnTo(int64_t time) {
        ASSERT_TRUE(FramesUntil([] { return !GameClient::Instance().HasAnyRequest(); }));  // its answer would set the clock back
        TimeUtil::SyncTick(time);
        Almanac::Turn(Now());
    }
};

TEST_F(MidnightTest, WhatStaysOpenGoesOnToTheNewDay) {
    const struct {
        DateTime day;
        const char *before, *after;
    } cases[] = {
        {{2027, 3, 1}, "open GuildWarMainView\n wait \"Best houses\"", "wait \"Season 4, day 1\"\n gone \"Best houses\""},
        {{2027, 3, 2}, "open ManorDefenseView\n wait \"New battles in 00:00\"", "wait \"New battles in 23:59\""},
        {{2027, 3, 20}, "open CampView\n open UIUnifiedEventPopup 12 1\n wait \"Season of the Moth\"", "wait \"Season of the Ladder\""},
        {{2028, 2, 6},
         "open UIUnifiedEventPopup 5 1000\n wait \"First Spark battles\"",
         "wait \"Two Cups battles\"\n gone \"First Spark battles\""},
        {{2028, 2, 6},
         "open PackageShopView\n tap \"Season\"\n wait \"First Spark Parcel\"",
         "wait \"Two Cups Parcel\"\n gone \"First Spark Parcel\""},
    };
    GoToCampAsWorkbench();
    EXPECT_EQ(Do("house"), "");
    const int64_t today = Now();
    for (const auto& c : cases) {
        TurnTo(c.day.AddMs(-2000).WallMs());
        EXPECT_EQ(Do(std::string("alone\n ") + c.before), "");
        TurnTo(c.day.AddMs(3000).WallMs());
        EXPECT_EQ(Do(c.after), "");
    }
    TurnTo(today);
}

}  // namespace
}  // namespace game
