#pragma once

#include "screens/report/ReportView.h"
#include "screens/report/ReportViewSequence.h"
#include "ui/UISwitcher.h"

namespace game {

/// League points before the battle and after it.
struct FlagPvpReportRewardParam : ReportRewardParam {
    int32_t prevLp = 0, newLp = 0;
};

/// After a battle on the Great Stage: who bows first, and what that has brought. What differs between the leagues stands in their layouts.
class ReportViewContextFlagPvp : public ReportViewContext, public IReportViewSequenceHandler {
    COMPONENT(ReportViewContextFlagPvp, ReportViewContext)
public:
    /// The same battle once more.
    void Replay();
    bool PreInit(const Step& step) override;
    bool RunSequence(const Step& step, float& processedDuration) override;

protected:
    void OnEnter() override;
    bool OnRetryStage() override;

private:
    void ShowPoints();

    String victoryEffectPath, defeatEffectPath;
    Ref<UIWidget> widgetVictory, widgetDefeat, widgetRankRoot;
    Ref<GameObject> effectRoot;
    Ptr<Curve> sprScaleCurve;
    Ref<GameObject> objLpUp, objLpDn;
    Ref<UILabel> labelLp, labelLpDelta, labelRounds, labelRival;
    Ptr<UISwitcherByBool> switcherIsSame, switcherHasNextRival;
};

class ReportViewContextFlagPvpNormal : public ReportViewContextFlagPvp {
    COMPONENT(ReportViewContextFlagPvpNormal, ReportViewContextFlagPvp)
};
class ReportViewContextFlagPvpGrand : public ReportViewContextFlagPvp {
    COMPONENT(ReportViewContextFlagPvpGrand, ReportViewContextFlagPvp)
};
/// A game of the tournament that somebody has watched.
class ReportViewContextTournament : public ReportViewContextFlagPvp {
    COMPONENT(ReportViewContextTournament, ReportViewContextFlagPvp)
};

}  // namespace game
