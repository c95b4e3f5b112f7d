/*
 * Puts conditions on one fighter from the hands of others and lets time run by hand, without a
 * battle around them. It settles which condition gives way to which, how bleeding and poison tick,
 * and that an end is told once. Small balance rows are loaded before the fighters are made, so the
 * numbers can be followed by hand.
 */
#include "battle/rules/skill/ConditionSystem.h"
#include "data/StageRecords.h"
#include "tests/battle/Fighter.h"
#include "tests/data/GameData.h"
#include "tests/ui/GameFixture.h"

namespace game {
namespace {

using enum ActorConditionType;

class ActorConditionTest : public GameFixture {
protected:
    Fighter& Make() {
        Fighter& fighter = app.GetWorld().Create("Fighter").Add<Fighter>();
        fighter.FixedMaxHp = 100;
        fighter.SetCurHp(100);
        fighter.AddSystem<ConditionSystem>();
        return fighter;
    }
    // The time is in milliseconds: 2500 here is over after UpdateByTime(2.5f).
    bool Add(ActorConditionType type, IActor& invoker, float value = 1) {
        return victim.ConditionSystem().Add(type, &invoker, value, ConditionKeepType::OnTime, 2500, -1);
    }
    const GameData data{{"BattleBalanceData", R"({"bleedingTerm": 1, "bleedingInc": 0.1, "poisoningTerm": 1, "minCCKeepTime": 1})"}};
    Fighter &victim = Make(), &first = Make(), &second = Make();
};

// Limiting pushes Frozen out and then keeps Hold from coming in, while Silence goes beside it.
// Sacrifice is held from two invokers at once, but second can't add his again.
TEST_F(ActorConditionTest, TheGraverOfOneCategoryStays) {
    int ended = 0;
    victim.Events().ConditionRemoved.Add([&](IActor&, ActorConditionType) { ++ended; });
    EXPECT_TRUE(Add(Frozen, first));
    EXPECT_FALSE(Add(Frozen, second));  // never renewed
    EXPECT_TRUE(Add(Limiting, second));
    EXPECT_FALSE(victim.ConditionSystem().Has(Frozen));
    EXPECT_EQ(ended, 1);
    EXPECT_FALSE(Add(Hold, first));
    EXPECT_TRUE(Add(Silence, first));  // of another category

    EXPECT_TRUE(Add(Sacrifice, first));
    EXPECT_TRUE(Add(Sacrifice, second));
    EXPECT_FALSE(Add(Sacrifice, second));
    EXPECT_FALSE(Add(Sacrifice, victim));

    victim.ConditionSystem().Remove(AllCC, nullptr, -1);
    EXPECT_TRUE(victim.ConditionSystem().CantMoveByConditions());  // Limiting ends only by itself
    victim.UpdateByTime(2.5f);
    EXPECT_FALSE(victim.ConditionSystem().CantMoveByConditions());
    EXPECT_FALSE(victim.ConditionSystem().Has(Sacrifice));
}

TEST_F(ActorConditionTest, BleedingGrowsAndDeathEndsEverythingOnce) {
    int ended = 0;
    victim.Events().ConditionRemoved.Add([&](IActor&, ActorConditionType) { ++ended; });
    EXPECT_TRUE(Add(Bleeding, first, 10));  // percent
    EXPECT_TRUE(Add(Silence, first));
    victim.UpdateByTime(1);
    EXPECT_EQ(victim.CurHp(), 90);
    // The first tick takes 10 percent of 100. The next is a tenth stronger, 11, and leaves 79.
    victim.UpdateByTime(1);
    EXPECT_EQ(victim.CurHp(), 79);
    victim.SetCurHp(5);
    victim.UpdateByTime(1);  // its time is over too: the last tick still comes
    EXPECT_TRUE(victim.IsDead());
    // Bleeding and Silence, each told once though time and death end them together.
    EXPECT_EQ(ended, 2);
    EXPECT_FALSE(Add(Silence, first));  // the dead take none
}

TEST_F(ActorConditionTest, SoMuchASecondForFiveSecondsComesFiveTimesHoweverSmallTheStepsAre) {
    for (const int steps : {30, 50, 60, 144}) {
        victim.SetCurHp(100);
        EXPECT_TRUE(victim.ConditionSystem().Add(Poisoning, &first, 10, ConditionKeepType::OnTime, 5000, -1));
        // Six seconds are played for five of poison. Steps such as 1/144 don't add up exactly, and
        // the sum must neither lose a tick nor gain one: 5 times 10.
        for (int i = 0; i < 6 * steps; ++i) victim.UpdateByTime(1 / float(steps));
        EXPECT_EQ(victim.CurHp(), 50) << steps << " a second";
    }
}

TEST_F(ActorConditionTest, ResistanceTakesItsShareOfTheTimeAboveTheLeast) {
    const BattleBalanceData& rules = BattleRows();
    EXPECT_EQ(rules.CalcConditionKeepTime(Frozen, 5, 20), 5);
    // The least is 1 second, so half is taken from the other 4: 1 + 4 * 0.5 = 3. With -150 nothing
    // but the least remains, and Burning isn't shortened at all.
    EXPECT_EQ(rules.CalcConditionKeepTime(Frozen, 5, -50), 3);
    EXPECT_EQ(rules.CalcConditionKeepTime(Frozen, 5, -150), 1);
    EXPECT_EQ(rules.CalcConditionKeepTime(Burning, 5, -150), 5);
}

}  // namespace
}  // namespace game
