#include "battle/actor/ActorParameter.h"

#include <gtest/gtest.h>

namespace game {
namespace {

TEST(DynamicValueTest, ShieldsTakeTheNewestFirst) {
    DynamicValue shield;
    shield.Add({.val = 30}, BuffFlag::None);
    shield.Add({.val = 50}, BuffFlag::None);
    EXPECT_EQ(shield.AddSubstractVal(100, true), 20);
    EXPECT_EQ(shield.AddSubstractVal(60, false), 0);
    EXPECT_EQ(shield.Calc(0), 20);
}

TEST(DynamicValueTest, StacksSwitchAndScaleABuff) {
    DynamicValue value;
    value.Add({.reqStackType = 5, .reqStackCnt = 3, .val = 100, .notEnoughReqStack = true}, BuffFlag::None);
    value.Add({.val = 10, .valIncByStack = 2, .refStackType = 7, .maxStackCount = 4}, BuffFlag::None);
    EXPECT_EQ(value.Calc(0), 10);
    EXPECT_TRUE(value.UpdateByStack(5, 3));
    EXPECT_FALSE(value.UpdateByStack(5, 3));
    EXPECT_TRUE(value.UpdateByStack(7, 9));
    EXPECT_EQ(value.Calc(120), 120 + 100 + 18);
}

TEST(DynamicValueTest, BuffsEndByTheirOwnRule) {
    DynamicValue value;
    value.Add({.val = 1, .keepValue = 1500}, BuffFlag::None);  // a second and a half
    value.Add({.val = 2}, BuffFlag::None);                     // without end
    value.Add({.val = 4, .keepType = SkillKeepType::OnAttack, .keepValue = 2}, BuffFlag::None);
    value.Calc(0);
    EXPECT_EQ(value.PointOnlyLimitedTime(), 5);
    EXPECT_FALSE(value.UpdateByTime(1));
    EXPECT_TRUE(value.UpdateByTime(0.5f));
    EXPECT_FALSE(value.UpdateByEvent(SkillKeepType::OnAttack, 1));
    EXPECT_TRUE(value.UpdateByEvent(SkillKeepType::OnAttack, 1));
    EXPECT_EQ(value.Calc(), 2);
}

TEST(ExtraBuffOpUtilTest, KeepsOneDecimal) {
    const auto roundTrip = [](int32_t type, float amount) {
        return ExtraBuffOpUtil::GetAbilityAmount(ExtraBuffOpUtil::MakeOpVal(type, amount));
    };
    EXPECT_FLOAT_EQ(roundTrip(8, 12.34f), 12.3f);
    EXPECT_FLOAT_EQ(roundTrip(8, -7.5f), -7.5f);
    EXPECT_EQ(ExtraBuffOpUtil::MakeOpVal(8, 900000), 0);
    EXPECT_EQ(ExtraBuffOpUtil::MakeOpVal(128, 1), 0);
}

}  // namespace
}  // namespace game
