/*
 * Checks the rules for feeding heroes: how far each ability may rise, when a dish is refused and
 * what a meal brings. Abilities climb in shared steps, and none may pass a step until the others
 * have reached it. The tests load the same small table, build heroes from three numbers and
 * compare the results.
 */
#include "account/hero/FoodDataUtil.h"

#include "core/MersenneTwister.h"
#include "data/HeroRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

// The values are the "type" numbers in the rows below; Unknown has no row, which is what makes
// CanEat answer Err.
enum Dish : int32_t { Stew, Bread, Bitters, Unknown = 5 };

/// Two abilities of at most 100 and 25; the third dish is for who has eaten too much.
const char* const Rows = R"({"abilitySyncPoints":[0.25,0.5,1.0],"maxSatiety":100,"actorFoodDatas":[{"race":1,
    "maxAbilAmounts":[{"x":5,"y":100},{"x":6,"y":25}],"consumableFoodDatas":[
    {"type":0,"abilityType":5,"incSatietyRange":{"x":10,"y":20},"incAbilityRange":{"x":4,"y":9},"successChanceDatas":[{"abilRate":1,"chance":1000}]},
    {"type":1,"abilityType":6,"incSatietyRange":{"x":0,"y":20},"incAbilityRange":{"x":1,"y":2},"successChanceDatas":[{"abilRate":1,"chance":0}]},
    {"type":2,"abilityType":6,"incSatietyRange":{"x":-100,"y":-100},"incAbilityRange":{"x":0,"y":0},"successChanceDatas":[{"abilRate":1,"chance":1000}]}]}]})";

// The abilities are types 5 and 6 in that order, raised by Stew and by the other two dishes.
ActorSchema Hero(int32_t satiety, int32_t stew, int32_t bread) {
    ActorSchema hero;
    hero.race = 1;
    hero.satiety = satiety;
    hero.foodAbils = {std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{5, stew}),
                      std::make_shared<FoodAbilitySchema>(FoodAbilitySchema{6, bread})};
    return hero;
}

TEST(FoodDataUtil, AbilitiesClimbOneLadderTogether) {
    const GameData data{{"FoodBalanceData", Rows}};
    const struct {
        // Of 100, the steps lie at 25, 50 and 100. Reaching a step moves on to the next index, so
        // 25 gives 1, and the last index stays at 2 even when full.
        int32_t amount, idx;
    } rungs[] = {{0, 0}, {24, 0}, {25, 1}, {99, 2}, {100, 2}};
    for (const auto& rung : rungs) EXPECT_EQ(FoodDataUtil::CalcSyncPointIdx(1, 5, rung.amount), rung.idx) << rung.amount;
    // Half of 25 is 12.5, cut to 12. The index below must use the same rounding, or a hero stopped
    // at 12 would never count as past the step.
    EXPECT_EQ(FoodDataUtil::CalcAbilityCap(*FoodRows().FindActorFoodData(1), 6, 1), 12) << "halves to the even one";
    EXPECT_EQ(FoodDataUtil::CalcSyncPointIdx(1, 6, 12), 2) << "who can't eat more has passed";

    using enum CanEatResultType;
    const struct {
        int32_t satiety, stew, bread;
        Dish dish;
        // A quarter of 25 is 6.25, so bread at 7 has passed its first step and lets stew go beyond
        // 25; at 0 it holds stew back. Bread may add 0 satiety, so it passes at 100 where Stew,
        // with at least 10, does not.
        CanEatResultType result;
    } meals[] = {{0, 0, 0, Stew, OK},
                 {0, 25, 0, Stew, SyncPointLimit},  // the other one is still below
                 {0, 25, 7, Stew, OK},
                 {100, 0, 0, Stew, MaxSatiety},
                 {100, 0, 0, Bread, OK},  // so light that it always goes down
                 {99, 0, 0, Bitters, NotMaxSatiety},
                 {100, 100, 25, Bitters, OK},
                 {0, 0, 0, Unknown, Err}};
    for (const auto& m : meals)
        EXPECT_EQ(FoodDataUtil::CanEat(Hero(m.satiety, m.stew, m.bread), m.dish), m.result) << m.satiety << " " << m.stew << " " << m.dish;
    EXPECT_EQ(FoodDataUtil::CalcMinSyncPointIdx(Hero(0, 100, 0)), 0);
    EXPECT_TRUE(FoodDataUtil::IsMaxAllAmounts(Hero(0, 100, 25)));
    EXPECT_FALSE(FoodDataUtil::IsMaxAllAmounts(Hero(0, 100, 24)));
}

TEST(FoodDataUtil, MealsKeepToTheCapAndToTheStomach) {
    const GameData data{{"FoodBalanceData", Rows}};
    // Neither limit depends on the roll. The cap leaves 25 - 23 = 2, below the smallest gain of 4,
    // and the stomach has 100 - 95 = 5, below the smallest filling of 10, so all seeds must agree.
    for (int32_t seed = 0; seed < 50; ++seed) {
        MersenneTwister random(seed);
        const Tuple2 full = FoodDataUtil::GetRandomIncAmountAndSatietyByEat(Hero(95, 23, 0), Stew, random);
        EXPECT_EQ(full.x, 2);
        EXPECT_EQ(FoodDataUtil::GetGain(Hero(95, 23, 0), Stew).y, 2) << "no more is promised";
        EXPECT_EQ(full.y, 5);
        EXPECT_EQ(FoodDataUtil::GetFilling(Hero(95, 23, 0), Stew).y, 5);
        EXPECT_EQ(FoodDataUtil::GetRandomIncAmountAndSatietyByEat(Hero(0, 0, 0), Bread, random).x, 0) << "it never succeeds";
        // Stew at 0 keeps the shared cap for bread at 6, below the 20 he has; the difference of
        // -14 must end as 0.
        const Tuple2 emptied = FoodDataUtil::GetRandomIncAmountAndSatietyByEat(Hero(100, 0, 20), Bitters, random);
        EXPECT_EQ(emptied.x, 0) << "nobody unlearns";
        EXPECT_EQ(emptied.y, -100);
    }
}

}  // namespace
}  // namespace game
