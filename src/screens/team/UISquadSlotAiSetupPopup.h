#pragma once

#include "screens/team/UITargetTacticsList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

class UISlide;
struct SquadSlotSchema;

/// How one hero of a squad fights by himself: whom he goes for, and whether he leads.
///
/// It stands beside the squad, where others can still be touched; the owner then hands it their places. A place is changed at once.
class UISquadSlotAiSetupPopup : public UIPopupBase {
    COMPONENT(UISquadSlotAiSetupPopup, UIPopupBase)
public:
    static UISquadSlotAiSetupPopup* Show(UIPopupCallback callback = nullptr);
    void ChangeSquadSlot(const Ptr<SquadSlotSchema>& slot);

    // Who leads is decided by the owner.
    void SetOnSetControlActor(Func<void()> ask) { setControlActorDelegate = std::move(ask); }
    void SetOnUnsetControlActor(Func<void()> ask) { unsetControlActorDelegate = std::move(ask); }
    void SetOnChangeTargetTactics(Func<void(const SquadSlotSchema&)> told) { changeTacticsDelegate = std::move(told); }
    void SetOnSlideOutCallback(Func<void()> told) { onSlideOutCallback = std::move(told); }

    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    void SetControlActor();
    void UnsetControlActor();
    void ResetAiSetup();
    void SlideOutPopup() { Close(); }
    void OnSelectedTargetTacticsListElem(UITargetTacticsListElem& element);

private:
    void Ask(const Func<void()>& owner);

    Ref<UILabel> labelTitle, labelTargetTacticsDesc;
    Ref<UITargetTacticsList> listTargetTactics;
    Ptr<UISwitcherByBool> switcherIsControlActor;
    Ref<UISlide> slidePopup;

    Ptr<SquadSlotSchema> squadSlotSchema;
    Func<void()> setControlActorDelegate, unsetControlActorDelegate, onSlideOutCallback;
    Func<void(const SquadSlotSchema&)> changeTacticsDelegate;
};

}  // namespace game
