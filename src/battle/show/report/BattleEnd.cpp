/*
 * Leads from a finished battle to its report. Each BattleEnd enters itself in a table under its
 * contents type, and Run looks it up, fills the report and calls its `_tell`. If that sends
 * nothing, Run opens the report itself; a Send clears `opens` through MayAsk, and the server's
 * answer then decides between the report and the way back. Both ways wait until the battle has
 * been seen to its end, and neither moves a player who has already left it.
 */
#include "battle/show/report/BattleEnd.h"

#include "account/modes/StageRank.h"
#include "account/team/Session.h"
#include "battle/show/screen/BattleView.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/base/Dict.h"
#include "engine/record/Record.h"
#include "server/GameClient.h"
#include "text/Localizer.h"
#include "ui/ViewLoader.h"

namespace game {

RECORD_ENUM(ReportType, Adventure, FlagPvpNormal, FlagPvpGrand, WorldBoss, Raid, Defeat, DefeatRecommend, Mission, Dominion, Awakening,
            Duel, ManorDefense, Tournament, SurvivalPvp, GuildWarOffense)

static Dict<int32_t, const BattleEnd*>& Ends() {
    // Made on first use, so a BattleEnd that is a global in another file can register whatever the
    // order in which globals are constructed.
    static Dict<int32_t, const BattleEnd*> ends;
    return ends;
}
// The table keeps the bare address, so the object has to live as long as battles can end. A second
// one for the same type takes the place of the first.
BattleEnd::BattleEnd(BattleContentsType type, Tell tell, Report report) : _tell(tell), _report(report) { Ends()[int32_t(type)] = this; }
const BattleEnd* BattleEnd::Of(const BattleViewParam* battle) {
    const BattleEnd* const* found = battle ? Ends().Find(int32_t(battle->contentsType)) : nullptr;
    return found ? *found : nullptr;
}

void BattleEnd::Run(const BattleOutcome& outcome) {
    const auto report = std::make_shared<ReportViewParam>();
    const BattleEnd* end = Of(outcome.battle.get());
    // A type that nobody registered gets the defaults: the Mission page when won, DefeatRecommend
    // when lost.
    const Report pages = end ? end->_report : Report();
    report->isWin = outcome.IsWon();
    report->reportType = report->isWin ? pages.won : pages.lost;
    report->clearRank = outcome.rank;
    report->playTime = outcome.seconds;
    report->statistics = outcome.statistics;
    report->fallen = outcome.fallen;
    report->enemyKillDescs = outcome.kills;
    // The assignment is meant: the report takes the battle over, and the block runs only if there
    // is one.
    if (const auto& battle = report->battle = outcome.battle) {
        report->contentsType = battle->contentsType;
        report->stageData = battle->stageData;
        report->missionType = battle->missionType;
        report->squadSchema = Team().GetSquad(battle->squadIdx);
        report->battleViewOutput = battle->battleViewOutput;
        report->doContinuousBattle = battle->doContinuousBattle;
        report->isPerfectRank = report->isWin && report->stageData && outcome.rank == StageRank::GetPerfectRank(*report->stageData);
    }
    // Comes after all the filling, so that it can read the report and overrule it, the chosen page
    // included.
    if (end) end->_tell(outcome, *report);
    // The captured pointer keeps the report alive until the battle has been seen.
    if (report->opens) WhenSeen(*report, [report] { Leave(report, true); });
}

bool BattleEnd::MayAsk(ReportViewParam& report) {
    // Cleared whether or not the player is online, or Run would open the report in spite of the
    // pending request or the way back.
    report.opens = false;
    if (Session::Instance().IsOnlineMode) return true;
    Leave(report.shared_from_this(), false);  // nobody would answer
    return false;
}

static bool IsStillIn(const ReportViewParam& report) {
    const BattleView* view = BattleView::Instance();
    // The same parameter object is asked for, not just some battle: a view that already shows
    // another one doesn't count.
    return view && view->Param() == report.battle.get();
}

/// The servers may know of a victory before he has seen it to its end.
void BattleEnd::WhenSeen(const ReportViewParam& report, Func<void()> hear) {
    // Whoever has left has nothing more to wait for, so `hear` runs at once. That way the changes
    // Send makes to the account reach him too.
    if (IsStillIn(report)) BattleView::Instance()->WhenSeen(std::move(hear));
    else hear();
}

/// He hears why on the page that he comes back to: what is said now would go with the battle's picture.
void BattleEnd::HearRefusal(const Ptr<ReportViewParam>& report, GameResponseType type, const String& error) {
    // The victory was refused, so it mustn't stand as a clear in what the battle hands back.
    if (report->battleViewOutput) report->battleViewOutput->outWasCleared = false;
    const auto tell = [type, error] { GameClient::DefaultErrorCallback(type, error); };
    if (IsStillIn(*report)) ViewLoader::Instance().ProcessQueue({ViewStackUpdaterCreator::BackToPrev()}, nullptr, tell);
    else tell();
}

void BattleEnd::Leave(const Ptr<ReportViewParam>& report, bool toReport) {
    if (!IsStillIn(*report)) return;  // the player has gone elsewhere meanwhile
    if (!toReport) return ViewLoader::Instance().BackToPrev();
    ViewLoader::Instance().ChangeCurrent(ViewType::ReportView, report, Unasked());
}

bool BattleEnd::CanGoAgain(const ReportViewParam& report) {
    const BattleEnd* end = Of(report.battle.get());
    return end && end->_report.again && (!end->_report.hasTries || end->_report.hasTries(report));
}
const char* BattleEnd::LeaveQuestion(const BattleViewParam* battle) {
    const BattleEnd* end = Of(battle);
    const Report pages = end ? end->_report : Report();
    // `when` gets a reference, yet a null battle can't reach it: Of finds nothing for null, and
    // the default pages have no `when`.
    return pages.otherwise.when && pages.otherwise.when(*battle) ? pages.otherwise.question : pages.leaveQuestion;
}
String BattleEnd::WhySpent(const ReportViewParam& report) {
    const BattleEnd* end = Of(report.battle.get());
    // Empty both while a try is left and for a kind of battle that never offers one.
    return end && end->_report.again && !CanGoAgain(report) ? Localizer::LT(end->_report.whenSpent) : String(Empty);
}
/// Whoever can't is told why.
bool BattleEnd::GoAgain(const ReportViewParam& report) {
    // `hasTries` isn't asked here; `again` alone decides. A type without it gives false and tells
    // nothing.
    const BattleEnd* end = Of(report.battle.get());
    return end && end->_report.again && end->_report.again(report);
}

}  // namespace game
