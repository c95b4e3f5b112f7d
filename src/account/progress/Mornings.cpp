/*
 * Counts the daily resets between a team's creation and now, by the plan that resets daily logins.
 * Teams with 60 lamps or more, or with no rules loaded, pass every comparison.
 */
#include "account/progress/Mornings.h"

#include "account/adventure/FirstSteps.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"

namespace game {

int64_t Mornings::SeenBy(const TeamSchema& team, int64_t now) {
    constexpr int64_t Many = 60;
    const TeamBalanceData* rules = BalanceManager::GetTeamBalanceData();
    if (!rules || FirstSteps::CountLamps(team) >= Many) return INT64_MAX;
    const auto morning = [&](int64_t time) { return PlanSchemaUtil::GetPeriodStart(rules->dailyLoginResetPlan, time); };
    // Both times go back to their period's start, so a team created an hour before a daily reset
    // is at 1 right after it.
    return (morning(now) - morning(team.createdTime)) / (24 * PlanSchemaUtil::OneHour);
}

}  // namespace game
