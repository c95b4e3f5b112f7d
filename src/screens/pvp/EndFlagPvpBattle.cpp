/*
 * Turns the end of a FlagPvp battle into its report. Tell settles who won, whose squads are shown
 * and which kind of report it is. A battle outside the league takes its points from the battle
 * itself and stops there; a league battle is sent to the server, and Report applies the answer to
 * the account before it writes the new points. GoOn then leads a series to its next rival.
 */
#include "account/modes/FlagPvpDeals.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/league/GameMode_FlagPvp.h"
#include "battle/rules/stage/BattleStatManager.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/report/BattleEnd.h"
#include "data/BattleStatRecords.h"
#include "platform/FirebaseHelper.h"
#include "screens/pvp/FlagPvpReport.h"
#include "screens/pvp/FlagPvpViewUtil.h"
#include "server/ApplyAnswer.h"
#include "server/GameClient.h"
#include "server/requests/FlagPvpRequests.h"

// What a battle on the Great Stage leads to.

namespace game {
namespace {

// Expects a report whose battle is a FlagPvpBattle; the registration at the end ties these
// functions to that content type.
FlagPvpBattle& Of(const ReportViewParam& report) { return *report.battle->As<FlagPvpBattle>(); }

void SetPoints(ReportViewParam& report, int32_t before, int32_t after) {
    const auto points = std::make_shared<FlagPvpReportRewardParam>();
    points->prevLp = before;
    points->newLp = after;
    report.rewardParams = points;
}

// Raises the day's count of wins or defeats, kept apart for each league type. Without save data
// nothing is counted.
void CountToday(int32_t type, bool isWin) {
    TeamSaveData* save = Session::Instance().TeamSaveData();
    if (!save) return;
    if (isWin) save->SaveTodayFlagPvpWinCount(type, save->LoadTodayFlagPvpWinCount(type) + 1);
    else save->SaveTodayFlagPvpDefeatCount(type, save->LoadTodayFlagPvpDefeatCount(type) + 1);
}

void Report(const GameRequest::EndFlagPvpBattle::ResponseData& answer, ReportViewParam& report) {
    const FlagPvpBattle& battle = Of(report);
    // The points are read before EndBattle is given the entry, which may change them. With 1200
    // points and a delta of -15 the report shows 1200 and 1185.
    const int32_t type = int32_t(battle.type), before = battle.red.entry->lp;
    List<int32_t> squads = Empty;
    for (const auto& squad : battle.red.squads) squads.push_back(squad->idx);
    ApplyAnswer(answer,
                FlagPvpDeals::EndBattle(Team(), *battle.red.entry, {battle.blue.team->_id, report.isWin, answer.rank, answer.lpDelta},
                                        squads, GameClient::Instance().LastTimestamp()));
    CountToday(type, report.isWin);
    SetPoints(report, before, before + answer.lpDelta);
    // A series goes on only while rivals are waiting. When the list has run out, the report names
    // NoOpponents as the reason for its end.
    report.doContinuousBattle = report.battle->doContinuousBattle && !battle.waiting.empty();
    if (report.battle->doContinuousBattle && battle.waiting.empty())
        report.continuousBattleBrokenType = ContinuousBattleBrokenType::NoOpponents;
    FirebaseHelper::UpdateFlagPvpRank(answer.rank);
    FirebaseHelper::PlayFlagPvp(answer.rank);
}

void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    FlagPvpBattle& battle = Of(report);
    // The grand mode is made of rounds, so its own verdict and whole time replace those in the
    // report. In another mode the cast gives null and the report keeps what it came with.
    if (const auto* rounds = Stage::CurrentMode().As<GameMode_FlagPvpGrand>()) {
        report.isWin = rounds->IsWin();
        report.playTime = rounds->WholeTime();
        battle.roundsWon = rounds->CountWins();
        battle.roundsLost = rounds->CountLosses();
    }
    const bool isGame = battle.purpose == FlagPvpBattle::Purpose::Tournament;
    // A tournament game shows the winner's squads, so blue's when red has lost. Elsewhere red's
    // are shown, won or lost.
    const FlagPvpBattle::Side& shown = isGame && !report.isWin ? battle.blue : battle.red;
    report.squadSchemas = shown.squads;
    report.squadSchema = shown.squads.ValueAt(0);
    if (isGame) report.winners = shown.team;
    report.reportType = isGame                              ? ReportType::Tournament
                        : battle.type == FlagPvpType::Grand ? ReportType::FlagPvpGrand
                                                            : ReportType::FlagPvpNormal;
    // Nothing is sent from here on unless the battle counts for the league; the points shown were
    // stored in the battle beforehand.
    if (battle.purpose != FlagPvpBattle::Purpose::League) return SetPoints(report, battle.prevLp, battle.newLp);

    GameRequest::EndFlagPvpBattle::RequestData data;
    data.type = int32_t(battle.type);
    data.battleSeed = outcome.battle->battleSeed;
    data.isWin = report.isWin;
    data.logData = std::make_shared<GameRequest::EndFlagPvpBattle::LogData>();
    // Statistics are collected for both sides, each by its team's id.
    data.logData->battleStats = BattleStatManager::Instance().CollectBattleStats(Team()._id);
    data.logData->oppBattleStats = BattleStatManager::Instance().CollectBattleStats(battle.blue.team->_id);
    BattleEnd::Send<GameRequest::EndFlagPvpBattle>(report, std::move(data),
                                                   [](const auto& answer, ReportViewParam& report) { Report(*answer, report); });
}

/// The next rival of a series.
bool GoOn(const ReportViewParam& report) {
    const FlagPvpBattle& battle = Of(report);
    if (battle.waiting.empty()) return false;
    // The series continues with red's first squad from the battle just fought, against the rivals
    // still waiting.
    FlagPvpViewUtil::StartSeries(battle.type, battle.red.squads[0]->idx, battle.waiting);
    return true;
}

const BattleEnd flagPvp(BattleContentsType::FlagPvp, Tell, {.again = GoOn});

}  // namespace
}  // namespace game
