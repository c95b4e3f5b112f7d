#pragma once

#include <compare>
#include <cstdint>

namespace engine {

/// Whole days since 1970-01-01 in the proleptic Gregorian calendar. `month` from 1 to 12; days past the month's end run on.
constexpr int64_t DaysFromDate(int64_t year, int month, int day) {
    year -= month <= 2;  // the year starts in March, so that the leap day comes last
    const int64_t era = (year >= 0 ? year : year - 399) / 400;
    const int64_t yearOfEra = year - era * 400;
    const int64_t dayOfYear = (153 * (month + (month > 2 ? -3 : 9)) + 2) / 5 + day - 1;
    return era * 146097 + yearOfEra * 365 + yearOfEra / 4 - yearOfEra / 100 + dayOfYear - 719468;
}

/// Division that rounds towards the past, for moments before 1970 too.
constexpr int64_t FloorDiv(int64_t a, int64_t b) { return a / b - (a % b < 0); }

/// What a wall clock and a calendar show, to the millisecond, from the year 1 to 9999.
///
/// It says nothing of the place where they hang: whoever makes one from a tick adds that place's offset.
class DateTime {
public:
    constexpr DateTime() = default;
    constexpr DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, int millisecond = 0)
        : DateTime(DaysFromDate(year, month, day) * DayMs + hour * int64_t(3600000) + minute * int64_t(60000) + second * int64_t(1000) +
                   millisecond) {}
    /// Milliseconds since 1970-01-01 00:00 on this same clock; what lies outside the calendar gives its first or last moment.
    static constexpr DateTime FromWallMs(int64_t ms) { return DateTime(ms); }
    static constexpr DateTime Min() { return DateTime(MinMs); }
    static constexpr DateTime Max() { return DateTime(MaxMs); }

    constexpr int64_t WallMs() const { return ms; }

    struct Day {
        int year, month, day;
    };
    constexpr Day GetDay() const {
        const int64_t days = FloorDiv(ms, DayMs) + 719468;
        const int64_t era = FloorDiv(days, 146097);
        const int64_t dayOfEra = days - era * 146097;
        const int64_t yearOfEra = (dayOfEra - dayOfEra / 1460 + dayOfEra / 36524 - dayOfEra / 146096) / 365;
        const int64_t dayOfYear = dayOfEra - (365 * yearOfEra + yearOfEra / 4 - yearOfEra / 100);
        const int64_t fromMarch = (5 * dayOfYear + 2) / 153;
        const int month = int(fromMarch < 10 ? fromMarch + 3 : fromMarch - 9);
        return {int(yearOfEra + era * 400 + (month <= 2)), month, int(dayOfYear - (153 * fromMarch + 2) / 5 + 1)};
    }
    constexpr int Year() const { return GetDay().year; }
    constexpr int Month() const { return GetDay().month; }
    constexpr int DayOfMonth() const { return GetDay().day; }
    constexpr int DayOfWeek() const { return int((FloorDiv(ms, DayMs) % 7 + 11) % 7); }  // Sunday is 0
    constexpr int Hour() const { return int(TimeOfDay() / 3600000); }
    constexpr int Minute() const { return int(TimeOfDay() / 60000 % 60); }
    constexpr int Second() const { return int(TimeOfDay() / 1000 % 60); }
    constexpr int Millisecond() const { return int(TimeOfDay() % 1000); }
    constexpr int64_t TimeOfDay() const { return ms - FloorDiv(ms, DayMs) * DayMs; }
    constexpr DateTime Midnight() const { return DateTime(ms - TimeOfDay()); }

    constexpr DateTime AddMs(int64_t span) const {
        if (span > 0 && ms > MaxMs - span) return Max();
        if (span < 0 && ms < MinMs - span) return Min();
        return DateTime(ms + span);
    }
    constexpr DateTime AddDays(int days) const { return AddMs(days * DayMs); }

    friend constexpr auto operator<=>(DateTime, DateTime) = default;

private:
    static constexpr int64_t DayMs = 86400000;
    static constexpr int64_t MinMs = DaysFromDate(1, 1, 1) * DayMs, MaxMs = DaysFromDate(10000, 1, 1) * DayMs - 1;

    constexpr explicit DateTime(int64_t wallMs) : ms(wallMs < MinMs ? MinMs : wallMs > MaxMs ? MaxMs : wallMs) {}

    int64_t ms = 0;
};

}  // namespace engine
