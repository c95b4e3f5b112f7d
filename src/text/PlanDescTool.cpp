/*
 * Builds the sentence from numbered texts of the Localizer and the start times of a plan's ranges.
 * Daily plans give hours and weekly ones give days, and both are joined by Starts.
 */
#include "text/PlanDescTool.h"

#include "data/PlanRecords.h"
#include "text/Localizer.h"

namespace game {
namespace {

// Times are in milliseconds.
constexpr int64_t Hour = 3'600'000, Day = 24 * Hour;

String Own(int64_t number) { return Localizer::LT(Format("code.plandesctool.{0}", number)); }

/// " first, second", as `word` tells each start.
template <class F>
String Starts(const PlanSchema& plan, F word) {
    String text = Empty;
    for (const Ptr<PlanTimeRangeSchema>& range : plan.timeRanges) {
        if (!range) continue;
        // A null range is skipped before this, so it leaves no stray comma.
        text += text.empty() ? " " : ", ";
        text += word(range->start);
    }
    return text;
}

}  // namespace

String PlanDescTool::BuildPlanSequence(const PlanSchema& plan) {
    switch (PlanRepeatType(plan.repeatType)) {
        case PlanRepeatType::Weekly:
            return Own(3) + BuildDayOfWeek(plan);
        case PlanRepeatType::Daily:
            return Own(1) + Starts(plan, [](int64_t start) { return Format(Own(2), start / Hour); });
        default:
            return Empty;
    }
}

String PlanDescTool::BuildDayOfWeek(const PlanSchema& plan) {
    if (PlanRepeatType(plan.repeatType) != PlanRepeatType::Weekly) return Empty;
    constexpr int64_t Sunday = 4;  // the number of its words; the other days follow
    // A start two days in gives 4 + 2, text 6; after seven days the count begins again at 4. A
    // negative start could lead to a number below the day names, so it gets no word.
    return Starts(plan, [](int64_t start) { return start < 0 ? String(Empty) : Own(Sunday + start / Day % 7); }) + Own(11);
}

}  // namespace game
