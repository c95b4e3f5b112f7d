/*
 * Checks the rules for wearing, rerolling, enchanting, mixing, crafting and upgrading items
 * against small JSON tables written into each test. A GameData value supplies the rows, and the
 * code under test reads them through ItemRows() or the static helpers of ItemSchemaUtil, so the
 * data must be constructed before the first lookup. Random steps take a MersenneTwister with a
 * fixed seed, and many ranges have equal ends, so the expected values don't hang on the draw.
 * Expected numbers can be worked out from the JSON beside them.
 */
#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/item/TraitLimits.h"
#include "core/MersenneTwister.h"
#include "data/ForgeRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Util = ItemSchemaUtil;
using Category = ItemBuffOpCategoryType;

// Runs one hero, race 3 with role 1, position 64 and damage type 1, against a table of items. Each
// case changes one reason for a refusal: ability, role, position, exclusive owner, the heroes
// bound to a rune, a kind that isn't worn, or a type without a row.
TEST(ItemChanges, HeroesWearWhatSuitsThem) {
    // Items 11 and 11003 carry the same abilityType 4. The first is refused and the second
    // accepted, so exclusiveRaceType 3 has to outweigh the ability check.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3,"roleType":1,"positionType":64,"damageType":1}}})"},
                        {"ItemBalanceData", R"({"itemDataMap":{"10":{"itemType":10,"kindType":1,"buffOps":[{"abilityType":5}]},
            "11":{"itemType":11,"kindType":1,"buffOps":[{"abilityType":4}]}, "12":{"itemType":12,"kindType":2,"reqRoleType":2},
            "13":{"itemType":13,"kindType":2,"reqPositionType":8}, "11003":{"itemType":11003,"kindType":8,"exclusiveRaceType":3,
            "buffOps":[{"abilityType":4}]}, "11004":{"itemType":11004,"kindType":8,"exclusiveRaceType":4},
            "6001":{"itemType":6001,"kindType":34}, "25001":{"itemType":25001,"kindType":20}}})"}};
    const auto hero = FromJson<ActorSchema>(R"({"race":3})");
    // A rune (6001) without heroes fits anybody. Once heroes are listed, the wearer's race must be
    // among them, in any place: [5,3] passes for race 3 and [5] doesn't.
    const struct {
        const char* item;
        bool can;
    } cases[] = {{R"({"type":10})", true},
                 {R"({"type":11})", false},    // magic
                 {R"({"type":12})", false},    // for another role
                 {R"({"type":13})", true},     // whoever fights near and far stands with the archers
                 {R"({"type":11003})", true},  // his own, magic or not
                 {R"({"type":11004})", false},
                 {R"({"type":6001})", true},
                 {R"({"type":6001,"heroes":[5,3]})", true},
                 {R"({"type":6001,"heroes":[5]})", false},
                 {R"({"type":25001})", false},
                 {R"({"type":99})", false}};
    // The item's JSON is streamed into the message, since the line number is the same for every
    // case.
    for (const auto& c : cases) EXPECT_EQ(Util::CanEquip(*FromJson<ItemSchema>(c.item), *hero), c.can) << c.item;
}

// Gives each test a fresh item and fresh tables, so the tests may alter both. A position in
// item->ops is not an option's index in buffOps: position 1 holds option 2, and position 4 holds a
// set bonus. The numbers passed to the Util calls are positions.
class OptionChanges : public testing::Test {
protected:
    // Options 0 and 1 exclude each other, 2 stands alone, 3 to 5 are free.
    const GameData data{{"ItemBalanceData", R"({"itemPotentialMax":1000, "itemDataMap":{"10":{"itemType":10,"kindType":1,"buffOps":[
            {"groupId":0},{"groupId":0},{"groupId":1},{"groupId":-1},{"groupId":-1},{"groupId":-1}]}},
        "itemOpChangeData":{"maxDurability":10,"reqDurability":5,"maxMileage":100,"specialOpChangeCostsByItemTypes":{"10":[]},
            "specialOpChangeCostsByRuneRoleTypes":{"1":[{"type":101,"point":9}]}},
        "itemPotentialTableDatas":[{"type":202,"chanceDatas":[{"kindType":1,"rarity":2,"range":{"x":400,"y":400}}]}]})"},
                        {"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3,"roleType":1}}})"}};
    // A dur of -1 is not a shortage: it passes where reqDurability is 5, while a dur of 4 fails.
    const Ptr<ItemSchema> item = FromJson<ItemSchema>(R"({"type":10,"rarity":2,"opChange":{"dur":-1}})");

    // Option 5 is left out on purpose of the list, so that the free options have one unused
    // candidate; option 1 is missing too, as its group already has option 0.
    void SetUp() override {
        for (const int32_t idx : {0, 2, 3, 4}) item->ops.push_back(Util::MakeOpVal(Category::Default, idx, 100));
        item->ops.push_back(Util::MakeOpVal(Category::SetBonus, 0, 0));
    }
};

// Covers which options a position may turn into, and then the change itself, with the same list of
// ops as input throughout.
TEST_F(OptionChanges, AnOptionTurnsIntoOthersOfItsGroup) {
    // Position 2 holds the free option 3. Of the free ones 3, 4 and 5, option 4 is already at
    // position 3, which leaves {3, 5}; position 3 gets {4, 5} in the same way. An option's own
    // index stays a candidate. Option 2 has nobody else in its group and a set bonus isn't
    // changed, so both give an empty list.
    const List<int32_t> candidates[] = {{0, 1}, Empty, {3, 5}, {4, 5}, Empty};
    for (int32_t i = 0; i < 5; ++i) EXPECT_EQ(Util::GetOpChangeCandidateIdxs(10, 0, item->ops, i), candidates[i]) << i;
    MersenneTwister random(1);
    const List<int32_t> changed = Util::ChangeOps(random, 10, 2, 0, item->ops, 0);
    // Either option 0 or 1 may come out, so only the seed is compared. The range 400 to 400 for
    // kind 1 and rarity 2 makes it certain.
    EXPECT_EQ(Util::GetItemOpSeed(changed[0]), Util::MakeItemOpSeeds(400));
    EXPECT_EQ(changed[1], item->ops[1]);
    // Without candidates the ops come back as they were, rather than as an empty list.
    EXPECT_EQ(Util::ChangeOps(random, 10, 2, 0, item->ops, 1), item->ops);
    EXPECT_EQ(Util::GetItemOpSeed(Util::ChangeOps(random, 10, 3, 0, item->ops, 0)[0]), 0) << "the table knows no such rarity";
}

// Walks one item through successive states, so the order of the steps matters: dur, mileage, the
// kept option and the unanswered change build on each other.
TEST_F(OptionChanges, DurabilityOrAFullMileageIsNeeded) {
    // The empty list under "10" in specialOpChangeCostsByItemTypes counts as a price of nothing.
    // The normal change has no price entry at all and is refused.
    EXPECT_TRUE(Util::CanChangeItemOpSpecial(*item, 0));
    EXPECT_FALSE(Util::CanChangeItemOpNormal(*item, 0)) << "no price, no change";
    EXPECT_FALSE(Util::CanChangeItemOpSpecial(*item, 4)) << "of a set";
    // The item has five ops, so position 5 is just past the end and must be refused, not read.
    EXPECT_FALSE(Util::CanChangeItemOpSpecial(*item, 5));
    item->opChange->dur = 4;
    EXPECT_EQ(TraitLimits::OfChange(*item, 0), TraitLimit::WornOut) << "the rules know no mending";
    // Edits the loaded table, not the item. With one recharge allowed, the same dur of 4 is
    // reported as Worn instead of WornOut.
    ItemRows().itemOpChangeData->maxDurabilityChargeCnt = 1;
    EXPECT_EQ(TraitLimits::OfChange(*item, 0), TraitLimit::Worn);
    // The mileage equals maxMileage, 100, and stands in for the durability, which is still 4 and
    // below the 5 required.
    item->opChange->mileage = 100;
    EXPECT_TRUE(Util::CanChangeItemOpSpecial(*item, 0));
    // Position 2 holds a free option. With it fixed, position 0, from a group, is refused, while
    // position 3, also free, may still change.
    item->opChange->fixedIdx = item->opChange->lastTargetIdx = 2;
    EXPECT_EQ(TraitLimits::OfChange(*item, 0), TraitLimit::Fixed) << "a free one was kept";
    EXPECT_TRUE(Util::CanChangeItemOpSpecial(*item, 3));
    // The list is empty but set, and that alone marks a change as pending: position 3 was allowed
    // just before.
    item->opChange->changedOps = Empty;
    EXPECT_FALSE(Util::CanChangeItemOpSpecial(*item, 3)) << "the last change waits for an answer";
    const ItemOpChangeData& costs = *ItemRows().itemOpChangeData;
    // Hero 3 has role 1, whose list has one cost, and he is counted twice because he is named
    // twice. Race 9 has no row and adds nothing: 1 + 1 + 0 = 2.
    EXPECT_EQ(costs.GetSpecialCosts(6001, {3, 3, 9}).size(), 2u);
    EXPECT_EQ(costs.GetSpecialCosts(10, {3}).size(), 0u);
}

// Follows a potential from the rate shown to the row that governs it, then to the chance table
// picked by the materials, and at last compares the told chance with real draws.
TEST(ItemPotentials, RowsAreFoundByWhatPlayersRead) {
    const GameData data{{"ItemBalanceData", R"({"itemDataMap":{"10":{"itemType":10,"kindType":1,"buffOps":[{}]}},
        "itemPotentialEnchantData":{"maxDurability":5,"reqDurability":1,"itemDatas":[{"itemType":10,"rankDatas":[
            {"potenRange":{"x":0,"y":300},"reqRarity":2,"chanceByMaterialTable":[
                {"potenRange":{"x":0,"y":499},"chanceTable":[{"chance":1,"incRange":{"x":100,"y":100}}]},
                {"potenRange":{"x":600,"y":1000},"chanceTable":[{"chance":600,"incRange":{}},{"chance":300,"incRange":{"x":10,"y":30}},
                    {"chance":100,"incRange":{"y":50}}]}]},
            {"potenRange":{"x":301,"y":900},"reqAwkLevel":1}]}]}})"}};
    const ItemPotentialEnchantItemData& row = *ItemRows().itemPotentialEnchantData->FindItemData(10);
    // Rates are read in thousandths: 0.3 is 300, the inclusive end of the first row, and 0.301 is
    // 301, the start of the second. 0.95 lies above the last end, 900, and has no row.
    EXPECT_EQ(row.FindRankDataByOpRate(0.3f), row.rankDatas[0].get());
    EXPECT_EQ(row.FindRankDataByOpRate(0.301f), row.rankDatas[1].get());
    EXPECT_EQ(row.FindRankDataByOpRate(0.95f), nullptr);
    EXPECT_EQ(row.GetMaxEnchantablePotential(), 900);
    const ItemPotentialEnchantRankData& rank = *row.rankDatas[0];
    // A gap between tables, here 500 to 599, yields nothing. Values outside both ends are pulled
    // to the nearest table: 1200 to the last one and -1 to the first.
    EXPECT_EQ(rank.FindChanceTable(550), nullptr);
    EXPECT_EQ(rank.FindChanceTable(1200), &rank.chanceByMaterialTable[1]->chanceTable);
    EXPECT_EQ(rank.FindChanceTable(-1), &rank.chanceByMaterialTable[0]->chanceTable);
    // Entries with an empty incRange are failures. Of 600, 300 and 100, the last two succeed: 300
    // + 100 = 400 in a thousand.
    EXPECT_EQ(rank.GetSuccessChance(700), 400);
    // The expected upper end is 30, from the entry {10, 30}, although the last entry reaches 50.
    EXPECT_EQ(rank.GetPotenIncRangeMinMaxWhenSuccess(700).y, 30);

    MersenneTwister random(1);
    const auto item = FromJson<ItemSchema>(R"({"type":10,"rarity":2})");
    // Category 0 and index 0 add nothing to the packed value, so these ops equal their bare seeds
    // and can be compared with sums of seeds below.
    item->ops = {Util::MakeOpVal(0, 0, Util::MakeItemOpSeeds(200)), Util::MakeOpVal(0, 0, Util::MakeItemOpSeeds(500))};
    EXPECT_TRUE(Util::CanEnchantItemPotential(*item, 0));
    // A potential of 500 falls into the row 301 to 900, which asks for reqAwkLevel 1; the item has
    // none.
    EXPECT_FALSE(Util::CanEnchantItemPotential(*item, 1)) << "not awakened";
    EXPECT_FALSE(Util::CanEnchantItemPotential(*item, 2));
    // No materials count as potential 0, which picks the table 0 to 499. Its sole entry adds
    // exactly 100, so the result is known whatever is drawn.
    EXPECT_EQ(Util::EnchantItemPotential(10, item->ops, {}, 0, random), Util::MakeItemOpSeeds(200) + Util::MakeItemOpSeeds(100));
    EXPECT_EQ(Util::EnchantItemPotential(10, item->ops, {}, 1, random), -1) << "that row has no outcome";
    EXPECT_EQ(Util::EnchantItemPotential(10, item->ops, {}, 7, random), -1);

    // What the page tells beside a twin is how often it works.
    const auto twin = FromJson<ItemSchema>(R"({"type":10,"rarity":2})");
    twin->ops = {Util::MakeOpVal(0, 0, Util::MakeItemOpSeeds(700))};
    // Takes the way the page takes: average rate of the twin, then its potential, 700, then the
    // chance. The draws below get the twin's ops directly, so the two ways must agree on the
    // table.
    const int32_t told = rank.GetSuccessChance(Util::GetItemPotentialValue(Util::GetItemPotentialAvgRate(*twin)));
    int32_t wins = 0;
    // A failure gives back the same value, so only a strictly greater one is a win. 20000 draws
    // divided by 20 give wins per thousand; the spread is about 3.5, well within the tolerance of
    // 20.
    for (int i = 0; i < 20000; ++i) wins += Util::EnchantItemPotential(10, item->ops, twin->ops, 0, random) > item->ops[0];
    EXPECT_EQ(told, 400);
    EXPECT_NEAR(wins / 20, told, 20);
}

// Checks the verdicts on sets of materials first and then, separately, the item that comes out of
// a mix.
TEST(ItemMixing, MaterialsMustBeAlikeAndGrownUp) {
    const GameData data{{"ItemBalanceData", R"({"itemDataMap":{"21001":{"itemType":21001,"kindType":4,"minRarity":1,"maxRarity":8},
            "10":{"itemType":10,"kindType":1}}, "itemGradeRangeDatas":[{},{},{"x":1,"y":1},{"x":1,"y":1},{"x":1,"y":1}],
        "equipEnchantRarityDatas":[{"rarity":3,"enchantMaxLevel":10},{"rarity":4,"enchantMaxLevel":10}],
        "itemMixDatas":[{"kindType":4,"rarityDatas":[{"matRarity":3,"reqMatNum":2,"resultItemRarityType":1,"resultItemLevelType":1,
            "materialLevelCondType":1,"resultItemTypeAndChances":[{"x":21001,"y":1}]}]}]})"}};
    const auto one = [](int32_t type, int32_t rarity, int32_t level) {
        const auto item = std::make_shared<ItemSchema>();
        item->type = type;
        item->rarity = rarity;
        item->level = level;
        return item;
    };
    using enum CanMixItemResultType;
    // Each item differs from grown in one respect that matters. Level 10 is the enchantMaxLevel of
    // rarity 3, so level 9 is one short.
    const Ptr<ItemSchema> grown = one(21001, 3, 10), young = one(21001, 3, 9), rarer = one(21001, 4, 10), weapon = one(10, 3, 10);
    const struct {
        List<Ptr<ItemSchema>> materials;
        CanMixItemResultType result;
    } cases[] = {{{grown, grown}, OK},
                 {{grown, young}, IncorrecMaterialLevel},
                 {{grown, grown, grown}, IncorrectMaterialNum},
                 {Empty, IncorrectMaterialNum},
                 {{grown, rarer}, NotSameKindMaterials},
                 {{grown, weapon}, NotSameKindMaterials},
                 {{weapon, weapon}, Err},
                 {{one(99, 3, 1)}, Err}};
    // A single item of the unknown type 99 gives Err and not IncorrectMaterialNum, so the lookup
    // of the mix row comes before the count. Two weapons are alike and grown, but their kind has
    // no mix row.
    for (const auto& c : cases) EXPECT_EQ(Util::CanMixItem(c.materials), c.result);

    MersenneTwister random(3);
    const ItemMixRarityData& row = *ItemRows().FindItemMixData(ItemKindType::Talisman)->FindMixRarityData(3);
    // Materials of rarity 3 give rarity 4. Their levels are 5, 12 and 9, and rarity 4 ends at
    // enchantMaxLevel 10, so the level must stay between the lowest, 5, and that cap.
    for (int i = 0; i < 20; ++i) {
        const Ptr<ItemSchema> mixed = Util::MixItems(row, {5, 12, 9}, random);
        ASSERT_TRUE(mixed);
        EXPECT_EQ(mixed->rarity, 4);
        EXPECT_GE(mixed->level, 5);
        EXPECT_LE(mixed->level, 10);
    }
}

// Costs, rewards, conditions and the finished count all come from one recipe row, which the calls
// must leave unchanged.
TEST(ItemCrafting, CostsAndRewardsFollowTheChoice) {
    const GameData data{
        {"ItemBalanceData", R"({"itemDataMap":{"30001":{"itemType":30001,"kindType":24},"60003":{"kindType":29},"10":{"itemType":10}},
        "itemCraftDatas":[{"targetItemType":30001,"amountRange":{"x":2,"y":2},"craftType":1,"craftExp":15,"customItemCostTypes":[10],
            "basicCosts":[{"type":101,"op":1,"point":100}],"itemRaceTypeSelectCost":[{"type":400,"op":1,"item":{"type":69998,"count":2}}],
            "condDatas":[{"condType":1,"level":5},{"condType":3,"level":2}],"maxCraftCount":3}]})"}};
    const ItemCraftData& recipe = *ItemRows().FindCraftData(30001);
    const auto custom = FromJson<ItemSchema>(R"({"type":10,"count":1})");
    // Everything is multiplied by the count of 3, and the order is the player's custom item, the
    // chosen hero's cards, then basic costs: 1 x 3 = 3, 2 x 3 = 6 and 100 x 3 = 300. Choosing race
    // 3 turns the placeholder 69998 into card 60003.
    const GameResources costs = recipe.GetCosts({.raceType = 3}, custom, 3);
    ASSERT_EQ(costs.size(), 3u);
    EXPECT_EQ(costs[0]->item->count, 3);
    EXPECT_EQ(costs[0]->tag, int32_t(GameResourceTag::CustomItemCost));
    EXPECT_EQ(costs[1]->item->type, 60003);
    EXPECT_EQ(costs[1]->item->count, 6);
    EXPECT_EQ(costs[2]->point, 300);
    EXPECT_EQ(recipe.basicCosts[0]->point, 100) << "the recipe stays as it was";

    MersenneTwister random(1);
    // The amount is fixed at 2, so four crafts give 2 x 4 = 8 pieces, followed by the experience,
    // 15 x 4 = 60.
    const GameResources rewards = recipe.GetRewards(30001, {}, 4, 0, random);
    ASSERT_EQ(rewards.size(), 2u);
    EXPECT_EQ(rewards[0]->item->count, 8);
    EXPECT_EQ(rewards[1]->point, 60);
    // The recipe makes 30001; asked for another target it gives a null list.
    EXPECT_TRUE(recipe.GetRewards(30002, {}, 1, 0, random).IsNull());
    EXPECT_EQ(recipe.GetMaxRewards({}, 2)[0]->item->count, 4);

    TeamSchema team;
    team.level = 5;
    team.cookLevel = 1;
    // Both conditions must hold: the team level of 5 is enough, but cookLevel 1 is below the 2
    // asked for.
    EXPECT_FALSE(recipe.IsAllConditionsSatisfied(team));
    team.cookLevel = 2;
    EXPECT_TRUE(recipe.IsAllConditionsSatisfied(team));
    team.crafts = {FromJson<ItemCraftSchema>(R"({"itemType":30001,"cnt":2})")};
    // The 2 is the cnt of the team's own craft entry for 30001, not the recipe's maxCraftCount of
    // 3.
    EXPECT_EQ(recipe.CalcCraftCount(team, 1000), 2);
}

// Shows how a placeholder card in baseCosts gets its hero, from the item's heroes or from its
// exclusive race, and what is dropped when there is none.
TEST(ItemUpgrades, CardsAreThoseOfTheItemsHero) {
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3,"roleType":1}}})"},
                        {"ItemBalanceData", R"({"itemDataMap":{"6001":{"itemType":6001,"kindType":34,"maxRarity":9},
            "11005":{"itemType":11005,"kindType":8,"exclusiveRaceType":5,"maxRarity":9}},
            "itemUpgradeCommonData":{"runeExtraCostDatas":[{"matItemRarity":2,"runeExtraCostsByRoleType":{"1":[{"type":102,"point":1}]}},
                {"matItemRarity":2,"runeExtraCostsByRoleType":{"1":[{"type":102,"point":5}]}}]},
            "itemUpgradeDatas":[{"matItemType":6001,"matItemRarity":2,"baseCosts":[{"type":400,"item":{"type":69998}},{"type":101}]}]})"}};
    const ItemUpgradeData& row = *ItemRows().FindItemUpgradeData(6001, 2);
    // Two extra-cost entries match rarity 2 and the first one wins, hence 1 point and not 5. The
    // extra cost of hero 3's role stands before the base costs.
    const GameResources costs = row.MakeCosts(6001, 2, {3});
    ASSERT_EQ(costs.size(), 3u);
    EXPECT_EQ(costs[0]->point, 1);
    EXPECT_EQ(costs[1]->item->type, 60003);
    // Without a hero there is neither a role for the extra cost nor an owner for the card, so just
    // the cost of type 101 is left.
    EXPECT_EQ(row.MakeCosts(6001, 2, Empty).size(), 1u) << "nobody's card";
    // The hero comes from the item type passed in, not from the row's own 6001: exclusiveRaceType
    // 5 makes card 60005 even with no heroes listed.
    EXPECT_EQ(row.MakeCosts(11005, 2, Empty)[0]->item->type, 60005);
    EXPECT_TRUE(row.MakeCosts(99, 2, Empty).IsNull());
}

}  // namespace
}  // namespace game
