/*
 * Checks the arithmetic behind the popups for refining and for experience potions, without opening
 * either popup. Static functions of the popups get a level 1 hero and the fixture's tables, and
 * their results are compared with sums that can be done by hand.
 */
#include "data/ExpRecords.h"
#include "data/HeroRecords.h"
#include "screens/hero/HeroGrowthPopups.h"
#include "screens/hero/UIUseActorExpPotionPopup.h"
#include "tests/team/AccountFixture.h"

namespace game {
namespace {

class HeroGrowthTest : public AccountFixture {
protected:
    const GameData data{{"ActorBalanceData", R"({"raceDataMap":{"3":{"type":3}},"maxLevelByAwkLevel":[4],
        "expTableData":{"initialVal":100,"pts":[{"level":9,"weight":50}]},
        "enchantSuccessData":[{"successType":1,"expRate":1},{"successType":2,"expRate":1.5}],
        "enchantDatas":[{"enchantTimes":10,"maxEnchantLevel":10,"increaseExp":100,"reqCardNum":3}]})"}};
    ActorSchema hero;
    HeroGrowthTest() { hero.race = 3, hero.grade = 1, hero.level = 1; }
};

}  // namespace

TEST_F(HeroGrowthTest, ManyEnchantmentsAreLaidTogetherOnTenCards) {
    List<int32_t> outcomes = Empty;
    for (int i = 0; i < 25; ++i) outcomes.push_back(i < 7 ? 2 : 1);
    // Each of the ten cards stands for 25 / 10 = 2.5 outcomes, the great ones first. A great one
    // brings 100 * 1.5 = 150, so two cards show 2.5 * 150 = 375 and the third 2 * 150 + 0.5 * 100
    // = 350.
    const auto cards = UIActorEnchantResultPopup::LayOut(hero, 10, outcomes);
    std::vector<int32_t> exp, paid;
    for (const auto& card : cards) exp.push_back(card.incExp), paid.push_back(card.actorCardNum);
    EXPECT_EQ(exp, (std::vector{375, 375, 350, 250, 250, 250, 250, 250, 250, 250}));
    // 25 refinings take 25 * 3 = 75 hero cards; ten times 7 leaves 5 over, which the last card
    // adds.
    EXPECT_EQ(paid, (std::vector{7, 7, 7, 7, 7, 7, 7, 7, 7, 12}));
    for (int i = 0; i < 25; ++i) outcomes[size_t(i)] = 2;
    EXPECT_EQ(UIActorEnchantResultPopup::LayOut(hero, 10, outcomes).size(), 10u) << "all great";
}

TEST_F(HeroGrowthTest, NoMoreJarsThanLeadToTheHighestLevel) {
    // The cap is level 4, and the levels before it need 100 + 150 + 200 = 450 experience. Three
    // jars give 360, so a fourth is still of use.
    EXPECT_EQ(UIUseActorExpPotionPopup::CountUsable(hero, 120, 10), 4);
    EXPECT_EQ(UIUseActorExpPotionPopup::CountUsable(hero, 120, 3), 3);
    const struct {
        int32_t count, level, exp;
    } steps[] = {{1, 2, 20}, {2, 2, 140}, {3, 3, 110}};
    for (const auto& s : steps) {
        // Every step starts again from level 1, as After leaves the hero it is given unchanged.
        // Three jars give 360 - 100 - 150 = 110 at level 3.
        const auto after = UIUseActorExpPotionPopup::After(hero, 120, s.count);
        EXPECT_EQ(after->level, s.level) << s.count;
        EXPECT_EQ(after->exp, s.exp) << s.count;
    }
}

TEST(HeroGrowth, TheScaleOfRefiningEndsWhereItsMarkStands) {
    const auto growing = std::make_shared<ExpTableData>(ExpTableData{.initialVal = 200});
    growing->AddInflectPt(99, 75);
    const ActorEnchantData refining{.maxEnchantLevel = 5, .expTable = growing};
    for (int32_t level = 0; level <= 5; ++level) EXPECT_FLOAT_EQ(UIActorEnchantResultPopup::ShareOf(refining, level, 0), float(level) / 5);
    // Each level takes an equal fifth of the scale, however much experience it needs, so half of
    // level 3 stands at 3.5 / 5.
    EXPECT_FLOAT_EQ(UIActorEnchantResultPopup::ShareOf(refining, 3, growing->CalcMaxExp(3) / 2), 0.7f);
}

}  // namespace game
