/*
 * Starts a stall's count of tries and its daily gift anew when a period of its plan begins, and
 * tells whether the gift can be taken.
 */
#include "data/BalanceManager.h"
#include "data/MinigameRecords.h"
#include "data/PlanSchemaUtil.h"

namespace game {

static const MiniGameData* Rules(int32_t type) {
    const MiniGameBalanceData* games = BalanceManager::GetMiniGameBalanceData();
    return games ? games->GetMiniGameData(MiniGameType(type)) : nullptr;
}

void MiniGameSchema::ResetByTime(int64_t now) {
    const MiniGameData* game = Rules(type);
    if (!game) return;
    const int64_t period = PlanSchemaUtil::GetPeriodStart(game->miniGamePlan, now);
    // Two times in the same period have the same start, so repeated calls change nothing until the
    // next period begins.
    if (PlanSchemaUtil::GetPeriodStart(game->miniGamePlan, challengeCntResetTime) == period) return;
    challengeCnt = 0;
    isJoinRewardGained = false;
    challengeCntResetTime = period;
}
MiniGameSchema::CanGetDailyJoinRewardResultType MiniGameSchema::CanGetDailyJoinRewards() const {
    using enum CanGetDailyJoinRewardResultType;
    // The first reason that applies wins. Nothing is reset here, so ResetByTime has to come
    // before.
    return !Rules(type) ? NoData : challengeCnt < 1 ? NotChallenged : isJoinRewardGained ? AlreadyGained : Ok;
}

}  // namespace game
