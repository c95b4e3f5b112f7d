/*
 * Checks how spans and moments are put into words. The fixture sets a clock that stands still and
 * a small table of words, so results depend neither on the day nor on the machine's zone. Spans
 * are plain milliseconds, while moments are first moved to the server's clock, whose offset the
 * tests set themselves.
 */
#include "text/TimeFormatter.h"

#include <gtest/gtest.h>

#include "core/TimeUtil.h"
#include "text/Localizer.h"
#include "text/StringResourceManager.h"

using namespace game;

namespace {

constexpr int64_t Second = 1000, Minute = 60 * Second, Hour = 60 * Minute, Day = 24 * Hour;

struct NoonClock : Clock {
    int64_t UtcMs() const override { return 1704110400000; }  // 2024-01-01 12:00
    int64_t MonotonicMs() const override { return 0; }
    int64_t LocalOffsetMs(int64_t) const override { return 0; }
};

class TimeTexts : public testing::Test {
protected:
    // Clears first, so that no word from elsewhere can stand in for one missing here.
    TimeTexts() {
        Localizer::Clear();
        Localizer::AddTable(R"({"code.timeformatter.1": "midnight", "code.timeformatter.2": "noon", "code.timeformatter.3": "{0} pm",
            "code.timeformatter.4": "{0} am", "code.timeformatter.5": "{0}:{1}:{2}", "code.timeformatter.6": "{0} d",
            "code.timeformatter.7": "{0} h", "code.timeformatter.8": "{0} min", "code.timeformatter.9": "{0} s",
            "code.timeformatter.10": "{0:yyyy-MM-dd} to {1:yyyy-MM-dd}", "code.timeformatter.11": "{0} d {1} h"})");
        TimeUtil::Reset(clock);
    }
    ~TimeTexts() override {
        // This runs before the members are destroyed, so TimeUtil lets go of clock while it still
        // exists.
        TimeUtil::Reset();
        Localizer::Clear();
    }
    NoonClock clock;
};

}  // namespace

TEST_F(TimeTexts, SpansReadAsCountdownsAndUnits) {
    // Rounded up to the next second, so 59.001 s shows a full minute and a countdown reaches zero
    // just when the time is up.
    EXPECT_EQ(TimeFormatter::GetRemainTimeString(59001), "00:01:00");
    EXPECT_EQ(TimeFormatter::GetRemainTimeString(Day), "1 d 0 h");
    // Minutes are not carried into hours.
    EXPECT_EQ(TimeFormatter::GetMinAndSecString(62 * Minute + 3 * Second), "62:03");
    // num is the most units to show, and -1 means no limit. Units of zero are skipped without
    // being counted, so a day and 30 s with two units is "1 d 30 s".
    const struct {
        int64_t span;
        int num;
        const char* text;
    } cases[] = {{Day + 30 * Second, 2, "1 d 30 s"},
                 {Day + 2 * Hour + 3 * Minute, 2, "1 d 2 h"},
                 {Day + 2 * Hour + 3 * Minute, -1, "1 d 2 h 3 min"},
                 {Day, 0, ""},
                 {0, -1, ""}};
    for (const auto& c : cases) EXPECT_EQ(TimeFormatter::GetSpecifiedTimeString(c.span, c.num), c.text) << c.span << ", " << c.num;
}

TEST_F(TimeTexts, MomentsStandOnTheServersClock) {
    TimeUtil::SetServerTimeZoneOffset(9 * Hour);
    // Midnight at UTC+9 is 15:00 UTC on January 31, so a formatter working in UTC would get both
    // hour and date wrong.
    const int64_t midnight = TimeUtil::ConvertServerDateTimeToTick(DateTime(2024, 2, 1));
    EXPECT_EQ(TimeFormatter::GetSpecifiedTimeStringOfClock(midnight), "midnight");
    EXPECT_EQ(TimeFormatter::GetSpecifiedTimeStringOfClock(midnight + 11 * Hour), "11 am");
    EXPECT_EQ(TimeFormatter::GetSpecifiedTimeStringOfClock(midnight + 12 * Hour), "noon");
    EXPECT_EQ(TimeFormatter::GetSpecifiedTimeStringOfClock(midnight + 23 * Hour), "11 pm");
    // 29 days on is midnight of March 1. An end at midnight belongs to the day before it, so the
    // last day shown is February 29.
    EXPECT_EQ(TimeFormatter::GetRangeDateString(midnight, midnight + 29 * Day), "2024-02-01 to 2024-02-29");
    EXPECT_EQ(TimeFormatter::GetRangeDateString(midnight, midnight + 29 * Day + 9 * Hour), "2024-02-01 to 2024-02-29") << "midnight UTC";
}

TEST_F(TimeTexts, ZonesOfWholeHoursHaveAClock) {
    // It is noon UTC, so UTC+9 has 21:00 and UTC-5 has 07:00. Zones with minutes, or without a
    // number, give an empty text.
    const struct {
        const char *zone, *text;
    } cases[] = {{"UTC+9", "PM 09:00 (UTC+9)"}, {"UTC-5", "AM 07:00 (UTC-5)"}, {"UTC+5:30", ""}, {"UTC", ""}, {"UTC+", ""}};
    for (const auto& c : cases) EXPECT_EQ(TimeFormatter::GetServerTimeStringByTimeZone(c.zone), c.text) << c.zone;
    StringResourceManager::SetLanguage(SystemLanguageId::Korean);
    // The words for AM and PM follow the language set and not the table, which has no such entry.
    EXPECT_EQ(TimeFormatter::GetServerTimeStringByTimeZone("UTC+9"), "오후 09:00 (UTC+9)");
    StringResourceManager::SetLanguage(SystemLanguageId::English);
}
