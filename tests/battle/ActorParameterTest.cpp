/*
 * Works through the numbers behind a fight: single values with their buffs, then whole fighters
 * with health, attack and damage, and at last the limits past which an ability no longer helps.
 * DynamicValue is tested by itself. The later tests load balance rows, build fighters from a race
 * number and put them through the battle rules. Rows have to be loaded before the rules are
 * fetched or a fighter is set up.
 */
#include "battle/rules/actor/ActorParameter.h"

#include <gtest/gtest.h>

#include <vector>

#include "battle/rules/actor/AbilityLimits.h"
#include "battle/rules/actor/GameModeType.h"
#include "battle/rules/actor/HitType.h"
#include "data/RewardRecords.h"
#include "data/SkillRecords.h"
#include "data/StageRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

TEST(DynamicValueTest, ShieldsTakeTheNewestFirst) {
    DynamicValue shield;
    shield.Add({.val = 30}, BuffFlag::None);
    shield.Add({.val = 50}, BuffFlag::None);
    // With true it only reckons: 80 of shield against 100 leaves 20 unabsorbed, and the shield
    // stays whole. The next call does take 60 from it and leaves 20.
    EXPECT_EQ(shield.AddSubstractVal(100, true), 20);
    EXPECT_EQ(shield.AddSubstractVal(60, false), 0);
    EXPECT_EQ(shield.Calc(0), 20);
}

TEST(DynamicValueTest, StacksSwitchAndScaleABuff) {
    DynamicValue value;
    // This buff starts switched off, and 3 stacks of type 5 switch it on. The other one counts
    // from the start and grows with type 7.
    value.Add({.reqStackType = 5, .reqStackCnt = 3, .val = 100, .notEnoughReqStack = true}, BuffFlag::None);
    value.Add({.val = 10, .valIncByStack = 2, .refStackType = 7, .maxStackCount = 4}, BuffFlag::None);
    EXPECT_EQ(value.Calc(0), 10);
    EXPECT_TRUE(value.UpdateByStack(5, 3));
    // The answer tells whether anything changed, so the same count a second time gives false.
    EXPECT_FALSE(value.UpdateByStack(5, 3));
    EXPECT_TRUE(value.UpdateByStack(7, 9));
    // Nine stacks count as the most allowed, 4: 10 + 4 * 2 = 18 for the second buff, beside 100
    // for the first.
    EXPECT_EQ(value.Calc(120), 120 + 100 + 18);
}

TEST(DynamicValueTest, BuffsEndByTheirOwnRule) {
    DynamicValue value;
    value.Add({.val = 1, .keepValue = 1500}, BuffFlag::None);  // a second and a half
    value.Add({.val = 2}, BuffFlag::None);                     // without end
    value.Add({.val = 4, .keepType = SkillKeepType::OnAttack, .keepValue = 2}, BuffFlag::None);
    value.Calc(0);
    // The buff without end is left out: 1 + 4.
    EXPECT_EQ(value.PointOnlyLimitedTime(), 5);
    EXPECT_FALSE(value.UpdateByTime(1));
    EXPECT_TRUE(value.UpdateByTime(0.5f));
    // The buff lasts for two attacks. The first only counts down, and the second ends it and is
    // reported as a change.
    EXPECT_FALSE(value.UpdateByEvent(SkillKeepType::OnAttack, 1));
    EXPECT_TRUE(value.UpdateByEvent(SkillKeepType::OnAttack, 1));
    EXPECT_EQ(value.Calc(), 2);
}

TEST(DynamicValueTest, WhoeverTakesHelpAwayLeavesWhatHinders) {
    DynamicValue speed;
    speed.Add({.uniqueBuffId = 3, .val = 30}, BuffFlag::None);
    speed.Add({.val = 15}, BuffFlag::None);
    speed.Add({.uniqueBuffId = 4, .val = -20}, BuffFlag::None);
    // Without a number, the helping 30 and 15 go, though one of them has a number of its own, and
    // the -20 stays.
    speed.Remove(0, nullptr, false);
    EXPECT_EQ(speed.Calc(0), -20);
    speed.Remove(4, nullptr, false);  // asked for by its number it goes
    EXPECT_EQ(speed.Calc(0), 0);
}

TEST(ExtraBuffOpUtilTest, KeepsOneDecimal) {
    const auto roundTrip = [](int32_t type, float amount) {
        return ExtraBuffOpUtil::GetAbilityAmount(ExtraBuffOpUtil::MakeOpVal(type, amount));
    };
    EXPECT_FLOAT_EQ(roundTrip(8, 12.34f), 12.3f);
    EXPECT_FLOAT_EQ(roundTrip(8, -7.5f), -7.5f);
    // An amount or a type that doesn't fit into the packed value gives 0 as a whole, rather than a
    // cut-off number.
    EXPECT_EQ(ExtraBuffOpUtil::MakeOpVal(8, 900000), 0);
    EXPECT_EQ(ExtraBuffOpUtil::MakeOpVal(128, 1), 0);
}

/// Rows whose results are easily worked out by hand.
class BattleNumbersTest : public testing::Test {
protected:
    // These are the keys of raceDataMap below; a fighter takes his weights from there by his race.
    static constexpr int32_t Hero = 3, Weakling = 4, Enemy = 10001, Strong = 10002;

    static Ptr<ActorSchema> RecordOf(int32_t race) {
        auto record = std::make_shared<ActorSchema>();
        record->race = race;
        record->grade = record->level = 1;
        return record;
    }
    // Grade and level are 1 and there is no equipment to reckon with, so the result rests on the
    // race's weights and the balance rows.
    static ActorParameterBase Make(int32_t race) {
        ActorParameterBase parameter;
        parameter.Setup(RecordOf(race), {});
        return parameter;
    }
    // The attack is worked out first and then lessened by the defence. A critical blow is reckoned
    // last, on top of that damage: 150 becomes 225 at a rate of 150 percent.
    int32_t Blow(int32_t attacker, int32_t defender, bool critical = false) const {
        const ActorParameterBase from = Make(attacker), to = Make(defender);
        const int32_t attack = rules.CalcAttack(from, from.DamageType(), false, true, true, 0, &to);
        const int32_t damage = rules.CalcDmgByAtkDef(from, to, attack, {.dmgType = from.DamageType()}).damage;
        return critical ? rules.CalcCriticalDamage(from, to, damage, 0, 1) : damage;
    }

    // A weight of 10 gives an ability of 100: the hero's 20 and 5 make 200 strength and 50
    // resistance. Race 4 has the weights of race 3, but its normal attack counts for nothing,
    // which brings the least damage to light.
    const GameData data{{"ActorBalanceData", R"({"baseValPerGrade": [100], "raceDataMap": {
            "3": {"type": 3, "damageType": 1, "bornStrWeight": 20, "bornResWeight": 5, "bornIntWeight": 5, "bornStmWeight": 40},
            "4": {"type": 4, "damageType": 1, "normalAtkAtkFactor": 0, "bornStrWeight": 20, "bornResWeight": 5, "bornIntWeight": 5,
                "bornStmWeight": 40},
            "10001": {"type": 10001, "damageType": 1, "bornStrWeight": 5, "bornResWeight": 10, "bornIntWeight": 10, "bornStmWeight": 3},
            "10002": {"type": 10002, "damageType": 1, "bornStrWeight": 500, "bornResWeight": 10, "bornIntWeight": 10,
                "bornStmWeight": 1000}}})"},
                        {"BattleBalanceData", R"({"hpPerStamina": 10, "atkPerStr": 1, "phyDefPerRes": 1, "magDefPerInt": 1,
            "minDmgStart": 100, "defWeight1": 0.5, "defWeight2": 0.25, "criDmgRate": 150, "minCriDmgRate": 100, "maxCriDmgRate": 300,
            "minBornAbilityHpWeight": 0.1, "maxBornAbilityHpWeight": 3})"}};
    // Declared after data, because the rows must be loaded before a reference to them is fetched.
    const BattleBalanceData& rules = BattleRows();
};

TEST_F(BattleNumbersTest, HealthAndDamageAreAsWorkedOutByHand) {
    EXPECT_EQ(Make(Hero).MaxHp(), 1000);     // 400 * 0.25 * 10
    EXPECT_EQ(Make(Enemy).MaxHp(), 600);     // 30 * 2 * 10
    EXPECT_EQ(Make(Strong).MaxHp(), 10000);  // 10,000 * 0.1 * 10: the weight has a least

    const struct {
        int32_t attacker, defender, damage;
    } cases[] = {
        {Hero, Enemy, 150},    // 200, less 100 / 200 * 0.5 of it
        {Hero, Hero, 175},     // 200, less 50 / 200 * 0.5
        {Enemy, Hero, 25},     // 50, less half
        {Strong, Hero, 4975},  // 5,000, less 50 / 5,000 * 0.5
        {Weakling, Hero, 1}    // never less than that
    };
    for (const auto& c : cases) EXPECT_EQ(Blow(c.attacker, c.defender), c.damage) << c.attacker << " on " << c.defender;
    EXPECT_EQ(Blow(Hero, Enemy, true), 225);
}

TEST_F(BattleNumbersTest, AnUnknownRaceLeavesNothingOfWhoWasThereBefore) {
    ActorParameterBase parameter = Make(Hero);
    // The buff is there to show that a failed setup clears what was added later, too, and not only
    // what came from the race.
    parameter.AddBuffDebuff(ActorAbilityType::PhyAtk, {.val = 7}, BuffFlag::None);
    auto nobody = std::make_shared<ActorSchema>();
    nobody->race = 999;
    parameter.Setup(nobody, {});
    EXPECT_FALSE(parameter.IsValid());
    EXPECT_EQ(parameter.GetFinalAbility(ActorAbilityType::Str), 0);
    EXPECT_EQ(parameter.GetFinalAbility(ActorAbilityType::PhyAtk), 0);
}

/// Whoever comes back to a fight has his stacks first. When they are as many as there can be, nothing else tells the buff of them.
TEST_F(BattleNumbersTest, ABuffThatGrowsWithStacksCountsThoseThatAreThere) {
    constexpr int32_t Most = 5;
    ActorParameter fighter;
    fighter.Setup(RecordOf(Hero), {});
    SkillAddBuffOpData op;
    op.abilityType = int32_t(ActorAbilityType::AllAtkRate);
    op.refStackType = int32_t(ActorStackType::CommonSkillPowerStack);
    op.amountIncByStack = 4;
    op.maxStackCount = Most;
    op.keepTime = -1;
    // The stacks are full before the buff comes, so no later change in their number can tell it
    // how many there are. It has to look for itself: 5 stacks of 4 each make 20.
    fighter.Stacks.Add(nullptr, ActorStackType::CommonSkillPowerStack, ActorStackTag::None, -1, Most, Most);
    fighter.ApplySkillBuff(nullptr, 1, 1, op);
    EXPECT_EQ(fighter.GetFinalAbility(ActorAbilityType::AllAtkRate), 20);
}

TEST(AbilityLimits, AreWhereBlowsStopGrowing) {
    using enum ActorAbilityType;
    const GameData data = GameData::World();
    const BattleBalanceData& rules = BattleRows();
    // Gathers every number the ability could touch into one list: critical chance, evasion,
    // critical damage and twelve kinds of blow. Two amounts are then compared as whole lists, and
    // the test needn't know which number belongs to which ability.
    const auto blows = [&](ActorAbilityType type, float amount) {
        constexpr int32_t Skill = HitTypeDefine::Skill, Ultimate = HitTypeDefine::UltimateSkill;
        auto record = std::make_shared<ActorSchema>();
        record->race = record->grade = record->level = 1;
        ActorParameterBase who, foe;
        who.Setup(record, {});
        foe.Setup(record, {});
        // Both fighters come from the same record, so this buff is the one difference between
        // them.
        who.AddBuffDebuff(type, {.val = amount}, BuffFlag::None);
        // For evasion the sides are changed: the foe strikes, and the one with the buff evades.
        std::vector<float> all{rules.CalcCriticalChance(who, foe), rules.CalcEvadeChance(foe, who),
                               float(rules.CalcCriticalDamage(who, foe, 10000, 0, 1))};
        // Two kinds of battle, three kinds of hit and both sorts of defender make 12 blows, so
        // bonuses against elites, in PvP or for great skills have a place to show.
        for (const BattleType kind : {BattleType::Normal, BattleType::PvP})
            for (const int32_t hit : {0, Skill, Skill | Ultimate})
                for (const bool isElite : {false, true}) {
                    const BattleBalanceData::Blow blow{.dmgType = 1,
                                                       .hitType = hit,
                                                       .battleType = int32_t(kind),
                                                       .isDefenderElite = isElite,
                                                       .attackerHpRatio = 1,
                                                       .modeWeight = 1};
                    all.push_back(float(rules.CalcDmgByAtkDef(who, foe, 10000, blow).damage));
                }
        return all;
    };
    for (const ActorAbilityType type :
         {Critical, CriticalDmgRate, Evade, NormalEnemyAtkRate, EliteEnemyAtkRate, PvPAtkRate, SkillAtkRate, UltimateSkillAtkRate}) {
        const float most = MostThatCounts(type);
        // Fifty beyond the limit changes nothing, while twenty below it must change at least one
        // number. Together they show that the limit is neither too low nor too high by that much.
        EXPECT_EQ(blows(type, most), blows(type, most + 50)) << int(type);
        EXPECT_NE(blows(type, most), blows(type, most - 20)) << int(type);
    }
}

}  // namespace
}  // namespace game
