/*
 * Pins down the exact text that values take on under number, date and ending patterns. Most tests
 * walk a table of inputs and expected strings, so a new rule is one more row. FormatValue::Text
 * handles a single value, Format fills the places of a longer text, and FormatTo writes into a
 * given string and tells whether the format was sound.
 */
#include "engine/text/Format.h"

#include <gtest/gtest.h>

#include "engine/text/TextLayout.h"

using namespace engine;

// Semicolons part a pattern into one for values above zero, one for those below and one for zero.
// With two parts zero takes the first, and as # writes no digit for it, "+#;-#" leaves a bare "+".
// The part is chosen after rounding: 0.04 becomes 0.0 under the first and so is written by the
// third, "+0".
TEST(Format, NumbersFollowTheirPatterns) {
    struct {
        FormatValue value;
        const char* pattern;
        const char* expected;
    } cases[] = {
        {1234567, "N0", "1,234,567"},
        {-1234.5, "N2", "-1,234.50"},
        {999, "N0", "999"},
        {0.125, "F2", "0.13"},  // half away from zero
        {-2.5f, "F0", "-3"},
        {1.005, "F2", "1.01"},  // as on paper, although its binary form lies lower
        {0.35f, "F1", "0.4"},
        {9.96, "F1", "10.0"},
        {-0.04, "F1", "0.0"},  // no minus before nothing
        {0.455f, "P0", "46%"},
        {0.455f, "P1", "45.5%"},
        {0.07f, "P2", "7.00%"},
        {7, "D2", "07"},
        {-7, "D2", "-07"},
        {123, "D2", "123"},
        {255, "X8", "000000FF"},
        {-1, "X08", "FFFFFFFF"},
        {uint64_t(0xFF00000000000001), "X8", "FF00000000000001"},
        {5, "00", "05"},
        {5, "000", "005"},
        {1234, "00", "1234"},
        {12.25, "0.0", "12.3"},
        {0.5, "0.00", "0.50"},
        {3, "0.0#", "3.0"},
        {2.5f, "0.0#", "2.5"},
        {2.555f, "0.0#", "2.56"},
        {0.05, "0.0#", "0.05"},
        {0, "#,##0", "0"},
        {1234567.8, "#,##0", "1,234,568"},
        {12, "+#;-#;+0", "+12"},
        {-12, "+#;-#;+0", "-12"},
        {0, "+#;-#;+0", "+0"},
        {0, "+#;-#", "+"},
        {12.5, "+0.0;-0.0;+0", "+12.5"},
        {-12.5, "+0.0;-0.0;+0", "-12.5"},
        {0.04, "+0.0;-0.0;+0", "+0"},  // what rounds to nothing reads as nothing
        {-1.5, "0.0", "-1.5"},
        {0.1f, "", "0.1"},
        {16777216.0f, "", "1.677722E+07"},
        {1234567.0f, "", "1234567"},
        {0.1 + 0.2, "", "0.3"},
        {0.00001f, "", "1E-05"},
        {INT64_MIN, "", "-9223372036854775808"},
        {uint64_t(0) - 1, "N0", "18,446,744,073,709,551,615"},
        {1.0 / 0.0, "N0", "Infinity"},
        {true, "", "True"},
        {TextAlignment::Center, "", "Center"},
        {TextAlignment::Center, "D2", "02"},
    };
    for (const auto& c : cases) EXPECT_EQ(c.value.Text(c.pattern), c.expected) << c.pattern;
    // 1e300 has 301 digits before the point, then follow the point and 99 places, so a buffer of
    // fixed size must not cut the result.
    EXPECT_EQ(FormatValue(1e300).Text("F99").size(), 301u + 1 + 99);
}

TEST(Format, DatesFollowTheirPatterns) {
    // The second date has no time and so stands at hour 0, which the twelve-hour clock writes as
    // 12 AM.
    const DateTime afternoon(2024, 3, 9, 15, 4, 5), midnight(2024, 12, 31);
    EXPECT_EQ(Format("{0:tt hh:mm} ({1})", afternoon, "UTC+9"), "PM 03:04 (UTC+9)");
    EXPECT_EQ(Format("{0:tt hh:mm}", midnight), "AM 12:00");
    EXPECT_EQ(Format("{0:yyyy.MM.dd} {0:yyyyMMdd} {0:d.M.yyyy} {0:HH:mm:ss}", afternoon), "2024.03.09 20240309 9.3.2024 15:04:05");
    // A plain number or a text that holds one can name a month: 2 gives Feb, "3" gives March.
    // There is no month 13, so that stays a number.
    EXPECT_EQ(Format("{0:d MMM yyyy}, {0:d MMMM}, {1:MMM}, {2:MMMM}, {3:MMM}", midnight, 2, "3", 13),
              "31 Dec 2024, 31 December, Feb, March, 13");
}

TEST(Format, TextsThatWereLoadedMayBeWrong) {
    const FormatValue values[] = {FormatValue("Bo"), FormatValue(7)};
    struct {
        const char* format;
        const char* expected;
        bool sound;
    } cases[] = {
        {"{0} has {1:00}", "Bo has 07", true},
        {"{1} {1}", "7 7", true},  // what isn't named is left out
        {"{{0}} {{{1}}}", "{0} {7}", true},
        {"[{0,4}|{0,-4}|{0,1}]", "[  Bo|Bo  |Bo]", true},
        {"{2} and {1}", "{2} and 7", false},
        {"{", "{", false},
        {"a } b", "a } b", false},
        {"{name} {1}", "{name} 7", false},
        {"{0 {1}", "{0 7", false},
        {"{0,2000000000}{99999999999}{-1}{}", "{0,2000000000}{99999999999}{-1}{}", false},
        {"", "", true},
    };
    for (const auto& c : cases) {
        std::string text;
        // A place that can't be read is copied as it stands while the sound ones around it are
        // still filled, so a false result comes with a readable text.
        EXPECT_EQ(FormatTo(text, c.format, values), c.sound) << c.format;
        EXPECT_EQ(text, c.expected) << c.format;
    }
    // The syllable takes three bytes in UTF-8; a width of 3 counted in bytes would add no spaces
    // at all.
    EXPECT_EQ(Format("{0,3}|", "이"), "  이|");  // characters, not bytes
    EXPECT_EQ(Format("nothing"), "nothing");
}

TEST(Format, OneThingHasNoEnding) {
    const std::string_view text = "{0:N0} hero{0:es}, {1} level{1:s}";
    // The ending looks at the value of its own place, and the text "1" counts as one just like the
    // number.
    EXPECT_EQ(Format(text, 1, "1"), "1 hero, 1 level");
    EXPECT_EQ(Format(text, 1001, 0), "1,001 heroes, 0 levels");
    EXPECT_EQ(Format("{0:times}, {1:times}, {2:times}", 1, "2", 1500), "once, twice, 1,500 times");
    // Korean has words of its own for the first and the tenth time, set apart by a space, while 11
    // is written in digits without one.
    EXPECT_EQ(Format("{0:번째}, {1:번째}, {2:번째}", 1, 10, 11), "첫 번째, 열 번째, 11번째");
}
