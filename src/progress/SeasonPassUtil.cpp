/*
 * Finds the season pass that is running at a given server time: the first in data order whose
 * plan's last time range holds that time. The end is exclusive, so at exactly last.end a pass is
 * over.
 */
#include "progress/SeasonPassUtil.h"

#include "core/PlanSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/EventRecords.h"

namespace game {

const SeasonPassData* SeasonPassUtil::FindOpenedSeasonPassData(int64_t curServerTick) {
    const SeasonPassBalanceData* passes = BalanceManager::GetSeasonPassBalanceData();
    if (!passes) return nullptr;
    for (const auto& pass : passes->seasonPassDatas) {
        const PlanTimeRangeSchema last = PlanSchemaUtil::GetLastTimeRangeOfPlan(pass ? pass->plan.get() : nullptr, curServerTick);
        if (last.start <= curServerTick && curServerTick < last.end) return pass.get();
    }
    return nullptr;
}

}  // namespace game
