/*
 * Finds events by type and hands out the daily reward. The finders scan one list for a matching
 * type field through FindRow. ProcessDailyReward changes the caller's count and time in place, so
 * the caller must keep both for the next call.
 */
#include <stdexcept>

#include "data/EventRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/Rows.h"
#include "engine/record/Type.h"

// Rewards for coming every day, for growing and for taking part.

namespace game {

const SeasonPassData* SeasonPassBalanceData::FindSeasonPassData(int32_t type) const {
    return FindRow(seasonPassDatas, &SeasonPassData::type, type);
}

Ptr<RewardGenData> DailyRewardBalanceData::FindReward(int32_t idx) const { return rewards.ValueAt(idx); }
void DailyRewardBalanceData::InvalidateDailyRewardCnt(int32_t& cnt) const {
    if (cnt >= int32_t(rewards.size())) cnt = 0;
}
// With seven rewards and a count of 7, the count wraps to 0, rewards[0] is returned and the count
// becomes 1. Missed days skip nothing: the count moves only when a reward is taken.
Ptr<RewardGenData> DailyRewardBalanceData::ProcessDailyReward(int32_t& dailyRewardCnt, int64_t& dailyRewardTime, int64_t now) const {
    const int64_t today = PlanSchemaUtil::GetLastTimeRangeOfPlan(dailyRewardPlan.get(), now).start;
    // Must come before any change, so that a second call on the same day leaves count and time
    // alone.
    if (dailyRewardTime >= today) return nullptr;
    InvalidateDailyRewardCnt(dailyRewardCnt);
    // The start of the day is stored, not now, so it equals today until the plan's next range
    // begins.
    dailyRewardTime = today;
    return FindReward(dailyRewardCnt++);
}

const SpecialDailyRewardData* SpecialDailyRewardBalanceData::FindSpecialDailyRewardData(int32_t type) const {
    return FindRow(specialDailyRewardDatas, &SpecialDailyRewardData::type, type);
}
const SpecialGrowRewardData* SpecialDailyRewardBalanceData::FindSpecialGrowRewardData(int32_t type) const {
    return FindRow(specialGrowRewardDatas, &SpecialGrowRewardData::type, type);
}

const JumpingEventData* JumpingEventBalanceData::FindJumpingEventData(int32_t type) const {
    return FindRow(jumpingEventDatas, &JumpingEventData::type, type);
}
void JumpingEventBalanceData::AddJumpingEventData(Ptr<JumpingEventData> data) {
    if (FindJumpingEventData(data->type)) {
        // A number without a name gives null, and the message then shows the number.
        const char* name = EnumNames(static_cast<const JumpingEventType*>(nullptr))->NameOf(data->type);
        throw std::runtime_error((name ? name : std::to_string(data->type)) + " 타입의 점핑 이벤트가 이미 추가됨");
    }
    jumpingEventDatas.push_back(std::move(data));
}

}  // namespace game
