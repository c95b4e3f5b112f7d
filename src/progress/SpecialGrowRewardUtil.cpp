/*
 * Decides which units of a grow reward a team may take. The saved schema leads by its type to the
 * balance data, each unit there carries one condition, and growRewarded holds the indexes already
 * taken. Nothing here writes to the team or the schema.
 */
#include "progress/SpecialGrowRewardUtil.h"

#include "adventure/WorldMap.h"
#include "data/BalanceManager.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

namespace game {

using Util = SpecialGrowRewardUtil;

namespace {

enum class Cond { TeamLevel = 1, WorldPointClear };

const SpecialGrowRewardData* Find(const SpecialGrowRewardSchema& schema) {
    const SpecialDailyRewardBalanceData* events = BalanceManager::GetSpecialDailyRewardBalanceData();
    return events ? events->FindSpecialGrowRewardData(schema.type) : nullptr;
}

// The first Field point with this area and order settles the answer. Without an adventure, a world
// or such a point it counts as not cleared.
bool IsPointCleared(const TeamSchema& team, int32_t areaId, int32_t openOrder) {
    const WorldData* world = team.adventure ? team.adventure->GetWorldData() : nullptr;
    if (world)
        for (const Ptr<WorldPointData>& point : world->points)
            if (point && point->pointType == WorldPointType::Field && point->areaId == areaId && point->openOrder == openOrder)
                return WorldSchemaBaseUtil::IsWorldPointCleared(team.adventure->GetWorldPoint(point->uid).get());
    return false;
}

}  // namespace

const SpecialGrowRewardUnitData* SpecialGrowRewardData::FindRewardUnit(int32_t idx) const {
    return FindRow(growRewardUnits, &SpecialGrowRewardUnitData::idx, idx);
}

// Tests the condition alone, not whether the unit was taken. var1 is a level or an area id, var2
// the open order: condType 1 with var1 = 10 is met from level 10 on. Other condition types are
// refused.
bool Util::CheckIfCanGetGrowReward(const TeamSchema& team, const SpecialGrowRewardUnitData& unit) {
    if (!unit.condData) return false;
    switch (Cond(unit.condData->condType)) {
        case Cond::TeamLevel:
            return team.level >= unit.condData->var1;
        case Cond::WorldPointClear:
            return IsPointCleared(team, unit.condData->var1, unit.condData->var2);
    }
    return false;
}

bool Util::CanReceiveReward(const TeamSchema& team, const SpecialGrowRewardSchema& schema, int32_t idx) {
    const SpecialGrowRewardData* data = Find(schema);
    const SpecialGrowRewardUnitData* unit = data ? data->FindRewardUnit(idx) : nullptr;
    return unit && !schema.growRewarded.Contains(idx) && CheckIfCanGetGrowReward(team, *unit);
}
bool Util::HasRewardsToReceive(const TeamSchema& team, const SpecialGrowRewardSchema& schema) {
    if (const SpecialGrowRewardData* data = Find(schema))
        for (const Ptr<SpecialGrowRewardUnitData>& unit : data->growRewardUnits)
            if (unit && CanReceiveReward(team, schema, unit->idx)) return true;
    return false;
}
// Compares counts, not indexes: three units need three entries in growRewarded. Missing balance
// data means not complete.
bool Util::IsCompleteAllUnit(const SpecialGrowRewardSchema& schema) {
    const SpecialGrowRewardData* data = Find(schema);
    return data && schema.growRewarded.size() >= data->growRewardUnits.size();
}

}  // namespace game
