/*
 * Rolls the options of equipment from fixed seeds and a small table, and holds the outcome to
 * exact values. An option is one integer: its place among the row's buffOps lies above bit 15, its
 * seed in the low sixteen bits. The seed is turned into a rate, and the rate into a potential from
 * 0 to 1000, which players read as a percentage with one decimal.
 */
#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/item/OptionPotentials.h"
#include "core/MersenneTwister.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Util = ItemSchemaUtil;

// Row 10 offers seven options: places 0 and 1 share group 0, places 2 and 3 have groups 1 and 3,
// and the last three have -1. The five rolled below sit at 0, 2, 3, 4 and 5, so the second of
// group 0 is passed over while -1 gives two.
constexpr const char* rules = R"({"itemPotentialMin":0,"itemPotentialMax":1000,
    "itemDataMap":{"10":{"itemType":10,"kindType":1,"minRarity":1,"maxRarity":1,"buffOps":[
        {"groupId":0},{"groupId":0},{"groupId":1},{"groupId":3},{"groupId":-1},{"groupId":-1},{"groupId":-1}]}},
    "itemGradeRangeDatas":[{"x":1,"y":1},{"x":1,"y":3}],
    "equipEnchantRarityDatas":[{"rarity":1,"enchantMaxLevel":10,"initialNumBuffOp":5}],
    "itemPotentialTableDatas":[{"type":0,"chanceDatas":[{"chance":100,"kindType":1,"rarity":1,"range":{"x":300,"y":700},"variance":50}]}]})";

TEST(ItemRolls, ServersAndClientsRollTheSame) {
    const GameData data{{"ItemBalanceData", rules}};
    MersenneTwister random(7), same(7);
    const Ptr<ItemSchema> item = Util::CreateDefaultEquipment({.itemType = 10, .grade = 9}, random);
    ASSERT_TRUE(item);
    // Grade 9 is cut to 3, the upper end of the second grade range.
    EXPECT_EQ(item->grade, 3);
    EXPECT_EQ(item->ops, (List<int32_t>{0x9603, 0x2A353, 0x3922C, 0x4947A, 0x59332}));
    // The twin generator has the same seed but rolled nothing. After twelve steps both must give
    // the same number, so one draw more or less in the roll shows here.
    for (int i = 0; i < 12; ++i) same.Next();
    EXPECT_EQ(random.Next(), same.Next()) << "twelve numbers are taken";

    // Three options are kept and the missing two are rolled anew from seed 11: the first three
    // values stay, the last two differ from those above.
    List<int32_t> ops(item->ops.begin(), item->ops.begin() + 3);
    random.Initialize(11);
    ASSERT_TRUE(Util::ExpandAllOps(random, 0, 10, 1, 0, ops));
    EXPECT_EQ(ops, (List<int32_t>{0x9603, 0x2A353, 0x3922C, 0x49915, 0x59957}));
    EXPECT_FALSE(Util::CreateDefaultEquipment({.itemType = 11}, random));
}

TEST(ItemRolls, EveryOptionKeepsToWhatWasPromised) {
    const GameData data{{"ItemBalanceData", rules}};
    MersenneTwister random(3);
    int32_t least = 1000, most = 0;
    Ptr<ItemSchema> item;
    for (int i = 0; i < 500; ++i) {
        item = Util::CreateDefaultEquipment({.itemType = 10}, random);
        for (const int32_t op : item->ops) {
            const int32_t potential = Util::GetItemPotentialValue(Util::ConvertSeedToRate(Util::GetItemOpSeed(op)));
            least = std::min(least, potential), most = std::max(most, potential);
        }
    }
    const Tuple2 promised = PotentialsOfOptions(*item, 0);
    // The promise has to enclose the extremes of 500 rolled items, yet be less than 20 wider than
    // what they span.
    EXPECT_LE(promised.x, least);
    EXPECT_GE(promised.y, most);
    EXPECT_LT(promised.y - promised.x, most - least + 20) << "nor is more promised than can come";
}

TEST(ItemRolls, AnOptionOfOtherDataStillCounts) {
    const GameData data{{"ItemBalanceData", rules}};
    MersenneTwister random(1);
    // The row ends at place 6, so 200 has no group. It still takes one of the five places, and
    // four are added.
    List<int32_t> ops{Util::MakeOpVal(0, 200, 40000)};
    EXPECT_EQ(Util::GetItemOpGroupId(10, 0, 0, 0, 200), int32_t(ItemBuffOpGroupID::Invalid));
    Util::ExpandAllOps(random, 0, 10, 1, 0, ops);
    EXPECT_EQ(ops.size(), 5u);
}

TEST(ItemRolls, PotentialsReadAsPlayersSeeThem) {
    const struct {
        float rate;
        const char* text;
        int32_t value;
    } cases[] = {
        {0, "0.0", 0}, {0.5f, "50.0", 500}, {Util::ConvertSeedToRate(65535), "100.0", 1000}, {0.12345f, "12.3", 123}, {0.004f, "0.4", 4}};
    for (const auto& c : cases) {
        EXPECT_EQ(Util::BuildItemBuffOpPotentialStr(c.rate), c.text);
        EXPECT_EQ(Util::GetItemPotentialValue(c.rate), c.value);
    }
    // The set bonus has rate 0 and would pull the average down to 0.25 if it were counted.
    EXPECT_EQ(Util::GetItemPotentialAvgRate({Util::MakeOpVal(0, 0, 32768), Util::MakeOpVal(ItemBuffOpCategoryType::SetBonus, 0, 0)}), 0.5f);
}

}  // namespace
}  // namespace game
