#pragma once

#include "screens/mission/ChosenMission.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace engine {
class UIButton;
class UILabel;
class UISprite;
class UITexture;
}  // namespace engine

namespace game {

class UIDegreeList;
class UIDegreeListElem;
class UIMissionInfo;
class UIRewardGenList;
class UISquadInfo;
struct MissionData;
struct StageData;

/// One everyday mission: the player chooses difficulty and step, sees who goes, what it costs and what it gives, and sets out.
///
/// After a battle the screen comes back and points at the step that has just opened.
class NormalMissionEntryView : public ViewBaseEx<NormalMissionEntryViewParam> {
    COMPONENT(NormalMissionEntryView, ViewBaseEx<NormalMissionEntryViewParam>)
public:
    // ---- the controls ----
    void OnBattle();
    void OnContinuousBattle();
    void OnPrevHigherDegreeSelected() { StepDifficulty(-1); }
    void OnNextHigherDegreeSelected() { StepDifficulty(1); }
    void OnSelectedLowerDegree(UIDegreeListElem& element);
    void MoveToSquadView();
    void MoveToExpeditionView();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    const MissionData& Data() const;
    int32_t Degree() const;
    ChosenMission Chosen() const { return {Param()->missionSchema, Degree(), _squadIdx}; }
    int32_t CurrentDifficulty() const;
    void KeepSelection();

    void ChooseFirstDegree();
    void SelectDifficulty(int32_t difficulty);
    void StepDifficulty(int32_t step);
    /// Null: the difficulty beside the present one can be chosen.
    String WhyNoStep(int32_t step) const;
    void ShowWhatHasOpened();

    void RefreshAll();
    void RefreshSquad();
    void RefreshViewBackgroundActors();
    void RefreshRewardList();
    void RefreshLowerDegreeProgress(int32_t difficulty, int32_t minHigher, int32_t maxHigher);
    void WatchTimes();
    /// There are battles for which the squad could set out by itself, or it is out on the road, or back from there.
    const char* WhyNotSend() const;

    void Begin(bool doContinuousBattle);

    Ref<UIDegreeList> difficultyDegreeList;
    Ref<UISquadInfo> squadInfo;
    Ref<UIMissionInfo> missionInfo;
    Ref<UIRewardGenList> rewardList;
    Ref<UILabel> labelDifficultyName, labelSuggestedTeamBattlePower, labelModelName, labelDifficultyDegreeProgress,
        labelRemainedmissionEntryCountInitTime, labelAway, labelEnergyCost, labelEnergyEach, labelEnemyLevel, labelSquadPower,
        labelTryPrice, labelStars;
    Ref<UISprite> sprTryPrice;
    Ptr<UISwitcherByBool> switcherHasSquad, switcherIsSquadInExpedition, switcherCanDoBattle, switcherCanDoContinuousBattle,
        switcherHasSquadAndSoloType, switcherHasSuggestedPower, switcherSellsTry, switcherIsOverForToday, switcherCanSend,
        switcherLeavesOutStronger;

    Ref<UIButton> buttonEasier, buttonHarder;

    List<int32_t> shownRaces = Empty;  // on the stage
    int32_t _higherDegree = 0, _lowerDegree = 0, _squadIdx = 0;
};

}  // namespace game
