#include "battle/rules/stage/BattleViewParam.h"

#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"

namespace game {

Ptr<const StageData> BattleViewParam::StageOf(int32_t stageId) {
    const StageBalanceData* stages = BalanceManager::GetStageBalanceData();
    const StageData* found = RowOf::Stage(stageId);
    if (!found) return nullptr;
    const Ptr<StageData>* row = stages->stageDataMap.Find(stageId);
    // A repeated stage is worked out anew for each battle, and its row is the next one's by then.
    return row && row->get() == found ? Ptr<const StageData>(*row) : std::make_shared<const StageData>(*found);
}

}  // namespace game
