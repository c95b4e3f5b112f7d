/*
 * Checks how an item's stored rolls become options with amounts, when those options unlock, and
 * how previews group them. One table of rules serves every test. Amounts are the base times the
 * weights of the steps, scaled by the roll, and the unlock rules look at the option's group or,
 * for awakening, at its level.
 */
#include "account/item/ItemSchemaUtil.h"
#include "data/ForgeRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Util = ItemSchemaUtil;
using Category = ItemBuffOpCategoryType;

// Weapon 10 has options of groups 0 to 3 and 5, and a free one. Ability 0 is counted in points, 8 in percent.
constexpr const char* rules = R"({"itemSetBonusPotential":1000, "itemElStonePotential":500,
    "itemBuffStepDatas":[{"weight":1}], "itemRarityStepDatas":[{"weight":1},{"weight":1.5},{"weight":2},{"weight":3}],
    "itemExtraBuffOpCountAtLevels":[10,20], "equipEnchantRarityDatas":[{"rarity":2,"enchantMaxLevel":20,"initialNumBuffOp":2},
        {"rarity":3,"enchantMaxLevel":20,"initialNumBuffOp":2}],
    "itemDataMap":{"10":{"itemType":10,"kindType":1,"minRarity":2,"maxRarity":3,"buffOps":[{"groupId":0,"abilityType":0,"amountBase":100},
            {"groupId":1,"amountBase":1},{"groupId":2,"amountBase":1},{"groupId":3},{"groupId":5},{"groupId":-1},{"groupId":2}]},
        "6001":{"itemType":6001,"kindType":34,"buffOps":[{"groupId":9,"abilityType":0,"amountBase":10}]},
        "8001":{"itemType":8001,"kindType":36,"buffOps":[{"groupId":0,"abilityType":0,"amountBase":100}]}},
    "itemHeroBonusMap":{"4":{"bonusType":4,"buffOps":[{"groupId":0,"abilityType":1,"amountBase":10}]}},
    "itemSetBonusMap":{"7":{"bonusType":7,"buffOps":[{"abilityType":2,"amountBase":10},{"abilityType":2,"amountBase":10}]}},
    "itemElStoneBonusDatas":[{"itemType":8001,"buffOps":[{"abilityType":3,"amountBase":100}]}],
    "itemAwakeningData":{"maxAwkLevel":5,"itemDatas":[{"itemType":10,"awkLevelDatas":[
        {"awkLevel":0,"buffOps":[{"abilityType":0,"amountBase":7}]},{"awkLevel":1,"buffOps":[{"abilityType":0,"amountBase":8}]}]}]}})";

// The tests read the tables without changing them, so the expected numbers can all be traced in
// the rules above.
class ItemOptions : public testing::Test {
protected:
    const GameData data{{"ItemBalanceData", rules}};
};

// For rarity 2 the weight is 2, so base 100 tops out at 200 and starts at 0.7 of that, 140. Half a
// roll gives 0.85 x 200 = 170. For percentages 0.85 x 7.5 = 6.375 is cut to 6.3, not rounded up.
TEST_F(ItemOptions, RollsReachEveryStepAndNeverPassTheHighest) {
    const int32_t points = int32_t(ActorAbilityType::Str), percent = int32_t(ActorAbilityType::PhyAtkRate);
    const struct {
        int32_t ability, rarity;
        float base, minWeight;
        float lowest, middle, highest;
    } cases[] = {{points, 2, 100, 0.7f, 140, 170, 200}, {percent, 1, 5, 0.7f, 5.2f, 6.3f, 7.5f}, {points, 2, 128, 1, 256, 256, 256}};
    for (const auto& c : cases) {
        const ItemBuffOpData op{.abilityType = c.ability, .amountBase = c.base, .minWeight = c.minWeight};
        EXPECT_FLOAT_EQ(op.GetAmount(10, c.rarity, 1, 0), c.lowest);
        EXPECT_FLOAT_EQ(op.GetAmount(10, c.rarity, 1, 32767), c.middle);
        EXPECT_FLOAT_EQ(op.GetAmount(10, c.rarity, 1, 65535), c.highest);
        // The special seeds Max and Min must land on the same ends as the rolls 65535 and 0.
        EXPECT_FLOAT_EQ(op.GetAmount(10, c.rarity, 1, int32_t(ItemOpSeed::Max)), c.highest);
        EXPECT_FLOAT_EQ(op.GetAmount(10, c.rarity, 1, int32_t(ItemOpSeed::Min)), c.lowest);
    }
    // Without a step row the base comes back untouched, fraction and all. The extra parentheses
    // keep the commas inside the braces from splitting the macro's arguments.
    EXPECT_EQ((ItemBuffOpData{.buffStepType = 9, .amountBase = 3.5f}.GetAmount(10, 2, 1, 0)), 3.5f) << "no such step";
}

// The five options come in a fixed order: template, hero bonus, set bonus, then two of awakening,
// which have no entry in item->ops. The op with index 99 finds no row and is dropped.
TEST_F(ItemOptions, AnItemsOptionsAreOfItsTemplatesBonusesAndAwakening) {
    const auto item = FromJson<ItemSchema>(R"({"type":10,"rarity":2,"level":1,"heroBonus":4,"setBonus":7,"heroes":[3]})");
    item->ops = {Util::MakeOpVal(Category::Default, 0, 65535), Util::MakeOpVal(Category::HeroBonus, 0, 65535),
                 Util::MakeOpVal(Category::SetBonus, 0, 0), Util::MakeOpVal(Category::Default, 99, 0)};  // the last one is of other data
    const auto options = Util::BuildBuffOps(*item, {3, 1});
    ASSERT_EQ(options.size(), 5u);
    EXPECT_EQ(options[0].amount, 200);
    // An option without required heroes accepts any race, while the hero bonus is bound to the
    // item's hero 3 and refuses 9.
    EXPECT_TRUE(options[0].HasReqHeroRaceType(9));
    EXPECT_EQ(options[1].amount, 20);
    EXPECT_FALSE(options[1].HasReqHeroRaceType(9));
    // Of the rarities {3, 1} the second is 1, with weight 1.5, so 10 x 1.5 = 15; the item's own
    // rarity 2 would give 20.
    EXPECT_EQ(options[2].amount, 15) << "as strong as the second piece is rare";
    EXPECT_EQ(options[3].amount, 7);
    int32_t opVal = 0;
    EXPECT_TRUE(options[1].TryGetMatchedOpVal(*item, opVal));
    EXPECT_EQ(opVal, item->ops[1]);
    // Awakening options aren't rolled, so there is no stored value to match.
    EXPECT_FALSE(options[3].TryGetMatchedOpVal(*item, opVal));

    const auto stone = FromJson<ItemSchema>(R"({"type":8001,"rarity":2,"level":1})");
    stone->ops = {Util::MakeOpVal(Category::Default, 0, 65535), Util::MakeOpVal(Category::ElStoneBonus, 0, 0)};
    // The rolls are 65535 and 0, yet both amounts are 170: stones use itemElStonePotential, 500 of
    // 1000, which is the middle of 140 to 200.
    for (const auto& option : Util::BuildBuffOps(*stone)) EXPECT_EQ(option.amount, 170) << "its rolls don't count";
    EXPECT_TRUE(Util::BuildBuffOps(ItemSchema()).IsNull());
}

TEST_F(ItemOptions, OptionsUnlockGroupByGroup) {
    const ItemData& weapon = *RowOf::Item(10);
    ItemBuffOpResultData option;
    // Two groups are open from the start (initialNumBuffOp), and the next ones open at 10 and 20.
    // Group 5 lies beyond that list and takes its last level, 20; a free option, group -1, has no
    // lock.
    const int32_t levels[] = {0, 0, 10, 20, 20, 0};  // of groups 0, 1, 2, 3, 5 and none
    for (size_t i = 0; i < std::size(levels); ++i) {
        option.orgOp = weapon.buffOps[i].get();
        EXPECT_EQ(Util::GetBuffOpUnlockLevel(option, 10, 2), levels[i]) << i;
    }
    EXPECT_EQ(Util::GetBuffOpUnlockLevel(option, 8001, 2), -1) << "another item's option";
    EXPECT_EQ(Util::GetBuffOpUnlockLevel(option, 6001, 2), 0) << "runes have no locks";

    const auto awakened = Util::BuildAwkBuffOps(10);
    ASSERT_EQ(awakened.size(), 2u);
    // The option of awkLevel 0 needs one awakening and that of awkLevel 1 needs more than one. An
    // item level of 99 doesn't make up for it.
    EXPECT_FALSE(Util::IsUnlockedBuffOp(awakened[0], 10, 2, 99, 0));
    EXPECT_TRUE(Util::IsUnlockedBuffOp(awakened[0], 10, 2, 1, 1));
    EXPECT_FALSE(Util::IsUnlockedBuffOp(awakened[1], 10, 2, 99, 1));
}

TEST_F(ItemOptions, PreviewsShowWhatExcludesEachOtherTogether) {
    // Options 2 and 6 share group 2, the one group with two members, and so form the single list
    // of alternatives. The amount of -1 stands where no roll is known.
    const auto craft = Util::BuildCraftBuffOps(10, 3, 4, 1);
    ASSERT_TRUE(craft);
    EXPECT_EQ(craft->mainBuffOps.size(), 2u);
    ASSERT_EQ(craft->subBuffOpsList.size(), 1u);
    EXPECT_EQ(craft->subBuffOpsList[0].size(), 2u);
    EXPECT_EQ(craft->heroBonusBuffOpsList.size(), 1u);
    EXPECT_EQ(craft->mainBuffOps[0].amount, -1);
    // With the highest seed the preview does show an amount: 100 x 2 = 200.
    const auto collection = Util::BuildCollectionBuffOps(10, 1, 0, 0, 1, int32_t(ItemOpSeed::Max));
    ASSERT_TRUE(collection);
    ASSERT_EQ(collection->mainBuffOps.size(), 1u);
    EXPECT_EQ(collection->mainBuffOps[0].amount, 200);
    EXPECT_FALSE(Util::BuildCraftBuffOps(11, 3, 4, 1));
}

}  // namespace
}  // namespace game
