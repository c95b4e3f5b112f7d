/*
 * Looks up and changes the records of an account's manors, hired hands and tower layouts, which
 * lie in plain lists and are found by type or degree. GetManor and GetLayout add what is missing,
 * while the Find methods only search. Counts that belong to a period aren't cleared here when it
 * ends: they are read as empty when their time lies before the start of the current period, and
 * are overwritten by the next battle.
 */
#include <algorithm>

#include "data/BalanceManager.h"
#include "data/ManorRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/RecordLists.h"

namespace game {

Ptr<ManorSchema> ManorDefenseSchema::GetManor(int32_t type) {
    if (const auto known = FindRecord(manors, &ManorSchema::type, type)) return known;
    // The list and the caller share the new record, so what the caller writes into it is kept by
    // the account.
    manors.push_back(std::make_shared<ManorSchema>());
    manors.back()->type = type;
    return manors.back();
}
Ptr<MercenarySchema> ManorDefenseSchema::FindMercenary(int32_t type) const { return FindRecord(mercs, &MercenarySchema::type, type); }
int32_t ManorDefenseSchema::GetRemainedBattleCount(int64_t now) const {
    if (!BalanceManager::GetManorDefenseBalanceData()) return 0;
    const bool isCurrent = battleCntResetTime >= PlanSchemaUtil::GetPeriodStart(ManorDefenseRows().resetPlan, now);
    // An old count is taken as 0, and the result never falls below 0: with a maximum of 3, a
    // current count of 5 leaves 0 and an old count of 5 leaves 3.
    return std::max(0, ManorDefenseRows().maxBattleCnt - (isCurrent ? battleCnt : 0));
}

const ManorData* ManorSchema::CachedData() const { return ManorDefenseRows().FindManor(type); }
List<String> ManorSchema::GetUsedActorIds(int64_t now) const {
    // The list comes back as a copy, and it is empty for an unknown manor or when the last reset
    // lies before this period.
    return CachedData() && resetTime >= PlanSchemaUtil::GetPeriodStart(ManorDefenseRows().resetPlan, now) ? usedActorIds
                                                                                                          : List<String>(Empty);
}
// With slots {7, 0, 5}, type 5 is in slot 2 and type 9 gives -1. Type 0 would find the first empty
// slot, here 1.
int32_t ManorSchema::GetAssignedMercenarySlot(int32_t mercType) const {
    const auto at = std::find(mercSlots.begin(), mercSlots.end(), mercType);
    return at == mercSlots.end() ? -1 : int32_t(at - mercSlots.begin());
}
int32_t ManorSchema::GetAssignableMercenarySlotCount() const {
    int32_t free = 0;
    // Counts empty slots, locked ones among them; whether a slot is unlocked is asked in
    // ManorDeals::CanPost.
    for (int32_t i = 0; i < ManorDefenseRows().mercenarySlotCount; ++i) free += mercSlots.ValueAt(i) == 0;
    return free;
}
Ptr<ManorLayoutSchema> ManorSchema::GetLayout(int32_t d) {
    if (const auto known = FindRecord(layouts, &ManorLayoutSchema::degree, d)) return known;
    layouts.push_back(std::make_shared<ManorLayoutSchema>());
    layouts.back()->degree = d;
    return layouts.back();
}

int32_t ManorLayoutSchema::GetCurrentCost() const {
    int32_t sum = 0;
    // Empty entries and unknown types add nothing to the sum, so it says nothing about whether a
    // layout is valid.
    for (const auto& tower : towers)
        if (const TowerData* data = tower ? ManorDefenseRows().FindTower(tower->type) : nullptr) sum += data->cost;
    return sum;
}
Ptr<TowerLayoutSchema> ManorLayoutSchema::AddTower(const Ptr<TowerLayoutSchema>& tower) {
    // The tower of the same type goes first, which keeps one of each type, as FindFault demands.
    // The new one is added at the end and is shared with the caller, not copied.
    DeleteTower(tower->type);
    towers.push_back(tower);
    return tower;
}
bool ManorLayoutSchema::DeleteTower(int32_t towerType) { return RemoveRecord(towers, &TowerLayoutSchema::type, towerType); }
Ptr<TowerLayoutSchema> ManorLayoutSchema::FindTower(int32_t type) const { return FindRecord(towers, &TowerLayoutSchema::type, type); }

const MercenaryData* MercenarySchema::CachedData() const { return ManorDefenseRows().FindMercenary(type); }

}  // namespace game
