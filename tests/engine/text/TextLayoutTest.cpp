/*
 * Checks where lines break, how wide they become and which glyphs they hold. Set lays a text out
 * in one call, and Lines, Glyphs, Colors and Size then describe the result. A line points into the
 * glyphs and characters by a first index and a count. The break tests go through LinesOf, which
 * turns these indexes back into strings; the others read the layout directly. Widths depend on the
 * font's real measures, so a changed font can move the breaks.
 */
#include "engine/text/TextLayout.h"

#include <gtest/gtest.h>

using namespace engine;

namespace {

// Lays the text out at size 20 and returns what each line holds. A width of 0 sets no limit, so
// that only written line breaks count.
std::vector<std::string> LinesOf(std::string_view text, float width, int maxLines = 0, TextAlignment alignment = TextAlignment::Left) {
    TextLayout layout;
    layout.Set(text, {.size = 20, .width = width, .maxLines = maxLines, .alignment = alignment});
    std::vector<uint32_t> characters;
    // Lines count characters without markup, so the tags have to go before the indexes fit.
    const String plain = StripMarkup(text);
    // NextCharacter moves the position on itself, by as many bytes as the character takes.
    for (size_t at = 0; at < plain.size();) characters.push_back(NextCharacter(plain.View(), at));
    std::vector<std::string> lines;
    for (const auto& line : layout.Lines()) {
        std::string& out = lines.emplace_back();
        for (uint32_t i = 0; i < line.characterCount; ++i) AppendCharacter(out, characters[line.firstCharacter + i]);
    }
    return lines;
}

using Lines = std::vector<std::string>;

}  // namespace

TEST(TextLayout, LinesEndWhereTheLanguageAllows) {
    EXPECT_EQ(LinesOf("one two three", 70), (Lines{"one two", "three"}));
    EXPECT_EQ(LinesOf("well-known", 60), (Lines{"well-", "known"}));
    EXPECT_EQ(LinesOf("한국어는 띄어쓰기에서", 80), (Lines{"한국어는", "띄어쓰기", "에서"}));  // a word alone too long is cut
    EXPECT_EQ(LinesOf("日本語の文。", 96), (Lines{"日本語の", "文。"}));                       // no line begins with a closing mark
    EXPECT_EQ(LinesOf("漢字는 漢字를", 60), (Lines{"漢字는", "漢字를"}));                      // a Korean ending stays with its word
    EXPECT_EQ(LinesOf("등불을 한 번", 95), (Lines{"등불을", "한 번"}));                        // and a number word with what it counts
    EXPECT_EQ(LinesOf("창문이 안 깨져요", 120), (Lines{"창문이", "안 깨져요"}));               // and a "not" with its verb
    EXPECT_EQ(LinesOf("等一下……好", 84), (Lines{"等一", "下……好"}));
    EXPECT_EQ(LinesOf("Ils disent : non", 80), (Lines{"Ils", "disent :", "non"}));  // French sets some marks apart
    EXPECT_EQ(LinesOf("a\n\nb", 0), (Lines{"a", "", "b"}));
}

TEST(TextLayout, CentredLinesAreAboutEquallyLong) {
    const char* text = "물건을 고르면 무엇이 달라지는지 보여 드려요.";
    // The left-aligned layout of the same text and width, in the test below, keeps four words in
    // the first line. Here the fourth moves down so that both lines come out about equally long.
    EXPECT_EQ(LinesOf(text, 330, 0, TextAlignment::Center), (Lines{"물건을 고르면 무엇이", "달라지는지 보여 드려요."}));
    EXPECT_EQ(LinesOf("one two three\nfour", 110, 0, TextAlignment::Center), (Lines{"one two", "three", "four"}));
}

TEST(TextLayout, NoShortWordIsAloneInTheLastLine) {
    EXPECT_EQ(LinesOf("물건을 고르면 무엇이 달라지는지 보여 드려요.", 330), (Lines{"물건을 고르면 무엇이 달라지는지", "보여 드려요."}));
    EXPECT_EQ(LinesOf("등불이 아직 어두워요. 이제 켤 수 있어요.", 300), (Lines{"등불이 아직 어두워요. 이제", "켤 수 있어요."}));
    EXPECT_EQ(LinesOf("Have twenty heroes with two stars", 260), (Lines{"Have twenty heroes with", "two stars"}));
    // The rule works up to each written break: "stars" still takes "two" along although another
    // line follows, and the lone "." stays because it was written so.
    EXPECT_EQ(LinesOf("Have twenty heroes with two stars\n.", 260), (Lines{"Have twenty heroes with", "two stars", "."}));
    EXPECT_EQ(LinesOf("Have twenty heroes\nnow", 260), (Lines{"Have twenty heroes", "now"}));  // as it was written
    EXPECT_EQ(LinesOf("To extraordinarily so", 165), (Lines{"To extraordinarily", "so"}));     // the first would be the shorter one
}

TEST(TextLayout, PartedWordsGetAHyphenWhereTheTextAllowsOne) {
    TextLayout whole, parted;
    // U+00AD is a soft hyphen, which shows only where a line breaks at it. The whole word has 11
    // glyphs, one for each letter; the parted one has 12, with six letters and the hyphen in its
    // first line.
    whole.Set("Wander\u00ADbühne", {.size = 20});
    parted.Set("Wander\u00ADbühne", {.size = 20, .width = 80});
    ASSERT_EQ(parted.Lines().size(), 2u);
    EXPECT_EQ(whole.Glyphs().size(), 11u);
    EXPECT_EQ(parted.Glyphs().size(), 12u);
    EXPECT_EQ(parted.Lines()[0].glyphCount, 7u);
    EXPECT_LE(parted.Size().x, 80);
}

TEST(TextLayout, JustifiedLinesReachTheEdgeButTheLastDoesNot) {
    for (const char* text : {"the lamps along the road", "日本語の文章はここまで"}) {
        TextLayout layout;
        layout.Set(text, {.size = 20, .width = 130, .alignment = TextAlignment::Justified});
        ASSERT_EQ(layout.Lines().size(), 2u) << text;
        EXPECT_EQ(layout.Lines()[0].width, 130);
        EXPECT_LT(layout.Lines()[1].width, 129);
        // The glyph before the second line's first one ends the first line. Its place shows that
        // the glyphs themselves were moved apart, which the line's width alone would not prove.
        // The Japanese text has no spaces, so there the room must go between characters.
        const TextLayout::Glyph& last = layout.Glyphs()[layout.Lines()[1].firstGlyph - 1];
        EXPECT_GT(last.at.x, 105);
        EXPECT_LT(last.at.x, 130);
    }
}

TEST(TextLayout, LettersKeepTheirDistance) {
    const auto width = [](const char* text, FontStyle font = FontStyle::Text, float spacing = 0) {
        TextLayout layout;
        layout.Set(text, {.font = font, .size = 100, .letterSpacing = spacing});
        return layout.Size().x;
    };
    EXPECT_LT(width("AV"), width("A") + width("V") - 2);  // kerning
    // Spacing goes between letters and not after the last: three letters have two gaps, 2 * 10 =
    // 20.
    EXPECT_NEAR(width("abc", FontStyle::Text, 10), width("abc") + 20, 0.01f);
    for (const FontStyle font : {FontStyle::Text, FontStyle::Bold, FontStyle::Display})
        EXPECT_NEAR(width("1117", font), width("8088", font), 0.01f);  // numbers that count don't tremble
}

TEST(TextLayout, MarkupColoursAndLinksAndBrackets) {
    TextLayout layout;
    layout.Set("a[ff0000]b[00ff00]c[-]d[-]e [[x] [url=http://a]go[/url]", {.size = 20});
    EXPECT_EQ(StripMarkup("a[ff0000]b[-] [[x] [nope]"), "ab [x] [nope]");
    // Glyphs hold an index into the colours, or -1 for none. The first [-] ends the green and
    // returns to the red around it, so "c" has 1, "d" has 0 and "e" has -1. A doubled bracket
    // writes one, and a tag that isn't known stays as text.
    ASSERT_EQ(layout.Colors().size(), 2u);
    EXPECT_EQ(layout.Glyphs()[0].color, -1);
    EXPECT_EQ(layout.Glyphs()[2].color, 1);
    EXPECT_EQ(layout.Glyphs()[3].color, 0);
    EXPECT_EQ(layout.Glyphs()[4].color, -1);
    // The link's text comes last, so a point 5 units from the right edge lies on it.
    EXPECT_EQ(layout.LinkAt({layout.Size().x - 5, 10}), "http://a");
    EXPECT_EQ(StripMarkup(EscapeMarkup("[ff0000]Mallory[-]").View()), "[ff0000]Mallory[-]");
}

TEST(TextLayout, TooLongTextsAreCutWithDotsAndDamagedOnesSurvive) {
    TextLayout layout;
    layout.Set("somebody has lit the mill again", {.size = 20, .width = 100, .maxLines = 1});
    EXPECT_TRUE(layout.IsCut());
    EXPECT_LE(layout.Size().x, 100);
    EXPECT_GT(layout.Size().x, 60);
    layout.Set("one\ntwo", {.size = 20, .maxLines = 1});  // no width: nothing but the second line is missing
    // Three letters and one glyph for the dots.
    EXPECT_EQ(layout.Glyphs().size(), 4u);
    EXPECT_EQ(layout.FittingCharacters(), 3);
    // The start of a four-byte character whose rest is missing: decoding must stop at the end of
    // the text.
    layout.Set("\xF0\x9F", {});
    layout.Set("\xFF[", {});
    // The bad byte counts as one character, and a bracket that opens no tag as another.
    EXPECT_EQ(layout.CharacterCount(), 2);
}
