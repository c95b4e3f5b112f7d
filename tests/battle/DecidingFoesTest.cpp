/*
 * Plays two situations on an empty field: a foe that strengthens another loses that gift by dying,
 * and a foe whose heavy skill meets nobody ends up dazed. The fixture adds characters, orders
 * skills by hand and steps the field until a condition holds, so the tests wait for outcomes and
 * not for fixed times.
 */
#include <gtest/gtest.h>

#include "battle/rules/actor/Character.h"
#include "battle/rules/skill/ExecuteActionCmd.h"
#include "tests/battle/BattleRunner.h"
#include "tests/battle/PlainBattle.h"

namespace game {
namespace {

/// The authors' own creatures on an empty field, where nobody acts by himself.
class DecidingFoesTest : public testing::Test {
protected:
    static constexpr int32_t Piper = 10055, Hound = 10054;

    Character& Add(int32_t race, TeamFlagType side, Vec3 place) {
        Character& one = field.Add(race, side, place, false);
        one.FixedMaxHp = 1000000;
        one.SetCurHp(one.MaxHp());
        return one;
    }
    template <class Happened>
    bool WaitFor(Happened happened) {
        // The condition is asked before each step, so one that already holds costs none, and once
        // more at the end, so the 500th step still counts.
        for (int step = 0; step < 500 && !happened(); ++step) field.Step();
        return happened();
    }
    static void Use(Character& who, AnimationStateType skill, IActor& target) {
        who.Exec(&ExecuteActionCmd::Create(who, skill, {ActionTargetType::Actor, Ref<IActor>(&target), {}}));
    }
    static bool IsDazed(const Character& who) { return who.ConditionSystem().Has(ActorConditionType::Limiting); }

    // Declared before the field, so it is there first and goes last.
    const BattleContent content;
    PlainField field{1};
};

TEST_F(DecidingFoesTest, WhoeverPlaysForTheOthersTakesTheirStrengthAlongWhenHeFalls) {
    Character &hero = Add(1, TeamFlagType::Red, {-5, 0, 0}), &piper = Add(Piper, TeamFlagType::Blue, {0, 0, 0}),
              &hound = Add(Hound, TeamFlagType::Blue, {2, 0, 0});
    field.Begin();
    const auto isStrong = [&] { return hound.Parameter().GetFinalAbility(ActorAbilityType::DamageAmp) > 0; };
    Use(piper, AnimationStateType::Skill2, hound);
    ASSERT_TRUE(WaitFor(isStrong));
    piper.SetCurHp(0);
    piper.Dead(&hero);
    EXPECT_TRUE(WaitFor([&] { return IsDazed(hound); }));
    EXPECT_FALSE(isStrong());
}

TEST_F(DecidingFoesTest, WhoeverMeetsNobodyWithHisGreatBlowIsDazed) {
    constexpr struct {
        Vec3 goesTo;
        bool dazes;
    } cases[] = {{{3, 0, 0}, false}, {{3, 0, 4}, true}};
    for (const auto& c : cases) {
        Character &hound = Add(Hound, TeamFlagType::Blue, {0, 0, 0}), &hero = Add(1, TeamFlagType::Red, {3, 0, 0});
        // Only the first pass begins the field; the second adds its pair to a battle already
        // running.
        if (&c == cases) field.Begin();
        Use(hound, AnimationStateType::Skill1, hero);
        ASSERT_TRUE(WaitFor([&] { return !hound.ActionSystem().GetWarningInfos()->empty(); }));
        // Moved only after the warning is up, thus in the middle of the skill: the first hero
        // stays at 3, the second steps 4 aside.
        hero.SetPosition(c.goesTo);
        ASSERT_TRUE(WaitFor([&] { return hound.AnimationSystem().CurState() != AnimationStateType::Skill1; }));
        EXPECT_EQ(IsDazed(hound), c.dazes);
        // Both must go, or the next pair would meet them on the same spot.
        hound.Dead(nullptr);
        hero.Dead(nullptr);
    }
}

}  // namespace
}  // namespace game
