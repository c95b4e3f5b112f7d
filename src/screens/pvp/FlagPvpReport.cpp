/*
 * Fills the page shown after a league battle and plays its two kinds of animation steps. OnEnter
 * writes rounds, rival and points before the base class enters. PreInit then hides what
 * RunSequence later pops in, and both answer false for any step that is not theirs. The league
 * points come from the report's reward param and are left alone when that is of another kind.
 */
#include "screens/pvp/FlagPvpReport.h"

#include "battle/show/report/BattleEnd.h"
#include "data/tables/SoundTables.h"
#include "engine/object/MayLack.h"
#include "engine/object/Members.h"
#include "engine/text/Format.h"
#include "engine/ui/UIWidget.h"
#include "screens/pvp/FlagPvpViewUtil.h"
#include "screens/report/ReportViewContexts.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(ReportViewContextFlagPvp, victoryEffectPath, defeatEffectPath, widgetVictory, widgetDefeat, widgetRankRoot, effectRoot,
        sprScaleCurve, objLpUp, objLpDn, labelLp, labelLpDelta, labelRounds, labelRival, switcherIsSame, switcherHasNextRival)
MAY_LACK(ReportViewContextFlagPvp, widgetRankRoot, objLpUp, objLpDn, labelLp, labelLpDelta, labelRounds, switcherIsSame)
METHODS(ReportViewContextFlagPvp, Replay)
MEMBERS(ReportViewContextFlagPvpNormal)
MEMBERS(ReportViewContextFlagPvpGrand)
MEMBERS(ReportViewContextTournament)

void ReportViewContextFlagPvp::OnEnter() {
    const auto* battle = Param()->battle->As<FlagPvpBattle>();
    const bool goesOn = battle && !battle->waiting.empty();
    // After a game between others: who has won it.
    const Ptr<TeamSchema>& winners = Param()->winners;
    // When winners are given, their name takes the rival's label; otherwise it names the blue team
    // of this battle.
    if (labelRival && battle) labelRival->SetPlainText((winners ? winners : battle->blue.team)->name);
    if (battle) Write(labelRounds, Format("{0}:{1}", battle->roundsWon, battle->roundsLost));
    Switch(switcherHasNextRival, goesOn);
    ShowPoints();
    ReportViewContext::OnEnter();
    if (winners) return;  // nobody speaks for them
    UISoundTable::Instance().PlaySoundByCategory(Param()->isWin ? UISoundCategoryType::FlagPvpVictoryVoice
                                                                : UISoundCategoryType::FlagPvpDefeatVoice);
}

void ReportViewContextFlagPvp::ShowPoints() {
    const auto* points = dynamic_cast<const FlagPvpReportRewardParam*>(Param()->rewardParams.get());
    if (!points) return;
    // The label gets the amount without its sign, so only the arrows tell the direction: from 1200
    // to 1185 the change is -15, the text says 15 and objLpDn is shown. With no change both arrows
    // stay hidden.
    const int32_t change = points->newLp - points->prevLp;
    Write(labelLp, Localizer::LTFormat("ui.league.points", points->newLp));
    Write(labelLpDelta, Localizer::LTFormat("ui.league.points", std::abs(change)));
    Switch(switcherIsSame, change == 0);
    Show(objLpUp, change > 0);
    Show(objLpDn, change < 0);
}

bool ReportViewContextFlagPvp::PreInit(const Step& step) {
    using enum ReportViewSequence::SequenceType;
    if (step.type != FlagPvpRankAnim && step.type != ClearTextAnim) return false;
    // Both outcomes are hidden for the clear text, since RunSequence picks one of them only when
    // its turn comes.
    for (const auto& widget : {step.type == FlagPvpRankAnim ? widgetRankRoot : widgetVictory, widgetDefeat})
        if (widget) widget->Object().SetActive(false);
    return true;
}
bool ReportViewContextFlagPvp::RunSequence(const Step& step, float& processedDuration) {
    using enum ReportViewSequence::SequenceType;
    if (step.type != FlagPvpRankAnim && step.type != ClearTextAnim) return false;
    processedDuration = step.duration;
    if (step.type == FlagPvpRankAnim) {
        PopIn(widgetRankRoot, sprScaleCurve, step.duration);
        return true;
    }
    const bool isWin = Param()->ShowsWinners();
    if (isWin) LightLamp(step.duration);
    AttachEffect(isWin ? victoryEffectPath : defeatEffectPath, effectRoot);
    PopIn(isWin ? widgetVictory : widgetDefeat, sprScaleCurve, step.duration);
    UISoundTable::PlaySound(isWin ? UISoundType::Victory : UISoundType::Defeat);
    return true;
}

void ReportViewContextFlagPvp::Replay() {
    if (Param()->doContinuousBattle) return UIAlert::Refuse("code.reportviewcontext.1");
    const auto* points = dynamic_cast<const FlagPvpReportRewardParam*>(Param()->rewardParams.get());
    // The exchange hands back the old value, so a second tap finds _exited set and starts nothing.
    // The refusal above comes before it and leaves the page usable. Without a points param the
    // replay is given 0 and 0.
    if (!std::exchange(_exited, true)) FlagPvpViewUtil::Replay(*Param()->battle, points ? points->prevLp : 0, points ? points->newLp : 0);
}
bool ReportViewContextFlagPvp::OnRetryStage() { return BattleEnd::GoAgain(*Param()); }

}  // namespace game
