#include "account/progress/AchievementEvents.h"
#include "account/progress/SeasonPassUtil.h"
#include "account/team/Session.h"
#include "battle/show/report/BattleEnd.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/MessageRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "platform/FirebaseHelper.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "server/GameClient.h"
#include "server/requests/ManorRequests.h"

// What a mission's battle leads to.

namespace game {
namespace {

const MissionData* MissionOf(const BattleViewParam& battle) {
    return BalanceManager::GetStageBalanceData()->FindMissionData(MissionType(battle.missionType));
}

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    const BattleViewParam& battle = *outcome.battle;
    GameRequest::EndMissionBattle::RequestData data;
    data.squadIdx = battle.squadIdx;
    data.battleSeed = battle.battleSeed;
    data.stageRank = outcome.rank;
    data.enemyKillDescs = outcome.kills;
    data.actorIds = outcome.survivors;
    data.deadActorIds = outcome.fallen;
    data.actorRaces = outcome.races;
    data.logData = std::make_shared<GameRequest::EndMissionBattle::LogData>();
    data.logData->actorTypes = outcome.races;
    data.logData->teamPower = Session::Instance().Team().CalcSquadBattlePower(battle.squadIdx);
    data.logData->battleStats = outcome.statistics;

    const MissionData* mission = MissionOf(battle);
    const int32_t degree = mission ? mission->GetDegreeByStageId(battle.stageData->stageId) : 0;
    List<AchievementUpdater> counted = Empty;
    if (outcome.IsWon() && mission) counted = AchievementEvents::OfMissionWon(*mission, degree, outcome.kills, outcome.races);
    BattleEnd::Send<GameRequest::EndMissionBattle>(
        report, std::move(data), [counted, survivors = outcome.survivors, degree](const auto& answer, ReportViewParam& report) {
            TeamSchema& team = Session::Instance().Team();
            const int64_t now = GameClient::Instance().LastTimestamp();
            if (answer->mission) team.GetMission(answer->mission->type)->CopyFrom(*answer->mission);
            if (answer->missionSet) *team.GetMissionSet(answer->missionSet->setType) = *answer->missionSet;
            report.rewards = answer->rewards;
            report.applied =
                GameRequest::GameRequestUtil::ApplyGameResources(AnalyticsActionType::EndMissionBattle, answer->rewards, team, now,
                                                                 survivors, {}, answer->applyParam.get());  // only they learn
            AchievementProgressUpdater::UpdateCmds(team, counted, AchievementProgressUpdaterParamMaker::MakeDefaultParam(now));
            const MissionData* mission = MissionOf(*report.battle);
            if (report.isWin && mission) SeasonPassUtil::OnMissionWon(team.seasonPasses, *mission, now);
            FirebaseHelper::UpdateMissionClearDegree(team);
            FirebaseHelper::PlayMission(report.battle->missionType, degree);
        });
}

void Repeat(const ReportViewParam& report) {
    const BattleViewParam& battle = *report.battle;
    const MissionData* mission = MissionOf(battle);
    const bool isAdvent = mission && MissionSetType(mission->setType) == MissionSetType::Advent;
    StartMissionBattleUtil::StartMission(*battle.stageData, Session::Instance().Team().GetMission(battle.missionType), battle.squadIdx,
                                         battle.doContinuousBattle, battle.battleViewOutput, isAdvent);
}

const BattleEnd mission(BattleContentsType::Mission, Tell, {.again = Repeat});

}  // namespace
}  // namespace game
