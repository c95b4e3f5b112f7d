/*
 * Checks the life of a support: when it may be used, how battles use it up, when it ends, and how
 * it raises rewards. The rows below define three kinds that end in different ways. Use starts a
 * support, each counted battle wears it down, and both the daily limits and the progress are
 * judged by the time that is handed in, so no test depends on the clock.
 */
#include "account/inn/RozoSupportBuffUtil.h"

#include "data/PlanSchemaUtil.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

// The values are the supportType numbers of the rows below.
enum { Ten = 1, Today, Endless };

/// One for two battles, one of an event that lasts a day, one without end; uses are counted by the day.
const char* const Rows = R"({"maxNormalSupportUseCnt":2,"maxEventSupportUseCnt":1,
    "useCntResetPlan":{"startDate":0,"endDate":4102444800000,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]},
    "supportDatas":[
    {"supportType":1,"contTypes":[0],"maxBuffApplyCount":2,"buffDatas":[{"buffType":1,"pointType":101,"incValue":15}]},
    {"supportType":2,"isEvent":true,"contTypes":[0],"maxBuffApplyCount":-1,
     "applicableTimePlan":{"startDate":0,"endDate":4102444800000,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]}},
    {"supportType":3,"contTypes":[0],"maxBuffApplyCount":-1}]})";
constexpr int64_t Noon = 1704078000000, Day = PlanSchemaUtil::OneDay;
// The rows hold for content 0 alone; Hidden is a kind that none of them names.
constexpr int32_t Chapter = int32_t(RozoSupportBuffContentsType::AdventureChapter), Hidden = 2;

// A fresh support, already started. The rows must be loaded first, since the record found is used
// without a check.
RozoSupportSchema Used(int32_t type, int64_t now = Noon) {
    RozoSupportSchema support;
    RozoSupportBuffUtil::Use(support, *RozoSupportRows().FindRozoSupportData(type), now);
    return support;
}
void Fight(RozoSupportSchema& support, int times) {
    while (times-- > 0) RozoSupportBuffUtil::CheckAndIncBuffApplyCountAndRecordHistory(support, Chapter, Noon, nullptr);
}

TEST(RozoSupportBuffUtil, OneSupportAtATimeAndSoManyADay) {
    const GameData data{{"RozoSupportBalanceData", Rows}};
    using enum RozoSupportBuffUtil::CanUseSupportResult;
    // Holds for two battles; while it lasts, no other one can be started.
    RozoSupportSchema support = Used(Ten);
    EXPECT_EQ(RozoSupportBuffUtil::CanUseSupport(support, Today, Noon), AlreadyInProgress);
    // The second battle uses it up, which leaves room for another use on the same day.
    Fight(support, 2);
    EXPECT_EQ(RozoSupportBuffUtil::CanUseSupport(support, Ten, Noon), Ok);
    RozoSupportBuffUtil::Use(support, *RozoSupportRows().FindRozoSupportData(Ten), Noon);
    Fight(support, 2);
    // Two normal uses are the limit of a day. Nothing is in progress any more, so the limit is the
    // reason that is told.
    EXPECT_EQ(RozoSupportBuffUtil::CanUseSupport(support, Ten, Noon), MaxDailyUseCnt);
    EXPECT_EQ(RozoSupportBuffUtil::CanUseSupport(support, Today, Noon), Ok) << "events count apart";
    // The counts start again with the next day.
    EXPECT_EQ(RozoSupportBuffUtil::CanUseSupport(support, Ten, Noon + Day), Ok);
    EXPECT_EQ(RozoSupportBuffUtil::CanUseSupport(support, 9, Noon), NoData);

    EXPECT_TRUE(RozoSupportBuffUtil::IsInProgressSupport(Used(Today), Noon));
    // The event's support has no limit of battles but ends with its day.
    EXPECT_FALSE(RozoSupportBuffUtil::IsInProgressSupport(Used(Today), Noon + Day));
    RozoSupportSchema endless = Used(Endless);
    Fight(endless, 5);
    // Without a limit of battles none are counted, and a hundred days later it still holds.
    EXPECT_EQ(endless.applyCnt, 0);
    EXPECT_TRUE(RozoSupportBuffUtil::IsInProgressSupport(endless, Noon + 100 * Day));
}

TEST(RozoSupportBuffUtil, RewardsGrowWhereTheSupportHolds) {
    const GameData data{{"RozoSupportBalanceData", Rows}};
    // A reward and a cost of the same size, to show that only the reward grows. The list is const,
    // but its entries are shared records that the call changes in place.
    const GameResources rewards{GameResourceDataUtil::MakePointReward(GameResourceType::Gold, 100),
                                GameResourceDataUtil::MakePointCost(GameResourceType::Gold, 100)};
    // The support doesn't hold for this kind of content, so the reward stays at 100.
    RozoSupportBuffUtil::CheckAndApplyPointRewardBoost(Used(Ten), Hidden, Noon, rewards);
    EXPECT_EQ(rewards[0]->point, 100);
    RozoSupportBuffUtil::CheckAndApplyPointRewardBoost(Used(Ten), Chapter, Noon, rewards);
    // An increase of 15 on 100 comes to 114 and not 115: the result isn't rounded to the nearest
    // whole number.
    EXPECT_EQ(rewards[0]->point, 114);
    EXPECT_EQ(rewards[1]->point, 100);
}

}  // namespace
}  // namespace game
