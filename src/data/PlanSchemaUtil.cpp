/*
 * Works out which range of a plan applies at a server tick. Period bounds are found on the
 * server's wall clock and turned back into ticks; the ranges, stored as offsets, are then tried
 * against the current period and its neighbours, because a range may begin after its own period
 * has ended. The joined range starts from the last one and asks repeatedly for the next. The
 * builders make plans and keep their ranges sorted by start, which the searches depend on.
 */
#include "data/PlanSchemaUtil.h"

#include <algorithm>
#include <stdexcept>

#include "core/TimeUtil.h"

namespace game {

namespace {

constexpr PlanTimeRangeSchema NoRange{};

PlanRepeatType RepeatOf(const PlanSchema& plan) { return PlanRepeatType(plan.repeatType); }

/// The start of the month that lies `months` after the one of a day.
int64_t MonthStart(DateTime::Day day, int months) {
    // Counting in months lets a step cross years: January 2024 with -1 gives 2024 * 12 + 1 - 1 - 1
    // = 24287, which splits into 2023 and remainder 11, so December 2023.
    const int count = day.year * 12 + day.month - 1 + months;
    return DaysFromDate(FloorDiv(count, 12), count % 12 + 1, 1) * PlanSchemaUtil::OneDay;
}

// An end before the start counts as the start, so the window never has a negative length.
int64_t WindowEnd(const PlanSchema& plan) { return std::max(plan.startDate, plan.endDate); }

/// Of the ranges of a period that starts at `base`, the latest that begins at or before the tick.
const PlanTimeRangeSchema* LastBegun(const PlanSchema& plan, int64_t base, int64_t tick) {
    const PlanTimeRangeSchema* found = nullptr;
    for (const auto& range : plan.timeRanges) {
        if (!range) continue;
        // Sorted starts allow stopping here. A range that begins exactly at the tick has begun,
        // while FirstAfter wants a strictly later one, so no start counts for both.
        if (range->start > tick - base) break;
        found = range.get();
    }
    return found;
}

const PlanTimeRangeSchema* FirstAfter(const PlanSchema& plan, int64_t base, int64_t tick) {
    for (const auto& range : plan.timeRanges)
        if (range && range->start > tick - base) return range.get();
    return nullptr;
}

PlanTimeRangeSchema At(int64_t base, const PlanTimeRangeSchema& range) { return {base + range.start, base + range.end}; }

Ptr<PlanSchema> NewPlan(const String& type, PlanRepeatType repeat, int64_t startDate, int64_t endDate) {
    auto plan = std::make_shared<PlanSchema>();
    plan->type = type;
    plan->repeatType = int32_t(repeat);
    plan->startDate = startDate;
    plan->endDate = endDate;
    return plan;
}

}  // namespace

PlanSchemaUtil::BaseTimes PlanSchemaUtil::GetBaseTimesOfPlan(const PlanSchema* plan, int64_t serverTick) {
    if (!plan) return {};
    const int64_t offset = TimeUtil::ServerTimeZoneOffset();
    const DateTime now = TimeUtil::GetServerDateTime(serverTick);
    // Takes wall-clock starts, and subtracting the offset gives server ticks. At an offset of 9
    // hours, wall midnight at 0 becomes tick -32400000.
    const auto around = [offset](int64_t start, int64_t period) {
        return BaseTimes{start - period - offset, start - offset, start + period - offset};
    };
    switch (RepeatOf(*plan)) {
        case PlanRepeatType::Hourly:
            return around(FloorDiv(now.WallMs(), OneHour) * OneHour, OneHour);
        case PlanRepeatType::Daily:
            return around(now.Midnight().WallMs(), OneDay);
        case PlanRepeatType::Weekly:
            return around(now.Midnight().WallMs() - now.DayOfWeek() * OneDay, 7 * OneDay);
        case PlanRepeatType::Monthly: {
            const DateTime::Day day = now.GetDay();
            return {MonthStart(day, -1) - offset, MonthStart(day, 0) - offset, MonthStart(day, 1) - offset};
        }
        case PlanRepeatType::None:
            break;
    }
    return {};
}

PlanTimeRangeSchema PlanSchemaUtil::GetLastTimeRangeOfPlan(const PlanSchema* plan, int64_t serverTick) {
    if (!plan) return NoRange;
    const bool hasWindow = plan->startDate >= 0;
    if (hasWindow && serverTick < plan->startDate) return NoRange;
    // Past the window's end the answer freezes at what held at that end.
    const int64_t tick = hasWindow ? std::min(serverTick, WindowEnd(*plan)) : serverTick;

    if (RepeatOf(*plan) == PlanRepeatType::None) return hasWindow ? PlanTimeRangeSchema{plan->startDate, WindowEnd(*plan)} : NoRange;
    const BaseTimes bases = GetBaseTimesOfPlan(plan, tick);
    // Without ranges only the period's start has a meaning, so the range has no length and is
    // never open.
    if (plan->timeRanges.empty()) return {bases.cur, bases.cur};

    // The 31st of a short month lies in the next one: a range may begin after its own period has ended.
    PlanTimeRangeSchema last = NoRange;
    bool found = false;
    const auto consider = [&](int64_t base) {
        const PlanTimeRangeSchema* range = LastBegun(*plan, base, tick);
        if (!range || (found && base + range->start <= last.start)) return;
        last = At(base, *range);
        found = true;
    };
    // The previous period can win. With ranges at offsets of 0 and 30 days, on 5 March of a common
    // year the current month gives 1 March, but February gives 3 March.
    consider(bases.cur);
    consider(bases.prev);
    // On 2 March of a common year, a single range on the 31st needs this third look: February's
    // begins on 3 March, so January's was the last.
    if (!found) consider(GetBaseTimesOfPlan(plan, bases.prev).prev);

    // A range that was already running when the window opened does not count.
    if (!found || (hasWindow && last.start < plan->startDate)) return NoRange;
    if (hasWindow) last.end = std::min(last.end, WindowEnd(*plan));
    return last;
}

PlanTimeRangeSchema PlanSchemaUtil::GetNextTimeRangeOfPlan(const PlanSchema* plan, int64_t serverTick) {
    if (!plan) return NoRange;
    const BaseTimes bases = GetBaseTimesOfPlan(plan, serverTick);
    PlanTimeRangeSchema next = NoRange;
    bool found = false;
    // The previous period is tried too, since a late range of it may still lie ahead. When nothing
    // repeats, all three bases are 0 and the ranges are read as ticks themselves.
    for (const int64_t base : {bases.prev, bases.cur, bases.next}) {
        const PlanTimeRangeSchema* range = FirstAfter(*plan, base, serverTick);
        if (!range || (found && base + range->start >= next.start)) continue;
        next = At(base, *range);
        found = true;
    }
    return next;
}

PlanTimeRangeSchema PlanSchemaUtil::GetContinuousTimeRange(const PlanSchema* plan, int64_t serverTick) {
    PlanTimeRangeSchema joined = GetLastTimeRangeOfPlan(plan, serverTick);
    if (!plan || serverTick < joined.start || serverTick >= joined.end || RepeatOf(*plan) == PlanRepeatType::None) return joined;

    const int64_t windowEnd = plan->startDate >= 0 ? WindowEnd(*plan) : INT64_MAX;
    // For days open from midnight to midnight, the limit is yesterday's start plus 8 days, so the
    // answer runs 7 days from today's midnight. The limit only ends the loop: the last range
    // joined may run past it and is cut by the window alone.
    const int64_t limit = std::min(windowEnd, GetCurBaseTimeOfPlan(plan, serverTick - OneDay) + 8 * OneDay);
    while (joined.end < limit) {
        // One tick is taken off because the search wants a strictly later start, and a range that
        // begins exactly at the end must be found.
        const PlanTimeRangeSchema next = GetNextTimeRangeOfPlan(plan, joined.end - 1);
        // A gap ends the chain, and so does a range that adds no time, which would otherwise keep
        // the loop going forever.
        if (next.start != joined.end || next.end <= joined.end) break;
        joined.end = std::min(next.end, windowEnd);
    }
    return joined;
}

List<Ptr<PlanTimeRangeSchema>> PlanSchemaUtil::GetDayOfWeekTimeRangesOfPlan(const PlanSchema& plan, PlanWeekDay day) {
    List<Ptr<PlanTimeRangeSchema>> found = Empty;
    // The answer shares the plan's range objects. A range from Wednesday 10:00 starts at
    // 295200000, and dividing by OneDay gives 3, which is Wed.
    for (const auto& range : plan.timeRanges)
        if (range && range->start / OneDay == int64_t(day)) found.push_back(range);
    return found;
}

List<PlanWeekDay> PlanSchemaUtil::GetAllWeekDaysInTimeRanges(const List<Ptr<PlanTimeRangeSchema>>& timeRanges) {
    List<PlanWeekDay> days = Empty;
    for (const auto& range : timeRanges) {
        if (!range) continue;
        const auto day = PlanWeekDay(range->start / OneDay);
        if (!days.Contains(day)) days.push_back(day);
    }
    return days;
}

// These windows run from 0 to the largest tick, since the default dates would leave a repeating
// plan standing still.
Ptr<PlanSchema> PlanSchemaUtil::CreateDailyPlan(const String& type) { return NewPlan(type, PlanRepeatType::Daily, 0, INT64_MAX); }
Ptr<PlanSchema> PlanSchemaUtil::CreateWeeklyPlan(const String& type) { return NewPlan(type, PlanRepeatType::Weekly, 0, INT64_MAX); }
Ptr<PlanSchema> PlanSchemaUtil::CreateMonthlyPlan(const String& type) { return NewPlan(type, PlanRepeatType::Monthly, 0, INT64_MAX); }
Ptr<PlanSchema> PlanSchemaUtil::CreateRangePlan(const String& type, int64_t startDate, int64_t endDate) {
    return NewPlan(type, PlanRepeatType::None, startDate, endDate);
}

PlanSchema& PlanSchemaUtil::AddTimeRange(PlanSchema& plan, int64_t startTime, int64_t endTime) {
    auto range = std::make_shared<PlanTimeRangeSchema>();
    range->start = startTime;
    range->end = endTime;
    // The new range goes before the first later start, so equal starts keep the order in which
    // they were added.
    const auto later =
        std::find_if(plan.timeRanges.begin(), plan.timeRanges.end(), [&](const auto& r) { return r && r->start > startTime; });
    plan.timeRanges.insert(later, std::move(range));
    return plan;
}

PlanSchema& PlanSchemaUtil::AddDailyTimeRange(PlanSchema& plan, int startHour, int endHour) {
    return AddTimeRange(plan, startHour * OneHour, endHour * OneHour);
}
PlanSchema& PlanSchemaUtil::AddWeeklyTimeRange(PlanSchema& plan, PlanWeekDay weekDay, int startHour, int endHour) {
    const int64_t day = int64_t(weekDay) * OneDay;
    return AddTimeRange(plan, day + startHour * OneHour, day + endHour * OneHour);
}
PlanSchema& PlanSchemaUtil::AddMonthlyTimeRange(PlanSchema& plan, int startDay, int endDay) {
    if (startDay < 1 || endDay < 1)
        throw std::invalid_argument("a month's days count from 1, not " + std::to_string(std::min(startDay, endDay)));
    // Days 1 and 4 become offsets of 0 and 3 days, which covers the 1st, 2nd and 3rd.
    return AddTimeRange(plan, (startDay - 1) * OneDay, (endDay - 1) * OneDay);
}

}  // namespace game
