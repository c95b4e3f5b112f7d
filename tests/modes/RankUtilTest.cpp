/*
 * Checks with tables and fixed numbers how a ranking is cut into pages, and how a battle's
 * difficulty and playing time are packed into one integer and read back.
 */
#include "account/modes/RankUtil.h"

#include <gtest/gtest.h>

using namespace game;

TEST(Rankings, PagesStayWithinTheRankingAndOneIsCentredOnThePlayer) {
    constexpr bool Top = true, AroundMe = false;
    // Entries count from 1 and pages from 0. In the first row 95 entries in tens make pages 0 to
    // 9, and page 9 starts at 91 with 5 left. Page 12 is drawn back to 9. Around a player at 25,
    // page -1 asks for his own, which starts at 20.
    struct {
        bool isTop;
        int32_t total, size, page, mine, shown, myPage, maxPage, start, count;
    } cases[] = {
        {Top, 95, 10, 9, 0, 9, -1, 9, 91, 5},           {Top, 95, 10, 12, 0, 9, -1, 9, 91, 5},
        {Top, 95, 10, -3, 0, 0, -1, 9, 1, 10},          {AroundMe, 100, 10, -1, 25, 2, 2, 10, 20, 10},
        {AroundMe, 100, 10, 0, 25, 0, 2, 10, 1, 10},    {AroundMe, 100, 10, 1, 25, 1, 2, 10, 10, 10},
        {AroundMe, 100, 10, 10, 25, 10, 2, 10, 100, 1}, {AroundMe, 100, 10, -1, 99, 9, 9, 9, 91, 10},
        {AroundMe, 4, 10, -1, 3, 0, 0, 0, 1, 4},        {Top, 0, 10, 5, 0, 0, -1, 0, 0, 0},
    };
    for (const auto& c : cases) {
        const RankPage page = RankUtil::CalculateRankPageRange(c.isTop, c.total, c.size, c.page, c.mine);
        EXPECT_EQ((std::array{page.page, page.myPageIndex, page.maxPageIndex, page.entryStart, page.entryCount}),
                  (std::array{c.shown, c.myPage, c.maxPage, c.start, c.count}))
            << c.isTop << " " << c.total << " page " << c.page << " mine " << c.mine;
    }
}

TEST(Rankings, AHuntsResultIsOneNumber) {
    const int32_t lapTime = RankedRaidUtil::CalcLapTime(50, 123.45f);
    // The front carries difficulty 50 as 150, the end 123.45 as 12345.
    EXPECT_EQ(lapTime, 150'012'345);
    EXPECT_EQ(RankedRaidUtil::GetDifficulty(lapTime), 50);
    EXPECT_FLOAT_EQ(RankedRaidUtil::GetPlayTime(lapTime), 123.45f);
    // From 200 on, difficulties no longer differ.
    EXPECT_EQ(RankedRaidUtil::CalcLapTime(250, 1), RankedRaidUtil::CalcLapTime(200, 1));
}
