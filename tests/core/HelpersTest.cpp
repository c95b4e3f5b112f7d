/*
 * Tests three small helpers on their own: colours written as hex digits, a pool that lends
 * objects, and calendar arithmetic with its limits.
 */
#include <gtest/gtest.h>

#include "core/ColorUtil.h"
#include "core/SmallObjectPool.h"
#include "core/TimeUtil.h"

using namespace game;

TEST(Colors, AreWrittenAndReadAsDigits) {
    // 0.5 * 255 is 127.5 and is cut to 127, or 7F; rounding up would give 80. Alpha isn't written,
    // and the reader takes it as an argument.
    EXPECT_EQ(ColorUtil::ToHexStringRGB({1, 0.5f, 0, 0.3f}), "FF7F00");
    EXPECT_EQ(ColorUtil::FromHexString("ff7F00", 0.5f), (Color{1, 127 / 255.0f, 0, 0.5f}));
    // "-12345" has the right length, and a plain number parser would accept its sign.
    for (const char* bad : {"", "FF7F0", "FF7F0G", "-12345"}) EXPECT_THROW(ColorUtil::FromHexString(bad), std::invalid_argument) << bad;
}

TEST(ObjectPool, LendsAReturnedObjectAgainButNeverTwice) {
    auto first = SmallObjectPool::Get<std::vector<char>>();
    const auto* const address = first.get();
    first.reset();
    // Both are held at once, so only one of them may get the returned address.
    const auto again = SmallObjectPool::Get<std::vector<char>>(), other = SmallObjectPool::Get<std::vector<char>>();
    EXPECT_EQ(again.get(), address);
    EXPECT_NE(other.get(), address);
}

TEST(Calendar, DaysAndDatesAnswerEachOther) {
    // Days count from 1970-01-01 and weekdays from Sunday as 0.
    const struct {
        int year, month, day, weekday;
        int64_t days;
    } cases[] = {{1970, 1, 1, 4, 0},     {1969, 12, 31, 3, -1}, {2000, 2, 29, 2, 11016},   {2024, 12, 31, 2, 20088},
                 {2100, 3, 1, 1, 47541}, {1, 1, 1, 1, -719162}, {9999, 12, 31, 5, 2932896}};
    for (const auto& c : cases) {
        const DateTime t(c.year, c.month, c.day, 23, 59, 58, 7);
        // Before 1970 the division has to round down: a time late on 1969-12-31 belongs to day -1,
        // not 0.
        EXPECT_EQ(t.Midnight().WallMs(), c.days * 86400000) << c.year;
        EXPECT_EQ(t.DayOfWeek(), c.weekday) << c.year;
        EXPECT_EQ(t.Year() * 10000 + t.Month() * 100 + t.DayOfMonth(), c.year * 10000 + c.month * 100 + c.day);
        EXPECT_EQ(t.Hour() * 10000 + t.Minute() * 100 + t.Second(), 235958);
        EXPECT_EQ(t.Millisecond(), 7);
    }
    // Results outside the range stop at its ends instead of overflowing.
    EXPECT_EQ(DateTime::FromWallMs(INT64_MAX), DateTime::Max());
    EXPECT_EQ(DateTime::Max().AddDays(1), DateTime::Max());
    EXPECT_EQ(DateTime::Min().AddMs(INT64_MIN), DateTime::Min());
}
