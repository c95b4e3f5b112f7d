/*
 * Checks how words are looked up, filled in and ordered by key. Localizer keeps one table for the
 * whole program: GameTexts clears and fills it, AddTable lays more over it, and a test that needs
 * an empty one in between calls Clear itself. LT never comes back empty-handed here but shows the
 * key, while StringResourceManager's lookup answers a missing key with an empty string.
 */
#include "text/Localizer.h"

#include "tests/text/GameTexts.h"
#include "tests/ui/GameFixture.h"
#include "text/StringResourceManager.h"

namespace game {
namespace {

TEST(Localizer, WordsAreFoundInAnyCaseAndMissingOnesShowTheirKey) {
    // A table may be a list of key and value pairs. When two keys differ just in case, the later
    // one wins.
    const GameTexts texts(R"([{"key": "ItemDesc_5", "value": "old"}, {"key": "ITEMDESC_5", "value": "a lamp"},
        {"key": "code.camp.3", "value": "Out"}, {"key": "Empty", "value": ""}])");
    EXPECT_EQ(Localizer::LT("itemdesc_5"), "a lamp");
    // A "cs" part within the key is skipped, so this finds code.camp.3.
    EXPECT_EQ(Localizer::LT("code.Camp.cs.3"), "Out");
    EXPECT_EQ(Localizer::LT("ItemDesc_6"), "ItemDesc_6");
    // An empty value counts as missing.
    EXPECT_EQ(Localizer::LT("Empty"), "Empty");
    EXPECT_TRUE(Localizer::Contains("Code.camp.3"));
    EXPECT_FALSE(Localizer::Contains("ItemDesc_6"));

    // The other form of a table, one object. It replaces the keys it holds and leaves the others,
    // such as code.camp.3, alone.
    Localizer::AddTable(R"({"itemdesc_5": "a new lamp"})");
    EXPECT_EQ(Localizer::LT("ItemDesc_5"), "a new lamp") << "later tables go before";
    EXPECT_EQ(Localizer::LT("code.camp.3"), "Out");
}

TEST(Localizer, ColoursAndTheSupportsAddressAreFilledIn) {
    const GameTexts texts(
        R"({"a": "[$NoSuchColour]x[-] [$", "b": "Write to [HelpMail_ServerRegion]", "CsMailAddress.kr": "help@example.org",
        "f": "{0} of {1}"})");
    // An unknown colour becomes white, and a "[$" that is never closed stays as it is.
    EXPECT_EQ(Localizer::LT("a"), "[FFFFFF]x[-] [$");
    EXPECT_EQ(Localizer::LT("b"), "Write to help@example.org");
    // Localize gives the text as the table has it; LT is what fills in the address.
    EXPECT_EQ(Localizer::Localize("b"), "Write to [HelpMail_ServerRegion]");
    Localizer::AddTable(R"({"CsMailAddress.default": "all@example.org"})");
    EXPECT_EQ(Localizer::LT("b"), "Write to help@example.org") << "a region's own goes before";
    // The region's own address has to go before the default one can be seen.
    Localizer::Clear();
    Localizer::AddTable(R"({"b": "[HelpMail_ServerRegion]", "CsMailAddress.default": "all@example.org"})");
    EXPECT_EQ(Localizer::LT("b"), "all@example.org");
    Localizer::AddTable(R"({"f": "{0} of {1}"})");
    // There is no argument for {1}, so the placeholder stays in the text.
    EXPECT_EQ(Localizer::LTFormat("f", 2), "2 of {1}") << "a fault of a table stops nobody";
    EXPECT_EQ(Localizer::LTFormat("nothing", 2), "nothing");
}

class LocalKeys : public GameFixture {};

TEST_F(LocalKeys, LabelsAreNamedByTheirPlace) {
    const auto below = [](GameObject& parent, const char* name) -> GameObject& {
        GameObject& child = parent.GetWorld().Create(name);
        child.SetParent(&parent);
        return child;
    };
    GameObject& root = app.GetWorld().Create("UI Root");
    GameObject& anchor = below(root, "Anchor-Center");
    GameObject& grid = below(anchor, "Grid(Clone)");
    GameObject& button = below(grid, "Btn(Clone)");
    // Names are put in lower case and lose "(Clone)". The anchor leaves no part in the key, so
    // moving a label to another anchor doesn't change its text.
    EXPECT_EQ(Localizer::GetLocalKey(nullptr, button), "ui.grid.btn");
    EXPECT_EQ(Localizer::GetLocalKey(&grid, button), "ui.grid.btn");
    EXPECT_EQ(Localizer::GetLocalKey(&anchor, button), "ui.grid.btn") << "what doesn't name is no end either";
}

TEST(StringResourceManager, KeysAreOrderedPartByPartAndByNumber) {
    // Keys are compared just as far as both have parts, so a_b and a_b_c are equal without being
    // the same key. Numbers go by value, 2 before 10, and before words. The eleven-digit number
    // doesn't fit 32 bits and must still come out above 5.
    const struct {
        const char *a, *b;
        int order;
    } cases[] = {
        {"itemname_2", "itemname_10", -1}, {"itemname_2.x", "itemname_2.b", 1}, {"a_b", "a_b_c", 0}, {"a_b", "a_b", 0}, {"a_7", "a_x", -1},
        {"a_99999999999", "a_5", 1}};
    for (const auto& c : cases) {
        EXPECT_EQ(StringResourceManager::CompareKeys(c.a, c.b), c.order) << c.a << " " << c.b;
        EXPECT_EQ(StringResourceManager::CompareKeys(c.b, c.a), -c.order) << c.a << " " << c.b;
    }
    const GameTexts texts(R"({"title": "Camp"})");
    EXPECT_EQ(StringResourceManager::GetLocalizedText("Title"), "Camp");
    EXPECT_EQ(StringResourceManager::GetLocalizedText("nothing"), "");
}

}  // namespace
}  // namespace game
