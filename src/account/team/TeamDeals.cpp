#include "account/team/TeamDeals.h"

#include "account/economy/GameResourceDataUtil.h"
#include "data/BalanceManager.h"
#include "data/TeamRecords.h"

namespace game {

Deal TeamDeals::ChangeName(TeamSchema& team, const String& name, const String& nameNo) {
    Deal deal{AnalyticsActionType::ChangeTeamName};
    if (team.nameChangeCnt > 0)
        deal.costs = {GameResourceDataUtil::MakePointCost(GameResourceType::Crystal,
                                                          BalanceManager::GetTeamBalanceData()->teamNameChangeCrystalCost)};
    ++team.nameChangeCnt;
    team.name = name;
    team.nameNo = nameNo;
    return deal;
}

}  // namespace game
