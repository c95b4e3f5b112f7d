/*
 * Changes the team record at once and reports the outcome; the price of a new name is only written
 * into the Deal, not checked or taken here.
 */
#include "account/team/TeamDeals.h"

#include "account/economy/GameResourceDataUtil.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"

namespace game {

Deal TeamDeals::ChangeName(TeamSchema& team, const String& name, const String& nameNo) {
    Deal deal{AnalyticsActionType::ChangeTeamName};
    // The count is read before it is raised, so the price first appears with the second change.
    if (team.nameChangeCnt > 0)
        deal.costs = {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, TeamRows().teamNameChangeCrystalCost)};
    ++team.nameChangeCnt;
    team.name = name;
    team.nameNo = nameNo;
    return deal;
}

bool TeamDeals::BeginDay(TeamSchema& team, int64_t now) {
    const PlanSchema* plan = TeamRows().dailyLoginResetPlan.get();
    const int64_t start = plan ? PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, now).start : 0;
    // The start of the period is stored, not the moment of login, so a later login in the same
    // period compares as equal and gives false.
    if (team.dailyLoginTime >= start) return false;
    team.dailyLoginTime = start;
    return true;
}

}  // namespace game
