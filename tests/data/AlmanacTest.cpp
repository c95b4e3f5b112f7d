/*
 * Checks that the almanac keeps yearly dates current while a process runs on. Almanac::Turn takes
 * a moment and moves the windows of the loaded rows, so that a day written without its year stands
 * for the running window or the next one. The first test tries the edges on three season passes.
 * The second walks through four years day by day, turning the almanac and then asking the tables
 * what is open, so a gap, an overlap or a stale date shows on the day it happens.
 */
#include "data/Almanac.h"

#include <map>
#include <set>

#include "account/economy/ShopSchemaUtil.h"
#include "account/guild/GuildWarHours.h"
#include "account/progress/SeasonPassUtil.h"
#include "core/TimeUtil.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/EventRecords.h"
#include "data/GotchaRecords.h"
#include "data/GuildRecords.h"
#include "data/ItemRecords.h"
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/ShopRecords.h"
#include "data/StageRecords.h"
#include "tests/data/GameData.h"

namespace game {
namespace {

constexpr int64_t Day = PlanSchemaUtil::OneDay;

int64_t At(int year, int month, int day, int hour = 0) { return DateTime(year, month, day, hour).WallMs(); }
// Goes back the way At came, through wall milliseconds, so expected dates can be written and
// compared as text.
String Written(int64_t tick) { return Format("{0:d MMMM yyyy}", DateTime::FromWallMs(tick)); }

}  // namespace

TEST(Almanac, ARowHasTheWindowThatRunsOrTheNextOne) {
    // The first window runs across the new year, the second includes the end of February, and the
    // third names its year and so must not recur.
    const GameData data{{"SeasonPassBalanceData", R"({"seasonPassDatas": [
        {"type": 1, "plan": {"startDate": "20 November", "endDate": "1 January"}},
        {"type": 2, "plan": {"startDate": "6 February", "endDate": "10 March"}},
        {"type": 3, "plan": {"startDate": "5 May 2027", "endDate": "6 May 2027"}}]})"}};
    const auto plan = [](int32_t type) -> const PlanSchema& { return *SeasonPassRows().FindSeasonPassData(type)->plan; };
    // Taken once, before any turn: the rows must be changed in place, or these pointers would go
    // on showing old dates.
    const PlanSchema *winter = &plan(1), *spring = &plan(2);
    // The moments sit on both sides of each end. One millisecond before 1 January 2027 the winter
    // window of 2026 still runs; at midnight it is over and the row moves on to 20 November 2027.
    const struct {
        int64_t now;
        const char *winter, *spring;
    } cases[] = {
        {At(2027, 1, 1) - 1, "20 November 2026", "6 February 2027"},  // the new year's midnight ends it
        {At(2027, 1, 1), "20 November 2027", "6 February 2027"},
        {At(2027, 3, 10) - 1, "20 November 2027", "6 February 2027"},
        {At(2027, 3, 10), "20 November 2027", "6 February 2028"},
        {At(2027, 12, 31, 23), "20 November 2027", "6 February 2028"},
        {At(2028, 2, 29, 12), "20 November 2028", "6 February 2028"},  // a longer February changes nothing
        {At(2041, 6, 1), "20 November 2041", "6 February 2042"},
        {At(2027, 1, 1) - 1, "20 November 2026", "6 February 2027"},  // a clock can be set back
    };
    for (const auto& c : cases) {
        Almanac::Turn(c.now);
        EXPECT_EQ(Written(winter->startDate), c.winter) << Written(c.now);
        EXPECT_EQ(Written(spring->startDate), c.spring) << Written(c.now);
        // Whether its window runs or is still to come, a yearly row must end after the present
        // moment.
        EXPECT_LT(c.now, winter->endDate);
        EXPECT_LT(c.now, spring->endDate);
    }
    // The last case set the clock back to the end of 2026, so these are the window running then
    // and the one a year earlier.
    EXPECT_EQ(Written(winter->endDate), "1 January 2027");
    EXPECT_EQ(Written(Almanac::WindowBefore(*winter).start), "20 November 2025");
    EXPECT_EQ(Written(Almanac::WindowBefore(*winter).end), "1 January 2026");
    EXPECT_EQ(Written(plan(3).startDate), "5 May 2027") << "a day with its year comes once";
    // An end of 0 means there was no earlier window. The test below uses the same sign to tell
    // yearly rows from rows that come once.
    EXPECT_EQ(Almanac::WindowBefore(plan(3)).end, 0);
}

/// Four years go by in one process, as for servers that are never closed, wherever they stand.
class YearsOfTheWorld : public testing::TestWithParam<int> {
protected:
    // The offset is static state in TimeUtil and would otherwise leak into the tests that follow.
    ~YearsOfTheWorld() override { TimeUtil::ClearServerTimeZoneOffset(); }
};
// Offsets from UTC in hours; the test adds one more from April to October.
INSTANTIATE_TEST_SUITE_P(Hours, YearsOfTheWorld, testing::Values(0, 9, -8));

TEST_P(YearsOfTheWorld, EachDayHasItsFestivalItsSeasonAndWhatBelongsToThem) {
    const GameData data = GameData::World();
    // Tells whether the plan's latest range contains the moment. The start counts and the end does
    // not, so two ranges that meet are not both open at their border.
    const auto holds = [](const Ptr<PlanSchema>& plan, int64_t now) {
        const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), now);
        return range.start <= now && now < range.end;
    };
    std::map<std::string, std::set<int32_t>> open;  // on this day, by their numbers
    std::map<int, std::set<int32_t>> festivals;     // of each year
    // On how many days of the four years each number of each kind was open.
    std::map<std::pair<std::string, int32_t>, int> days;
    int32_t boss = 0, war = 0, warDay = 0;
    // Noon of each day from 1 January 2027 to 31 December 2030: 1,461 days, one of them 29
    // February 2028.
    for (int64_t now = At(2027, 1, 1, 12); now < At(2031, 1, 1); now += Day) {
        const int month = DateTime::FromWallMs(now).Month();
        const bool isSummerTime = month >= 4 && month < 11;
        // The bool counts as 0 or 1, so the offset changes twice a year during the walk, as with
        // summer time.
        TimeUtil::SetServerTimeZoneOffset((GetParam() + isSummerTime) * PlanSchemaUtil::OneHour);
        Almanac::Turn(now);
        const std::string today(Written(now).View());
        open.clear();
        for (const auto& set : AchievementRows().achievementSetDatas) {
            const bool isOfFestival =
                set->eventType == int32_t(AchievementSetEventType::Range) && Almanac::WindowBefore(*set->resetPlan).end;
            if (isOfFestival && holds(set->resetPlan, now)) open["list"].insert(set->type);
            // The join times and the reset plan are separate fields of the row, so a set open by
            // the first must be open by the second too.
            if (set->eventType == int32_t(AchievementSetEventType::Daily) && set->dailyEventJoinStartTime <= now &&
                now < set->dailyEventJoinEndTime) {
                open["day's list"].insert(set->type);
                EXPECT_TRUE(holds(set->resetPlan, now)) << today;
            }
        }
        for (const auto& pass : SeasonPassRows().seasonPassDatas)
            if (pass->IsInTimeRange(now)) open["pass"].insert(pass->type);
        for (const auto& mission : StageRows().FindMissionSetData(MissionSetType::Event)->missionDatas)
            if (mission->IsActiveMission(now)) open["battles"].insert(mission->missionType);
        for (const auto& product : ItemRows().cashShopProductDatas)
            if (product->unlockSeasonPassType && product->beginTime <= now && now < product->endTime)
                open["pass for sale"].insert(product->unlockSeasonPassType);
        EXPECT_EQ(open["list"].size(), 2u) << "the festival's, and the season's, on " << today;
        // A kind with nothing open gets an empty set from the lookup and fails on its size of 0.
        for (const char* kind : {"day's list", "pass", "battles", "pass for sale"})
            EXPECT_EQ(open[kind].size(), 1u) << kind << " on " << today;
        EXPECT_EQ(open["pass"], open["pass for sale"]) << today;
        EXPECT_TRUE(ShopSchemaUtil::FindEventShelf(now)) << today;
        for (const auto& [kind, types] : open)
            for (const int32_t type : types) ++days[{kind, type}];
        // merge moves entries out of open["list"], so this has to come after the days were counted
        // above.
        festivals[DateTime::FromWallMs(now).Year()].merge(open["list"]);

        // Seasons follow each other without a day between them, and count on.
        const WorldBossData* season = ArenaRows().GetLastWorldBossData(now);
        // An assertion that ends the test, because season is read right below and may be null.
        ASSERT_TRUE(season && season->IsOpen(now)) << today;
        EXPECT_TRUE(boss == 0 || season->season == boss || season->season == boss + 1) << today;
        boss = season->season;
        const GuildWarHours hours = GuildWarHours::At(now);
        ASSERT_TRUE(hours.season) << today;
        // War days run without a gap: either the next day of the same season, or day 1 of the
        // following one.
        EXPECT_TRUE(war == 0 || (hours.season->season == war && hours.day == warDay + 1) ||
                    (hours.season->season == war + 1 && hours.day == 1))
            << today << ": day " << hours.day << " of season " << hours.season->season;
        EXPECT_LE(hours.day, 31) << today;
        war = hours.season->season;
        warDay = hours.day;

        for (const auto& shop : ItemRows().shopDatas)
            for (const auto& group : shop->groups)
                for (const int64_t end : {group->endTime, group->discountEndTime})
                    EXPECT_TRUE(end == 0 || end > now) << "a day that has passed stands on " << group->groupKey << " on " << today;
        for (const auto& deck : GotchaRows().gotchas)
            EXPECT_TRUE(deck->endPickableTime == 0 || deck->endPickableTime > now) << "deck " << deck->gotchaId << " on " << today;
    }
    // Season 2 begins on 20 March 2027 and season 6 a year later, so there are four a year: 20
    // March 2030 begins 14, and three more follow by the end of that December.
    EXPECT_EQ(boss, 17);
    EXPECT_EQ(war, GetParam() < 0 ? 50 : 49) << "the last day belongs to the season in which it ends";
    for (const auto& [year, all] : festivals) EXPECT_EQ(all, festivals[2027]) << year;
    // A number that was open at all must reach 108 days in total, an average of 27 a year.
    for (const auto& [what, count] : days) EXPECT_GE(count, 4 * 27) << what.first << " " << what.second;
    // The same boss has the same season's row each year; last year's is still there to be paid.
    const ArenaBalanceData& arena = ArenaRows();
    // Four seasons lie between 2 and 6, so both are the same season of the year and must have
    // equal difficulties.
    EXPECT_EQ(arena.FindWorldBossData(6)->difficulties, arena.FindWorldBossData(2)->difficulties);
    EXPECT_EQ(Written(arena.FindWorldBossData(2)->openPlan->startDate), "20 March 2027");
    EXPECT_EQ(Written(arena.FindWorldBossData(6)->openPlan->startDate), "20 March 2028");
}

}  // namespace game
