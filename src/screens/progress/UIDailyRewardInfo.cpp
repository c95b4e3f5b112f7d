/*
 * Shows the gift of one day and answers its layout from the day's param: whether it is today,
 * whether it was taken, and which day of its week it is. Without a source or a param only the
 * reward panel is set.
 */
#include "screens/progress/UIDailyRewardInfo.h"

#include "account/progress/DailyRewardUtil.h"
#include "engine/object/MayLack.h"
#include "showcase/UIEffectTexture.h"

namespace game {

MEMBERS(UIDailyRewardInfo, rewardInfo, glowEffect, labelFormatters, switchers)
MAY_LACK(UIDailyRewardInfo, glowEffect)
MEMBERS(UIDailyRewardListElem)
MEMBERS(UIDailyRewardList)

void UIDailyRewardInfo::OnRefresh() {
    rewardInfo->SetSource(Source());
    const auto* day = GetParamAs<UIDailyRewardParam>();
    if (!Source() || !day) return;

    // Days count from 1, so the remainder is taken from idx - 1: in a week of seven, day 7 stays 7
    // and day 8 becomes 1.
    const int32_t dayOfWeek = (day->idx - 1) % DailyRewardUtil::DaysOfWeek + 1;
    const bool isToday = day->idx == day->todayIdx, isTaken = day->idx <= day->comparisonIdx;
    if (glowEffect) {
        // Only a gift that can be taken now glows; Hide clears a glow left from an earlier
        // refresh.
        if (isToday && !isTaken) glowEffect->Spawn(dayOfWeek == DailyRewardUtil::DaysOfWeek ? "special" : "normal");
        else glowEffect->Hide();
    }
    const auto holds = [isToday, isTaken](LabelFormatterConditionType condition) {
        switch (condition) {
            case LabelFormatterConditionType::Always:
                return true;
            case LabelFormatterConditionType::HasGotReward:
                return isTaken;
            case LabelFormatterConditionType::IfIsToday:
                return isToday;
        }
        return false;
    };
    // The return type is spelled out because the branches return numbers and a String.
    const auto valueOf = [day, dayOfWeek](LabelFormatterValueType value) -> FormatValue {
        switch (value) {
            case LabelFormatterValueType::None:
                break;
            case LabelFormatterValueType::Date:
                return day->idx;
            case LabelFormatterValueType::DayIdxOfWeek:
                return dayOfWeek;
        }
        return String();
    };
    AnswerLayout(valueOf, holds);
}

}  // namespace game
