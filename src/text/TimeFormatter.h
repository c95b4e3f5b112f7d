#pragma once

#include <cstdint>
#include <optional>

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// Times, spans and dates in the player's words. Ticks are the server's.
class TimeFormatter {
public:
    /// The full hour of a moment on the servers' clock: "noon", "3 pm".
    static String GetSpecifiedTimeStringOfClock(int64_t tick);
    /// The same on the player's own clock, with minutes where his hours begin at others: "9 am", "17:30".
    static String GetHourHere(int64_t tick);
    /// A countdown: days and hours, or under a day hours, minutes and seconds.
    static String GetRemainTimeString(int64_t span);
    /// A day on the player's own calendar: "17 Mar 2027", in Korean "2027.3.17".
    static String GetDateString(int64_t tick);
    /// Up to `num` units of a span, the largest first, without those that are zero. Negative: all of them.
    static String GetSpecifiedTimeString(int64_t span, int num);
    /// "62:03"
    static String GetMinAndSecString(int64_t span);
    /// A moment of the last day to name for what ends then: the last whole one, or today. Festivals end at midnight UTC, and elsewhere
    /// nobody is to look for them in the hours that are left. What is over names the day on which it ended.
    static int64_t LastDay(int64_t endTime);
    /// The first and last day of a period that ends at `endTime`.
    static String GetRangeDateString(int64_t startTime, int64_t endTime);

    /// Whole hours of a zone such as "UTC+9". Zones between the hours give nothing.
    static std::optional<int32_t> GetUTCOffsetByTimeZone(std::string_view timezone);
    /// What the clocks show there now, with the zone: "PM 03:20 (UTC+9)". Empty where the zone gives no hours.
    static String GetServerTimeStringByTimeZone(std::string_view timezone);
};

}  // namespace game
