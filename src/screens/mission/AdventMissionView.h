#pragma once

#include "data/TimeEventSystem.h"
#include "screens/mission/ChosenMission.h"
#include "screens/mission/MissionWidgets.h"
#include "screens/parts/mission/MissionViewParams.h"
#include "ui/UISwitcher.h"
#include "ui/ViewBase.h"

namespace game {

class UIRewardGenList;
class UISquadInfo;

/// One of the squads that meet a guest one after the other.
struct UIMissionSquadSource {
    int32_t place = 0;  // from 0
    ChosenMission mission;
};
class UIMissionSquadListElem : public UIInfo<UIMissionSquadSource> {
    COMPONENT(UIMissionSquadListElem, UIInfo<UIMissionSquadSource>)
public:
    void Edit() { onEdit(); }
    Func<void()> onEdit;
    /// How long he will still be out on the road.
    void ShowTimeAway(int64_t left);

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName, labelState;
    Ref<UISquadInfo> infoSquad;
    Ptr<UISwitcherByString> switcherByState;  // "Ready", "Empty", "Rests", "Away"
};
class UIMissionSquadList : public UIList<UIMissionSquadListElem, UIMissionSquadSource> {
    COMPONENT(UIMissionSquadList, UIList<UIMissionSquadListElem, UIMissionSquadSource>)
};

/// Guest Nights, and the battles of festivals: who comes, and which of three squads meets him. Who has fought rests until the next period.
class AdventMissionView : public ViewBaseEx<AdventMissionViewParam> {
    COMPONENT(AdventMissionView, ViewBaseEx<AdventMissionViewParam>)
public:
    void OnSelectedMissionElem(UIMissionListElem& elem);
    void OnSelectedDegreeElem(UIDegreeListElem& elem);
    void OnSelectedSquad(UIMissionSquadListElem& elem);
    void OnBattle() { Begin(false); }
    void OnContinuousBattle() { Begin(true); }
    void OnMoveToSquadView();
    /// After a battle its squad is still the chosen one, and rests.
    void OnNextSquad();
    void MoveToExpeditionView();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnCleanup() override;

private:
    const MissionSetData& Set() const;
    ChosenMission Chosen() const;
    int32_t NextPlace() const;
    bool IsAnybodyStrongEnough(int32_t place) const;
    void KeepSelection();

    bool IsAnybodyThere() const;
    void RefreshMissionList();
    void RenewDegree();
    void RefreshSquads();
    void RefreshDegree();
    void RefreshButtons();
    void WatchTimes();
    void WatchRoad();
    void WatchVisits(TimeEventSystem& times);
    TimeEventOnTimeResult LookAgain();
    void ShowWhatHasOpened();
    void Begin(bool doContinuousBattle);

    Ref<UIMissionList> listMission;
    Ref<UIDegreeList> listDegree;
    Ref<UIMissionSquadList> listSquad;
    Ref<UIMissionInfo> infoMission;
    Ref<UIMissionSetInfo> infoMissionSet;
    Ref<UIRewardGenList> rewardList;
    Ref<UITexture> textureMission;  // the whole screen
    Ref<UILabel> labelSuggestedTeamBattlePower, labelSquadPower, labelRemainedMissionResetTime, labelTryPrice, labelStars;
    List<Ref<UILabel>> labelEnergyCost = Empty;  // guests are met, others faced
    Ref<UISprite> sprTryPrice;
    Ptr<UISwitcherByBool> switcherCanDoBattle, switcherCanDoContinuousBattle, switcherHasMissionSetBattleCnt, switcherHasSquad,
        switcherIsNextSquadsTurn, switcherIsOverForToday, switcherHasNobodyFit, switcherSellsTry, switcherCanChoose;

    Ptr<MissionSchema> _missionSchema;
    int32_t _degree = 0, _multiSquadSubIdx = 0;
};

}  // namespace game
