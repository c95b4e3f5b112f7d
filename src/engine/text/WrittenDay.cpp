/*
 * Reads a day by writing candidate dates out with Format and comparing, so only that exact
 * spelling counts; days without a year are kept in 1972, from which In moves them into the year
 * asked for.
 */
#include "engine/text/WrittenDay.h"

#include <charconv>

#include "engine/base/DateTime.h"
#include "engine/text/Format.h"

namespace engine {

static constexpr int EachYear = 1972;

std::optional<int64_t> WrittenDay::Read(std::string_view text) {
    int day = 0, year = EachYear;
    std::from_chars(text.data(), text.data() + text.size(), day);
    const std::string_view last = text.substr(text.rfind(' ') + 1);
    const bool hasYear = std::from_chars(last.data(), last.data() + last.size(), year).ec == std::errc();
    if (day < 1 || day > 31 || year < 1 || year > 9999) return std::nullopt;
    // The month is found by trial: "14 October" gives day 14 and no year, and is written out for
    // January, February and so on until month 10 matches the whole text.
    for (int month = 1; month <= 12; ++month) {
        const DateTime date(year, month, day);
        const bool isIt = Format(hasYear ? "{0:d MMMM yyyy}" : "{0:d MMMM}", date) == text;
        if (isIt && (hasYear || month != 2 || day != 29)) return date.WallMs();
    }
    return std::nullopt;
}

bool WrittenDay::ComesEachYear(int64_t ms) { return DateTime(EachYear, 1, 1).WallMs() <= ms && ms < DateTime(EachYear + 1, 1, 1).WallMs(); }

int64_t WrittenDay::In(int year, int64_t ofEachYear) {
    const DateTime written = DateTime::FromWallMs(ofEachYear);
    const DateTime::Day day = written.GetDay();
    return DateTime(year, day.month, day.day).WallMs() + written.TimeOfDay();
}

}  // namespace engine
