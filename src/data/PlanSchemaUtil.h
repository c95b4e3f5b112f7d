#pragma once

#include "data/PlanRecords.h"

namespace game {

enum class PlanWeekDay : int32_t { Sun, Mon, Tue, Wed, Thu, Fri, Sat };

/// What a schedule says at a given server time: the range that is open or was open last, and the one that comes next.
///
/// A plan repeats its ranges every hour, day, week (from Sunday) or month on the server's calendar. Ranges in a plan
/// are offsets from the start of such a period; ranges in answers are server ticks, and {0, 0} means that there is none.
/// An absent plan, and one without ranges where some are needed, has none. Nothing here allocates but the builders.
///
/// The window (`startDate` to `endDate`) holds for the last range. A negative `startDate` means no window; a plan that
/// says nothing of dates has the window [0, 0] and stands still.
class PlanSchemaUtil {
public:
    static constexpr int64_t OneHour = 3600000;
    static constexpr int64_t OneDay = 86400000;

    /// Starts of the period before, of the one that holds the tick, and of the one after. All 0 when nothing repeats.
    struct BaseTimes {
        int64_t prev, cur, next;
    };
    static BaseTimes GetBaseTimesOfPlan(const PlanSchema* plan, int64_t serverTick);
    static int64_t GetCurBaseTimeOfPlan(const PlanSchema* plan, int64_t serverTick) { return GetBaseTimesOfPlan(plan, serverTick).cur; }

    /// The range that began last; it may have ended. Counters kept since before its start belong to a period that is over.
    static PlanTimeRangeSchema GetLastTimeRangeOfPlan(const PlanSchema* plan, int64_t serverTick);
    /// When the period of that time began. Counters that were last kept before it belong to another.
    static int64_t GetPeriodStart(const Ptr<PlanSchema>& plan, int64_t serverTick) {
        return GetLastTimeRangeOfPlan(plan.get(), serverTick).start;
    }
    /// The first range to begin after the tick, whatever the window says.
    static PlanTimeRangeSchema GetNextTimeRangeOfPlan(const PlanSchema* plan, int64_t serverTick);
    /// The last range, and while it is open also those that follow it without a gap, up to about a week ahead.
    static PlanTimeRangeSchema GetContinuousTimeRange(const PlanSchema* plan, int64_t serverTick);

    /// Of a weekly plan, the ranges that begin on that day.
    static List<Ptr<PlanTimeRangeSchema>> GetDayOfWeekTimeRangesOfPlan(const PlanSchema& plan, PlanWeekDay day);
    /// Each day on which a range begins, in order of first appearance.
    static List<PlanWeekDay> GetAllWeekDaysInTimeRanges(const List<Ptr<PlanTimeRangeSchema>>& timeRanges);

    static Ptr<PlanSchema> CreateDailyPlan(const String& type);
    static Ptr<PlanSchema> CreateWeeklyPlan(const String& type);
    static Ptr<PlanSchema> CreateMonthlyPlan(const String& type);
    static Ptr<PlanSchema> CreateRangePlan(const String& type, int64_t startDate, int64_t endDate);
    static Ptr<PlanSchema> CreateOnTimePlan(const String& type, int64_t date) { return CreateRangePlan(type, date, date); }

    // Each adds a range in its place by start, and returns the plan.
    static PlanSchema& AddTimeRange(PlanSchema& plan, int64_t startTime, int64_t endTime);
    static PlanSchema& AddDailyTimeRange(PlanSchema& plan, int startHour, int endHour);
    static PlanSchema& AddWeeklyTimeRange(PlanSchema& plan, PlanWeekDay weekDay, int startHour, int endHour);
    /// Days from 1; the end day is no longer part of it. Throws for a day below 1.
    static PlanSchema& AddMonthlyTimeRange(PlanSchema& plan, int startDay, int endDay);
};

}  // namespace game
