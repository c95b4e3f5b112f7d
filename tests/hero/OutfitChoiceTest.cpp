/*
 * Checks which gear and runes are picked for a hero out of a list of spare items. Each test fills
 * that list with Give, sets how much the hero can carry where runes are concerned, and compares
 * the rarities or set numbers of the chosen items. Gear is weighed as whole sets against single
 * pieces, while runes are limited by their summed cost.
 */
#include "account/hero/OutfitChoice.h"

#include <algorithm>

#include "account/hero/ActorSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

constexpr int32_t Body = 201, Head = 202, Feet = 203, MainRune = 6001, SideRune = 6002, Set = 7;

class OutfitChoiceTest : public AccountFixture {
protected:
    // A rune costs as much as its rarity, from 1 to 8, and the hero can carry 20 at rune cost
    // level 1 and 32 at level 2.
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3,"roleType":1,"positionType":1}},
            "actorRuneCostLevelDatas":[{"roleType":1,"level":1,"maxRuneCost":20},{"roleType":1,"level":2,"maxRuneCost":32}]})"},
                        {"ItemBalanceData", R"({"itemSetBonusMap":{"7":{"bonusType":7,"buffOps":[{},{}]}},
            "runeCostByRarity":[{"x":1,"y":1},{"x":2,"y":2},{"x":3,"y":3},{"x":4,"y":4},{"x":5,"y":5},{"x":6,"y":6},{"x":7,"y":7},{"x":8,"y":8}],
            "itemDataMap":{"201":{"itemType":201,"kindType":2},"202":{"itemType":202,"kindType":5},"203":{"itemType":203,"kindType":6},
                           "6001":{"itemType":6001,"kindType":34},"6002":{"itemType":6002,"kindType":35}}})"}};
    ActorSchema hero;
    List<Ptr<ItemSchema>> spare = Empty;

    OutfitChoiceTest() {
        hero._id = Id(1);
        hero.race = 3;
        hero.level = 60;
    }
    void Give(int32_t type, int32_t rarity, int32_t level = 0, int32_t set = 0) {
        spare.push_back(std::make_shared<ItemSchema>());
        ItemSchema& item = *spare.back();
        item._id = Id(100 + int(spare.size()));
        item.type = type;
        item.rarity = rarity;
        item.level = level;
        item.setBonus = set;
    }
    static std::vector<int32_t> Rarities(const List<Ptr<ItemSchema>>& items) {
        std::vector<int32_t> rarities;
        for (const auto& item : items) rarities.push_back(item->rarity);
        return rarities;
    }
};

}  // namespace

TEST_F(OutfitChoiceTest, AWholeSetBeatsBetterPiecesOfTheSameRarity) {
    // Each place gets a set piece of level 10 and a plain one of level 20, so only the set bonus
    // speaks for the set.
    for (const int32_t type : {Body, Head, Feet}) Give(type, 4, 10, Set), Give(type, 4, 20);
    const auto best = OutfitChoice::BestGear(hero, spare, 0);
    ASSERT_EQ(best.size(), 3u);
    for (const auto& item : best) EXPECT_EQ(item->setBonus, Set);
}

TEST_F(OutfitChoiceTest, ASetIsWorthWhatItsPiecesAreOnAverage) {
    // The set averages (6 + 4 + 4) / 3, about 4.7, and loses to three plain pieces of rarity 5.
    // Its body piece of rarity 6 isn't taken on its own either.
    for (const auto& [type, rarity] : {std::pair{Body, 6}, {Head, 4}, {Feet, 4}}) Give(type, rarity, 0, Set), Give(type, 5);
    EXPECT_EQ(Rarities(OutfitChoice::BestGear(hero, spare, 0)), (std::vector{5, 5, 5}));
}

TEST_F(OutfitChoiceTest, RunesAreChosenWithinWhatTheHeroCanCarry) {
    Give(MainRune, 8);
    for (int i = 0; i < 3; ++i) Give(SideRune, 8), Give(SideRune, 4);
    hero.runeCostLv = 1;
    // 8 + 8 + 4 = 20 uses up the limit with three runes. Four would also fit as 8 + 4 + 4 + 4, but
    // the second strong one goes first.
    EXPECT_EQ(Rarities(OutfitChoice::BestRunes(hero, spare, 0)), (std::vector{8, 8, 4})) << "strong ones first, though a place stays empty";
    hero.runeCostLv = 2;
    // Four runes of 8 come to exactly 32, so reaching the limit is still allowed.
    EXPECT_EQ(Rarities(OutfitChoice::BestRunes(hero, spare, 0)), (std::vector{8, 8, 8, 8}));
}

TEST_F(OutfitChoiceTest, WhoeverHasOnlyLightRunesWearsAsManyAsHeCanCarry) {
    Give(MainRune, 4);
    for (const int32_t rarity : {3, 1, 1}) Give(SideRune, rarity);
    hero.runeCostLv = 1;
    // All four together cost 4 + 3 + 1 + 1 = 9, far below 20, so even the weakest fill their
    // places.
    EXPECT_EQ(Rarities(OutfitChoice::BestRunes(hero, spare, 0)), (std::vector{4, 3, 1, 1}));
}

TEST_F(OutfitChoiceTest, RunesThatGrewTooHeavyWhileTheyWereWornStayOn) {
    hero.runeCostLv = 1;
    for (const int32_t place : {int32_t(EquipSlotType::RuneSub1), int32_t(EquipSlotType::RuneSub2), int32_t(EquipSlotType::RuneSub3)}) {
        Give(SideRune, 8);  // 24 together, and he can put on 20
        ActorSchemaUtil::SetEquipItemToActor(hero, place, spare.back(), nullptr, 0);
    }
    // The runes just put on are no longer spare, so the main rune below is the only one on offer.
    spare.clear();
    Give(MainRune, 4);
    const OutfitChoice::Change change = OutfitChoice::ToBest("Rune", hero, spare, 0);
    // The worn runes already exceed the limit by 4, so the main rune can't be added. Nothing is
    // taken off to make room for it, and the change stays empty on both sides.
    EXPECT_TRUE(change.off.empty() && change.on.empty());
}

}  // namespace game
