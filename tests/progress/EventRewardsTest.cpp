/*
 * Tests the rules by which events hand out rewards: attendance paid day by day, the choice of one
 * event from a group, and growth steps paid for the team's level. The fixture loads one JSON table
 * for every test, and the rows are reached through SpecialDailyRewardRows(). Times are passed in
 * as numbers instead of being read from a clock, so an edge can be hit to the millisecond. In the
 * attendance test the player's record carries the state from one claim to the next, so the order
 * of the calls matters.
 */
#include "account/progress/SpecialDailyRewardUtil.h"
#include "account/progress/SpecialGrowRewardUtil.h"
#include "data/TeamRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

constexpr int64_t Hour = 3600000, Day = 24 * Hour, Monday = 1704067200000;  // 1 January 2024

// This is no valid JSON until each OPEN has been replaced by a plan. Row 5 has no plan at all and
// must therefore stay out of the events that can be created.
constexpr const char* rules = R"({
    "dailyRewardPlan":{"startDate":0,"endDate":9999999999999,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]},
    "specialDailyRewardDatas":[
        {"type":0,"groupsIdx":-1,"expireTimeAfterStart":864000000,"rewards":[[{"type":101}],[{"type":102},{"type":103}]],"periodPlan":OPEN},
        {"type":1,"groupsIdx":4,"inGroupIdx":2,"periodPlan":OPEN}, {"type":2,"groupsIdx":4,"inGroupIdx":1,"periodPlan":OPEN},
        {"type":3,"groupsIdx":4,"inGroupIdx":1,"periodPlan":OPEN}, {"type":4,"groupsIdx":-1,"periodPlan":OPEN},
        {"type":5,"groupsIdx":-1}],
    "specialGrowRewardDatas":[{"type":0,"expireTimeAfterStart":1000,"growRewardUnits":[
        {"idx":1,"condData":{"condType":1,"var1":30}}, {"idx":2,"condData":{"condType":2,"var1":1,"var2":1}}, {"idx":3,"condData":{"condType":9}}]}]})";

class EventRewardsTest : public testing::Test {
protected:
    static std::string Rules() {
        std::string json = rules;
        // The search starts from the front each time and comes to an end because the inserted plan
        // holds no OPEN itself.
        for (size_t at; (at = json.find("OPEN")) != std::string::npos;)
            json.replace(at, 4, R"({"startDate":0,"endDate":9999999999999,"repeatType":0,"timeRanges":[{"start":0,"end":9999999999999}]})");
        return json;
    }
    // Must stay above data: members are built in the order of their declaration, and data is built
    // from this string.
    const std::string json = Rules();
    GameData data{{"SpecialDailyRewardBalanceData", json}};
};

TEST_F(EventRewardsTest, AttendancePaysOnceADayUntilItIsOver) {
    using Util = SpecialDailyRewardUtil;
    const SpecialDailyRewardBalanceData& events = SpecialDailyRewardRows();
    const SpecialDailyRewardData& event = *events.FindSpecialDailyRewardData(0);
    SpecialDailyRewardSchema own;
    own.startTime = Monday - Hour;
    const auto take = [&](int64_t now) {
        // Asked before Process, which moves cnt and lastTime on; afterwards the answer would be
        // about the next claim.
        const bool can = Util::CanGetTodayReward(&own, now);
        const auto rewards = event.Process(events.dailyRewardPlan, own.startTime, own.cnt, own.lastTime, now);
        EXPECT_EQ(can, !rewards.IsNull());
        return int(rewards.size());
    };
    // Almost 25 hours after the start the first claim still pays the first list: the list is
    // chosen by the claims made, not by the time gone by. The lists have one and two entries,
    // hence 1, then 2, then nothing.
    EXPECT_EQ(take(Monday + Day - 1), 1);
    EXPECT_EQ(own.lastTime, Monday) << "the day's start, not the moment";
    EXPECT_EQ(take(Monday + Day - 1), 0);
    EXPECT_EQ(take(Monday + Day), 2);
    EXPECT_EQ(take(Monday + 2 * Day), 0) << "all are taken";
    EXPECT_TRUE(Util::IsCompleteAllReward(&own));
    // With every list taken nothing would be paid anyway, so the count is set back to leave expiry
    // as the only reason for the 0 below. The limit is 864000000 ms, ten days, and the moment it
    // is reached already counts as expired.
    own.cnt = 0;
    EXPECT_FALSE(Util::IsExpired(own, own.startTime + 10 * Day - 1));
    EXPECT_EQ(take(own.startTime + 10 * Day), 0);
    EXPECT_FALSE(Util::CanGetTodayReward(nullptr, Monday));
    EXPECT_TRUE(event.ContainsMultiReward());
    EXPECT_TRUE(event.FindRewardGenDatas(2).IsNull());
}

TEST_F(EventRewardsTest, OfAGroupOnePlayerGetsOneEvent) {
    using Util = SpecialDailyRewardUtil;
    const auto types = [](const List<int32_t>& existing) {
        List<int32_t> found = Empty;
        for (const auto* row : Util::GetCreatableSpecialDailyRewardDatas(existing, 0, 1, 0, Monday)) found.push_back(row->type);
        return found;
    };
    // Types 0 and 4 have groupsIdx -1 and compete with nobody. In group 4 the lowest inGroupIdx
    // wins: type 1 has 2, types 2 and 3 both have 1, so type 2 comes.
    EXPECT_EQ(types({}), (List<int32_t>{0, 2, 4})) << "of equal ones the first";
    EXPECT_EQ(types({1, 4}), List<int32_t>{0}) << "its group is taken";

    // The first number picks the kind of condition. Kind 1 takes a creation time from 10 up to but
    // not including 20, and kind 2 wants at least 7 full days away. Level 5 is the highest that
    // passes for kind 3 and the lowest for kind 4. An unknown kind such as 77 fails instead of
    // holding by default.
    const struct {
        SpecialDailyRewardCondData cond;
        int64_t created;
        int32_t level;
        int64_t away;
        bool holds;
    } cases[] = {
        {{0, 0, 0, 0, 0}, 5, 1, 0, true},       {{1, 0, 10, 20, 0}, 10, 1, 0, true},         {{1, 0, 10, 20, 0}, 20, 1, 0, false},
        {{2, 7, 0, 0, 0}, 0, 1, 7 * Day, true}, {{2, 7, 0, 0, 0}, 0, 1, 7 * Day - 1, false}, {{3, 0, 10, 20, 5}, 30, 5, 0, true},
        {{3, 0, 10, 20, 5}, 30, 6, 0, false},   {{4, 7, 0, 0, 5}, 0, 5, 8 * Day, true},      {{4, 7, 0, 0, 5}, 0, 4, 8 * Day, false},
        {{77, 0, 0, 0, 0}, 0, 1, 0, false}};
    for (const auto& c : cases) EXPECT_EQ(Util::CheckCondition(c.cond, c.created, c.level, c.away, 0), c.holds) << &c - cases;
}

TEST_F(EventRewardsTest, GrowthPaysEachStepOnce) {
    using Util = SpecialGrowRewardUtil;
    TeamSchema team;
    SpecialGrowRewardSchema own;
    team.level = 29;
    EXPECT_FALSE(Util::HasRewardsToReceive(team, own));
    team.level = 30;
    EXPECT_TRUE(Util::CanReceiveReward(team, own, 1));
    EXPECT_FALSE(Util::CanReceiveReward(team, own, 2)) << "there is no such point";
    EXPECT_FALSE(Util::CanReceiveReward(team, own, 3));
    own.growRewarded = {1};
    EXPECT_FALSE(Util::CanReceiveReward(team, own, 1));
    EXPECT_FALSE(Util::HasRewardsToReceive(team, own));
    // Steps 2 and 3 are still open, so having nothing to receive is not the same as being
    // complete.
    EXPECT_FALSE(Util::IsCompleteAllUnit(own));
    const SpecialGrowRewardData& event = *SpecialDailyRewardRows().FindSpecialGrowRewardData(0);
    // The start 5 plus the 1000 of the table makes 1005 the first moment that counts as expired.
    EXPECT_FALSE(event.IsExpired(5, 1004));
    EXPECT_TRUE(event.IsExpired(5, 1005));
}

}  // namespace
}  // namespace game
