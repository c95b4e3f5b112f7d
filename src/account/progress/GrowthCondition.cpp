/*
 * Checks a growth condition against the team: its level, or a cleared field point in the world of
 * its adventure, found by area and open order.
 */
#include "account/progress/GrowthCondition.h"

#include "account/adventure/WorldMap.h"
#include "data/TeamRecords.h"

namespace game {

static bool IsPointCleared(const TeamSchema& team, int32_t areaId, int32_t openOrder) {
    const WorldData* world = team.adventure ? team.adventure->GetWorldData() : nullptr;
    if (world)
        for (const Ptr<WorldPointData>& point : world->points)
            if (point && point->pointType == WorldPointType::Field && point->areaId == areaId && point->openOrder == openOrder)
                return WorldSchemaBaseUtil::IsWorldPointCleared(team.adventure->GetWorldPoint(point->uid).get());
    // No adventure, no world data or no matching point all count as not cleared.
    return false;
}

bool HasGrownTo(const TeamSchema& team, int32_t condType, int32_t var1, int32_t var2) {
    // The values are the numbers that rows carry in condType, so their order matters.
    enum Cond { TeamLevel = 1, WorldPointClear };
    return condType == TeamLevel ? team.level >= var1 : condType == WorldPointClear && IsPointCleared(team, var1, var2);
}

}  // namespace game
