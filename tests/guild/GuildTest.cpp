/*
 * Checks the rules of houses and their wars by plain calls, without a screen or a server. GameData
 * puts small balance tables in place for the length of a test, and the numbers expected below
 * follow from those tables. Houses are built up in memory through GuildApi, while the states of a
 * war are read from JSON. Tables of cases cover the edges, where one level, state or day gives way
 * to the next.
 */
#include "data/GuildRecords.h"

#include "account/guild/GuildApi.h"
#include "account/guild/GuildWarHours.h"
#include "core/TimeUtil.h"
#include "data/GuildWarRecords.h"
#include "tests/data/GameData.h"

namespace game {

TEST(GuildApi, LevelsFollowFromAllExperienceAndLentThingsExpire) {
    // The first step costs 100 and the next 50 more, so level 2 begins at 100 and level 3 at 250.
    // With 249 a house is on level 2 and has 149 towards the next.
    const GameData data{{"GuildBalanceData", R"({"maxLevel":3,"expTableData":{"initialVal":100,"inflectPts":[{"x":9,"y":50}]},
        "guildMarkDatas":[{"type":1},{"type":2,"extendDuration":1000}],"defaultGuildDescKeys":["guild.greeting"]})"}};
    const struct {
        int64_t exp;
        int32_t level;
        int64_t rest;
    } cases[] = {{0, 1, 0}, {99, 1, 99}, {100, 2, 0}, {249, 2, 149}, {250, 3, 0}, {99999, 3, -1}};
    for (const auto& c : cases) {
        EXPECT_EQ(GuildApi::GetGuildLevel(c.exp), c.level) << c.exp;
        // A rest of -1 marks a case beyond the highest level, where the remainder isn't checked.
        if (c.rest >= 0) EXPECT_EQ(GuildApi::GetGuildExp(c.exp), c.rest) << c.exp;
    }
    GuildSchema guild;
    // Mark 1 has no duration and keeps 0 as its end. Mark 2 runs from 500 to 500 + 1000; adding it
    // again at 900, while it still runs, neither adds a mark nor moves the end.
    GuildApi::AddToSetGuildMark(guild, 1, 500);
    GuildApi::AddToSetGuildMark(guild, 2, 500);
    GuildApi::AddToSetGuildMark(guild, 2, 900);
    ASSERT_EQ(guild.marks.size(), 2u);
    EXPECT_EQ(guild.marks[0]->expireTime, 0);
    EXPECT_EQ(guild.marks[1]->expireTime, 1500);
    for (int i = 0; i < 2; ++i) GuildApi::IncGuildOrnament(guild, 7, 500);
    // The same ornament twice is one record with a count of two.
    EXPECT_EQ(guild.ornaments[0]->cnt, 2);

    guild.desc = "We meet at the bridge";
    // A text of the house's own, which is none of the default keys, comes back as it was written.
    EXPECT_EQ(guild.GetLocalizedDesc(), guild.desc);
}

TEST(GuildApi, WhoeverGetsTheKeysHasNoSpareOnesBeside) {
    GuildSchema guild;
    for (const char* id : {"a", "b"}) GuildApi::AddMemberLocal(guild, id, 0);
    GuildApi::SetMasterLocal(guild, "a");
    GuildApi::AddViceMasterLocal(guild, "b");
    GuildApi::SetMasterLocal(guild, "b");
    // The second had the spare keys and loses them on becoming master; the former master is an
    // ordinary member again and not a deputy.
    EXPECT_EQ(GuildApi::GetCurViceMasterNum(&guild), 0);
    EXPECT_EQ(GuildApi::GetCurNormalMemberNum(&guild), 1);
}

TEST(GuildWar, AFortressCanBeTriedWhileBattlesAreLeftOrOneRuns) {
    const GameData data{{"GuildWarBalanceData", R"({"seasons":[{"season":1,"maxBattleCount":2}]})"}};
    const auto state = FromJson<GuildWarEntryStateSchema>(
        R"({"guilds":[{"guildId":"a","battleCnt":2,"fortressesTried":[1],"fortressesInCombat":[3]},{"guildId":"b","battleCnt":1}]})");
    // House a has used both battles, so fortress 1 is closed, but 3 is being fought over and stays
    // open. House b has one battle left, and c has no entry yet and so all of them. Season 2 isn't
    // in the table, and nothing can be tried there.
    const struct {
        int32_t season;
        const char* guild;
        int32_t fortress;
        bool canTry;
    } cases[] = {{1, "a", 1, false}, {1, "a", 3, true}, {1, "b", 1, true}, {1, "c", 1, true}, {2, "c", 1, false}};
    for (const auto& c : cases) EXPECT_EQ(state->HasRemainedBattleCount(c.season, c.guild, c.fortress), c.canTry) << c.guild << c.fortress;

    const auto day = FromJson<GuildWarDailySchema>(
        R"({"season":1,"offForts":[{"guildId":"a","records":[{"score":5},{"score":7}]},{"guildId":"b","records":[{"score":1}]}]})");
    // 5 + 7 from house a and 1 from house b.
    EXPECT_EQ(day->GetTotalOffenseScore(), 13);
    EXPECT_EQ(day->GetTotalOffenseScore("a"), 12);
    EXPECT_EQ(day->CachedSeasonData()->maxBattleCount, 2);
}

TEST(GuildWar, IsCountedAfterMidnightAndClosesEarly) {
    // Three days from the tenth on; an hour for counting, two before the next midnight.
    constexpr int64_t Hour = 3'600'000, Day = 24 * Hour;
    // Without an offset each midnight is a whole multiple of Day.
    TimeUtil::SetServerTimeZoneOffset(0);
    // The season runs from 864000000, ten days, to 1123200000, thirteen days, in milliseconds.
    const GameData data{{"GuildWarBalanceData", R"({"preparingDurationAfterReset":3600000,"preparingDurationBeforeReset":7200000,
        "resetPlan":{"startDate":-1,"repeatType":1,"timeRanges":[{"start":0,"end":86400000}]},
        "seasons":[{"season":1,"seasonOpenPlan":{"startDate":864000000,"endDate":1123200000}}]})"}};
    using enum GuildWarHours::State;
    // The edges belong to what follows: at 10 days and one hour it is already open, and at 13 days
    // closed. The pause from 22 hours on reaches over midnight to one hour into the next day, yet
    // still counts as the day that is ending. When closed, the end and the day are 0.
    const struct {
        int64_t now;
        GuildWarHours::State state;
        int64_t until;
        int32_t day;
        bool isLastDay;
    } cases[] = {{9 * Day, Closed, 0, 0, false},
                 {10 * Day, Preparing, 10 * Day + Hour, 1, false},
                 {10 * Day + Hour, Open, 10 * Day + 22 * Hour, 1, false},
                 {10 * Day + 22 * Hour, Preparing, 11 * Day + Hour, 1, false},
                 {12 * Day + 5 * Hour, Open, 12 * Day + 22 * Hour, 3, true},
                 {13 * Day, Closed, 0, 0, false}};
    for (const auto& c : cases) {
        const GuildWarHours hours = GuildWarHours::At(c.now);
        EXPECT_EQ(hours.state, c.state) << c.now;
        EXPECT_EQ(hours.until, c.until) << c.now;
        EXPECT_EQ(hours.day, c.day) << c.now;
        EXPECT_EQ(hours.IsLastDay(), c.isLastDay) << c.now;
    }
}

}  // namespace game
