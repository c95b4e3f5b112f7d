/*
 * Checks the arithmetic of experience tables and the rules for items: type ranges, look-ups,
 * options, enchanting, upgrades and collections. The experience tests come first because
 * enchanting builds on the same tables. The ItemRules fixture registers one hand-written item
 * table whose indexes and caches are used by the tests after it. Many cases sit on the edge of a
 * range or table, where being off by one would show.
 */
#include "data/ExpRecords.h"
#include "data/ForgeRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/ShopRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(ExpTable, NeedsGrowByPointsAndLevelsFollowFromTotals) {
    const auto table = FromJson<ExpTableData>(
        R"({"initialVal":100,"pts":[{"level":3,"weight":10},{"level":5,"weight":50},{"level":99,"absVal":1000,"weight":20}]})");
    // A weight is added per level up to and including its point's level: 110 and 120 by 10, 170
    // and 220 by 50. The third point's absVal restarts the need at 1000 for level 6, and its
    // weight counts from level 7.
    const int32_t needs[] = {100, 100, 110, 120, 170, 220, 1000, 1020};
    int32_t total = 0;
    for (int32_t level = 0; level < 8; ++level) {
        EXPECT_EQ(table->CalcMaxExp(level), needs[level]) << level;
        // Totals start at level 1, so the need of level 0 must stay out of the running sum.
        if (level == 0) continue;
        EXPECT_EQ(table->CalcTotalExp(level), total) << level;
        EXPECT_EQ(table->CalcAccumulatedExp(level, 5), total + 5) << level;
        total += needs[level];
    }
    // The sum would overflow by far here and is held at the largest value instead.
    EXPECT_EQ(table->CalcMaxExp(INT32_MAX), INT32_MAX);

    struct {
        int32_t level, max, exp, inc, newLevel, newExp, rest;
    } cases[] = {
        {1, 9, 0, 100, 2, 0, 0},    // exactly the need
        {1, 9, 50, 290, 4, 10, 0},  // three levels at once
        {1, 3, 0, 250, 3, 0, 40},   // what the highest level can't use is handed back
        {3, 3, 7, 1000, 3, 7, 0},
    };
    for (const auto& c : cases) {
        // For the second case 50 + 290 is 340; taking off 100, 110 and 120 leaves 10 at level 4.
        // In the third, 210 reach the highest level and 40 remain. When called at the highest
        // level already, nothing changes and no rest is reported.
        const ExpTableData::Result result = table->CalcNewLevelAndExp(c.level, c.max, c.exp, c.inc);
        EXPECT_EQ(result.level, c.newLevel) << c.inc;
        EXPECT_EQ(result.exp, c.newExp) << c.inc;
        EXPECT_EQ(result.remainExp, c.rest) << c.inc;
    }
}

TEST(ExpTable, AccumulatedTotalsGiveBackLevelAndExperience) {
    AccExpTableData table;
    table.initialVal = 100;
    table.AddInflectPt(3, 10);
    // Needs grow by a million million per level from here on, so the totals only fit in 64 bits.
    table.AddInflectPt(99, 1000000000000);
    for (const bool zeroBased : {false, true}) {
        table.isZeroBased = zeroBased;
        for (int32_t level = zeroBased ? 0 : 1; level < 40; ++level)
            for (const int64_t exp : {int64_t(0), int64_t(99), table.CalcMaxExp(level) - 1}) {
                // Goes to the total and back with the first, a middle and the last experience of
                // each level. The last is one short of the need; one more would already be the
                // next level.
                const AccExpTableData::Result result = table.CalcLevelAndExpFromAccumulatedExp(table.CalcAccumulatedExp(level, exp));
                EXPECT_EQ(result.level, level);
                EXPECT_EQ(result.exp, exp);
            }
    }
    // A table without needs has only its first level: an unfilled one must not hang the guild's screens.
    EXPECT_EQ(AccExpTableData().CalcLevelAndExpFromAccumulatedExp(500).level, 1);
}

TEST(ItemTypes, FamiliesFollowFromRanges) {
    struct {
        int32_t type;
        bool equipment, material, stackable;
    } cases[] = {{0, false, false, false},    {1, true, false, false},      {24999, true, false, false},
                 {25000, false, true, true},  {40000, false, false, false}, {50200, false, false, false},
                 {69998, false, false, true}, {219999, false, false, true}, {-5, false, false, false}};
    for (const auto& c : cases) {
        // The cases lie at the ends of ranges: 24999 is still equipment and 25000 already
        // material. Some numbers belong to no family, and stackable reaches beyond materials, as
        // 69998 shows.
        EXPECT_EQ(ItemTypeUtil::IsEquipment(c.type), c.equipment) << c.type;
        EXPECT_EQ(ItemTypeUtil::IsMaterial(c.type), c.material) << c.type;
        EXPECT_EQ(ItemTypeUtil::IsStackable(c.type), c.stackable) << c.type;
    }
    // Being the first material doesn't make 25000 an evolution material.
    EXPECT_FALSE(ItemTypeUtil::IsEvolutionMaterial(25000));
    EXPECT_EQ(ItemTypeUtil::ActorCardTypeToRaceType(70000), 0);
    // The exclusive type is 12000 plus the number for R6; a rarity without such weapons gives 0.
    EXPECT_EQ(ItemTypeUtil::ToExcWeaponType(7, ItemRarityType::R6), 12007);
    EXPECT_EQ(ItemTypeUtil::ToExcWeaponType(7, ItemRarityType::R5), 0);
    EXPECT_FALSE(RuneTypeUtil::IsMermaidRune(1099));
    EXPECT_FALSE(RuneTypeUtil::IsDevilRune(1500));
}

class ItemRules : public testing::Test {
protected:
    // Type 10 is a weapon of rarities 3 to 5, 20 an exclusive one, 21000 a talisman; 50100 an enchant stone.
    const GameData data{{"ItemBalanceData", R"({
        "itemDataMap": {"10": {"itemType":10,"kindType":1,"minRarity":3,"maxRarity":5}, "20": {"itemType":20,"kindType":8,"minRarity":3,"maxRarity":3,"exclusiveBonusType":9},
            "21000": {"itemType":21000,"kindType":4,"minRarity":1,"maxRarity":8}, "22001": {"itemType":22001,"kindType":9,"exclusiveBonusType":1},
            "50100": {"itemType":50100,"kindType":40,"maxRarity":2}},
        "itemGradeRangeDatas": [{}, {}, {}, {"x":1,"y":4}, {}, {}, {}, {}],
        "kindTypeToBagId": [{"x":1,"y":2}], "baseBagSizes": [{"x":2,"y":50},{"x":3,"y":-1}], "bagSizeIncAmounts": [{"x":2,"y":5},{"x":2,"y":10}],
        "itemSellPriceDatas": [{"kindType":1,"sellPriceDatas":[0,1,2,300]}],
        "itemCraftDatas": [{"targetItemType":1,"selectableItemTypes":[10]},{"targetItemType":10}],
        "runeCostByRarity": [{"x":1,"y":3},{"x":2,"y":8}], "runeSkillLevelRangeByRarity": [{"x":1,"y":2},{"x":3,"y":4}],
        "equipEnchantRarityDatas": [{"rarity":3,"enchantMaxLevel":15,"initialMatExp":7,"initialNumBuffOp":2,
            "expTable":{"initialVal":100,"pts":[{"level":99,"weight":100}]}}],
        "itemExtraBuffOpCountAtLevels": [5,10,20], "matExpWeight": 0.5, "equipEnchantCostData": {"goldWeightPerRarity":[1,1,2.5]},
        "enchantStoneExpDatas": [{"rarity":2,"exp":1234}],
        "itemLevelStepDatas": [{"levelCap":10,"weight":0.1},{"levelCap":20,"weight":0.2}],
        "itemPotentialMin": 100, "itemPotentialMax": 800, "itemPotentialTableDatas": [{"type":201,"chanceDatas":[
            {"kindType":1,"rarity":3,"range":{"x":200,"y":600}},{"kindType":1,"rarity":3,"range":{"x":500,"y":900}}]}],
        "itemBuffOpPotentialRankDatas": [{"rank":1,"rate":50},{"rank":2,"rate":80},{"rank":3,"rate":95}],
        "petItemRarityStepDatas": [{"weight":3}], "exclusiveItemRarityStepDatas": [{"weight":2}], "itemRarityStepDatas": [{"weight":1}],
        "itemUpgradeDatas": [{"matItemType":10,"matItemRarity":4,"matItemLevel":12}],
        "alchemyImmediateData": {"remainedTime":60000}})"}};
    // Refers into the registered table, so it must stay declared after data.
    const ItemBalanceData& items = ItemRows();
};

TEST_F(ItemRules, LookUps) {
    const Dict<int32_t, List<int32_t>>& weapons = *items.FindCachedItemRarityTypes(ItemKindType::NormalWeapon);
    // The exclusive weapon 20 is listed among the normal ones. Type 10 appears under each rarity
    // from 3 to 5, but 20 just under 3.
    EXPECT_EQ(weapons.ValueOf(3), (List<int32_t>{10, 20}));
    EXPECT_EQ(weapons.ValueOf(5), (List<int32_t>{10}));
    EXPECT_FALSE(weapons.Contains(6));
    // Talismans have no entry in this cache although 21000 exists; it is found among the equipment
    // types instead.
    EXPECT_EQ(items.FindCachedItemRarityTypes(ItemKindType::Talisman), nullptr);
    EXPECT_TRUE(items.CachedEquipItemType().Contains(21000));
    EXPECT_EQ(items.GetMaxGradeByRarity(3), 4);
    EXPECT_EQ(items.GetMaxGradeByRarity(8), 0);  // the table is indexed by the rarity itself
    EXPECT_EQ(items.GetMaxGradeByRarity(-1), 0);
    EXPECT_EQ(items.GetBagIdByItemType(10), 2);
    // 50 to begin with and three increases of 10.
    EXPECT_EQ(items.CalcBagSize(2, 3), 80);  // the later step counts
    // A base size of -1 is passed on as it is, without adding increases.
    EXPECT_EQ(items.CalcBagSize(3, 3), -1);
    EXPECT_EQ(items.FindSellPrice(10, 3), 300);
    EXPECT_EQ(items.FindSellPrice(10, -1), 0);
    EXPECT_EQ(items.FindCraftData(10)->targetItemType, 1);  // the first that can make it
    EXPECT_EQ(items.GetRuneCostByRarity(1), 3);
    // A rarity above the table takes the last row. The level ranges below are held to both ends in
    // the same way.
    EXPECT_EQ(items.GetRuneCostByRarity(7), 8);
    EXPECT_EQ(items.GetRuneSkillLevelRangeByRarity(0).x, 1);
    EXPECT_EQ(items.GetRuneSkillLevelRangeByRarity(9).y, 4);
}

TEST_F(ItemRules, OptionsAndPotentials) {
    EXPECT_EQ(items.GetBuffOpCount(10, 3), 4);  // 2, and one each at levels 5 and 10 of 15
    struct {
        int32_t level;
        float weight;
    } weights[] = {{1, 0}, {5, 0.4f}, {15, 1.9f}, {30, 2.9f}};
    // Each level after the first adds the weight of its step. Level 15 has 9 x 0.1 up to level 10
    // and 5 x 0.2 after it, making 1.9; beyond the last cap of 20 nothing is added.
    for (const auto& c : weights) EXPECT_FLOAT_EQ(items.GetTotalAbilityWeightByLevel(c.level), c.weight);
    // The two rows for this kind and rarity are joined to 200 to 900, then cut to the general
    // maximum of 800.
    const Tuple2 range = items.GetPotentialRange(10, 3, 201);
    EXPECT_EQ(range.x, 200);
    EXPECT_EQ(range.y, 800);
    // Without a row for the rarity the range is marked by -1.
    EXPECT_EQ(items.GetPotentialRange(10, 4, 201).x, -1);
    struct {
        float rate;
        int32_t rank;
    } ranks[] = {{0.49f, 1}, {0.50f, 2}, {0.9499f, 3}, {1.0f, 3}};
    // A rank's rate in percent is its upper end and no longer belongs to it: 0.49 is rank 1, 0.50
    // already 2. What lies above the last rate stays in the last rank.
    for (const auto& c : ranks) EXPECT_EQ(items.CalcItemBuffOpPotentialRank(c.rate), c.rank) << c.rate;
    EXPECT_EQ(items.FindRarityStepData(22001, 0)->weight, 3);  // a pet's, exclusive or not
    EXPECT_EQ(items.FindRarityStepData(20, 0)->weight, 2);
    EXPECT_EQ(items.FindRarityStepData(10, 0)->weight, 1);
}

TEST_F(ItemRules, Growth) {
    EXPECT_EQ(items.CalcEnchantMaterialExpAmount(10, 0, 3, 1), 7);
    EXPECT_EQ(items.CalcEnchantMaterialExpAmount(10, 0, 3, 3), 7 + 150);  // half of the 100 and 200 that went in
    // A stone gives the fixed amount of its rarity row, and the level passed in doesn't matter.
    EXPECT_EQ(items.CalcEnchantMaterialExpAmount(50100, 0, 1, 9), 1234);
    // The weights are indexed by rarity less one, so 3 reads 2.5. Rarities outside the table leave
    // the cost at 100.
    EXPECT_EQ(items.CalcEnchantGoldCost(10, 100, 3), 250);
    EXPECT_EQ(items.CalcEnchantGoldCost(10, 100, 0), 100);
    EXPECT_EQ(items.CalcEnchantGoldCost(10, 100, 9), 100);

    const auto five = FromJson<ItemSchema>(R"({"type":10,"rarity":3,"level":1,"count":5})");
    EXPECT_EQ(items.CalcEnchantTotalMaterialExpAmount(10, {five}), 35);
    EXPECT_EQ(items.CalcEnchantCostResult({five}, 10, 3, 1, 0), 5 * 17);  // 7 x 2.5 is cut for each piece
    // Level 15 needs 1,495 more, of which 35 come: only 5 are paid when 30 were missing no more.
    EXPECT_EQ(items.CalcEnchantCostResult({five}, 10, 3, 14, 1400 - 5), 5 * 17 - 75);

    struct {
        int32_t rarity, grade, level, inc, newLevel, newExp;
    } cases[] = {
        {3, 3, 14, 100000, 16, 0},  // below the top grade one level more, which becomes a grade
        {3, 4, 14, 100000, 15, 0},
        {3, 4, 1, 150, 2, 50},
        {4, 4, 6, 150, 6, 9},  // nothing is known of that rarity: nothing changes
    };
    for (const auto& c : cases) {
        // Rarity 3 allows levels up to 15 and grades up to 4. The experience of 9 passed in for
        // rarity 4 must come back untouched.
        const auto result = items.CalcNewItemLevelAndExp(10, c.grade, c.rarity, c.level, c.rarity == 4 ? 9 : 0, c.inc);
        EXPECT_EQ(result.level, c.newLevel) << c.inc;
        EXPECT_EQ(result.exp, c.newExp) << c.inc;
    }
    const auto before = FromJson<ItemSchema>(R"({"type":10,"rarity":3,"level":15,"grade":3})");
    const auto after = FromJson<ItemSchema>(R"({"type":10,"rarity":3,"level":1,"grade":4})");
    // Level 15 is full for its grade, but grade 3 can still rise to 4, so the item alone isn't at
    // its end. Given two items of different grades, the answer is yes in either order.
    EXPECT_FALSE(items.IsMaxEnchant(*before));
    EXPECT_TRUE(items.IsMaxEnchant(*before, *after));
    EXPECT_TRUE(items.IsMaxEnchant(*after, *before));

    EXPECT_EQ(items.CanUpgradeItem(10, 3, 15), ItemBalanceData::CanUpgradeItemResult::NoData);
    EXPECT_EQ(items.CanUpgradeItem(10, 4, 11), ItemBalanceData::CanUpgradeItemResult::NotEnoughLevel);
    EXPECT_EQ(items.CanUpgradeItem(10, 4, 12), ItemBalanceData::CanUpgradeItemResult::Ok);
    struct {
        int64_t left, count;
    } costs[] = {{0, 0}, {1, 1}, {60000, 1}, {60001, 2}};
    // One piece covers up to 60,000 of the time left, and a begun one counts in full, so 60,001
    // costs 2.
    for (const auto& c : costs) EXPECT_EQ(items.GetAlchemyImmediateCostCount(c.left), c.count);
}

TEST(ItemData, RowsThatContradictEachOtherAreRefused) {
    ItemBalanceData items;
    // Two default rows share one key. PostProcess must throw on them instead of quietly letting
    // one win.
    items.itemUpgradeDatas = {std::make_shared<ItemUpgradeData>(), std::make_shared<ItemUpgradeData>()};
    EXPECT_ANY_THROW(items.PostProcess());
}

TEST(EquipCollection, KindsFollowFromTheKeysAndTypesAreFound) {
    // The front of categoryNameKey decides the kind: "Rune_A" and "equip_A" are recognised,
    // "Other" is neither.
    const auto collection = FromJson<EquipCollectionData>(R"({"categories":[
        {"categoryNameKey":"Rune_A","tabs":[{"tabItemTypes":[6003,6001]},{"tabItemTypes":[6002],"groups":[{"groupId":1,"itemTypes":[6002]}]}]},
        {"categoryNameKey":"equip_A","tabs":[{"tabItemTypes":[11,10]}]}, {"categoryNameKey":"Other","tabs":[{"tabItemTypes":[7]}]}]})");
    ItemBalanceData items;
    items.equipCollectionData = collection;
    // All tabs of all categories are gathered and sorted, the category of no known kind included.
    EXPECT_EQ(collection->CompoundItemTypes(), (List<int32_t>{7, 10, 11, 6001, 6002, 6003}));
    EXPECT_EQ(collection->EquipStartupCategoryNameKey(), "equip_A");
    EXPECT_TRUE(items.IsEquipCollectionItem(11));
    EXPECT_FALSE(items.IsEquipCollectionItem(6001));
    EXPECT_TRUE(items.IsCompoundCollectionItemInCategory(1, 10));
    // The two calls count categories differently: the equipment category is number 1 among all,
    // but number 0 among those for equipment. An index outside, such as -1, gives false.
    EXPECT_TRUE(items.IsEquipCollectionItemInCategory(0, 10));
    EXPECT_FALSE(items.IsEquipCollectionItemInCategory(-1, 10));
    EXPECT_FALSE(items.IsEquipCollectionItemInCategory(1, 10));
    // The group is searched by an item type it holds, not by its id.
    EXPECT_EQ(collection->categories[0]->tabs[1]->FindGroup(6002)->groupId, 1);
}

}  // namespace game
