/*
 * Decides which steps of a growth event a team can collect, and notes those it has taken. The
 * steps and their conditions come from the event's data, and the schema holds only the indexes of
 * steps already rewarded. TakeReward checks nothing, so CanReceiveReward belongs before it.
 */
#include "account/progress/SpecialGrowRewardUtil.h"

#include "account/progress/GrowthCondition.h"
#include "data/BalanceManager.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

namespace game {

using Util = SpecialGrowRewardUtil;

namespace {

const SpecialGrowRewardData* Find(const SpecialGrowRewardSchema& schema) {
    const SpecialDailyRewardBalanceData* events = BalanceManager::GetSpecialDailyRewardBalanceData();
    return events ? events->FindSpecialGrowRewardData(schema.type) : nullptr;
}

}  // namespace

const SpecialGrowRewardUnitData* SpecialGrowRewardData::FindRewardUnit(int32_t idx) const {
    // Looks for the step's own `idx` field, which need not be its place in the list.
    return FindRow(growRewardUnits, &SpecialGrowRewardUnitData::idx, idx);
}

bool Util::CheckIfCanGetGrowReward(const TeamSchema& team, const SpecialGrowRewardUnitData& unit) {
    // A step without a condition can't be reached, rather than being free.
    return unit.condData && HasGrownTo(team, unit.condData->condType, unit.condData->var1, unit.condData->var2);
}

bool Util::CanReceiveReward(const TeamSchema& team, const SpecialGrowRewardSchema& schema, int32_t idx) {
    const SpecialGrowRewardData* data = Find(schema);
    const SpecialGrowRewardUnitData* unit = data ? data->FindRewardUnit(idx) : nullptr;
    return unit && !schema.growRewarded.Contains(idx) && CheckIfCanGetGrowReward(team, *unit);
}
Deal Util::TakeReward(SpecialGrowRewardSchema& schema, int32_t idx) {
    schema.growRewarded.push_back(idx);
    return {AnalyticsActionType::ReceiveSpecialGrowReward};
}
bool Util::HasRewardsToReceive(const TeamSchema& team, const SpecialGrowRewardSchema& schema) {
    if (const SpecialGrowRewardData* data = Find(schema))
        for (const Ptr<SpecialGrowRewardUnitData>& unit : data->growRewardUnits)
            if (CanReceiveReward(team, schema, unit->idx)) return true;
    return false;
}
bool Util::IsCompleteAllUnit(const SpecialGrowRewardSchema& schema) {
    const SpecialGrowRewardData* data = Find(schema);
    // Compares numbers only, so it depends on each step being noted once. An event without steps
    // counts as complete.
    return data && schema.growRewarded.size() >= data->growRewardUnits.size();
}

}  // namespace game
