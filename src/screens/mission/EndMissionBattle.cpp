/*
 * Reports a finished mission battle to the server and, once the answer is there, carries the
 * result into the team, the report screen and the shops. The mark of a mission going on in the
 * saved data is taken away before sending and put back by the last callback. The answer also
 * decides whether a series of battles goes on and with which squads. Repeat and HasTries serve the
 * report screen's offer of another go.
 */
#include "account/adventure/MissionSchemaUtil.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/show/report/BattleEnd.h"
#include "data/BattleStatRecords.h"
#include "data/HeroRecords.h"
#include "data/MissionRecords.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "platform/FirebaseHelper.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/report/ReportViewContextRetryUtil.h"
#include "server/ApplyAnswer.h"
#include "server/GameClient.h"
#include "server/requests/MissionRequests.h"

// What a mission's battle leads to.

namespace game {
namespace {

const MissionData* MissionOf(const BattleViewParam& battle) { return RowOf::Mission(battle.missionType); }

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    const BattleViewParam& battle = *outcome.battle;
    GameRequest::EndMissionBattle::RequestData data;
    data.squadIdx = battle.squadIdx;
    data.battleSeed = battle.battleSeed;
    data.stageRank = outcome.rank;
    // A lost battle sends no kills, and the same shortened list goes into the result that is
    // applied here, so both sides count alike.
    data.enemyKillDescs = outcome.IsWon() ? outcome.kills : List<Ptr<KillDesc>>(Empty);
    data.actorIds = outcome.survivors;
    data.deadActorIds = outcome.fallen;
    data.actorRaces = outcome.races;
    data.logData = std::make_shared<GameRequest::EndMissionBattle::LogData>();
    data.logData->actorTypes = outcome.races;
    data.logData->teamPower = Team().CalcSquadBattlePower(battle.squadIdx);
    data.logData->battleStats = outcome.statistics;

    // Built before data is moved into the request, and copied into the callback, because the
    // outcome is a reference that needn't live until the answer comes.
    const MissionBattleResult result{outcome.IsWon(), outcome.survivors, outcome.races, data.enemyKillDescs};
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    const int32_t costsTry = saved ? saved->MissionGoingOn() : 0;
    if (saved) saved->SetMissionGoingOn(0);  // it may arrive where its answer doesn't
    BattleEnd::Send<GameRequest::EndMissionBattle>(report, std::move(data), [result](const auto& answer, ReportViewParam& report) {
        TeamSchema& team = Team();
        report.rewardParams->rewards = answer->rewards;
        if (const MissionData* mission = MissionOf(*report.battle)) {
            const int32_t degree = mission->GetDegreeByStageId(report.battle->stageData->stageId);
            // Read ahead of EndBattle, so that the report keeps the stars as they stood before
            // this battle was counted.
            if (result.isWon) report.KeepStars(team.GetMission(report.missionType)->ranks.ValueAt(degree));
            report.rewardParams->rewardApplyResult =
                ApplyAnswer(*answer, MissionSchemaUtil::EndBattle(team, *mission, degree, result, GameClient::Instance().LastTimestamp()));
            // Comes after EndBattle, since it works on the team with this victory already in it.
            if (result.isWon) MissionSchemaUtil::OpenAsFarForOthers(team, *mission);
            FirebaseHelper::PlayMission(mission->missionType, degree);
        }
        FirebaseHelper::UpdateMissionClearDegree(team);
        if (result.isWon) ShopOpenManager::CheckAndOpenShops();
        report.doContinuousBattle = false;
        if (!report.battle->doContinuousBattle) return;  // never was one of a series, or was stopped meanwhile
        const MissionSchema& own = *team.GetMission(report.missionType);
        // Judged on the team as the answer has left it. None means that nothing stops the series,
        // and only then are the squads for the next battle fetched.
        report.continuousBattleBrokenType =
            ContinuousBattleUtil::GetMissionContinuousBattleBrokenType(result.isWon, own, *report.stageData);
        report.doContinuousBattle = report.continuousBattleBrokenType == ContinuousBattleBrokenType::None;
        if (report.doContinuousBattle) report.squadSchemas = StartMissionBattleUtil::GetMultiSquads(own);
    }, [costsTry] {
        // The save is asked for anew instead of keeping the earlier pointer, as it may be another
        // one, or none, by now.
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetMissionGoingOn(costsTry);
    });
}

// False where the data lack the mission or the team has no record of it; both are checked first
// because the retry takes them by reference.
bool Repeat(const ReportViewParam& report) {
    const MissionData* mission = MissionOf(*report.battle);
    const Ptr<MissionSchema> own = Team().GetMission(report.missionType);
    return mission && own &&
           ReportViewContextRetryUtil::RetryMissionStage(report, own, *mission, mission->GetDegreeByStageId(report.stageData->stageId));
}

bool HasTries(const ReportViewParam& report) {
    const Ptr<MissionSchema> own = Team().GetMission(report.missionType);
    return own && StartMissionBattleUtil::CheckRemainedMissionBattleCnt(1, *own);
}

const BattleEnd mission(BattleContentsType::Mission, Tell, {.again = Repeat, .hasTries = HasTries});

}  // namespace
}  // namespace game
