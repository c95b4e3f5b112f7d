/*
 * Checks two static helpers of the support popups against supports built by hand, without any
 * screen or game data.
 */
#include "screens/hero/RozoSupportPopups.h"

#include <gtest/gtest.h>

namespace game {
namespace {

// Builds one reward row for each number given, so an empty list gives a support without gifts.
RozoSupportData WithGiftsAfter(std::initializer_list<int32_t> battles) {
    RozoSupportData support;
    for (const int32_t count : battles)
        support.accumBonusRewardDatas.push_back(
            std::make_shared<RozoSupportAccumBonusRewardData>(RozoSupportAccumBonusRewardData{.accumCnt = count}));
    return support;
}

}  // namespace

TEST(RozoSupports, TheLongestWayToAGiftIsTold) {
    // The steps between gifts are 3, 2 and 5, so 5 wins; for 7 and 9 the first gift is the
    // farthest.
    EXPECT_EQ(UIRozoSupportInfo::GetMaxBattleCountForAccumBonusReward(WithGiftsAfter({3, 5, 10})), 5);
    EXPECT_EQ(UIRozoSupportInfo::GetMaxBattleCountForAccumBonusReward(WithGiftsAfter({7, 9})), 7);
    EXPECT_EQ(UIRozoSupportInfo::GetMaxBattleCountForAccumBonusReward(WithGiftsAfter({})), 0);
}

TEST(RozoSupports, GiftsThatTheRowsDontKnowAreLeftOut) {
    constexpr int32_t Gold = 101;
    List<Ptr<RozoSupportRewardHistorySchema>> gifts;
    for (int i = 0; i < 3; ++i)
        gifts.push_back(std::make_shared<RozoSupportRewardHistorySchema>(RozoSupportRewardHistorySchema{.resType = Gold, .count = 100}));
    // Three gifts meet two rows, so one line break is expected.
    const String lines = UIRozoSupportRewardHistoryPopup::BuildHistory(WithGiftsAfter({5, 10}), gifts);
    EXPECT_EQ(std::ranges::count(lines.View(), '\n'), 1);
}

}  // namespace game
