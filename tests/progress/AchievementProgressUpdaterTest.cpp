/*
 * Counts deeds against a small table of rules and checks what is left in the team: progress capped
 * at its target, a completion announced once, taken rewards marked with -1, and sets that start
 * anew with their period. Events go through UpdateCmd or UpdateCmds, which change two stores in
 * the team: the containers of pairs, found by type, and the flat list of set times. Further tests
 * cover refused rewrites, lists that come back each year, and what a whole set reports as waiting
 * or completed.
 */
#include "account/progress/AchievementProgressUpdater.h"

#include "data/Almanac.h"
#include "data/TeamRecords.h"
#include "engine/text/Format.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

using Updater = AchievementProgressUpdater;

constexpr int64_t Hour = 3600000, Day = 24 * Hour, Monday = 1704067200000;  // 1 January 2024
constexpr int32_t Daily = 1 << 24;                                          // the set of daily achievements

// Counted by battles: 5 (of 5) and 6 (of 50), and 7 from team level 10 on. 8: hero 3's level. 9: a reward of the story.
constexpr const char* rules = R"({"achievementSetDatas":[
    {"type":1,"resetPlan":{"startDate":-1,"endDate":-1,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]},"achievementDatas":[
        {"aid":5,"type":1,"cond":{"count":5}}, {"aid":6,"type":1,"cond":{"count":50}},
        {"aid":7,"type":1,"cond":{"count":5},"limits":[{"type":1,"teamLevel":10}]},
        {"aid":8,"type":28,"cond":{"raceType":3,"level":20}}, {"aid":10,"type":92,"cond":{"count":2147483647}},
        {"aid":11,"type":84,"cond":{"raceType":3,"missionType":2,"degree":-1,"count":9}},
        {"aid":12,"type":77,"cond":{"raceType":3,"level":5,"count":9}}]},
    {"type":9,"achievementDatas":[{"aid":9,"type":37,"cond":{"count":1}}]},
    {"type":2,"achievementDatas":[{"aid":20,"type":1,"cond":{"count":500}}]},
    {"type":3,"resetPlan":{"startDate":-1,"endDate":-1,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]},"achievementDatas":[
        {"aid":30,"type":2,"cond":{"count":5}}, {"aid":31,"type":34,"cond":{"count":5},"limits":[{"type":2,"timeRangePlan":
            {"startDate":-1,"endDate":-1,"repeatType":1,"timeRanges":[{"start":0,"end":7200000}]}}]}]},
    {"type":101,"eventType":1,"rangeEventExpireTimeAfterStart":3600000,
        "resetPlan":{"startDate":1000,"endDate":9999999999999,"repeatType":0,"timeRanges":[{"start":0,"end":9999999999999}]},
        "achievementDatas":[{"aid":40,"type":62,"cond":{"count":9}}]}]})";

class AchievementProgressTest : public testing::Test {
protected:
    AchievementProgressTest() {
        done = Updater::onCompleteAchievement.Add([this](int32_t aid) { completed.push_back(aid); });
    }
    // The event is static and the handler holds `this`, so a handler left behind would write into
    // a destroyed fixture when a later test completes something.
    ~AchievementProgressTest() override { Updater::onCompleteAchievement.Remove(done); }

    // Level 1 keeps achievement 7 out, since that one asks for team level 10.
    void Count(const AchievementUpdater& updater, int64_t now = Monday + Hour) {
        Updater::UpdateCmd(team, updater, {.curTeamLevel = 1, .curServerTick = now});
    }
    /// The pair's progress; 0 when there is none.
    int32_t Progress(AchievementType type, int32_t aid) {
        // The list is flat: a key of set << 24 | id at the even places, its progress right after
        // it. The mask drops the set, so an id is found whatever set it stands in.
        const auto cont = team.FindAchievementCont(int32_t(type));
        for (size_t i = 0; cont && i < cont->achieves.size(); i += 2)
            if ((cont->achieves[i] & 0xFFFFFF) == aid) return cont->achieves[i + 1];
        return 0;
    }
    // Needs a container of battles, so a battle must have been counted before. The reference lets
    // a test replace the whole list.
    List<int32_t>& Battles() { return team.FindAchievementCont(int32_t(AchievementType::NormalBattleCount))->achieves; }

    GameData data{{"AchievementBalanceData", rules}};
    TeamSchema team;
    std::vector<int32_t> completed;
    Subscription done;
};

TEST_F(AchievementProgressTest, ProgressStopsAtItsTargetIsAnnouncedOnceAndStartsAgainTheNextDay) {
    Count(Updater::CreateNormalBattleCountCmd(3));
    // 16777221 is 1 << 24 | 5, the daily set and id 5. One event feeds the daily set and set 2
    // alike, while 7 gets no pair at this team level.
    EXPECT_EQ(Battles(), (List<int32_t>{16777221, 3, Daily | 6, 3, 2 << 24 | 20, 3}));
    // 3 + 3 would be 6, so this call stops at the target 5 and announces it; the next one finds
    // the target reached and stays silent.
    Count(Updater::CreateNormalBattleCountCmd(3));
    Count(Updater::CreateNormalBattleCountCmd(3));
    EXPECT_EQ(Progress(AchievementType::NormalBattleCount, 5), 5);
    EXPECT_EQ(completed, std::vector<int32_t>{5});

    EXPECT_TRUE(Updater::CompleteAchievementById(6, Battles(), {}).IsNull()) << "below its target";
    // The result is a whole new list that the caller has to store; a null one means that there was
    // nothing to take.
    Battles() = Updater::CompleteAchievementById(5, Battles(), {});
    EXPECT_TRUE(Updater::CompleteAchievementById(5, Battles(), {}).IsNull()) << "the reward is given once";
    // -1 marks the reward as taken, and a further battle must not turn it back into a count.
    Count(Updater::CreateNormalBattleCountCmd(1));
    EXPECT_EQ(Progress(AchievementType::NormalBattleCount, 5), -1);

    // Sets are checked against the clock even when no event comes. Two days on the daily pairs are
    // gone, while 20 keeps 3 + 3 + 3 + 1 = 10, for its set has no reset plan.
    Updater::UpdateCmds(team, {}, {.curTeamLevel = 1, .curServerTick = Monday + 2 * Day});
    EXPECT_EQ(Battles(), (List<int32_t>{2 << 24 | 20, 10})) << "what has no periods stays";
}

TEST_F(AchievementProgressTest, ALoweredTargetHoldsNobodyUp) {
    Count(Updater::CreateNormalBattleCountCmd(1));
    Battles() = {Daily | 5, 2, Daily | 6, 70, 99, 4};  // 99: newer than these rules
    Count(Updater::CreateNormalBattleCountCmd(1));
    // 6 already stands above its target of 50 and is neither cut down to it nor announced. 99 has
    // no row in the rules, yet its pair is carried over unchanged; it comes last because pairs are
    // ordered by id, not by set.
    EXPECT_EQ(Battles(), (List<int32_t>{Daily | 5, 3, Daily | 6, 70, 2 << 24 | 20, 1, 99, 4}));
    EXPECT_TRUE(completed.empty());
}

TEST_F(AchievementProgressTest, WhatCountsDependsOnTheCondition) {
    using enum AchievementType;
    // The cases run in order on one team, so each starts from the progress that those before it
    // have left.
    const struct {
        AchievementUpdater event;
        int32_t aid, progress;
    } cases[] = {
        {Updater::CreateActorLevel(4, 9), 8, 0},
        {Updater::CreateActorLevel(3, 9), 8, 9},
        {Updater::CreateActorLevel(3, 7), 8, 9},  // never back
        {Updater::CreateActorLevel(3, 30), 8, 20},
        {Updater::CreateUsedGoldCountCmd(2000000000), 10, 2000000000},
        {Updater::CreateUsedGoldCountCmd(2000000000), 10, 2147483647},
        {Updater::CreateMissionClearCountForActor(3, 2, 4), 11, 1},  // any degree
        {Updater::CreateMissionClearCountForActor(3, 1, 4), 11, 1},
        {Updater::CreateAllPassiveSkillLevelCount(3, 4, 6), 12, 1},
        {Updater::CreateAllPassiveSkillLevelCount(3, 4, 5), 12, 2},
        {Updater::CreateAllPassiveSkillLevelCount(3, 5, 6), 12, 2},
    };
    // Twice 2000000000 does not fit into 32 bits, so the sum has to stop at the target 2147483647
    // instead of wrapping. For 12, skill level 5 counts when it is reached or passed: 4 to 6 and 4
    // to 5 do, 5 to 6 started there and does not.
    for (const auto& c : cases) {
        Count(c.event);
        EXPECT_EQ(Progress(c.event.reqType, c.aid), c.progress) << "case " << &c - cases;
    }
    // This battle is fought at team level 10 and counts for 7; the next is fought at level 1,
    // where the limit shuts it out.
    Updater::UpdateCmd(team, Updater::CreateNormalBattleCountCmd(1), {.curTeamLevel = 10, .curServerTick = Monday + Hour});
    Count(Updater::CreateNormalBattleCountCmd(1));
    EXPECT_EQ(Progress(NormalBattleCount, 7), 1) << "only from its team level on";
}

TEST_F(AchievementProgressTest, AStoryRewardIsWrittenInItsPlaceAndOnce) {
    // Nothing was counted for 9 beforehand, and taking it writes -1 at once. The pair goes between
    // 5 and 10 because ids decide the order; by the full key, set 9 would put it last.
    const List<int32_t> progress = Updater::CompleteAchievementById(9, {Daily | 5, 1, Daily | 10, 1}, {});
    EXPECT_TRUE(Updater::CompleteAchievementById(9, progress, {}).IsNull());
    EXPECT_EQ(progress, (List<int32_t>{Daily | 5, 1, 9 << 24 | 9, -1, Daily | 10, 1}));
}

TEST_F(AchievementProgressTest, OtherSetsBeginAnewThoughOneHasMovedAndOneLostItsPlan) {
    // Both are counted on Monday, so that 30 in set 3 and 5 in set 1 have progress to lose.
    Count(Updater::CreateHardBattleCount(1));
    Count(Updater::CreateNormalBattleCountCmd(1));
    // A set's times have 64 bits and are kept as two 32-bit numbers, the high half first.
    const auto high = [](int64_t time) { return int32_t(time >> 32); };
    const auto low = [](int64_t time) { return int32_t(time); };
    const int64_t later = Monday + 5 * Day;
    // Five numbers for each set: its type, the halves of its reset time, the halves of its start
    // time. Set 1 is ahead of the clock and set 2 has no reset plan in the rules; neither may keep
    // set 3, which is a day behind, from being reset.
    team.achievementSets = {1, high(later), low(later), 0, 1, 2, 0, 7, 0, 1, 3, high(Monday), low(Monday), 0, 1};
    Updater::UpdateCmds(team, {}, {.curTeamLevel = 1, .curServerTick = Monday + Day});
    EXPECT_EQ(Progress(AchievementType::HardBattleCount, 30), 0);
    EXPECT_EQ(Progress(AchievementType::NormalBattleCount, 5), 1);
    EXPECT_EQ(Updater::FindAchievementSetResetTime(team.achievementSets, 1), later);
    EXPECT_EQ(Updater::FindAchievementSetResetTime(team.achievementSets, 2), 7);
    // The new reset time is the beginning of the current day, while the start time stays 1.
    EXPECT_EQ(Updater::FindAchievementSetResetTime(team.achievementSets, 3), Monday + Day);
    EXPECT_EQ(Updater::FindAchievementSetStartTime(team.achievementSets, 3), 1);
}

TEST_F(AchievementProgressTest, SomeCountOnlyForATime) {
    using enum AchievementType;
    Count(Updater::CreateLoginCount(1), Monday + Hour);
    EXPECT_EQ(Progress(LoginCount, 31), 1);
    // 31 is open for the first two hours of a day, with the end excluded. The event counted here
    // is of another type, so the clearing also reaches containers other than the one being
    // counted.
    Count(Updater::CreateNormalBattleCountCmd(1), Monday + 2 * Hour);
    EXPECT_EQ(Progress(LoginCount, 31), 0) << "a visit at a certain time is forgotten after it";

    // An event begins for a player when he first comes, and lasts an hour here.
    Count(Updater::CreateTotalAlchemyCount(2), Monday + 2 * Hour - 1);
    EXPECT_EQ(Progress(TotalAlchemyCount, 40), 2);
    // The first count, at Monday + Hour, began the event, so its hour ends exactly here: a
    // millisecond ago alchemy still counted, now the progress stays at 2.
    Count(Updater::CreateTotalAlchemyCount(2), Monday + 2 * Hour);
    EXPECT_EQ(Progress(TotalAlchemyCount, 40), 2);
}

TEST_F(AchievementProgressTest, ARewriteThatBreaksTheRulesOfProgressIsRefused) {
    using enum AchievementUpdateType;
    // `states` holds set 1 with reset time 100 and start time 50; `later` moves the reset time on
    // to 200.
    const List<int32_t> states{1, 0, 100, 0, 50}, later{1, 0, 200, 0, 50}, two{Daily | 5, 2, Daily | 6, 7};
    // Progress may rise and gain pairs of its own type; 8 is refused because its rule has another
    // type. Losing pairs is accepted when the update is Reset and the reset time has moved from
    // 100 to 200; Reset alone is not enough. A set that the rules do not know, such as 77, may
    // vanish.
    const struct {
        const char* what;
        List<int32_t> states, newStates, progress, newProgress;
        AchievementUpdateType update;
        bool isValid;
    } cases[] = {
        {"nothing changed", states, states, two, two, Normal, true},
        {"more, and one more of the type", states, states, two, {Daily | 5, 3, Daily | 6, 7, Daily | 7, 1}, Normal, true},
        {"half a set", states, {1, 0, 100, 0, 50, 2, 0}, two, two, Normal, false},
        {"a set twice", states, {1, 0, 100, 0, 50, 1, 0, 100, 0, 50}, two, two, Normal, false},
        {"a set lost", states, Empty, two, two, Normal, false},
        {"an unknown set lost", {77, 0, 100, 0, 50}, Empty, two, two, Normal, true},
        {"back in time", later, states, two, two, Reset, false},
        {"half a pair", states, states, two, {Daily | 5, 2, Daily | 6}, Normal, false},
        {"out of order", states, states, Empty, {Daily | 6, 7, Daily | 5, 2}, Normal, false},
        {"lowered", states, states, two, {Daily | 5, 2, Daily | 6, 6}, Normal, false},
        {"open again", states, states, {Daily | 5, -1}, {Daily | 5, 5}, Normal, false},
        {"one lost", states, states, two, {Daily | 6, 7}, Normal, false},
        {"one of another type", states, states, two, {Daily | 5, 2, Daily | 6, 7, Daily | 8, 1}, Normal, false},
        {"a new period", states, later, two, Empty, Reset, true},
        {"one lost without a new period", states, states, two, {Daily | 6, 7}, Reset, false},
    };
    for (const auto& c : cases)
        EXPECT_EQ(Updater::ValidateAchievementListTuple(c.states, c.newStates, c.progress, c.newProgress,
                                                        AchievementType::NormalBattleCount, 0, c.update, Empty, {}),
                  c.isValid)
            << c.what;

    const List<int32_t> disordered{Daily | 6, 7, Daily | 5, 2};
    // For a list whose ids are out of order, the command gives back what it got: the battle is not
    // added and nothing is announced.
    EXPECT_EQ(Updater::CreateNormalBattleCountCmd(1).cmd(states, disordered, {}), disordered) << "kept as the server sent it";
    EXPECT_TRUE(completed.empty());
}

TEST_F(AchievementProgressTest, APeriodThatMovedBackDoesNotBeginAgain) {
    Count(Updater::CreateNormalBattleCountCmd(1), Monday + 3 * Day);
    const List<int32_t> states = team.achievementSets;
    // The clock goes two days back here. The set keeps the later period it already has and the
    // battle is added, 1 + 1 = 2; beginning anew would lose the first one.
    Count(Updater::CreateNormalBattleCountCmd(1), Monday + Day);
    EXPECT_EQ(team.achievementSets, states);
    EXPECT_EQ(Progress(AchievementType::NormalBattleCount, 5), 2);
}

}  // namespace
/// A festival's list outlives it by weeks, and is a new one next year; so is the season's list for every day.
TEST_F(AchievementProgressTest, AListThatComesEachYearBeginsAnewWithIt) {
    // 3628800000 ms are 42 days and run from the player's first visit. First seen on 15 October
    // 2027, the festival's list lasts until 26 November, so it still counts on the 25th, after the
    // plan's own end, and is closed on 1 December.
    const GameData year{{"AchievementBalanceData", R"({"achievementSetDatas":[
        {"type":101,"eventType":1,"rangeEventExpireTimeAfterStart":3628800000,"resetPlan":{"startDate":"14 October","endDate":"20 November"},
            "achievementDatas":[{"aid":40,"type":1,"cond":{"count":9}}]},
        {"type":201,"eventType":2,"dailyEventJoinStartTime":"23 September","dailyEventJoinEndTime":"21 December",
            "resetPlan":{"startDate":"23 September","endDate":"21 December","repeatType":1,"timeRanges":[{"start":0,"end":86400000}]},
            "achievementDatas":[{"aid":50,"type":1,"cond":{"count":9}}]}]})"}};
    // One team goes through these days in order, so what one year leaves behind meets the next. On
    // 14 October 2028 the old 3 is gone and the count is 1 again. The daily list shows 1 on every
    // day it is open, as it starts anew each time.
    const struct {
        DateTime day;
        int32_t list, daysList;  // after one more battle; -1: nobody can take anything of it
    } cases[] = {
        {{2027, 10, 15}, 1, 1}, {{2027, 11, 10}, 2, 1}, {{2027, 11, 25}, 3, 1},  // the festival is over
        {{2027, 12, 1}, -1, 1}, {{2028, 1, 5}, -1, -1}, {{2028, 9, 24}, -1, 1},
        {{2028, 10, 14}, 1, 1}, {{2028, 10, 15}, 2, 1}, {{2030, 10, 14}, 1, 1},
    };
    for (const auto& c : cases) {
        const int64_t now = c.day.WallMs() + Hour;
        // The rules name their days without a year, so the almanac is turned to the day in
        // question before anything is counted.
        Almanac::Turn(now);
        Updater::UpdateCmds(team, {Updater::CreateNormalBattleCountCmd(1)}, {.curTeamLevel = 1, .curServerTick = now});
        const auto seen = [&](int32_t set, int32_t aid) {
            // Here -1 means a closed list and not a taken reward: no reward is taken in this test.
            // Being out of date is asked first, since an old count may still lie in the team.
            return AchievementRows().FindAchievementSetData(AchievementSetType(set))->IsOutOfDate(team.achievementSets, now)
                       ? -1
                       : Progress(AchievementType::NormalBattleCount, aid);
        };
        EXPECT_EQ(seen(101, 40), c.list) << Format("{0}", c.day);
        EXPECT_EQ(seen(201, 50), c.daysList) << Format("{0}", c.day);
    }
}

TEST_F(AchievementProgressTest, ASetWaitsOnlyForRewardsThatCanBeTaken) {
    using Rules = AchievementBalanceData;
    const AchievementSetData& daily = *AchievementRows().FindAchievementSetData(AchievementSetType::DailyAchievement);
    const AchievementSetData& story = *AchievementRows().FindAchievementSetData(AchievementSetType::Reward);
    // Each call replaces all containers with one that holds a single pair, so nothing from an
    // earlier step can sway the answer.
    const auto put = [this](int32_t type, int32_t set, int32_t aid, int32_t progress) {
        const auto cont = std::make_shared<AchievementContSchema>();
        cont->type = type;
        cont->achieves = {set << 24 | aid, progress};
        team.achievementConts = {cont};
    };
    // The target of 5 is 5: at 4 there is nothing to take, at 5 the reward waits, and at -1 it has
    // been taken, which no longer waits but counts as completed.
    put(1, 1, 5, 4);
    EXPECT_FALSE(Rules::HasAnyWaitCompleteInSet(daily, team));
    put(1, 1, 5, 5);
    EXPECT_TRUE(Rules::HasAnyWaitCompleteInSet(daily, team));
    put(1, 1, 5, -1);
    EXPECT_FALSE(Rules::HasAnyWaitCompleteInSet(daily, team));
    EXPECT_EQ(Rules::GetCompletedAchievementCountInSet(daily, team), 1);
    // One reward taken out of several does not finish the daily set. The story's set holds 9
    // alone, so there a single one does.
    EXPECT_FALSE(Rules::AreCompletedAllAchievementInSet(daily, team));
    put(37, 9, 9, -1);
    EXPECT_TRUE(Rules::AreCompletedAllAchievementInSet(story, team));
}

}  // namespace game
