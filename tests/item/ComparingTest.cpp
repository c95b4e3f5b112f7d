/*
 * Checks what the item screens reckon before they draw anything: which traits of two things are
 * set side by side, how differences of skills are written, how the collection is cut into shelves,
 * and which level a slider stands for. Everything goes through static functions, so only the
 * shelves need game data.
 */
#include <gtest/gtest.h>

#include "screens/item/EquipCollectionView.h"
#include "screens/item/UIItemPreviewPopup.h"
#include "screens/parts/item/UIItemCompareInfo.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Compare = UIItemCompareInfo;

/// Option A has attack twice, the other thing once: the first of them has a partner.
TEST(Comparing, OptionsArePairedByWhatTheyRaise) {
    // The amount of an option is its place in the list, counted from 1, so that the test can tell
    // which of them became a partner.
    const auto options = [](std::initializer_list<int32_t> abilities) {
        Compare::Options made = Empty;
        for (const int32_t ability : abilities) {
            made.push_back({});
            made.back().abilityType = ability;
            made.back().amount = float(made.size());
        }
        return made;
    };
    // One pair for each option of the first list. The first 7 takes the only 7 of the other list,
    // its second entry; the 8 and the last 7 stay alone, and the 9 makes no pair of its own.
    const auto pairs = Compare::CompareBuffOps(options({7, 8, 7}), options({9, 7}), {});
    ASSERT_EQ(pairs.size(), 3u);
    ASSERT_TRUE(pairs[0]->compareTargetOp);
    EXPECT_EQ(pairs[0]->compareTargetOp->amount, 2);
    EXPECT_FALSE(pairs[1]->compareTargetOp);
    EXPECT_FALSE(pairs[2]->compareTargetOp);
}

TEST(Comparing, SkillsTellWhatIsGainedAndLost) {
    // The kind is the same in all cases, so the options differ in skill and level only.
    const auto option = [](int32_t skill, int32_t level) { return ItemSchemaUtil::MakeItemSkillOpVal(3, skill, level); };
    // An empty thing: the skills come as a list of their own, and what counts here is that there
    // is something to compare with.
    const ItemSchema other;
    // The other thing has level 5, so levels 3 and 2 are shown as -2 and -3, or both as 5 where
    // levels are wanted. A skill that only the other has makes a line of its own, marked as
    // removed. A level of 0 and a missing counterpart leave the number empty.
    const struct {
        const char* what;
        bool showDiff;
        List<int32_t> mine, others;
        const ItemSchema* compared;
        const char* shown;
    } cases[] = {
        {"both against one", true, {option(1, 3), option(1, 2)}, {option(1, 5)}, &other, "-2 -3 "},
        {"levels in place of differences", false, {option(1, 3), option(1, 2)}, {option(1, 5)}, &other, "5 5 "},
        {"lost", true, {}, {option(2, 4)}, &other, "lost-4 "},
        {"new", true, {option(1, 3), option(4, 0)}, {}, &other, "3  "},
        {"beside nothing", true, {option(1, 3)}, {}, nullptr, " "},
    };
    for (const auto& c : cases) {
        std::string shown;
        for (const auto& line : Compare::CompareSkillOps(c.showDiff, c.mine, c.others, c.compared, nullptr, false))
            shown += (line.param->isRemoved ? "lost" : "") + std::string(line.param->exStr.View()) + " ";
        EXPECT_EQ(shown, c.shown) << c.what;
    }
}

TEST(Collection, SetsHaveACompartmentEachAndLongRowsGoOn) {
    // Fourteen plain things, types 21 to 34, to which the rows add three pieces of two sets.
    std::string items;
    for (int type = 21; type < 35; ++type)
        items += (type > 21 ? "," : "") + std::string(Format("\"{0}\":{\"itemType\":{0},\"kindType\":1}", type).View());
    const GameData data{{"ItemBalanceData", "{\"itemDataMap\":{" + items + R"(,
        "51":{"itemType":51,"kindType":5,"setBonusTypes":[1]}, "52":{"itemType":52,"kindType":5,"setBonusTypes":[2]},
        "53":{"itemType":53,"kindType":5,"setBonusTypes":[1]}}})"}};
    // Gives the number of things on each shelf, in order, each followed by a space.
    const auto shelves = [](EquipCollectionTabViewType view, std::vector<List<int32_t>> tabs) {
        EquipCollectionCategoryData category;
        category.tabs = Empty;
        for (auto& types : tabs) {
            const auto tab = std::make_shared<EquipCollectionTabData>();
            // The cast goes to whatever type the field has, so the test needn't name it.
            tab->tabViewType = decltype(tab->tabViewType)(view);
            tab->tabItemTypes = types;
            category.tabs.push_back(tab);
        }
        std::string sizes;
        for (const auto& shelf : EquipCollectionView::ShelvesOf(category)) sizes += std::to_string(shelf->itemTypes.size()) + " ";
        return sizes;
    };
    List<int32_t> row = Empty;
    for (int32_t type = 20; type < 35; ++type) row.push_back(type);  // the first isn't known
    // Type 20 is dropped, and the other 14 fill a shelf of nine and one of five. The second tab
    // begins a shelf of its own although there was room left.
    EXPECT_EQ(shelves(EquipCollectionTabViewType::Normal, {row, {21}}), "9 5 1 ");
    // 51 and 53 belong to set 1 and share a shelf, though 52 of set 2 stands between them.
    EXPECT_EQ(shelves(EquipCollectionTabViewType::SetArmor, {{51, 52, 53}}), "2 1 ");
    // Three tabs give two shelves, with the sizes of the second and the third tab.
    EXPECT_EQ(shelves(EquipCollectionTabViewType::RunePack, {{21, 22, 23}, {21, 22}, {23}}), "2 1 ");
}

TEST(Collection, SlidersReachEveryLevel) {
    // Halfway between 1 and 15 is 1 + 0.5 * 14 = 8, and both ends must be reached exactly.
    EXPECT_EQ(UIItemPreviewPopup::LevelAt(0.5f, 15), 8);
    EXPECT_EQ(UIItemPreviewPopup::LevelAt(0, 15), 1);
    EXPECT_EQ(UIItemPreviewPopup::LevelAt(1, 15), 15);
    // Where there is no highest level, the answer is still 1.
    EXPECT_EQ(UIItemPreviewPopup::LevelAt(1, 0), 1);
    // The rate doesn't follow the slider one to one: the middle stands for 0.65.
    EXPECT_FLOAT_EQ(UIItemPreviewPopup::RateAt(0.5f), 0.65f);
}

}  // namespace
}  // namespace game
