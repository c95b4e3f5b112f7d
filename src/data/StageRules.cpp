/*
 * Answers lookups on stages, missions and adventure areas, and decides when the count of battle
 * charges starts again. Mission searches go through the sets in order and let each set search its
 * own missions, so the first match wins. Pointers handed out belong to the balance data: callers
 * neither free them nor keep them longer than it. Searches written out here return nullptr when
 * nothing fits.
 */
#include "data/MissionRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/Rows.h"
#include "data/StageRecords.h"

// Stages, missions and the adventure field. The leagues have a file of their own.

namespace game {

const StageData* StageBalanceData::FindStageData(int32_t stageId) const {
    // The repeat stage is kept outside stageDataMap. If it is absent or has another id, the search
    // goes on in the map.
    if (IsRepeatStage(stageId) && repeatStage && repeatStage->stageId == stageId) return repeatStage.get();
    return FindRow(stageDataMap, stageId);
}
// First means first in the order of stageDataMap; null entries are passed over.
const StageData* StageBalanceData::FindFirstStageDataByStageType(StageType stageType) const {
    for (const auto& [id, stage] : stageDataMap)
        if (stage && stage->stageType == stageType) return stage.get();
    return nullptr;
}

const MissionData* MissionSetData::FindMissionData(int32_t missionType) const {
    return FindRow(missionDatas, &MissionData::missionType, missionType);
}
const MissionData* MissionSetData::FindMissionDataByStageId(int32_t stageId) const {
    for (const Ptr<MissionData>& mission : missionDatas)
        if (mission->stageIdsByDegree.Contains(stageId)) return mission.get();
    return nullptr;
}

const MissionSetData* StageBalanceData::FindMissionSetData(MissionSetType setType) const {
    return FindRow(missionSetDatas, &MissionSetData::setType, setType);
}
const MissionData* StageBalanceData::FindMissionData(MissionType missionType) const {
    for (const Ptr<MissionSetData>& set : missionSetDatas)
        if (const MissionData* mission = set->FindMissionData(int32_t(missionType))) return mission;
    return nullptr;
}
const MissionData* StageBalanceData::FindMissionDataByStageId(int32_t stageId) const {
    for (const Ptr<MissionSetData>& set : missionSetDatas)
        if (const MissionData* mission = set->FindMissionDataByStageId(stageId)) return mission;
    return nullptr;
}
List<const MissionData*> StageBalanceData::GetAllMissionDatas() const {
    List<const MissionData*> missions = Empty;
    for (const Ptr<MissionSetData>& set : missionSetDatas)
        for (const Ptr<MissionData>& mission : set->missionDatas) missions.push_back(mission.get());
    return missions;
}
// Entry i belongs to mission i of GetAllMissionDatas, so a mission without a plan leaves a null in
// the list instead of being dropped.
List<const PlanSchema*> StageBalanceData::GetAllMissionPlans() const {
    List<const PlanSchema*> plans = Empty;
    for (const MissionData* mission : GetAllMissionDatas()) plans.push_back(mission->plan.get());
    return plans;
}

// Compares the starts of the plan's time ranges, not the time passed. If the last charge fell in a
// range starting at 1000 and now lies in one starting at 2000, the result is 0; if both give 2000,
// chargeCnt stays.
int32_t StageBalanceData::CalcMissionBattleChargeCnt(int32_t chargeCnt, int64_t lastChargeTime, int64_t curServerTick) const {
    const PlanSchema* plan = missionBattleCntChargeCntResetPlan.get();
    const int64_t then = PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, lastChargeTime).start;
    return then < PlanSchemaUtil::GetLastTimeRangeOfPlan(plan, curServerTick).start ? 0 : chargeCnt;
}

const AdventureAreaData* StageBalanceData::FindAdventureAreaData(int32_t areaId) const {
    return adventureData ? FindRow(adventureData->adventureAreaDatas, &AdventureAreaData::areaId, areaId) : nullptr;
}
const AdventureAreaData* StageBalanceData::FindAdventureAreaDataBySceneName(const String& sceneName) const {
    // The IsNull test keeps a null name and an empty one apart: null finds only an area whose name
    // is null too.
    if (adventureData)
        for (const Ptr<AdventureAreaData>& area : adventureData->adventureAreaDatas)
            if (area && area->sceneName == sceneName && area->sceneName.IsNull() == sceneName.IsNull()) return area.get();
    return nullptr;
}
bool StageBalanceData::IsAdventureDefaultActor(int32_t race) const {
    return adventureData && adventureData->defaultActorRaceList.Contains(race);
}

const ExpeditionTimeData* ExpeditionData::FindExpeditionData(int32_t type) const {
    return FindRow(expeditions, &ExpeditionTimeData::type, type);
}

}  // namespace game
