/*
 * Leaves pages open while the clock passes midnight and checks that their texts change to those of
 * the new day. The fixture moves the server time and then the almanac, and the tests drive the
 * screens with short scripts through Do, expecting an empty answer. The time is shared state that
 * outlives a page, so each test notes the present before moving the clock and turns back to it at
 * its end.
 */
#include "core/TimeUtil.h"
#include "data/Almanac.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/TeamRecords.h"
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
    /// The next one: nobody goes back in time.
    static int64_t Next(int month, int day) {
        // A midnight an hour ahead or less counts as gone, since the test first turns to one hour
        // before it. At noon on 1 March, 1 March is therefore taken from the next year.
        const int64_t thisYears = DateTime(TimeUtil::GetServerDateTime(Now()).Year(), month, day).WallMs();
        return thisYears - Hour > Now() ? thisYears : DateTime(DateTime::FromWallMs(thisYears).Year() + 1, month, day).WallMs();
    }
    static constexpr int64_t Hour = 3'600'000;
};

TEST_F(MidnightTest, WhatStaysOpenGoesOnToTheNewDay) {
    const struct {
        int month, day;
        const char *before, *after;
    } cases[] = {
        {3, 1, "open GuildWarMainView\n wait \"Best houses\"", "wait \", day 1\"\n gone \"Best houses\""},
        {3, 2, "open ManorDefenseView\n wait \"New battles in 00:00\"", "wait \"New battles in 23:59\""},
        {3, 20, "open UIUnifiedEventPopup 12 1\n wait \"Season of the Moth\"", "wait \"Season of the Ladder\""},
        {2, 6, "open UIUnifiedEventPopup 5 1000\n wait \"First Spark battles\"",
         "wait \"Two Cups battles\"\n gone \"First Spark battles\""},
        {2, 6, "open PackageShopView\n tap \"Season\"\n wait \"First Spark Parcel\"",
         "wait \"Two Cups Parcel\"\n gone \"First Spark Parcel\""},
    };
    GoToCampAsWorkbench();
    EXPECT_EQ(Do("house"), "");
    const int64_t today = Now();
    for (const auto& c : cases) {
        const int64_t midnight = Next(c.month, c.day);
        TurnTo(midnight - Hour);
        EXPECT_EQ(Do("open CampView\n sleep 1\n alone"), "");
        // With 50 seconds left, less than a minute remains and the countdown reads 00:00; three
        // seconds after midnight it reads 23:59.
        TurnTo(midnight - 50'000);
        EXPECT_EQ(Do(c.before), "");
        TurnTo(midnight + 3000);
        EXPECT_EQ(Do(c.after), "");
    }
    TurnTo(today);
}

TEST_F(MidnightTest, WhatComesByLetterIsntOfferedOnThePageAnyMore) {
    constexpr int32_t Growing = 0;
    GoToCampAsWorkbench();
    const int64_t lasts = SpecialDailyRewardRows().FindSpecialGrowRewardData(Growing)->expireTimeAfterStart, today = Now();
    const auto own = std::make_shared<SpecialGrowRewardSchema>();
    own->type = Growing;
    // Start plus duration comes to one hour from now, so the offer still stands when the page
    // opens and has run out one second past that hour.
    own->startTime = today + Hour - lasts;
    Team().spGrowRewards = {own};
    EXPECT_EQ(Do("open UIUnifiedEventPopup 1 0\n wait Take"), "");
    TurnTo(today + Hour + 1000);
    EXPECT_EQ(Do("wait \"It's over\"\n gone Take"), "");
    TurnTo(today);
}

}  // namespace
}  // namespace game
