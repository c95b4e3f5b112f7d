#pragma once

#include "data/AchievementRecords.h"

namespace game {

/// What happened in one battle, for the conditions of the notebook's pages.
struct HuntersNotebookCheckParam {
    int32_t gameType = 0;
    int32_t warriorCount = 0, supporterCount = 0, specialistCount = 0, assassinCount = 0;
    int32_t maleCount = 0, femaleCount = 0, mercenaryCount = 0;
    int32_t clearCount = 0, helpCount = 0, bonusScore = 0, clearTime = 0;
    int32_t totalHealedCount = 0, totalEvadeCount = 0, totalCriticalCount = 0, totalConditionCount = 0;
    int32_t totalShoveCount = 0, totalDownCount = 0;
    int32_t totalDamageDealt = 0, totalDamageTaken = 0, totalHeal = 0, totalHitCount = 0, totalAttackedCount = 0;
    int32_t killCount = 0, maxDamageDealt = 0;
    Dict<int32_t, int32_t> conditionCounts = Empty, killCounts = Empty, attackedCounts = Empty;

    /// -1 for what is not counted. `condition` is the key of counts that have one.
    int32_t GetValue(HuntersNotebookConditionType type, int32_t condition) const;
};

}  // namespace game
