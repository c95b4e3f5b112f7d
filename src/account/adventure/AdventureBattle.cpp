#include "account/adventure/AdventureBattle.h"

#include "account/adventure/AdventureCoreUtil.h"
#include "account/economy/Deal.h"
#include "account/economy/GameResourceDataUtil.h"
#include "account/inn/RozoSupportBuffUtil.h"
#include "account/progress/AchievementEvents.h"
#include "data/AdventureRecords.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"

namespace game {

const StageData* AdventureBattle::StageAt(const WorldPointData& point, int32_t stageId) {
    const bool isThere = StageBalanceData::MakeAdventureStageId(stageId, 0) == StageBalanceData::MakeAdventureStageId(point.stageId, 0);
    return isThere ? BalanceManager::GetStageBalanceData()->FindStageData(stageId) : nullptr;
}

Deal AdventureBattle::End(TeamSchema& team, const WorldPointData& point, const StageData& stage, const AdventureBattleResult& result,
                          const GameResources& rewards, bool isPerfectNow, int64_t now) {
    Deal deal{.cause = AnalyticsActionType::EndAdventureBattle, .actorIds = result.survivorIds};
    const int32_t energy = std::min(stage.energyCost, team.GetCurEnergy(now));
    if (energy > 0) deal.costs.push_back(GameResourceDataUtil::MakePointCost(GameResourceType::Energy, energy));
    if (result.rank == 0) return deal;
    deal.counts = AchievementEvents::OfAdventureWon(point, stage, result.kills, result.heroRaces, isPerfectNow);
    if (team.support) {
        const auto kind = int32_t(RozoSupportBuffUtil::GetBuffContentsTypeByWorldPoint(point));
        RozoSupportBuffUtil::CheckAndIncBuffApplyCountAndRecordHistory(*team.support, kind, now, rewards);
    }
    return deal;
}

}  // namespace game
