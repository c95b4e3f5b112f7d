/*
 * Checks when a repeating plan is open: which range began last, which comes next, how touching
 * ranges join and how the plan's own dates cut them. The case tables hold dates as text, which the
 * fixture turns into ticks and back on a server calendar nine hours ahead of UTC. Ranges are
 * offsets from the start of the repeating hour, day, week or month, so one offset can meet a
 * different date each month. Tick 0 and the empty text both stand for no range.
 */
#include "data/PlanSchemaUtil.h"

#include <gtest/gtest.h>

#include "core/TimeUtil.h"

using namespace game;

namespace {

constexpr int64_t Hour = PlanSchemaUtil::OneHour, Day = PlanSchemaUtil::OneDay;

class PlanSchedule : public testing::Test {
protected:
    // The offset is global state that Time and Text both depend on, so it is set before the test
    // body and cleared afterwards for the tests that follow.
    void SetUp() override { TimeUtil::SetServerTimeZoneOffset(9 * Hour); }
    void TearDown() override { TimeUtil::ClearServerTimeZoneOffset(); }

    /// "2024-01-31 10:30" on the server's calendar; empty: no range.
    static int64_t Time(const std::string& text) {
        int y = 0, m = 0, d = 0, h = 0, min = 0;
        // Anything short of all five fields becomes tick 0, which is how an empty text in a case
        // table turns into no range.
        if (std::sscanf(text.c_str(), "%d-%d-%d %d:%d", &y, &m, &d, &h, &min) != 5) return 0;
        return TimeUtil::ConvertServerDateTimeToTick(DateTime(y, m, d, h, min));
    }
    struct Range {
        int64_t from, to;
    };
    static Ptr<PlanSchema> Plan(PlanRepeatType repeat, std::vector<Range> ranges) {
        auto plan = PlanSchemaUtil::CreateDailyPlan("test");
        // The plan is created as a daily one and then switched, so one helper serves every kind of
        // repetition.
        plan->repeatType = int32_t(repeat);
        for (const Range& r : ranges) PlanSchemaUtil::AddTimeRange(*plan, r.from, r.to);
        return plan;
    }
    static std::string Text(int64_t tick) {
        // The counterpart of Time: without this, tick 0 would print as a date in 1970 and not
        // match an empty expectation.
        if (!tick) return "";
        const DateTime t = TimeUtil::GetServerDateTime(tick);
        char text[32];
        std::snprintf(text, sizeof text, "%04d-%02d-%02d %02d:%02d", t.Year(), t.Month(), t.DayOfMonth(), t.Hour(), t.Minute());
        return text;
    }
};

}  // namespace

TEST_F(PlanSchedule, KnowsTheRangeThatBeganLastAndTheNextOne) {
    using enum PlanRepeatType;
    // Weeks count from Sunday, so day 6 is Saturday; months count from zero, so an offset of 30
    // days is the 31st.
    const std::vector<Range> morning = {{10 * Hour, 12 * Hour}}, saturday = {{6 * Day, 7 * Day}}, the31st = {{30 * Day, 31 * Day}};
    // A range counts as begun from its first instant: at 10:00 today's is the last one and the
    // next is tomorrow's, while at 09:00 the last is yesterday's. It stays the last after it has
    // closed. Without ranges the last one is empty, at the start of the day, and there is no next.
    // With two monthly ranges the next is 1 March, although February's second range still waits
    // for 3 March.
    const struct {
        PlanRepeatType repeat;
        std::vector<Range> ranges;
        const char *now, *lastStart, *lastEnd, *nextStart;
    } cases[] = {
        {Daily, morning, "2024-01-01 09:00", "2023-12-31 10:00", "2023-12-31 12:00", "2024-01-01 10:00"},
        {Daily, morning, "2024-01-01 10:00", "2024-01-01 10:00", "2024-01-01 12:00", "2024-01-02 10:00"},
        {Daily, morning, "2024-01-01 12:00", "2024-01-01 10:00", "2024-01-01 12:00", "2024-01-02 10:00"},
        {Weekly, saturday, "2024-01-07 00:30", "2024-01-06 00:00", "2024-01-07 00:00", "2024-01-13 00:00"},
        {Hourly, {{0, Hour / 2}}, "2024-01-01 09:45", "2024-01-01 09:00", "2024-01-01 09:30", "2024-01-01 10:00"},
        {Monthly, {{0, Day}}, "2024-02-29 23:59", "2024-02-01 00:00", "2024-02-02 00:00", "2024-03-01 00:00"},
        // February has no 31st: that range begins three days into March (2023), and not before.
        {Monthly, the31st, "2023-03-01 00:00", "2023-01-31 00:00", "2023-02-01 00:00", "2023-03-03 00:00"},
        {Monthly, the31st, "2023-03-04 12:00", "2023-03-03 00:00", "2023-03-04 00:00", "2023-03-31 00:00"},
        {Monthly, {{0, Day}, {30 * Day, 31 * Day}}, "2023-02-28 12:00", "2023-02-01 00:00", "2023-02-02 00:00", "2023-03-01 00:00"},
        {Daily, {}, "2024-01-01 09:00", "2024-01-01 00:00", "2024-01-01 00:00", ""},
    };
    for (const auto& c : cases) {
        const auto plan = Plan(c.repeat, c.ranges);
        const auto last = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), Time(c.now));
        EXPECT_EQ(Text(last.start), c.lastStart) << c.now;
        EXPECT_EQ(Text(last.end), c.lastEnd) << c.now;
        EXPECT_EQ(Text(PlanSchemaUtil::GetNextTimeRangeOfPlan(plan.get(), Time(c.now)).start), c.nextStart) << c.now;
    }
}

TEST_F(PlanSchedule, TicksAreUtcWhateverTheServersCalendar) {
    const auto plan = Plan(PlanRepeatType::Daily, {{10 * Hour, 12 * Hour}});
    // The tick is midnight UTC, 09:00 on the server, so the last range began 23 hours earlier, at
    // 01:00 UTC.
    const auto last = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), 1704067200000);  // 2024-01-01 09:00 at UTC+9
    EXPECT_EQ(last.start, 1703984400000);
    EXPECT_EQ(last.end, 1703991600000);
    EXPECT_EQ(PlanSchemaUtil::GetNextTimeRangeOfPlan(plan.get(), 1704067200000).start, 1704070800000);
}

TEST_F(PlanSchedule, MonthsHaveTheirOwnLengths) {
    const auto plan = Plan(PlanRepeatType::Monthly, {});
    // Months are stepped by the calendar: from 31 January the previous one crosses the year, and
    // from 1 March it is a February of 29 days. A fixed number of days would miss these starts.
    const auto january = PlanSchemaUtil::GetBaseTimesOfPlan(plan.get(), Time("2024-01-31 08:00"));
    EXPECT_EQ(Text(january.prev), "2023-12-01 00:00");
    EXPECT_EQ(Text(january.cur), "2024-01-01 00:00");
    EXPECT_EQ(Text(january.next), "2024-02-01 00:00");
    EXPECT_EQ(Text(PlanSchemaUtil::GetBaseTimesOfPlan(plan.get(), Time("2024-03-01 00:00")).prev), "2024-02-01 00:00");
}

TEST_F(PlanSchedule, TheWindowCutsRanges) {
    // Before startDate there is no range, and one that closed before it does not count either.
    // After endDate the answer is the same as at the end, cut at 11:00. An endDate before
    // startDate leaves a range of no length at 10:00.
    const struct {
        const char *start, *end, *now, *lastStart, *lastEnd;
    } cases[] = {
        {"2024-02-01 00:00", "2024-03-01 00:00", "2024-01-31 23:59", "", ""},  // not yet
        {"2024-02-01 00:00", "2024-03-01 00:00", "2024-02-01 09:00", "", ""},  // the last one lies before it
        {"2024-02-01 00:00", "2024-02-05 11:00", "2024-02-05 10:30", "2024-02-05 10:00", "2024-02-05 11:00"},  // cut short
        {"2024-02-01 00:00", "2024-02-05 11:00", "2024-06-01 00:00", "2024-02-05 10:00", "2024-02-05 11:00"},  // long over
        {"2024-02-05 10:00", "2024-01-01 00:00", "2024-06-01 00:00", "2024-02-05 10:00", "2024-02-05 10:00"},  // one instant
    };
    for (const auto& c : cases) {
        const auto plan = Plan(PlanRepeatType::Daily, {{10 * Hour, 12 * Hour}});
        plan->startDate = Time(c.start);
        plan->endDate = Time(c.end);
        const auto last = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan.get(), Time(c.now));
        EXPECT_EQ(Text(last.start), c.lastStart) << c.now;
        EXPECT_EQ(Text(last.end), c.lastEnd) << c.now;
    }
    const auto once = PlanSchemaUtil::CreateRangePlan("test", Time("2024-02-01 00:00"), Time("2024-03-01 00:00"));
    EXPECT_EQ(Text(PlanSchemaUtil::GetLastTimeRangeOfPlan(once.get(), Time("2024-05-01 00:00")).end), "2024-03-01 00:00");
    // A negative startDate and a null plan both give an empty result, not an exception.
    once->startDate = -1;
    EXPECT_EQ(PlanSchemaUtil::GetLastTimeRangeOfPlan(once.get(), Time("2024-02-15 00:00")).end, 0);
    EXPECT_EQ(PlanSchemaUtil::GetLastTimeRangeOfPlan(nullptr, Time("2024-02-15 00:00")).end, 0);
}

TEST_F(PlanSchedule, RangesWithoutAGapAreOne) {
    using enum PlanRepeatType;
    // Joining runs forward and across midnight or the week's end: 22:00 to 24:00 meets 00:00 to
    // 02:00 of the next day. It does not run back, so the plan open round the clock starts today
    // at 00:00, and it stops after seven days, since such a plan would never find a gap.
    const struct {
        PlanRepeatType repeat;
        std::vector<Range> ranges;
        const char *now, *start, *end;
    } cases[] = {
        {Daily, {{0, 2 * Hour}, {22 * Hour, 24 * Hour}}, "2024-01-01 23:00", "2024-01-01 22:00", "2024-01-02 02:00"},
        {Daily, {{0, 12 * Hour}, {12 * Hour, 24 * Hour}}, "2024-01-03 06:00", "2024-01-03 00:00", "2024-01-10 00:00"},  // round the clock
        {Daily, {{10 * Hour, 12 * Hour}}, "2024-01-01 12:00", "2024-01-01 10:00", "2024-01-01 12:00"},                  // closed already
        {Weekly, {{0, Day}, {6 * Day, 7 * Day}}, "2024-01-06 12:00", "2024-01-06 00:00", "2024-01-08 00:00"},
    };
    for (const auto& c : cases) {
        const auto plan = Plan(c.repeat, c.ranges);
        const auto joined = PlanSchemaUtil::GetContinuousTimeRange(plan.get(), Time(c.now));
        EXPECT_EQ(Text(joined.start), c.start) << c.now;
        EXPECT_EQ(Text(joined.end), c.end) << c.now;
    }
    const auto plan = Plan(Daily, {{0, 24 * Hour}});
    // The plan's end cuts the joined range before those seven days are over.
    plan->endDate = Time("2024-01-05 00:00");
    EXPECT_EQ(Text(PlanSchemaUtil::GetContinuousTimeRange(plan.get(), Time("2024-01-03 06:00")).end), "2024-01-05 00:00");
}

TEST_F(PlanSchedule, RangesStandByStartAndMonthsCountFromOne) {
    PlanSchema plan;
    // Added out of order on purpose: Monday must move to the front, and of the two Wednesday
    // ranges that start at 1 the later added, ending at 9, stands last. Wednesday is still listed
    // once among the week days.
    PlanSchemaUtil::AddWeeklyTimeRange(plan, PlanWeekDay::Wed, 1, 2);
    PlanSchemaUtil::AddWeeklyTimeRange(plan, PlanWeekDay::Mon, 3, 4);
    PlanSchemaUtil::AddWeeklyTimeRange(plan, PlanWeekDay::Wed, 1, 9);
    ASSERT_EQ(plan.timeRanges.size(), 3u);
    EXPECT_EQ(plan.timeRanges[0]->start, Day + 3 * Hour);
    EXPECT_EQ(plan.timeRanges[2]->end, 3 * Day + 9 * Hour);
    EXPECT_EQ(PlanSchemaUtil::GetAllWeekDaysInTimeRanges(plan.timeRanges), (List<PlanWeekDay>{PlanWeekDay::Mon, PlanWeekDay::Wed}));
    EXPECT_EQ(PlanSchemaUtil::GetDayOfWeekTimeRangesOfPlan(plan, PlanWeekDay::Wed).size(), 2u);
    // Days of a month start at 1. The refused call must leave the plan as it was, which the
    // unchanged size shows.
    EXPECT_THROW(PlanSchemaUtil::AddMonthlyTimeRange(plan, 0, 5), std::invalid_argument);
    EXPECT_EQ(plan.timeRanges.size(), 3u);
}
