/*
 * Reports a finished road battle to the server and applies the answer. Tell gathers the outcome
 * into a request and fills the report; the callback that it hands to Send then updates the team's
 * records and rewards, and leaves notes for the field, such as a defeat or a lit lamp. The object
 * at the end ties this to adventure battles, along with the rules for fighting again and for
 * leaving.
 */
#include "account/adventure/AdventureBattle.h"
#include "account/adventure/AdventureCoreUtil.h"
#include "account/adventure/AdventureMainSystem.h"
#include "account/modes/StageRank.h"
#include "account/team/Session.h"
#include "battle/show/report/BattleEnd.h"
#include "data/BattleStatRecords.h"
#include "data/RewardRecords.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "platform/Attribution.h"
#include "platform/FirebaseHelper.h"
#include "screens/adventure/AdventureContextHelper.h"
#include "screens/adventure/AdventureQuestProcessor.h"
#include "screens/adventure/AdventureSyncController.h"
#include "screens/adventure/SpecialQuestManager.h"
#include "screens/adventure/field/AdventureViewParam.h"
#include "screens/adventure/field/StartAdventureBattleUtil.h"
#include "screens/adventure/quests/AdventureQuestNameHelper.h"
#include "screens/economy/ShopOpenManager.h"
#include "screens/mission/StartMissionBattleUtil.h"
#include "screens/report/ReportViewContextRetryUtil.h"
#include "server/ApplyAnswer.h"
#include "server/GameClient.h"
#include "server/requests/AdventureRequests.h"
#include "ui/ViewLoader.h"

// What a battle of the road leads to.

namespace game {
namespace {

/// Who lost on the road is shown how to get stronger.
void NoteDefeat(const BattleViewParam& battle, const WorldPointData& point, bool isWon) {
    auto* field = ViewLoader::Instance().GetViewParam<AdventureViewParam>(ViewType::AdventureView);
    const bool isOnRoad = point.pointType == WorldPointType::Field && !point.isSubPoint;
    // Written after a victory too, so that the flag of an older defeat doesn't stay.
    if (field) field->battleDefeatAndRequiresGuide = !isWon && isOnRoad && AdventureCoreUtil::IsMainAreaStage(battle.stageData->stageId);
}

/// Who has lit a lamp stands in its light when he is back on the road.
void NoteLamp(const WorldPointData& point) {
    auto* field = ViewLoader::Instance().GetViewParam<AdventureViewParam>(ViewType::AdventureView);
    if (field && point.pointType == WorldPointType::Field && !point.isSubPoint) field->litLamp = point.uid;
}

/// What the server keeps of the place: which chapter it was, whose story it tells, and which stages a repeated battle stands for.
void TellPlace(int32_t pointUid, GameRequest::EndAdventureBattle::RequestData& data, int32_t stageId) {
    // Stays -1 without the main system or when nothing is known of the point.
    data.logData->chapterNum = -1;
    if (!AdventureMainSystem::HasInstance()) return;
    // An order of 4 gives chapter 5, or 500 for a sub point.
    if (const auto* point = AdventureQuestNameHelper::Instance().GetBattlePointInfoByPointUid(pointUid))
        data.logData->chapterNum = (point->questOrder + 1) * (point->isSubPoint ? 100 : 1);
    if (const SpecialQuestManager* stories = SpecialQuestManager::Instance())
        data.specialQuestStoryPackType =
            stories->GetStoryQuestPackTypeByQuest(AdventureContextHelper::GetRelatedQuestFromWorldPoint(pointUid));
    const auto stages = AdventureContextHelper::GetRepeatSourceAndRewardStageIds(stageId);
    data.refStageId = stages.sourceStageId;
    data.rewardStageId = stages.rewardStageId;
}

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    const BattleViewParam& battle = *outcome.battle;
    GameRequest::EndAdventureBattle::RequestData data;
    data.battleSeed = battle.battleSeed;
    // A victory with 0 stars is sent as 1, one with 3 as 3; a defeat is 0 whatever the rank. The
    // callback below relies on this when it takes any rank but 0 for a victory.
    data.stageRank = outcome.IsWon() ? std::max(1, outcome.rank) : 0;  // interludes have no stars, and are won all the same
    data.actorIds = outcome.survivors;
    data.actorRaces = outcome.races;
    data.enemyKillDescs = outcome.IsWon() ? outcome.kills : List<Ptr<KillDesc>>(Empty);
    // Has to exist before TellPlace, which writes the chapter into it.
    data.logData = std::make_shared<GameRequest::EndAdventureBattle::LogData>();
    data.logData->teamPower = Team().CalcSquadBattlePower(battle.squadIdx);
    data.logData->clearGrade = int32_t(StageRank::GetClearGrade(*battle.stageData, data.stageRank));
    data.logData->battleStats = outcome.statistics;

    const int32_t pointUid = battle.As<AdventureBattleParam>()->worldPointUid;
    TellPlace(pointUid, data, battle.stageData->stageId);
    // Puts a rule of AdventureBattle to this point; without the main system the answer is no.
    const auto isKnown = [pointUid](auto question) {
        return AdventureMainSystem::HasInstance() && question(Team(), AdventureMainSystem::Instance().CoreData(), pointUid);
    };
    // Asked before the request goes out, since handling the answer changes the point's record.
    const bool isReplay = isKnown(AdventureBattle::IsStoryReplay);
    if (!outcome.IsWon() && isKnown(AdventureBattle::IsOfStory)) report.reportType = ReportType::Defeat;

    // Built while data is still whole: Send takes it by move.
    const AdventureBattleResult result{data.stageRank, data.actorIds, data.actorRaces, data.enemyKillDescs};
    const auto* fought = battle.As<AdventureBattleParam>();
    report.pointUid = fought->worldPointUid;
    report.cutsceneOnVictoryParam = fought->cutsceneOnVictory;
    if (fought->questObjectiveTargetContext)
        report.questObjectiveTargetContext = std::make_shared<const QuestObjectiveTargetContext>(*fought->questObjectiveTargetContext);
    BattleEnd::Send<GameRequest::EndAdventureBattle>(report, std::move(data),
                                                     [result, isReplay](const auto& answer, ReportViewParam& report) {
        const BattleViewParam& battle = *report.battle;
        const auto* fought = battle.As<AdventureBattleParam>();
        TeamSchema& team = Team();
        const WorldPointData* point = team.adventure->GetWorldData()->GetWorldPointData(fought->worldPointUid);
        const Ptr<WorldPointSchema> record = team.adventure->GetWorldPoint(fought->worldPointUid);
        const int32_t degree = StageBalanceData::GetAdventureStageDegree(battle.stageData->stageId);
        // Must be read before CopyFrom overwrites the record. A point without a record counts as
        // 0.
        const int32_t before = record ? record->GetRank(degree) : 0, perfect = StageRank::GetPerfectRank(*battle.stageData);
        if (answer->point && record) record->CopyFrom(*answer->point, false);
        // True just when this battle brought the full rank: if that is 3, going from 2 to 3 counts
        // and from 3 to 3 doesn't.
        const bool isPerfectNow = record && before != perfect && record->GetRank(degree) == perfect;
        report.rewardParams->rewards = answer->rewards;
        report.rewardParams->rewardApplyResult =
            ApplyAnswer(*answer, AdventureBattle::End(team, AdventureMainSystem::Instance().CoreData(), *point, *battle.stageData, result,
                                                      answer->rewards, isPerfectNow, GameClient::Instance().LastTimestamp()));
        const bool isWon = result.rank != 0;
        // Gets the rank from before the battle, which the record may no longer hold.
        if (isWon) report.KeepStars(before);
        if (battle.battleViewOutput) battle.battleViewOutput->outWasCleared = isWon;
        report.doContinuousBattle = false;
        if (battle.doContinuousBattle && record) {  // one of a series that nobody has stopped meanwhile
            // The series goes on only if no reason to break it is found; without a record the
            // false above stands.
            report.continuousBattleBrokenType =
                ContinuousBattleUtil::GetAdvContinuousBattleBrokenType(isWon, *record, *battle.stageData, fought->hadSupport);
            report.doContinuousBattle = report.continuousBattleBrokenType == ContinuousBattleBrokenType::None;
        }
        NoteDefeat(battle, *point, isWon);
        // Counts a first victory: no rank before, and no replay of the story.
        if (isWon && before == 0 && !isReplay) SDK::Attribution::TrackWorldPointClear(point->areaId, point->openOrder);
        FirebaseHelper::UpdateAdventureDegree(team);
        // The rest is for victories; a defeat has had its note by now.
        if (!isWon || !AdventureMainSystem::HasInstance()) return;
        NoteLamp(*point);
        const auto& target = fought->questObjectiveTargetContext;
        // A battle that was fought for no errand passes null.
        AdventureQuestProcessor::ProcessOnBattleEnd(target ? &*target : nullptr);
        // Whoever closes the game now would fight for the same errand again. Lamps of the story are known by their stars.
        AdventureSyncController* sync = AdventureSyncController::Instance();
        // Battles for a main quest and those with a cutscene on victory reserve nothing here.
        if (sync && target && target->quest->Group().Data().type != QuestGroupData_Type::MainQuest && !fought->cutsceneOnVictory)
            sync->ReserveSync();
        if (!isReplay) ShopOpenManager::CheckAndOpenShops();
    });
}

// Gives a rule about a point the form that the table below takes, with the report as its one
// argument. If the point or the team's record of it isn't found, the answer is no.
template <auto Ask>
bool AtPoint(const ReportViewParam& report) {
    const AdventureSchema& road = *Team().adventure;
    const WorldPointData* point = road.GetWorldData()->GetWorldPointData(report.pointUid);
    const Ptr<WorldPointSchema> own = road.GetWorldPoint(report.pointUid);
    return point && own && Ask(report, *own, *point);
}

/// A hero's story burns no oil.
bool IsFree(const BattleViewParam& battle) {
    return StartBattleCommonUtil::GetEnergyCost(1, *battle.stageData, battle.As<AdventureBattleParam>()->worldPointUid) == 0;
}

// Tell is reached through this object, which is built as the program starts. Where IsFree says
// yes, the question on leaving is the one in otherwise.
const BattleEnd adventure(BattleContentsType::Adventure, Tell,
                          {.won = ReportType::Adventure,
                           .again = AtPoint<ReportViewContextRetryUtil::RetryAdventureStage>,
                           .hasTries = AtPoint<ReportViewContextRetryUtil::HasAdventureTries>,
                           .leaveQuestion = "ui.road.leave",
                           .otherwise = {IsFree, "ui.battle.leavefree"}});

}  // namespace
}  // namespace game
