/*
 * Checks the rules for a hero's gear presets, rune costs, awakening skills, enchanting and
 * attribute preview. The fixture loads small balance tables and parses one hero of race 3, and
 * each test changes its own copy through ActorSchemaUtil. Expected numbers follow from those
 * tables, so a changed row can shift results in several tests.
 */
#include "account/hero/ActorSchemaUtil.h"

#include "core/MersenneTwister.h"
#include "data/HeroRecords.h"
#include "tests/data/GameData.h"

namespace game {

class ActorSchemaUtilTest : public testing::Test {
protected:
    static Ptr<ItemSchema> Item(const char* id, int32_t type, int32_t rarity = 1) {
        const auto item = std::make_shared<ItemSchema>();
        item->_id = id;
        item->type = type;
        item->rarity = rarity;
        return item;
    }
    void Wear(const Ptr<ItemSchema>& item, EquipSlotType slot, int32_t preset) {
        EXPECT_TRUE(ActorSchemaUtil::SetEquipItemToActor(hero, int32_t(slot), item, nullptr, preset));
    }
    // Each id is followed by a space, so expected strings end in one. The order of the items is
    // compared along with their presence.
    std::string Counting(int32_t preset, bool equips = true, bool runes = true, bool elStones = true, bool pets = true) const {
        std::string ids;
        for (const auto& item : ActorSchemaUtil::BuildItemListForPreset(hero, preset, equips, runes, elStones, pets))
            ids += item->_id + " ";
        return ids;
    }

    // Declared before the hero, so the tables are loaded before he is parsed and are destroyed
    // after him.
    const GameData data{{"ActorBalanceData", R"({
        "raceDataMap": {"3": {"type":3, "roleType":2, "awkDefaultSkillList":[{"x":5,"y":1},{"x":5,"y":2},{"x":6,"y":1},{"x":7,"y":-1},{"x":8,"y":3}],
            "actorSkillList":[{"skillType":70},{"skillType":99}], "attrDatas":[{"attrType":1},{"attrType":2}]}},
        "enchantDatas": [{"maxEnchantLevel":3,"increaseExp":10,"expTable":{"initialVal":10,"pts":[{"level":9,"weight":5}]}}],
        "enchantSuccessData": [{"chance":0,"successType":1,"expRate":9},{"chance":100,"successType":2,"expRate":1.25}],
        "actorRuneCostLevelDatas": [{"roleType":2,"level":1,"maxRuneCost":10}]})"},
                        {"SkillBalanceData", R"({"skillDataMap": {"70":{"type":70,"skillId":4}}, "awkSkillUnlockDatas": [
            {"sid":5,"reqAwkLevel":1},{"sid":6,"reqAwkLevel":1},{"sid":7,"reqAwkLevel":1},{"sid":8,"reqAwkLevel":4},{"sid":9,"isFixed":true}]})"},
                        {"ItemBalanceData", R"({"itemDataMap": {"1":{"itemType":1,"kindType":1},"6001":{"itemType":6001,"kindType":34}},
            "runeCostByRarity": [{"x":1,"y":3},{"x":2,"y":8}]})"}};
    ActorSchema hero = *FromJson<ActorSchema>(R"({"_id":"hero","race":3,"grade":1,"encLevel":1})");
};

// Preset 0 is the lender. Preset 2 has a rune of its own, so "rune" stays out while sword, stone
// and pet are borrowed, after its own item. The four flags switch borrowing group by group; preset
// 0 shows its own items even with all of them off.
TEST_F(ActorSchemaUtilTest, APresetBorrowsEachGroupThatItLacks) {
    Wear(Item("sword", 1), EquipSlotType(10), 0);
    Wear(Item("rune", 6001), EquipSlotType(31), 0);
    Wear(Item("stone", 8001), EquipSlotType(40), 0);
    Wear(Item("pet", 22001), EquipSlotType(51), 0);
    Wear(Item("rune2", 6001), EquipSlotType(32), 2);
    EXPECT_EQ(Counting(0, false, false, false, false), "sword rune stone pet ");
    EXPECT_EQ(Counting(1), "sword rune stone pet ");
    EXPECT_EQ(Counting(2), "rune2 sword stone pet ");
    EXPECT_EQ(Counting(2, false, true, true, false), "rune2 stone ");
    EXPECT_EQ(Counting(1, false, true, false, false), "rune ");
    EXPECT_FALSE(ActorSchemaUtil::SetEquipItemToActor(hero, int32_t(EquipSlotType::None), Item("shelved", 1), nullptr, 0));
}

TEST_F(ActorSchemaUtilTest, RunesMayAskTooMuchOfAHero) {
    const auto worn = Item("worn", 6001, 1), strong = Item("strong", 6001, 2);
    Wear(worn, EquipSlotType::RuneMain, 1);
    // Rarity 1 costs 3 and rarity 2 costs 8, against a limit of 10. Together they make 11, which
    // is too much; with the worn rune passed as the one to be replaced, 8 remains and fits.
    EXPECT_TRUE(ActorSchemaUtil::IsOverCost(*strong, nullptr, hero, 1));
    EXPECT_FALSE(ActorSchemaUtil::IsOverCost(*strong, worn.get(), hero, 1));
    EXPECT_FALSE(ActorSchemaUtil::IsOverCost(*strong, nullptr, hero, 2));  // nothing is worn there
    EXPECT_FALSE(ActorSchemaUtil::IsOverCost(*Item("sword", 1, 2), nullptr, hero, 1));
    hero.runeCostLv = 5;  // no row says what such a hero bears
    EXPECT_FALSE(ActorSchemaUtil::IsOverCost(*strong, nullptr, hero, 1));
}

TEST_F(ActorSchemaUtilTest, AwakeningBringsTheFirstSkillOfAFreeType) {
    auto skills = FromJson<ActorSchema>(R"({"awkSkills":[{"sid":99,"type":1}]})")->awkSkills;
    EXPECT_FALSE(ActorSchemaUtil::SetDefaultAwkSkills(3, 0, skills));
    // At awakening level 3 the list is walked in order: 5 with type 1 is blocked by the skill
    // already held, 5 with type 2 goes in, and 7 with type -1 is not given. The result tells
    // whether anything was added, so the same call fails the second time, as does race 4, which
    // has no data.
    EXPECT_TRUE(ActorSchemaUtil::SetDefaultAwkSkills(3, 3, skills));
    ASSERT_EQ(skills.size(), 2u);  // type 1 was taken, 6 has no other; 8 comes later
    EXPECT_EQ(skills[1]->sid, 5);
    EXPECT_EQ(skills[1]->type, 2);
    EXPECT_FALSE(ActorSchemaUtil::SetDefaultAwkSkills(3, 3, skills));
    EXPECT_FALSE(ActorSchemaUtil::SetDefaultAwkSkills(4, 3, skills));
}

TEST_F(ActorSchemaUtilTest, EnchantingEndsAtTheHighestLevel) {
    // 25 are missing from level 1 to 3; each time brings 12.
    struct {
        int32_t level, times;
        List<int32_t> rolls;
        // Level 1 to 2 takes 10 and 2 to 3 takes 15, hence 25. A roll of 2 is certain and brings
        // 10 * 1.25 = 12.5, cut to 12. The third roll would reach 36, so the gain is held at 25
        // and the other six are not made. At the highest level one roll is still made, for
        // nothing.
        int32_t gained;
    } cases[] = {{1, 0, Empty, 0}, {1, 2, {2, 2}, 24}, {1, 9, {2, 2, 2}, 25}, {3, 9, {2}, 0}};
    for (const auto& c : cases) {
        MersenneTwister random(1);
        hero.encLevel = c.level;
        // Starts at a value no case expects, so a call that left it unwritten would show.
        int32_t gained = -1;
        EXPECT_EQ(ActorSchemaUtil::MakeEnchantActorResults(hero, c.times, gained, random), c.rolls) << c.times;
        EXPECT_EQ(gained, c.gained) << c.times;
    }
}

TEST_F(ActorSchemaUtilTest, APreviewShowsOneAttributeAlone) {
    hero.level = 40;
    // Rewrites the hero in place: skills and attributes are built from his race's data, and
    // attribute 2 alone gets level 7.
    ActorSchemaUtil::MakeForAttrPreview(hero, 2, 7);
    EXPECT_EQ(hero.level, 1);
    EXPECT_EQ(hero.grade, 0);
    ASSERT_EQ(hero.skills.size(), 1u);  // 99 has no data
    EXPECT_EQ(hero.skills[0]->sid, 4);
    ASSERT_EQ(hero.attrs.size(), 2u);
    EXPECT_EQ(hero.attrs[0]->level, 0);
    EXPECT_EQ(hero.attrs[1]->level, 7);
}

}  // namespace game
