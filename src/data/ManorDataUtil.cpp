/*
 * Answers questions about one manor, tower or mercenary from its rows and keeps nothing between
 * calls. The degree getters fetch a row through ManorData::GetDegreeData and turn a null row into
 * a plain default, so callers never see the null. Opening times come from the manor's plan, and
 * what grows with upgrades is read from lists by upgrade count. GetWaveClearRewards is the one
 * that isn't repeatable, as it shuffles with the shared random generator.
 */
#include "data/ManorDataUtil.h"

#include <algorithm>

#include "core/MersenneTwister.h"
#include "data/PlanSchemaUtil.h"
#include "data/Rows.h"

namespace game {

int32_t ManorDataUtil::GetStageId(const ManorData& manor, int32_t degree) {
    const ManorDegreeData* row = manor.GetDegreeData(degree);
    return row ? row->stageId : -1;
}
int32_t ManorDataUtil::GetLayoutId(const ManorData& manor, int32_t degree) {
    const ManorDegreeData* row = manor.GetDegreeData(degree);
    return row ? row->layoutId : -1;
}
int32_t ManorDataUtil::GetMaxCost(const ManorData& manor, int32_t degree) {
    const ManorDegreeData* row = manor.GetDegreeData(degree);
    return row ? row->maxCost : 0;
}
int32_t ManorDataUtil::GetTowerUpgradeCount(const ManorData& manor, int32_t degree, int32_t towerType) {
    const ManorDegreeData* row = manor.GetDegreeData(degree);
    return row ? PairValue(row->towers, towerType) : 0;
}
int32_t ManorDataUtil::GetDegreeByStageId(const ManorData& manor, int32_t stageId) {
    const ManorDegreeData* row = FindRow(manor.degrees, &ManorDegreeData::stageId, stageId);
    return row ? row->degree : -1;
}

List<Ptr<WaveClearRewardData>> ManorDataUtil::GetWaveClearRewards(const ManorData& manor, int32_t wave) {
    List<Ptr<WaveClearRewardData>> rewards = Empty;
    for (const auto& reward : manor.waveClearRewards)
        if (reward && reward->wave == wave) rewards.push_back(reward);
    // Must precede the pick below: chance then decides both which kinds get in and which row
    // stands for its kind. Only the local list of pointers is reordered.
    Shuffle(MersenneTwister::Instance(), rewards);
    // A negative count cast to size_t would be huge and lift the limit, hence the clamp at 0.
    const auto most = size_t(std::max(0, manor.rewardCandiateCount));
    List<Ptr<WaveClearRewardData>> kinds = Empty;  // two of one kind would be no choice
    for (const auto& reward : rewards) {
        const auto isAlike = [&reward](const auto& other) { return other->type == reward->type && other->buffType == reward->buffType; };
        if (kinds.size() < most && std::ranges::none_of(kinds, isAlike)) kinds.push_back(reward);
    }
    return kinds;
}

bool ManorDataUtil::IsAlwaysOpen(const ManorData& manor) { return !manor.openPlan || manor.openPlan->timeRanges.empty(); }
bool ManorDataUtil::IsOpen(const ManorData& manor, int64_t serverTick) {
    // Has to come first, as it also deals with a null plan and one without ranges.
    if (IsAlwaysOpen(manor)) return true;
    const PlanTimeRangeSchema range = PlanSchemaUtil::GetLastTimeRangeOfPlan(manor.openPlan.get(), serverTick);
    // The start belongs to the range and the end doesn't: with 100 to 200, tick 100 is open and
    // 200 is closed.
    return range.start <= serverTick && serverTick < range.end;
}

int32_t ManorDataUtil::GetLevel(const TowerData& tower, int32_t upgradeCnt) { return ValueNear(tower.levels, upgradeCnt, 1); }
int32_t ManorDataUtil::GetBpBoostAmount(const TowerData& tower, int32_t upgradeCnt) {
    return ValueNear(tower.bpBoostAmontPerUpgrades, upgradeCnt);
}
int32_t ManorDataUtil::GetLevel(const MercenaryData& hand, int32_t upgradeCnt) { return ValueNear(hand.levels, upgradeCnt, 1); }
const List<Ptr<GameResourceData>>* ManorDataUtil::GetUpgradeCost(const MercenaryData& hand, int32_t upgradeCnt) {
    // Indexed by the upgrades already made: with 5 entries, counts 0 to 4 have a next cost and 5
    // has none.
    return hand.upgradeCosts.At(upgradeCnt);
}

}  // namespace game
