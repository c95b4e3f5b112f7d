/*
 * Declares the context in which a manor, one of its degrees and a squad are picked and a battle is
 * begun, along with the list widgets for manors and squads. A list here is a UIList over an
 * element type that derives from UIInfo of its source, and the OnSelected handlers receive the
 * element that was picked. What has been picked is kept in _manor, _degree and _squad, so the
 * handlers and the methods that start a battle share it between calls.
 */
#pragma once

#include "data/ManorRecords.h"
#include "screens/manor/ManorDefenseView.h"
#include "screens/mission/MissionWidgets.h"
#include "ui/UISwitcher.h"

namespace game {

class UIRewardGenList;

/// A manor that one may go to, as a picture on a string.
class UIManorListElem : public UIInfo<ManorSchema> {
    COMPONENT(UIManorListElem, UIInfo<ManorSchema>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelRemainedTime;
    Ref<UITexture> texBannerImage;
    Ptr<UISwitcherByBool> switcherByIsAlwaysOpen;
};
class UIManorList : public UIList<UIManorListElem, ManorSchema> {
    COMPONENT(UIManorList, UIList<UIManorListElem, ManorSchema>)
};

/// One of the squads that hold a manor in turn.
struct UIManorSquadSource {
    int32_t place = 0;  // from 0
    // A word and not an enum, because the list element picks its look with a UISwitcherByString.
    String state;       // "Ready", "Empty", "Rests", "Away"
};
class UIManorSquadListElem : public UIInfo<UIManorSquadSource> {
    COMPONENT(UIManorSquadListElem, UIInfo<UIManorSquadSource>)
protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelNumber;
    Ptr<UISwitcherByString> switcherByState;
};
class UIManorSquadList : public UIList<UIManorSquadListElem, UIManorSquadSource> {
    COMPONENT(UIManorSquadList, UIList<UIManorSquadListElem, UIManorSquadSource>)
};

/// One house with its windows lit, and who dares: its steps, the squads, and the way to towers and hired hands.
class ManorDefenseViewContextManorList : public ManorDefenseViewContext {
    COMPONENT(ManorDefenseViewContextManorList, ManorDefenseViewContext)
public:
    void OnSelectedManorListElem(UIManorListElem& elem);
    void OnSelectedDegreeListElem(UIDegreeListElem& elem);
    void OnSelectedSquad(UIManorSquadListElem& elem);
    // Passes false for doContinuousBattle, so this asks Begin for a single battle.
    void StartBattle() { Begin(false); }
    void StartContinuousBattle();
    void MoveToSquadView();
    void MoveToLayoutView();
    void MoveToMercenarySlotView();
    void MoveToExpeditionView();
    void ShowRanking();
    void ShowRulePopup();

protected:
    void OnEnter() override;
    void OnExit() override;

private:
    void ChooseManor(int32_t manorType);
    int32_t FittingDegree() const;
    bool IsAnybodyRested() const;
    void RenewSteps();
    String StateOf(int32_t place) const;
    void RenewSquads();
    void WatchRoad();
    void Refresh();
    void WriteSquad();
    void WatchReset();
    void ShowWhatHasOpened();
    void KeepTowers();
    void Begin(bool doContinuousBattle);
    // Follows _manor and its cached row without a check, so it may be called once a manor has been
    // chosen and not before. It returns a reference into the cached data, not a copy.
    const ManorData& Manor() const { return *_manor->CachedData(); }
    // Gives a pointer, while AdvisedPower takes a reference, so a caller that passes one on to the
    // other has to rule out null first.
    const StageData* GetStageData() const;
    int32_t AdvisedPower(const StageData& stage) const;
    int32_t GetSquadIdx() const;
    bool IsAway(int32_t place) const;
    bool CanRepeat() const;

    Ref<UIManorList> manorList;
    Ref<UIDegreeList> degreeList;
    Ref<UIManorSquadList> squadList;
    Ref<UIRewardGenList> rewardList;
    Ref<UILabel> labelName, labelRemainedResetTime, labelRemainedBattleCnt, labelCost, labelMercenarySlotState, labelEnergyCost,
        labelSquadPower;
    Ptr<UISwitcherByBool> switcherCanDoBattle, switcherCanDoContinuousBattle, switcherHasSquad, switcherByHasRemainedBattleCnt,
        switcherMaySend, switcherCanChoose;

    // Empty until a manor is chosen. It shares the schema with its other holders, so changes made
    // to that object elsewhere show here as well.
    Ptr<ManorSchema> _manor;
    int32_t _degree = 0, _squad = 0;
};

}  // namespace game
