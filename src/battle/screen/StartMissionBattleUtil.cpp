/*
 * Turns a mission's stage into a request to the server, and the server's answer into the battle
 * view. StartOpenMission picks a stage itself and hands it to StartMission, which only sends the
 * request; the rest happens in the callback when the answer comes. There the mission state from
 * the answer goes into the session's team first, then the battle's parameters are filled in and
 * the view is changed.
 */
#include "battle/screen/StartMissionBattleUtil.h"

#include "core/TimeUtil.h"
#include "data/BalanceManager.h"
#include "data/MissionRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "server/requests/ManorRequests.h"
#include "team/Session.h"
#include "ui/ViewLoader.h"

namespace game {
namespace {

/// Its degree; -1 when the mission has no such stage.
int DegreeOf(const MissionData& mission, int32_t stageId) {
    for (size_t i = 0; i < mission.stageIdsByDegree.size(); ++i)
        if (mission.stageIdsByDegree[i] == stageId) return int(i);
    return -1;
}

}  // namespace

void StartMissionBattleUtil::StartMission(const StageData& stageData, const Ptr<MissionSchema>& missionSchema, int32_t squadIdx,
                                          bool doContinuousBattle, const Ptr<BattleViewOutput>& battleViewOutput, bool isAdvent) {
    // Runs when the answer arrives. The other arguments are copied into it, but the stage is held
    // by address, so stageData has to outlive the request.
    const auto begin = [=, stage = &stageData](GameResponseType type, const auto& answer) {
        if (type != GameResponseType::OK) return false;
        const MissionData* mission = BalanceManager::GetStageBalanceData()->FindMissionData(MissionType(missionSchema->type));
        // The degree is an index shared by the mission's parallel lists: with stage ids {101, 102,
        // 103}, stage 102 has degree 1 and loads levelNamesByDegree[1]. A stage without a degree
        // or a level name ends here, before the team is changed.
        const int degree = mission ? DegreeOf(*mission, stage->stageId) : -1;
        if (degree < 0 || size_t(degree) >= mission->levelNamesByDegree.size()) return false;
        TeamSchema& team = Session::Instance().Team();
        if (answer->missionSet) *team.GetMissionSet(mission->setType) = *answer->missionSet;
        if (answer->mission) team.GetMission(missionSchema->type)->CopyFrom(*answer->mission);

        const auto param = std::make_shared<BattleViewParam>();
        param->contentsType = BattleContentsType::Mission;
        param->battleSeed = answer->battleSeed;
        param->levelSceneNames = {mission->levelNamesByDegree[size_t(degree)]};
        param->squadIdx = squadIdx;
        param->stageData = stage;
        // Custom layouts are optional: when the list is too short for this degree, customLayoutId
        // keeps its default.
        if (size_t(degree) < mission->customLayoutIdsByDegree.size())
            param->customLayoutId = mission->customLayoutIdsByDegree[size_t(degree)];
        param->battleViewOutput = battleViewOutput;
        param->missionType = missionSchema->type;
        param->doContinuousBattle = doContinuousBattle;

        UISoundTable::PlaySound(isAdvent ? UISoundType::AdventMissionStart : UISoundType::BattleStart);
        ViewLoader& loader = ViewLoader::Instance();
        const auto unasked = std::make_shared<ViewLoaderParam>();
        unasked->ignoreCheckCurrentViewToBackOrPush = true;
        // From the report the battle takes over the current place; from elsewhere it is pushed on
        // top of the view.
        if (loader.CurrentViewType() == ViewType::ReportView) loader.ChangeCurrent(ViewType::BattleView, param, unasked);
        else loader.Push(ViewType::BattleView, param);
        return true;
    };
    GameRequest::StartMissionBattle::Request({missionSchema->type, stageData.stageId}, begin);
}

bool StartMissionBattleUtil::StartOpenMission() {
    const StageBalanceData* data = BalanceManager::GetStageBalanceData();
    if (!data) return false;
    const int64_t now = TimeUtil::GetCurrentServerTick();
    const StageData* easiest = nullptr;
    Ptr<MissionSchema> mission;
    TeamSchema& team = Session::Instance().Team();
    for (const auto& set : data->missionSetDatas) {
        // A maxSetBattleCnt of 0 means that the set has no limit of its own; its missions are
        // still checked one by one below.
        if (set->maxSetBattleCnt > 0 && !team.GetMissionSet(int32_t(set->setType))->HasRemainedSetBattleCnt(now)) continue;
        for (const auto& one : set->missionDatas) {
            const StageData* stage = one->stageIdsByDegree.empty() ? nullptr : data->FindStageData(one->stageIdsByDegree.front());
            if (!stage || stage->stageType != StageType::Normal || !one->isLive) continue;
            // Only a strictly lower level replaces the choice: of levels 30, 12 and 12 the second
            // stage is taken. The cheap comparison comes before the mission's own limits are
            // looked at.
            if (easiest && easiest->baseEnemyLevelForSuggestedBP <= stage->baseEnemyLevelForSuggestedBP) continue;
            const Ptr<MissionSchema> schema = team.GetMission(one->missionType);
            if (!schema->HasRemainedBattleCnt(now, true) || schema->GetRemainedTime() > 0) continue;
            easiest = stage;
            mission = schema;
        }
    }
    if (!easiest) return false;
    // True means that the request was sent, not that the server has agreed to it.
    StartMission(*easiest, mission, SquadSchema::MainSquadIdx, false, std::make_shared<BattleViewOutput>(), false);
    return true;
}

}  // namespace game
