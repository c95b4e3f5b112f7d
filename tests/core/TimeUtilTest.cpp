/*
 * Checks server time, its calendar and the splitting of spans, using a clock set by hand in place
 * of the device's. After SyncTick, server time is the given tick plus what the monotonic clock has
 * gained since; before that, the device's UTC stands in. TimeUtil keeps its clock and offsets as
 * static state, so the fixture installs the clock before a test and resets it afterwards.
 */
#include "core/TimeUtil.h"

#include <gtest/gtest.h>

using namespace game;

namespace {

struct HandClock : Clock {
    int64_t utc = 1700000000000, monotonic = 5000;
    int64_t UtcMs() const override { return utc; }
    int64_t MonotonicMs() const override { return monotonic; }
    int64_t LocalOffsetMs(int64_t utcMs) const override {
        return utcMs < 1711846800000 ? 3600000 : 7200000;
    }  // summer from 2024-03-31 01:00 UTC
};

class ServerTime : public testing::Test {
protected:
    ServerTime() { TimeUtil::Reset(clock); }
    // The body runs before the member clock is destroyed, so TimeUtil is not left reading a dead
    // object.
    ~ServerTime() override { TimeUtil::Reset(); }
    HandClock clock;
};

}  // namespace

TEST_F(ServerTime, RunsOnFromTheLastAnswerWhateverTheDevicesClockSays) {
    EXPECT_EQ(Now(), clock.utc);
    TimeUtil::SyncTick(1600000000000);
    clock.monotonic += 5000;
    clock.utc += 86400000;  // the player turns the clock
    EXPECT_EQ(Now(), 1600000005000);
    EXPECT_EQ(TimeUtil::ConvertServerToClientTick(1600000005000), TimeUtil::GetCurrentClientTick());
    // The span ended 4,000 ms after the sync and 5,000 have passed, so the rest is -1000; it is
    // not cut off at 0.
    EXPECT_EQ(TimeUtil::CalcRemainedTime(1600000000000, 4000), -1000);
    TimeUtil::SyncTick(0);  // an answer without a time
    EXPECT_EQ(Now(), 1600000005000);

    // The server runs about 100 billion ms behind the device here, so client tick 1000 would fall
    // below zero and is held at 0.
    EXPECT_EQ(TimeUtil::ConvertClientToServerTick(1000), 0);
    // Never is a marker and not a time: it must come through with no offset added.
    EXPECT_EQ(TimeUtil::ConvertClientToServerTick(TimeUtil::Never), TimeUtil::Never);
    EXPECT_EQ(TimeUtil::CalcRemainedTime(1600000000000, TimeUtil::Never), TimeUtil::Never);
}

TEST_F(ServerTime, ItsCalendarStandsInTheServersZone) {
    EXPECT_EQ(TimeUtil::ServerTimeZoneOffset(), 3600000);  // the device's, until the server tells
    TimeUtil::SetServerTimeZoneOffset(9 * 3600000);
    EXPECT_EQ(TimeUtil::GetServerDateTime(1704067200000), DateTime(2024, 1, 1, 9));
    EXPECT_EQ(TimeUtil::ConvertServerDateTimeToTick(DateTime(2024, 1, 1, 9)), 1704067200000);
    EXPECT_EQ(TimeUtil::GetServerDateTime(TimeUtil::Never), DateTime::Max());
    TimeUtil::ClearServerTimeZoneOffset();
    EXPECT_EQ(TimeUtil::ServerTimeZoneOffset(), 3600000);
}

TEST_F(ServerTime, LocalTimeKnowsSummer) {
    // One second before the change, the change itself, and a day in summer. The clock's own
    // present lies in winter, so the way back must use the offset of the converted time, not
    // today's.
    for (const int64_t tick : {1711846799000, 1711846800000, 1720000000000}) {
        const DateTime local = TimeUtil::ConvertTickToDateTimeLocal(tick);
        EXPECT_EQ(TimeUtil::ConvertLocalDateTimeToTick(local), tick) << tick;
    }
    // 01:59:59 is followed by 03:00, because the offset grows by an hour at that tick.
    EXPECT_EQ(TimeUtil::ConvertTickToDateTimeLocal(1711846800000), DateTime(2024, 3, 31, 3));
}

TEST(Spans, CountWhatHasBegunAsWhole) {
    // 59,001 ms counts as 60 s, which carries over into 1 min 0 s.
    const auto time = TimeUtil::TickToDayAndTime(59001);
    EXPECT_EQ(time.min * 100 + time.sec, 100);
    const auto day = TimeUtil::TickToDayAndTime(86400000 + 2 * 3600000 + 3 * 60000 + 3999);
    EXPECT_EQ(((day.day * 100 + day.hour) * 100 + day.min) * 100 + day.sec, 1020304);
    // An hour that has begun counts once a full minute of it has passed: 59 s over leaves 1, 60 s
    // over gives 2.
    EXPECT_EQ(TimeUtil::TickToDayAndHour(3600000 + 59000).hour, 1);
    EXPECT_EQ(TimeUtil::TickToDayAndHour(3600000 + 60000).hour, 2);
    // With no field for days in use, hours run on past 24, and the single second left over counts
    // as a minute.
    EXPECT_EQ(TimeUtil::TickToHourAndMin(25 * 3600000 + 1000).hour, 25);
    EXPECT_EQ(TimeUtil::TickToHourAndMin(25 * 3600000 + 1000).min, 1);
    EXPECT_EQ(TimeUtil::TickToMinAndSec(62 * 60000 + 3000).min, 62);
}
