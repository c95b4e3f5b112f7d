#include "screens/pvp/SurvivalPvpReport.h"

#include <cmath>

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
#include "ui/resource/UIGameResourceList.h"

namespace game {

MEMBERS(ReportViewContextSurvivalPvp, completeEffectPath, effectRoot, stateBest, labelTeamName, labelTeamLevel, labelCurScore,
        labelDefaultScore, labelSkipBonusScore, labelKillScore, labelTimeScore, labelRank, gameResourceList, stateNoRewards, stateBagIsFull)

void ReportViewContextSurvivalPvp::OnEnter() {
    const auto* told = dynamic_cast<const SurvivalPvpRewardParam*>(Param()->rewardParams.get());
    if (labelTeamName) labelTeamName->SetPlainText(Session::Instance().Team().name);
    Write(labelTeamLevel, Format("Lv.{0}", Session::Instance().Team().level));
    for (const auto& label : {labelCurScore, labelDefaultScore, labelSkipBonusScore, labelKillScore, labelTimeScore})
        Write(label, String("0"));
    Show(stateBest, told && told->isBestScore);
    Write(labelRank, told && told->curRank > 0 ? Localizer::LTFormat("code.survivalpvpview.5", told->curRank) : String("-"));
    SetRewards(gameResourceList, stateBagIsFull, stateNoRewards);
    ReportViewContext::OnEnter();
}

bool ReportViewContextSurvivalPvp::RunSequence(const Step& step, float& processedDuration) {
    using enum ReportViewSequence::SequenceType;
    const auto* told = dynamic_cast<const SurvivalPvpRewardParam*>(Param()->rewardParams.get());
    if (step.type == SurvivalPvpNewRankPopup) {
        if (told && told->isBestScore)  // the steps wait until it is closed
            UISurvivalPvpNewRankPopup::Show(told->curRank, UISurvivalPvpNewRankPopup::Mode::ResetBestScore, nullptr);
        return true;
    }
    if (step.type != SurvivalPvpScoreAnim && step.type != ClearTextAnim) return false;
    processedDuration = step.duration;
    if (step.type == ClearTextAnim) {
        AttachEffect(completeEffectPath, effectRoot);
        UISoundTable::PlaySound(UISoundType::Clear);
        return true;
    }
    if (!told) return true;
    const auto count = [&](const Ref<UILabel>& label, int32_t score) {
        if (!label || score <= 0) return;
        TweenOptions options;
        options.seconds = step.duration;
        options.clock = TweenClock::Unscaled;
        GetWorld().GetTweens().Run(label.Get(), 0, 1, options, [label, score](float share) {
            if (label) label->SetText(Format("{0:N0}", int32_t(std::lround(double(score) * share))));
        });
    };
    count(labelCurScore, told->curScore);
    count(labelDefaultScore, told->defaultScore);
    count(labelSkipBonusScore, told->skipBonusScore);
    count(labelKillScore, told->killScore);
    count(labelTimeScore, told->timeScore);
    return true;
}

}  // namespace game
