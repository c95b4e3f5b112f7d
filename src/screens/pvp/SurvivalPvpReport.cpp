/*
 * Shows the result of a survival run and plays the steps of its report. OnEnter puts the labels at
 * their starting values, and RunSequence then takes the steps one by one: it counts a score up,
 * plays the closing effect or opens the popup with the new rank. Both read the same reward
 * parameters, and do without them if they are missing or of another type.
 */
#include "screens/pvp/SurvivalPvpReport.h"

#include <algorithm>

#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "data/tables/SoundTables.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "screens/pvp/SurvivalPvpPopups.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UINumberCounter.h"
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(ReportViewContextSurvivalPvp, completeEffectPath, effectRoot, stateBest, labelTeamName, labelTeamLevel, labelCurScore,
        labelDefaultScore, labelSkipBonusScore, labelKillScore, labelTimeScore, labelRank, gameResourceList, stateNoRewards, stateBagIsFull,
        switcherHasPenalty, labelDoor)

void ReportViewContextSurvivalPvp::OnEnter() {
    // Null if the parameters are of another kind, which is why each use below asks first.
    const auto* told = dynamic_cast<const SurvivalPvpRewardParam*>(Param()->rewardParams.get());
    if (labelTeamName) labelTeamName->SetPlainText(Team().name);
    Write(labelTeamLevel, Localizer::LTFormat("ui.topbar.level", Team().level));
    // The counters start from 0, and a score of 0 is never written again, so this is what stays on
    // its label.
    for (const auto& label : {labelCurScore, labelDefaultScore, labelSkipBonusScore, labelKillScore, labelTimeScore})
        Write(label, String("0"));
    Write(labelDoor, told ? Localizer::LTFormat("ui.survival.asfaras", told->door) : String(Empty));
    Show(stateBest, told && told->isBestScore);
    Switch(switcherHasPenalty, told && told->hasPenalty);
    Write(labelRank, told && told->curRank > 0 ? Localizer::LTFormat("code.survivalpvpview.5", told->curRank) : String("-"));
    SetRewards(gameResourceList, nullptr, stateNoRewards);
    Show(stateBagIsFull, told && told->comesByLetter);
    ReportViewContext::OnEnter();
}

// True means that the step was dealt with here, false leaves it to the caller. The duration is set
// only for the score and clear steps.
bool ReportViewContextSurvivalPvp::RunSequence(const Step& step, float& processedDuration) {
    using enum ReportViewSequence::SequenceType;
    const auto* told = dynamic_cast<const SurvivalPvpRewardParam*>(Param()->rewardParams.get());
    if (step.type == SurvivalPvpNewRankPopup) {
        auto* sequence = Object().Get<ReportViewSequence>();
        // Wait is called only when the popup is to be shown, as nothing else here would let the
        // steps go on again.
        if (told && told->isBestScore && sequence)  // the steps wait until it is closed
            UISurvivalPvpNewRankPopup::Show(told->curRank, UISurvivalPvpNewRankPopup::Mode::ResetBestScore,
                                            [goesOn = sequence->Wait()](UIPopupResult) { goesOn(); });
        return true;
    }
    if (step.type != SurvivalPvpScoreAnim && step.type != ClearTextAnim) return false;
    processedDuration = step.duration;
    if (step.type == ClearTextAnim) {
        AttachEffect(completeEffectPath, effectRoot);
        UISoundTable::PlaySound(UISoundType::Clear);
        return true;
    }
    // A step that counts nothing takes 0 seconds, so the report doesn't pause over it.
    processedDuration = told && step.target && CountScore(*told, *step.target, step.duration) ? step.duration : 0;
    return true;
}

/// Each score has a step of its own, whose target is the score's label. Nothing is counted for nothing.
bool ReportViewContextSurvivalPvp::CountScore(const SurvivalPvpRewardParam& told, GameObject& target, float duration) {
    const struct {
        const Ref<UILabel>& label;
        int32_t score;
    } scores[] = {{labelCurScore, told.curScore},
                  {labelDefaultScore, told.defaultScore},
                  {labelSkipBonusScore, told.skipBonusScore},
                  {labelKillScore, told.killScore},
                  {labelTimeScore, told.timeScore}};
    // The step's target is matched with a label by the address of its object; labels that aren't
    // there are passed over.
    const auto found = std::ranges::find_if(scores, [&](const auto& one) { return one.label && &one.label->Object() == &target; });
    if (found == std::end(scores)) return false;
    // A score of -300 is written at once and takes no time, 0 keeps the text from OnEnter, and
    // 1,200 is counted up from 0 over the step's duration.
    if (found->score < 0) Write(found->label, Format("{0:N0}", found->score));  // breaks have cost more than all rivals brought
    if (found->score <= 0) return false;
    // A counter already on the label is used again, so its settings are all written anew before it
    // plays.
    auto& counter = target.GetOrAdd<UINumberCounter>();
    counter.label = found->label;
    counter.soundType = int32_t(UISoundType::PointInc);
    counter.soundInterval = 0.1f;
    counter.sequences = {UINumberCounter::Sequence{0, 0, found->score, 0, "{0:N0}", duration}};
    counter.Play();
    return true;
}

}  // namespace game
