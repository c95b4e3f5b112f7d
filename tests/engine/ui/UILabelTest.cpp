/*
 * Checks how a label fits its text into its size, and how it finds links and types its letters
 * out. The overflow mode decides whether the letters shrink, the text is cut or the label grows.
 * Most tests make labels through Label and read the layout right after, without a frame in
 * between. ShortNumber::write and TextSpacing are shared by the whole program, so the tests that
 * change them put them back.
 */
#include "engine/ui/UILabel.h"

#include "engine/text/Format.h"
#include "engine/text/ShortNumber.h"
#include "engine/text/TextSpacing.h"
#include "tests/engine/ui/UiFixture.h"

namespace engine {

class UILabelTest : public UiFixture {
protected:
    // Makes a label with a fixed size and overflow. For ResizeFreely the size is only a start,
    // because the label then takes that of its text.
    UILabel& Label(const char* text, TextOverflow overflow, int width, int height) {
        UILabel& label = Make("label", 0, 0).Add<UILabel>();
        label.SetSize(width, height);
        label.SetOverflow(overflow);
        label.SetText(text);
        return label;
    }
};

TEST_F(UILabelTest, OverflowDecidesWhatGivesWay) {
    UILabel& shrunk = Label("1,284", TextOverflow::Shrink, 47, 60);
    EXPECT_LT(shrunk.PrintedFontSize(), 20);
    // Half a unit is allowed for rounding.
    EXPECT_LE(shrunk.PrintedSize().x, 47.5f);
    UILabel& least = Label("somebody has lit the mill", TextOverflow::Shrink, 90, 26);
    EXPECT_EQ(least.PrintedFontSize(), 18);  // below that nobody reads it
    EXPECT_TRUE(least.Layout().IsCut());

    UILabel& clamped = Label("somebody has lit the mill again", TextOverflow::Clamp, 100, 52);
    EXPECT_EQ(clamped.PrintedFontSize(), 20);
    // A line at this size is 26 high, so 52 holds two.
    EXPECT_EQ(clamped.Layout().Lines().size(), 2u);
    EXPECT_TRUE(clamped.Layout().IsCut());
    EXPECT_EQ(clamped.CharactersThatFit("somebody has lit the mill again"), 21);  // "somebody has lit the "

    UILabel& free = Label("a", TextOverflow::ResizeFreely, 10, 10);
    const int before = free.Width();
    free.SetText("a longer one\nof two lines");
    EXPECT_GT(free.Width(), before + 80);  // in the very call
    EXPECT_EQ(free.Height(), 52);

    UILabel& high = Label("somebody has lit the mill again", TextOverflow::ResizeHeight, 100, 10);
    EXPECT_EQ(high.Width(), 100);
    // Three lines of 26. The width stays as given, and only the height follows the text.
    EXPECT_EQ(high.Height(), 78);
}

TEST_F(UILabelTest, ANumberWithoutRoomIsWrittenShortAndNeverCut) {
    // Kept so that later tests find the function that was there before.
    const auto write = ShortNumber::write;
    // An empty string says that there is no short form. 60,000 gives 60000 / 1000 = 60 and so
    // "60K".
    ShortNumber::write = [](int64_t value) { return value < 1'000 ? String() : Format("{0}K", value / 1'000); };
    const struct {
        const char* text;
        // Characters are counted without markup, so "60K+" makes four although colour tags
        // surround it.
        int width, characters;
    } cases[] = {
        {"60,000", 40, 3},              // 60K
        {"[ff0000]60,000[-]+", 50, 4},  // 60K+
        {"11:15:19", 40, 8},            // a time has no short form: it stands out
        {"$1,299.99", 40, 9},           // nor has a real price
    };
    for (const auto& c : cases) {
        UILabel& label = Label(c.text, TextOverflow::Shrink, c.width, 30);
        EXPECT_EQ(label.Layout().CharacterCount(), c.characters) << c.text;
        // Even the short form is tried down to the smallest letters before anything stands out.
        EXPECT_EQ(label.PrintedFontSize(), 18) << c.text;
        EXPECT_EQ(label.Layout().Lines().size(), 1u) << c.text;
        EXPECT_FALSE(label.Layout().IsCut()) << c.text;
    }
    ShortNumber::write = write;
}

TEST_F(UILabelTest, NoWordEndsInTheMiddle) {
    // Measured at size 20 and scaled to the smallest size: 18 / 20 = 0.9.
    const int whole = int(Label("wheelbarrow", TextOverflow::ResizeFreely, 10, 10).Width() * 0.9f);  // of the smallest letters
    const struct {
        const char* text;
        int width;
        size_t lines;
        bool isCut;
    } cases[] = {
        {"wheelbarrow", whole, 1, false},
        {"wheelbarrow", whole * 9 / 10, 1, false},  // it stands out a little
        {"wheelbarrow", whole / 2, 1, true},
        {"old wheelbarrow", whole * 9 / 10, 2, false},
    };
    for (const auto& c : cases) {
        // Two lines fit into 60, yet a single word too long for the width must not be broken into
        // them. Slightly too long, it stays whole; far too long, as in half its width, it is cut.
        const UILabel& label = Label(c.text, TextOverflow::Shrink, c.width, 60);
        EXPECT_EQ(label.Layout().Lines().size(), c.lines) << c.text << " in " << c.width;
        EXPECT_EQ(label.Layout().IsCut(), c.isCut) << c.text << " in " << c.width;
        EXPECT_EQ(label.PrintedFontSize(), 18) << c.text << " in " << c.width;
    }
    // A height of 24 leaves room for one line only, so the second word can't move down.
    const UILabel& line = Label("wheelbarrow wheels", TextOverflow::Shrink, whole * 9 / 10, 24);
    EXPECT_TRUE(line.Layout().IsCut());
    EXPECT_LE(line.PrintedSize().x, float(line.Width()) + 0.5f) << "what ends with dots has no reason to stand out";
}

TEST_F(UILabelTest, ALanguagesSpacingReachesLabelsInSight) {
    UILabel& label = Label("lantern\nroad", TextOverflow::ResizeFreely, 10, 10);
    const int width = label.Width(), height = label.Height();
    // 2 between letters and 3 for each line: "lantern" has six gaps, 6 * 2 = 12, and two lines
    // make 2 * 3 = 6.
    TextSpacing::Set(2, 3);
    // Labels take over the new spacing in a frame, and this one lets no time pass.
    Frame(0);
    EXPECT_EQ(label.Width(), width + 12);  // between seven letters
    EXPECT_EQ(label.Height(), height + 6);
    TextSpacing::Set(0, 0);
    Frame(0);
    EXPECT_EQ(label.Width(), width);
}

TEST_F(UILabelTest, LinksAreFoundWhereTheTextStands) {
    UILabel& label = Label("go [url=inn]home[/url]", TextOverflow::Clamp, 200, 100);
    label.SetPivot(Pivot::Center);  // so the text stands in the middle
    EXPECT_EQ(label.LinkAt({10, 0}), "inn");
    // The label reaches from -50 to 50, and at 45 there is label but no text.
    EXPECT_EQ(label.LinkAt({10, 45}), "");
    EXPECT_EQ(label.LinkAt({-90, 0}), "");
}

TEST_F(UILabelTest, TypingShowsLettersOneByOneAndTellsWhenItIsDone) {
    UILabel& label = Label("[ff0000]lantern[-]", TextOverflow::Clamp, 200, 30);
    int done = 0;
    label.Typed.Add([&] { ++done; });
    // Ten letters a second. The tags don't count, so seven letters need 0.7 seconds and are still
    // unfinished after 0.6.
    label.Type(10);
    for (int i = 0; i < 6; ++i) Frame(0.1f);
    EXPECT_TRUE(label.IsTyping());
    EXPECT_EQ(done, 0);
    Frame(0.1f);
    // One frame more than needed: rounding in the added times does no harm, and the signal must
    // still come only once.
    Frame(0.1f);
    EXPECT_EQ(done, 1);
    label.Type(10);
    // Finishing early gives the same signal as typing to the end.
    label.FinishTyping();
    EXPECT_EQ(done, 2);
    EXPECT_FALSE(label.IsTyping());
}

}  // namespace engine
