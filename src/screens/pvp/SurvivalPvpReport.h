#pragma once

#include "screens/report/ReportView.h"
#include "screens/report/ReportViewSequence.h"

namespace game {

/// What a run's score is made of, and where it has brought the company.
struct SurvivalPvpRewardParam : ReportRewardParam {
    int32_t curScore = 0, defaultScore = 0, skipBonusScore = 0, killScore = 0, timeScore = 0;
    bool isBestScore = false, hasPenalty = false;  // breaks in the middle of a fight have cost points
    bool comesByLetter = false;                    // what was found had no room in the bag or the purse
    int32_t curRank = 0;
    int32_t door = 0;  // at which the round ended
};

/// The score counts up, then one after the other the four sums that it is made of.
class ReportViewContextSurvivalPvp : public ReportViewContext, public IReportViewSequenceHandler {
    COMPONENT(ReportViewContextSurvivalPvp, ReportViewContext)
public:
    bool PreInit(const Step&) override { return false; }
    bool RunSequence(const Step& step, float& processedDuration) override;

protected:
    void OnEnter() override;

private:
    bool CountScore(const SurvivalPvpRewardParam& told, GameObject& target, float duration);

    String completeEffectPath;
    Ref<UIGameResourceList> gameResourceList;
    Ref<GameObject> stateNoRewards, stateBagIsFull;
    Ref<GameObject> effectRoot, stateBest;
    Ptr<UISwitcherByBool> switcherHasPenalty;
    Ref<UILabel> labelTeamName, labelTeamLevel, labelCurScore, labelDefaultScore, labelSkipBonusScore, labelKillScore, labelTimeScore,
        labelRank, labelDoor;
};

}  // namespace game
