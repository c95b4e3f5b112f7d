/*
 * Looks up balance rows by their key fields and applies the two rules that rest on them: whether a
 * mercenary slot is unlocked, and what a cleared degree scores. The lookups return null for an
 * unknown key, and both rules settle that case before they read a row. CalcScore also asks the
 * stage balance data from BalanceManager, so a degree whose stage isn't there scores nothing.
 */
#include <algorithm>

#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ManorRecords.h"
#include "data/MissionRecords.h"
#include "data/Rows.h"

namespace game {

const ManorData* ManorDefenseBalanceData::FindManor(int32_t type) const { return FindRow(manors, &ManorData::type, type); }
const TowerData* ManorDefenseBalanceData::FindTower(int32_t type) const { return FindRow(towers, &TowerData::type, type); }
const MercenaryData* ManorDefenseBalanceData::FindMercenary(int32_t type) const { return FindRow(mercenaries, &MercenaryData::type, type); }
const MercenarySlotUnlockConditionData* ManorDefenseBalanceData::FindMercenaryUnlockCondition(int32_t idx) const {
    return FindRow(slotUnlockConditions, &MercenarySlotUnlockConditionData::idx, idx);
}
const ManorDegreeData* ManorData::GetDegreeData(int32_t degree) const { return FindRow(degrees, &ManorDegreeData::degree, degree); }

bool ManorDefenseBalanceData::IsUnlockedMercenarySlot(int32_t idx, int32_t teamLevel, const List<Ptr<MercenarySchema>>& owned) const {
    const MercenarySlotUnlockConditionData* condition = FindMercenaryUnlockCondition(idx);
    if (!condition) return true;
    switch (MercenarySlotUnlockConditionType(condition->type)) {
        case MercenarySlotUnlockConditionType::TeamLevel:
            return teamLevel >= condition->value;
        case MercenarySlotUnlockConditionType::MercenaryUpgradeCount:
            // One mercenary must reach the value alone; counts aren't added up. With none owned
            // the answer is false, even for a value of 0.
            return std::any_of(owned.begin(), owned.end(), [&](const auto& m) { return m && m->upgradeCnt >= condition->value; });
        default:
            return true;
    }
}

// For example, 20 seconds under the standard time at factor 10 give 200, 15 of 20 lives at factor
// 1000 give 750, 3 survivors at 50 give 150 and 400 bp at 0.25 give 100. With degree 2 and a
// clearScore of 500, these 1200 points make 3001700, which ExtractScore splits into degree 2 and
// 1700. The unnamed parameter has no influence.
int32_t ManorDefenseBalanceData::CalcScore(int32_t type, int32_t degree, float clearTime, int32_t remainLife, int32_t, int32_t surviveNo,
                                           int32_t bp) const {
    const ManorData* manor = FindManor(type);
    const ManorDegreeData* row = manor ? manor->GetDegreeData(degree) : nullptr;
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    if (!row || !stages || !stages->FindStageData(row->stageId)) return 0;
    // Being slower than the standard time earns no bonus but costs nothing either.
    const float time = std::max(0.0f, (row->standardClearTime - clearTime) * row->timeBonusFactor);
    const float life = row->life > 0 ? row->lifeBonusFactor * (float(remainLife) / float(row->life)) : 0;
    const float survivors = float(surviveNo) * row->surviveHeroBonusFactor;
    // Keep the brackets: float sums depend on their order, and regrouping could change the
    // resulting points.
    const int32_t points = exact::ToInt(((time + life) + survivors) + float(bp) * row->bpBonusFactor);
    // Added up in 64 bits, as a large degree times the weight would overflow int32_t. The extra
    // DegreeWeight keeps degree 0 apart from the 0 of an unknown one.
    return Saturated(int64_t(points) + int64_t(degree) * DegreeWeight + row->clearScore + DegreeWeight);
}

}  // namespace game
