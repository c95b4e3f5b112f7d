/*
 * Checks how lists of things are sorted and filtered, how many stones a thing can be fed and how
 * many pieces a slider sells. The sorters rearrange the list they are given, so the tests build a
 * fresh one for each case and compare the ids in their new order. The rows below supply kinds,
 * options and the experience that levels need.
 */
#include <gtest/gtest.h>

#include "data/RewardRecords.h"
#include "engine/record/RecordJson.h"
#include "screens/item/ForgeViewContextEnchant.h"
#include "screens/parts/item/BagPopups.h"
#include "screens/parts/item/EquipFilterContext.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "screens/parts/item/UIItemListSorter.h"
#include "tests/data/GameData.h"
#include "tests/text/GameTexts.h"

namespace game {
namespace {

// Type 12 has two options in one group, with bases 14 and 12, which the test of twins tells apart.
// Rarity 1 ends at level 4, and a level costs 50 more than the one before it, starting at 100.
const char* const Rows = R"({"itemDataMap":{
    "10":{"itemType":10,"kindType":1,"shapeType":1}, "11":{"itemType":11,"kindType":1,"shapeType":6},
    "11003":{"itemType":11003,"kindType":8,"shapeType":1}, "6001":{"itemType":6001,"kindType":34}, "6002":{"itemType":6002,"kindType":35},
    "12":{"itemType":12,"kindType":1,"buffOps":[{"groupId":0,"amountBase":14},{"groupId":0,"amountBase":12}]},
    "50101":{"itemType":50101,"kindType":40,"maxRarity":1}},
  "itemGradeRangeDatas":[{"x":1,"y":1},{"x":1,"y":1}],
  "equipEnchantRarityDatas":[{"rarity":1,"enchantMaxLevel":4,"expTable":{"initialVal":100,"pts":[{"level":99,"weight":50}]}}]})";

List<Ptr<ItemSchema>> Things(std::initializer_list<const char*> records) {
    List<Ptr<ItemSchema>> things = Empty;
    for (const char* record : records) things.push_back(FromJson<ItemSchema>(record));
    return things;
}
// The ids are strung together without a gap, so a test gives its things ids of one letter.
std::string Order(const List<Ptr<ItemSchema>>& things) {
    std::string order;
    for (const auto& thing : things) order += std::string(thing->_id.View());
    return order;
}

TEST(ThingLists, TheirOrderFollowsTheFilter) {
    const GameData data{{"ItemBalanceData", Rows}};
    // Under "Level" d, of rarity 4, still leads at level 1, and the three of rarity 2 follow by
    // their levels: a with 9, c with 5, b with 1. Turning the direction round leaves w at the end,
    // although its rarity 8 is the highest.
    const struct {
        const char* sorterType;
        bool isAscending;
        ViewType view;
        const char* order;
    } cases[] = {
        {"Rarity", false, ViewType::NoView, "dcbaw"},  // rare ones first, a hero's own before others, worn ones last
        {"Rarity", true, ViewType::NoView, "abcdw"},
        {"Level", false, ViewType::NoView, "dacbw"},
        {"Rarity", false, ViewType::HeroView, "wdcba"},  // a hero's own view shows what he wears in its place
    };
    for (const auto& c : cases) {
        List<Ptr<ItemSchema>> things =
            Things({R"({"_id":"a","type":11,"rarity":2,"level":9})", R"({"_id":"b","type":10,"rarity":2,"level":1})",
                    R"({"_id":"c","type":11003,"rarity":2,"level":5})", R"({"_id":"d","type":10,"rarity":4,"level":1})",
                    R"({"_id":"w","type":10,"rarity":8,"level":1,"actorId":"5f0000000000000000000001"})"});
        EquipFilterContext filter;
        filter.sorterType = c.sorterType;
        filter.isAscending = c.isAscending;
        UIEquipFilterPopup::EquipSorter(filter, c.view)(things);
        EXPECT_EQ(Order(things), c.order) << c.sorterType << c.isAscending;
    }
}

TEST(ThingLists, NamesRunFromAToZAndBack) {
    const GameData data{{"ItemBalanceData", Rows}};
    // Barley, Birch, butter makes a, i, u. By type it would be i, u, a, so the order can only come
    // from the names.
    const GameTexts texts{R"({"ItemName_10": "Birch heartwood", "ItemName_11": "butter", "ItemName_12": "Barley"})"};
    for (const bool isAscending : {true, false}) {
        List<Ptr<ItemSchema>> things = Things({R"({"_id":"i","type":10})", R"({"_id":"u","type":11})", R"({"_id":"a","type":12})"});
        UIItemListSorter::NameSorter(nullptr, isAscending, false)(things);
        EXPECT_EQ(Order(things), isAscending ? "aiu" : "uia");
    }
}

/// Of two twins the one that hits less hard, however well its trait has turned out.
TEST(ThingLists, WhoGivesATwinAwayIsOfferedTheOneThatIsMissedLeast) {
    const GameData data{{"ItemBalanceData", Rows}};
    // Place 1 in the upper bits, which is the base of 12, and a seed of 60000 out of 65535.
    constexpr int32_t Weaker = 1 << 16 | 60000;  // the second of its traits
    List<Ptr<ItemSchema>> things =
        Things({R"({"_id":"w","type":12,"rarity":1,"actorId":"5f0000000000000000000001"})", R"({"_id":"r","type":12,"rarity":4})",
                R"({"_id":"s","type":12,"rarity":2})", R"({"_id":"p","type":12,"rarity":2})"});
    // Place 0 with the lowest seed: the base of 14, turned out as badly as can be. It must still
    // count for more than the other twin's 12 with a high seed.
    things[2]->ops = {0};
    things[3]->ops = {Weaker};
    UIItemListSorter::SpareFirst()(things);
    EXPECT_EQ(Order(things), "psrw");
    // The list has been sorted by now: 0 is p and 1 is s, not the places they were filled at.
    EXPECT_GT(UIItemListSorter::MainOptionOf(*things[1]), UIItemListSorter::MainOptionOf(*things[0]));
}

TEST(ThingLists, AllMeansWhatTheListIsFor) {
    EquipRuneFilterContext runes;
    EXPECT_EQ(runes.EquipType(), "Rune");
    runes.SetEquipType("RuneSub");
    EXPECT_EQ(runes.Kinds(), List<ItemKindType>{ItemKindType::RuneSub});
    // "All" gives the two kinds of runes here, not whatever a bag can hold. The plain filter
    // likewise starts with the kinds of "Equip".
    runes.SetEquipType("All");
    EXPECT_EQ(runes.Kinds().size(), 2u);
    EXPECT_EQ(EquipFilterContext().Kinds(), EquipFilterContext::KindsOf("Equip"));
}

/// Levels need 100, 150 and 200.
TEST(Feeding, StonesAreCountedToTheTopLevel) {
    const GameData data{{"ItemBalanceData", Rows}};
    // From level 1 to 4 it takes 450, and 450 / 120 = 3.75 makes 4 stones. With 90 already there
    // 360 are left, exactly 3. A single missing point still costs a stone, while the top level and
    // stones worth nothing give 0.
    const struct {
        int32_t level, exp, worth, count;
    } cases[] = {{1, 0, 120, 4}, {1, 0, 450, 1}, {1, 90, 120, 3}, {3, 199, 120, 1}, {4, 0, 120, 0}, {1, 0, 0, 0}};
    for (const auto& c : cases) {
        ItemSchema item;
        // Type and rarity come first, because the top level is looked up from them: rarity 1 gives
        // 4.
        item.type = 10, item.rarity = 1, item.grade = 1, item.level = c.level, item.exp = c.exp;
        EXPECT_EQ(ForgeViewContextEnchant::CountStonesTo(item.CachedMaxLevel(), item, c.worth), c.count)
            << c.level << "+" << c.exp << " by " << c.worth;
    }
}

TEST(Selling, ASliderStandsForWholePieces) {
    const struct {
        float slider;
        // Halves go to the even neighbour: 2.5 pieces become 2 and 3.5 become 4. A slider at 0
        // still stands for one piece.
        int32_t count, amount;
    } cases[] = {{1, 10, 10}, {0.25f, 10, 2}, {0.35f, 10, 4}, {0, 10, 1}, {0, 1, 1}};
    for (const auto& c : cases) EXPECT_EQ(UIBagSellPopup::AmountAt(c.slider, c.count), c.amount) << c.slider;
}

}  // namespace
}  // namespace game
