#pragma once

#include "screens/parts/flow/PauseAfterDeeds.h"
#include "screens/parts/hero/UIActorSelectionPopup.h"
#include "screens/team/SquadEditor.h"
#include "screens/team/SquadFigures.h"
#include "screens/team/SquadGrid.h"
#include "screens/team/UITargetTacticsList.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

class UIActorDetailInfo;
class UIFollowTarget;
class UISlide;
class SquadTacticsBalloonWidget;
class UISquadInfo;
class UISquadSlotAiSetupPopup;

/// The squads of one battle, by their numbers.
class UISquadTabs : public UITabInt {
    COMPONENT(UISquadTabs, UITabInt)
public:
    /// `isOpen`: null: all of them.
    void Show(const List<int32_t>& squadIdxs, int32_t chosen, bool (*isOpen)(int32_t squadIdx) = nullptr);
};

/// Who comes along: the heroes of a squad on their stage, and a card for each place.
///
/// Whatever is decided is SquadEditor's business. The screen is left once the server knows of it; whoever can't finish a squad may leave it
/// as it was.
class SquadView : public ViewBaseEx<SquadViewParam> {
    COMPONENT(SquadView, ViewBaseEx<SquadViewParam>)
public:
    void CheckWhenBack(Func<void(bool)> callback) override;
    void CheckWhenPush(Func<void(bool)> callback) override;

    // ---- which squad ----
    void OnChangeSquadIdx(int32_t squadIdx);
    void OnChangeDefAtkType(const String& type);
    void OnSetDefSquadIdx();

    // ---- who ----
    void OnSelectedSquadActor(UIActorListElem& element);
    void OnUnselectedSquadActor(UIActorListElem& element);
    void ShowActorSelectionPopup();
    void OnRemoveSelectedSquadActor();
    void SetAutoAssignSquad();
    void SetControlActor();
    void UnsetControlActor();
    void OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element);
    void SetTactics();
    void DoAutoAiSetup();
    void ShowSelectedActorDetailPopup();
    void HideSelectedActorDetailPopup();
    void OpenNextSquad();
    void Done();

protected:
    void ResetPrivateVariables() override;
    void OnStartup() override;
    void OnUpdate() override;
    void OnCleanup() override;
    virtual SquadEditor::Rules Rules() const { return SquadEditor::Rules::Squad; }

private:
    void Begin();
    void OpenSquad(int32_t squadIdx);
    void OfferActor();
    void ShowTabs(int32_t squadIdx);
    bool SaysNothing(const char* refusal);
    void RefreshLayout(const Ptr<ActorSchema>& chosen);
    void RefreshActorList(const Ptr<ActorSchema>& chosen);
    void RefreshSelectedSquadActorInfo();
    void RefreshState();
    void WatchRoad();
    void RefreshWords();
    Ptr<SquadSlotSchema> SelectedSlot() const;
    void RefreshTactics();
    void TacticsHaveChanged();
    void CloseTactics();
    bool ShowsGridTargetTacticses() const;
    void CreateGridTargetTacticses();
    void RefreshDefence();
    void OnTouched(const UITouch& touch);
    void OnCarried(const UITouch& touch);
    int32_t GetActorListIdx(const Ptr<ActorSchema>& hero) const;
    bool OnAssignNewActor(const Ptr<ActorSchema>& hero);
    void LeaveUnsaved(const String& why, Func<void(bool)> callback);
    void AskToLeaveUnsaved(const String& why, Func<void(bool)> callback);

    Ref<UIActorList> listSquadActor, listBreakIntoActors;
    Ref<UIActorInfo> infoSelectedActor;
    Ref<UISquadInfo> infoSquad;
    Ref<UIActorDetailInfo> actorDetailPopup;
    Ref<UILabel> labelTitle, labelSquadConstraintDesc, labelUsedSquadDesc, labelAway, labelTargetTacticsDesc;
    Ref<UIFollowTarget> crown;  // over whoever leads
    Ref<UITabString> tabDefAtkType;
    Ref<UISquadTabs> tabSquads;
    Ref<UITargetTacticsList> listTargetTactics;  // stands on the screen; without it tactics have a popup
    Ptr<UISwitcherByInt> switcherByDefSquadIdx;
    Ptr<UISwitcherByBool> switcherShowDefAtkTab, switcherIsFlagPvpSquad, switcherIsDefSquad, switcherIsSelectedDefSquad,
        switcherHasBreakIntoSlots, switcherEmptySquad, switcherIsUnfinished, switcherSelectedActorInfo, switcherHasAnyUsedActorInSquad,
        switcherIsExpeditionSquad, switcherUnsetControlActor, switcherIsControlActor, switcherVisibleActorDetailPopup, switcherCanChange,
        switcherCanFill, switcherHasRoom, switcherHasNextSquad, switcherIsOnStage, switcherLeavesOutReserves;

    SquadEditor editor;
    SquadFigures figures;
    SquadGrid grid;
    std::vector<Ref<SquadTacticsBalloonWidget>> _gridTargetTacticses;
    Ref<UISquadSlotAiSetupPopup> _squadSlotAiSetupPopup;
    Ptr<ActorSchema> selected;  // a blank one on an empty place; null: nobody
    int refusals = 0;           // to leave, one after the other
    double removedAt = -1;
    PauseAfterDeeds pause;
    bool isInited = false;
};

/// The league's squads, by the league's rules.
class FlagPvpSquadView : public SquadView {
    COMPONENT(FlagPvpSquadView, SquadView)
protected:
    SquadEditor::Rules Rules() const override { return SquadEditor::Rules::League; }
};

}  // namespace game
