#include "screens/adventure/map/DarkLamp.h"

#include <algorithm>

#include "account/adventure/AdventureMainSystem.h"
#include "account/adventure/WorldMap.h"
#include "account/team/Session.h"
#include "account/team/SuggestedTeamBattlePowerCalculator.h"
#include "data/BalanceManager.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "screens/team/SquadUtil.h"

namespace game {

/// The story has come so far, in the main areas and beside them.
static bool IsToldNow(const WorldPointData& point) {
    const auto relations = AdventureMainSystem::Instance().RelationManager().GetWorldPointRelation(point.uid);
    return std::ranges::any_of(relations, [](const WorldPointRelation& relation) {
        const QuestStateType state = relation.quest ? relation.quest->GetState() : QuestStateType::Locked;
        return state == QuestStateType::Ready || state == QuestStateType::InProgress;
    });
}

const WorldPointData* DarkLamp::Find(int32_t except) {
    const TeamSchema& team = Session::Instance().Team();
    const AdventureSchema* road = team.adventure.get();
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!road || !road->GetWorldData() || !stages || !AdventureMainSystem::HasInstance()) return nullptr;
    const WorldPointData* best = nullptr;
    int32_t most = 0;
    for (const Ptr<WorldPointData>& point : road->GetWorldData()->points) {
        if (point->pointType != WorldPointType::Field || point->isSubPoint || point->uid == except || point->locked) continue;
        const StageData* stage = stages->FindStageData(point->stageId);
        if (!stage || WorldSchemaBaseUtil::IsWorldPointCleared(road->GetWorldPoint(point->uid).get()) || team.level < point->reqTeamLevel ||
            !IsToldNow(*point))
            continue;
        const int32_t squad = SquadUtil::GetSquadIdxByStageData(*stage);
        const int32_t asked = SuggestedTeamBattlePowerCalculator::Calc(squad, *stage);
        if (asked <= most || asked > team.CalcSquadBattlePower(squad)) continue;
        most = asked;
        best = point.get();
    }
    return best;
}

}  // namespace game
