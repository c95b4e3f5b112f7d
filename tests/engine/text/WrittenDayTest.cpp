/*
 * Checks that WrittenDay reads a day in one exact form, with or without a year, and gives nothing
 * for whatever differs from it, be it a day that doesn't exist or a trailing space.
 */
#include "engine/text/WrittenDay.h"

#include <gtest/gtest.h>

#include "engine/base/DateTime.h"

using namespace engine;

TEST(WrittenDay, IsReadAsItIsWritten) {
    const struct {
        const char* text;
        // A day without a year is kept in 1972, which thereby marks it as coming each year.
        std::optional<DateTime> day;
    } cases[] = {
        {"14 October", DateTime(1972, 10, 14)},
        {"1 January", DateTime(1972, 1, 1)},
        {"14 October 2027", DateTime(2027, 10, 14)},
        {"29 February 2028", DateTime(2028, 2, 29)},
        {"29 February", std::nullopt},  // what comes each year can't begin on it
        {"29 February 2027", std::nullopt},
        {"31 April", std::nullopt},
        {"0 May", std::nullopt},
        {"14 Oktober", std::nullopt},
        {"October 14", std::nullopt},
        {"14 October 2027 ", std::nullopt},
        {"1823472000000", std::nullopt},
        {"", std::nullopt},
    };
    for (const auto& c : cases) {
        const std::optional<int64_t> read = WrittenDay::Read(c.text);
        EXPECT_EQ(read, c.day ? std::optional(c.day->WallMs()) : std::nullopt) << c.text;
        // With no day read, both sides are false before anything is dereferenced.
        EXPECT_EQ(read && WrittenDay::ComesEachYear(*read), c.day && c.day->Year() == 1972) << c.text;
    }
    EXPECT_EQ(WrittenDay::In(2031, DateTime(1972, 12, 31).WallMs()), DateTime(2031, 12, 31).WallMs());
}
