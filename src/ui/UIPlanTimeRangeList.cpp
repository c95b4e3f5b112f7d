/*
 * Writes a time range as two clock times of the server's day, the same text on both labels, and
 * sets the toggle by whether the present moment lies within it.
 */
#include "ui/UIPlanTimeRangeList.h"

#include "core/TimeUtil.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIToggle.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIPlanTimeRangeInfo, labelTimeRangeOn, labelTimeRangeOff, toggleTimeRange)
MEMBERS(UIPlanTimeRangeListElem)
MEMBERS(UIPlanTimeRangeList)

/// Midnight is the end of a day.
static String HourOf(int64_t tick) {
    const DateTime time = TimeUtil::GetServerDateTime(tick);
    // 00:00 is written as 24:00, but 00:30 stays 00:30.
    return Format("{0:D2}:{1:D2}", time.Hour() == 0 && time.Minute() == 0 ? 24 : time.Hour(), time.Minute());
}

void UIPlanTimeRangeInfo::OnRefresh() {
    if (!Source()) return;
    const PlanTimeRangeSchema& range = *Source();
    for (const auto& label : {labelTimeRangeOn, labelTimeRangeOff})
        Write(label, Format("{0} - {1}", HourOf(range.start), HourOf(range.end)));
    const int64_t now = Now();
    // Both ends belong to the range, so the toggle is still on at the very tick of `end`.
    if (toggleTimeRange) toggleTimeRange->Set(range.start <= now && now <= range.end);
}

}  // namespace game
