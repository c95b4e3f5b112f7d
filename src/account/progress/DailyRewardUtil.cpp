/*
 * Tells whether a daily gift waits and which number it has, and books its taking. Everything rests
 * on the team's count and the time of the last taking, compared with the start of the plan's
 * current period.
 */
#include "account/progress/DailyRewardUtil.h"

#include "data/BalanceManager.h"
#include "data/EventRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"

namespace game {

bool DailyRewardUtil::CanGetTodayReward(const TeamSchema& team, int64_t now) {
    const DailyRewardBalanceData* data = BalanceManager::GetDailyRewardBalanceData();
    return data && !data->rewards.empty() && team.dailyRewardTime < PlanSchemaUtil::GetPeriodStart(data->dailyRewardPlan, now);
}

int32_t DailyRewardUtil::GetTodayIdx(const TeamSchema& team, int64_t now) {
    int32_t taken = team.dailyRewardCnt;
    if (!CanGetTodayReward(team, now)) return taken;
    // Works on a local copy, so asking for the number leaves the team's own count alone.
    DailyRewardRows().InvalidateDailyRewardCnt(taken);
    return taken + 1;
}

Deal DailyRewardUtil::ReceiveTodayReward(TeamSchema& team, int64_t now) {
    DailyRewardRows().ProcessDailyReward(team.dailyRewardCnt, team.dailyRewardTime, now);
    return {.cause = AnalyticsActionType::ReceiveDailyReward, .showsHeroes = true};
}

}  // namespace game
