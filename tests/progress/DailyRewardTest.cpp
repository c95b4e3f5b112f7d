/*
 * Checks which gift of a table of 28 is due, whether it can be taken now, and what taking it
 * leaves in the team. The number of gifts taken and the time of the last one decide this together.
 */
#include "account/progress/DailyRewardUtil.h"
#include "core/TimeUtil.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

constexpr int64_t Day = 86400000, January31 = 1706659200000;

std::string Table() {
    std::string rewards;
    for (int i = 0; i < 28; ++i) rewards += std::string(i ? "," : "") + R"({"type":101})";
    return R"({"rewards":[)" + rewards +
           R"(],"dailyRewardPlan":{"startDate":0,"endDate":9999999999999,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]}})";
}

TEST(DailyRewardTest, EachDayHasItsGiftAndAfterTheLastTheFirstComesAgain) {
    const GameData data{{"DailyRewardBalanceData", Table()}};
    // Days have to begin at midnight UTC, as the constants above do. The offset is global, so it
    // is cleared at the end.
    TimeUtil::SetServerTimeZoneOffset(0);
    const int64_t today = January31 + Day, yesterday = January31;  // another month
    // After 7 gifts the next is 8, in week 2, but if the seventh was taken today the index stays
    // 7. After 28 it starts again at 1.
    const struct {
        int32_t taken;
        int64_t last;
        int32_t week, idx;
        bool waits;
    } cases[] = {{0, 0, 1, 1, true},      {7, yesterday, 2, 8, true},  {13, yesterday, 2, 14, true},
                 {7, today, 1, 7, false}, {28, yesterday, 1, 1, true}, {28, today, 4, 28, false}};
    for (const auto& c : cases) {
        TeamSchema team;
        team.dailyRewardCnt = c.taken;
        team.dailyRewardTime = c.last;
        // The last millisecond of the day, so that one more is already tomorrow.
        const int64_t now = today + Day - 1;
        const int32_t idx = DailyRewardUtil::GetTodayIdx(team, now);
        EXPECT_EQ(idx, c.idx);
        EXPECT_EQ(DailyRewardUtil::GetWeek(idx), c.week);
        EXPECT_EQ(DailyRewardUtil::CanGetTodayReward(team, now), c.waits);
        if (!c.waits) continue;
        DailyRewardUtil::ReceiveTodayReward(team, now);
        EXPECT_EQ(team.dailyRewardCnt, c.idx);
        EXPECT_FALSE(DailyRewardUtil::CanGetTodayReward(team, now));
        EXPECT_TRUE(DailyRewardUtil::CanGetTodayReward(team, now + 1));
    }
    TimeUtil::ClearServerTimeZoneOffset();
}

}  // namespace
}  // namespace game
