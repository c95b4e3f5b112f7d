/*
 * Tests the season pass: what missing points cost in crystals, which season a team is in, and how
 * daily play turns into points and rewards. The rules come from a small JSON table or a record
 * filled by hand, and the player's side from a SeasonPassSchema. Times are passed in, so the next
 * day is simply Monday + Day.
 */
#include "account/progress/SeasonPassUtil.h"

#include "tests/data/GameData.h"

namespace game {
namespace {

constexpr int64_t Day = 86400000, Monday = 1704067200000;  // 1 January 2024

TEST(SeasonPass, PointsAreSoldByTheRankAndRoundedUp) {
    // The cost is price * points / perRank, rounded up: 7 points at 30 for 50 make 4.2 and cost 5.
    // For 30 points 16 is expected although the exact value is 15, so a plain integer ceiling
    // would not satisfy that row. With no points per rank the cost is 0 instead of a division by
    // zero.
    const struct {
        int32_t perRank, price, points, cost;
    } cases[] = {{100, 50, 50, 25}, {100, 50, 1, 1}, {100, 50, 30, 16}, {50, 100, 7, 14}, {50, 30, 7, 5}, {3, 100, 1, 34}, {0, 100, 5, 0}};
    for (const auto& c : cases) {
        SeasonPassData data;
        data.reqPtForRankUp = c.perRank;
        data.rankUpCrystalCostMax = c.price;
        EXPECT_EQ(data.CalcRankUpCrystalCost(c.points), c.cost) << c.points << " of " << c.perRank;
    }
}

TEST(SeasonPass, ACompanyIsInSeasonOnceItHasThePass) {
    const GameData data{{"SeasonPassBalanceData", R"({"seasonPassDatas": [{"type": 7,
        "plan": {"startDate": 0, "endDate": 9999999999999, "repeatType": 1, "timeRanges": [{"start": 0, "end": 86400000}]}}]})"}};
    TeamSchema team;
    EXPECT_FALSE(SeasonPassUtil::FindSeasonOf(team, Monday)) << "it has only just set out";
    // The type has to match the 7 of the table, since that is what ties the pass to its season.
    team.seasonPasses.push_back(std::make_shared<SeasonPassSchema>(SeasonPassSchema{.type = 7}));
    ASSERT_TRUE(SeasonPassUtil::FindSeasonOf(team, Monday));
    EXPECT_EQ(SeasonPassUtil::FindSeasonOf(team, Monday)->type, 7);
}

TEST(SeasonPass, PlayCountsSoOftenADay) {
    const GameData data{{"SeasonPassBalanceData", R"({"seasonPassDatas": [{"type": 1, "reqPtForRankUp": 10, "ptPerMissionVictoryAction": 4,
        "maxMissionVictoryActionCnt": 5, "ptPerEnergyCostAction": 1, "maxUsedEnergyActionCnt": -1,
        "rewardDatas": [{"reqRank": 1}, {"reqRank": 3, "isPremium": true}],
        "plan": {"startDate": 0, "endDate": 9999999999999, "repeatType": 1, "timeRanges": [{"start": 0, "end": 86400000}]},
        "actionResetPlan": {"startDate": 0, "endDate": 9999999999999, "repeatType": 1, "timeRanges": [{"start": 0, "end": 86400000}]}}]})"}};
    const auto pass = std::make_shared<SeasonPassSchema>();
    pass->type = 1;
    pass->gainedRewardIdxs = Empty;
    // The steps build on one another through the same pass. A victory gives 4 points and counts 5
    // times a day: 4 make 16, of the next 3 only one still counts and makes 20, and another adds
    // nothing. The table gives ChessEnemyKill no points. On the next day the count starts afresh,
    // hence 24. The -1 sets energy no daily limit, but the total stops at 30, the highest reqRank
    // of 3 times 10 points.
    const struct {
        SeasonPassDailyActionType action;
        int32_t count;
        int64_t time;
        int32_t points;
    } steps[] = {
        {SeasonPassDailyActionType::MissionVictory, 4, Monday, 16},       {SeasonPassDailyActionType::MissionVictory, 3, Monday + 1, 20},
        {SeasonPassDailyActionType::MissionVictory, 1, Monday + 2, 20},   {SeasonPassDailyActionType::ChessEnemyKill, 9, Monday + 3, 20},
        {SeasonPassDailyActionType::MissionVictory, 1, Monday + Day, 24}, {SeasonPassDailyActionType::EnergyCost, 500, Monday + Day, 30}};
    for (const auto& step : steps) {
        // The list may hold a null pass, which has to be passed over.
        SeasonPassUtil::ProcessDailyAction({pass, nullptr}, step.action, step.count, step.time);
        EXPECT_EQ(pass->pt, step.points) << step.count;
    }
    EXPECT_TRUE(SeasonPassUtil::CanGetReward(*pass, 0, Monday));
    EXPECT_FALSE(SeasonPassUtil::CanGetReward(*pass, 1, Monday)) << "for those who bought it";
    pass->isUnlocked = true;
    EXPECT_TRUE(SeasonPassUtil::CanGetReward(*pass, 1, Monday));
    // The table has rewards 0 and 1 only, and an index past its end is refused even with the pass
    // unlocked.
    EXPECT_FALSE(SeasonPassUtil::CanGetReward(*pass, 2, Monday));
}

}  // namespace
}  // namespace game
