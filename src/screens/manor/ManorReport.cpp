// What a manor's battle leads to, and the page that tells of it.

#include "account/modes/ManorDeals.h"
#include "account/modes/ManorDefenseDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "battle/rules/manor/GameMode_ManorDefense.h"
#include "battle/rules/stage/Stage.h"
#include "battle/show/report/BattleEnd.h"
#include "core/TimeUtil.h"
#include "data/StageRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "screens/manor/StartManorDefenseBattleUtil.h"
#include "screens/report/ReportViewContexts.h"
#include "server/ApplyAnswer.h"
#include "server/GameClient.h"
#include "server/requests/ManorRequests.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {
namespace {

// Fills in what is known at once (type, score, perfection), sends it to the server, and completes
// the report inside the first callback, when the answer is there. That callback gets the report as
// an argument and holds its own copy of data, so what is applied is what was sent. The last
// callback only undoes the change made to the saved count.
void Tell(const BattleOutcome& outcome, ReportViewParam& report) {
    const auto* mode = Stage::CurrentMode().As<GameMode_ManorDefense>();
    const ManorBattle& battle = *outcome.battle->As<ManorBattle>();
    report.manorType = battle.manor->type;
    // Without the expected mode the score is 0 and the rank cannot be perfect. A perfect rank
    // takes a victory with no life lost: 20 of 20 counts, 19 of 20 does not.
    report.score = mode ? mode->CalcScore() : 0;
    report.isPerfectRank = outcome.IsWon() && mode && mode->Life() == mode->MaxLife();
    const GameRequest::EndManorDefenseBattle::RequestData data{outcome.IsWon(),           report.isPerfectRank,       report.manorType,
                                                               report.stageData->stageId, outcome.battle->battleSeed, report.score,
                                                               outcome.battle->squadIdx};
    TeamSaveData* saved = Session::Instance().TeamSaveData();
    // Read before it is set to 0 below, since the last callback needs the old value to put it
    // back.
    const int32_t costsTry = saved ? saved->ManorGoingOn() : 0;
    if (saved) saved->SetManorGoingOn(0);  // as after a mission
    BattleEnd::Send<GameRequest::EndManorDefenseBattle>(report, data,
                                                        [manor = battle.manor, data](const auto& answer, ReportViewParam& report) {
        ManorDefenseSchema& own = *Team().GetManorDefense();
        own.battleCnt = answer->battleCnt;
        // The answer's ids are merged in, not put in place of the old ones, and nobody is listed
        // twice: [a, b] with an answer of [b, c] becomes [a, b, c].
        List<String>& tired = own.GetManor(manor->type)->usedActorIds;
        for (const String& id : answer->usedActorIds)
            if (!tired.Contains(id)) tired.push_back(id);
        const int32_t degree = ManorBattle::DegreeOf(*report.battle);
        report.rewardParams->rewards = answer->rewards;
        report.rewardParams->rewardApplyResult =
            ApplyAnswer(*answer, ManorDeals::EndBattle(Team(), *manor, degree, !answer->isChallenge, data.isCleared, data.isPerfectCleared,
                                                       GameClient::Instance().LastTimestamp()));
        report.manorNewRank = answer->newRank;
        if (report.battleViewOutput) report.battleViewOutput->outWasCleared = data.isCleared;
        // Set to false first, so that a battle outside a series leaves here with no next one. In a
        // series it turns true just when nothing has broken the series, and SquadOfNext goes by
        // that.
        report.doContinuousBattle = false;
        if (!report.battle->doContinuousBattle) return;
        report.continuousBattleBrokenType =
            StartManorDefenseBattleUtil::GetContinuousBattleBrokenType(data.isCleared, manor->type, *report.stageData);
        report.doContinuousBattle = report.continuousBattleBrokenType == ContinuousBattleBrokenType::None;
    }, [costsTry] {
        // The session is asked again, because the save data found before sending may be gone by
        // now.
        if (TeamSaveData* saved = Session::Instance().TeamSaveData()) saved->SetManorGoingOn(costsTry);
    });
}

/// In a series the next rested squad takes its turn. -1: nobody is rested.
int32_t SquadOfNext(const ReportViewParam& report) {
    // Outside a series, or once it is broken, the squad that has just fought is named again
    // without asking who is rested.
    const int32_t last = report.battle->squadIdx;
    return report.doContinuousBattle ? StartManorDefenseBattleUtil::GetAvailableSquadIdx(report.manorType, last) : last;
}
bool Repeat(const ReportViewParam& report) {
    // A negative squad ends it here with false, before StartBattle could see it. The series flag
    // and the output object are handed on to the next battle.
    const int32_t squadIdx = SquadOfNext(report), degree = ManorBattle::DegreeOf(*report.battle);
    return squadIdx >= 0 &&
           StartManorDefenseBattleUtil::StartBattle(report.manorType, degree, squadIdx, report.doContinuousBattle, report.battleViewOutput);
}
/// Whoever has fought here rests, until only the score counts.
bool HasTries(const ReportViewParam& report) {
    // Picks the squad just as Repeat does, so the check is made for the very squad that Repeat
    // would send.
    const int32_t squadIdx = SquadOfNext(report), degree = ManorBattle::DegreeOf(*report.battle);
    return squadIdx >= 0 && StartManorDefenseBattleUtil::CanStartBattle(report.manorType, degree, squadIdx, false);
}

/// Once the day's battles are fought only the score counts.
bool IsFree(const BattleViewParam&) {
    // Without save data the battle does not count as free, and the ordinary question stays.
    const TeamSaveData* saved = Session::Instance().TeamSaveData();
    return saved && saved->ManorGoingOn() == 0;
}

// Ties the functions above to this kind of battle. They are handed over here, not called.
const BattleEnd manor(BattleContentsType::ManorDefense, Tell,
                      {.won = ReportType::ManorDefense,
                       .again = Repeat,
                       .hasTries = HasTries,
                       .leaveQuestion = "ui.manor.leave",
                       .otherwise = {IsFree, "ui.battle.leavefree"},
                       .whenSpent = "ui.manor.rest"});

}  // namespace

/// The door was held: how well, and who has done better.
class ReportViewContextManorDefense : public ReportViewContextCleared {
    COMPONENT(ReportViewContextManorDefense, ReportViewContextCleared)
protected:
    void OnEnter() override;

private:
    Ref<UILabel> labelName, labelDegree, labelScore, labelManorRank;
    Ptr<UISwitcherByBool> switcherByIsPerfectCleared;
};
MEMBERS(ReportViewContextManorDefense, labelName, labelDegree, labelScore, labelManorRank, switcherByIsPerfectCleared)

void ReportViewContextManorDefense::OnEnter() {
    Write(labelName, ManorDefenseDescTool::BuildManorName(Param()->manorType));
    // Degrees count from 0 and are shown from 1, so degree 0 reads as 1. The score below is
    // likewise not shown raw: it goes through ExtractScore, and one part of the result is written.
    Write(labelDegree, Localizer::LTFormat("code.reportviewcontextmanordefense.3", ManorBattle::DegreeOf(*Param()->battle) + 1));
    Write(labelScore,
          Localizer::LTFormat("code.reportviewcontextmanordefense.1", ManorDefenseBalanceData::ExtractScore(Param()->score).score));
    Write(labelManorRank, Localizer::LTFormat("code.reportviewcontextmanordefense.2", Param()->manorNewRank));
    Switch(switcherByIsPerfectCleared, Param()->isPerfectRank);
    // This switcher, the energy label and the reward parts are not declared here; they come from
    // the base class. Its OnEnter runs last, when they have been filled.
    Switch(switcherRetryExists, BattleEnd::CanGoAgain(*Param()));
    Write(labelEnergyCost, StartManorDefenseBattleUtil::CostOfNext());
    SetRewards(gameResourceList, stateBagIsFull, stateNoRewards);
    ReportViewContextCleared::OnEnter();
}

}  // namespace game
