/*
 * Checks what players may type: how the tables of allowed characters are read, where a text first
 * breaks them, and how names are trimmed, filled in, sorted and filtered. TextValidator and
 * StringUtil reach the outside through static hooks, readTable and userName, which tests set for a
 * moment and then unset. The last test leaves the small examples and takes the game's real tables,
 * to see that the fonts can draw each character in them.
 */
#include "text/TextValidator.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <sstream>

#include "engine/json/Json.h"
#include "engine/text/FontSet.h"
#include "engine/text/TextLayout.h"
#include "text/SimpleNameFilter.h"
#include "text/StringUtil.h"

namespace game {
namespace {

/// A table's file as a test writes it down.
TextValidator::Characters Table(std::string_view bytes, bool includeWhitespace = false) {
    // The hook ignores the name it is asked for and holds just a view of the bytes. It must be
    // unset before they go away, which happens two lines below.
    TextValidator::readTable = [bytes](const String&) { return std::string(bytes); };
    const auto table = TextValidator::LoadValidChars("any", includeWhitespace);
    TextValidator::readTable = nullptr;
    return table;
}

}  // namespace

TEST(TextValidator, TablesAreReadInEveryEncoding) {
    using Characters = TextValidator::Characters;
    using namespace std::string_view_literals;
    // The first bytes are the UTF-8 mark. The result is sorted and holds a once although it is
    // written twice. The literal is split because \x80 followed directly by an a would be read as
    // one longer number.
    EXPECT_EQ(Table("\xEF\xBB\xBF\x62 a\xF0\x9F\x98\x80"
                    "a"sv),
              (Characters{' ', 'a', 'b', 0x1F600}));
    // The mark for UTF-16 with the little end first. The sv suffix keeps the zero bytes, where a
    // plain literal would end at the first of them. Space and line break are dropped here; when
    // white space is asked for, as in the next check, the space stays and the break still goes.
    EXPECT_EQ(Table("\xFF\xFE"
                    "b\0 \0\n\0a\0"sv),
              (Characters{'a', 'b'}));
    EXPECT_EQ(Table("b\0 \0\n\0a\0"sv, true), (Characters{' ', 'a', 'b'})) << "no mark: UTF-16, little end first";
    // Big end first: the bytes AC 00 are one character, 0xAC00, and 00 61 is the a.
    EXPECT_EQ(Table("\xFE\xFF\xAC\x00\0a"sv), (Characters{'a', 0xAC00}));
    // Just the first character is checked. What becomes of the half one is left open.
    EXPECT_EQ(Table("\xEF\xBB\xBF"
                    "a\xF0\x9F"sv)
                  .front(),
              'a')
        << "cut off within a character";
    // No hook is set any more, so the table can't be read and the answer is null, which differs
    // from an empty table.
    EXPECT_TRUE(TextValidator::LoadValidChars("any", true).IsNull());
}

TEST(TextValidator, TheFirstInvalidCharacterIsFound) {
    const TextValidator::Characters letters{'a', 'b', 0x1F600}, banned{'b'}, breaks{'\n'};
    struct {
        const char* text;
        bool hasWhitelist, hasBlacklist, mayBreak;
        int32_t index;
    } cases[] = {
        {"aba", true, false, false, -1},        {"a\u3000a c", true, false, false, 4}, {"aba", true, true, false, 1},
        {"a\nb", false, false, false, 1},       {"a\nb", true, false, true, -1},       {"\U0001F600x", true, false, false, 2},
        {"a\U0001F601", true, false, false, 1}, {"a\xFF", true, false, false, 1},      {"\u4E00", false, false, false, -1},
    };
    for (const auto& c : cases)
        EXPECT_EQ(TextValidator::GetInvalidGlyphCharIndex(c.text, c.hasWhitelist ? letters : nullptr, c.hasBlacklist ? banned : nullptr,
                                                          c.mayBreak ? breaks : nullptr),
                  c.index)
            << c.text;
}

TEST(StringUtil, CharactersBeyondSixteenBitsAreReplaced) {
    // The first is a whole character above 0xFFFF. The three bytes ED A0 80 are half of a
    // surrogate pair on its own. Each gives one star, not one for each of its bytes.
    EXPECT_EQ(StringUtil::ReplaceSurrogates("a\U0001F600b\xED\xA0\x80"
                                            "c",
                                            "*"),
              "a*b*c");
    EXPECT_TRUE(StringUtil::ReplaceSurrogates(nullptr, "*").IsNull());
}

TEST(StringUtil, WhatIsPastedLosesTheWhiteSpaceAround) {
    // The wide space and the no-break space count as white space too. The space inside stays.
    EXPECT_EQ(StringUtil::Trimmed(" \t\u3000a b\uAC00\u00A0\n"), "a b\uAC00");
    EXPECT_EQ(StringUtil::Trimmed(" \u00A0 "), "");
}

TEST(StringUtil, NamesMayHoldWhatStandsForThem) {
    // The name contains the placeholder itself. What was put in must not be searched again, or the
    // replacing would never end.
    StringUtil::userName = [] { return String("[username]!"); };
    EXPECT_EQ(StringUtil::StringMecroFormat("[username], [username]"), "[username]!, [username]!");
    StringUtil::userName = nullptr;
}

TEST(StringUtil, NamesStandWhereOneLooksThemUp) {
    List<String> names = {"Zo\u00E9",     "zebra",        "\u00C5land", "Albania",     "\uB098\uBB34", "alb",
                          "Cura\u00E7ao", "\uAC00\uC9C0", "Curacao",    "\u0141ukasz", "Lulu"};
    std::ranges::sort(names, [](const String& a, const String& b) { return StringUtil::CompareNames(a, b) < 0; });
    EXPECT_EQ(names, (List<String>{"\u00C5land", "alb", "Albania", "Curacao", "Cura\u00E7ao", "\u0141ukasz", "Lulu", "zebra", "Zo\u00E9",
                                   "\uAC00\uC9C0", "\uB098\uBB34"}));
}

TEST(SimpleNameFilter, WordsMustOrMustNotOccur) {
    // Words apart by white space must all occur, and one behind ! or ` must not. Quotes keep a
    // phrase together, with + for a space in it, so "darkknight" doesn't match. A lone ! asks for
    // nothing, an open quote runs to the end, and no filter lets everything through.
    struct {
        const char *filter, *name;
        bool ignoreCase, isMatch;
    } cases[] = {
        {"sword !rusty", "Great Sword", true, true},
        {"sword !rusty", "Great Sword", false, false},
        {"sword `rusty", "Rusty Sword", true, false},
        {"\"dark+knight\"", "a dark knight", false, true},
        {"\"dark+knight\"", "darkknight", false, false},
        {"!\"old road\" lamp", "lamp of the old road", true, false},
        {"  a \t !", "a", true, true},
        {"\"open", "open", true, true},
        {"\u00C9tude", "\u00E9tude", true, true},
        {nullptr, "anything", true, true},
    };
    for (const auto& c : cases)
        EXPECT_EQ(SimpleNameFilter(c.filter, c.ignoreCase).IsMatch(c.name), c.isMatch) << c.filter << " on " << c.name;
}

/// Otherwise others would read a crossed box.
TEST(TextValidator, WhatPlayersMayTypeIsDrawnInEveryStyle) {
    // The path is relative, so the test has to run from the folder that holds content.
    const Ptr<const Json> texts = Json::Load("content/text/texts.json");
    ASSERT_TRUE(texts);
    FontSet& fonts = FontSet::Instance();
    std::string missing;
    for (const Json& file : (*texts)["files"]) {
        if (!file["file"].Text().ends_with("ValidChars") || file["file"].Text().ends_with("InvalidChars")) continue;
        std::istringstream ranges{std::string(file["content"].Text())};
        for (std::string range; ranges >> range;) {
            // A range is "first-last" in hexadecimal, and stoul stops at the dash. For a single
            // character find gives npos, and npos + 1 wraps to 0, so the whole text is read again
            // and last equals first.
            const uint32_t first = uint32_t(std::stoul(range, nullptr, 16)),
                           last = uint32_t(std::stoul(range.substr(range.find('-') + 1), nullptr, 16));
            for (uint32_t c = first; c <= last; ++c)
                for (const FontStyle style : {FontStyle::Text, FontStyle::Bold, FontStyle::Display}) {
                    std::vector<FontSet::Glyph> glyphs;
                    fonts.Shape(fonts.FaceFor(style, c), &c, 1, glyphs);
                    // Glyph 0 is what a font draws for a character it lacks. Gathering them all
                    // lets one run name every gap; a character is listed once for each style that
                    // lacks it.
                    if (glyphs.empty() || glyphs[0].id == 0) AppendCharacter(missing, c);
                }
        }
    }
    EXPECT_EQ(missing, "");
}

}  // namespace game
