#pragma once

#include "data/ManorRecords.h"

namespace game {

/// What follows from the rows of manors alone. Of a degree that a manor doesn't have: -1 for ids, and 0 for numbers.
struct ManorDataUtil {
    static bool IsUnlockAllDegree(const ManorData& manor) { return (manor.tag & int32_t(ManorTagType::UnlockAllDegree)) != 0; }
    static int32_t GetStageId(const ManorData& manor, int32_t degree);
    static int32_t GetLayoutId(const ManorData& manor, int32_t degree);
    static int32_t GetMaxCost(const ManorData& manor, int32_t degree);
    static int32_t GetTowerUpgradeCount(const ManorData& manor, int32_t degree, int32_t towerType);
    static int32_t GetDegreeByStageId(const ManorData& manor, int32_t stageId);
    /// What one may choose from after that wave: drawn anew each time.
    static List<Ptr<WaveClearRewardData>> GetWaveClearRewards(const ManorData& manor, int32_t wave);
    static bool IsAlwaysOpen(const ManorData& manor);
    static bool IsOpen(const ManorData& manor, int64_t serverTick);

    static int32_t GetLevel(const TowerData& tower, int32_t upgradeCnt);
    static int32_t GetBpBoostAmount(const TowerData& tower, int32_t upgradeCnt);  // 0: it earns nothing

    static int32_t GetLevel(const MercenaryData& hand, int32_t upgradeCnt);
    static int32_t GetMaxUpgrade(const MercenaryData& hand) { return int32_t(hand.upgradeCosts.size()); }
    /// Null: there is nothing more to learn.
    static const List<Ptr<GameResourceData>>* GetUpgradeCost(const MercenaryData& hand, int32_t upgradeCnt);
};

}  // namespace game
