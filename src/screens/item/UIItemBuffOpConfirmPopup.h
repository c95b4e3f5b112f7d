#pragma once

#include "screens/parts/item/UIItemInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// The old option or the new one? What was offered waits for this answer, even when the player leaves the game in between.
class UIItemBuffOpConfirmPopup : public UIPopupBase {
    COMPONENT(UIItemBuffOpConfirmPopup, UIPopupBase)
public:
    /// Hears Ok once it is decided.
    static void Show(const Ptr<ItemSchema>& item, UIPopupCallback callback = nullptr);
    /// Asks for every thing that still waits, one after the other.
    static void SettleAll();

    void KeepOld() { Decide(false); }
    void TakeNew() { Decide(true); }

private:
    void Decide(bool changeToNewOp);
    Ref<UIItemInfo> itemInfo;
    Ref<UIItemBuffOpInfo> oldBuffOpInfo, newBuffOpInfo;
    Ref<UILabel> incMileageLabel;               // what keeping the old one brings
    Ptr<UISwitcherByBool> switcherIsSame;       // chance has brought the old one again: there is nothing to choose
    Ptr<UISwitcherByBool> switcherIsOldBetter;  // the same trait, and weaker
    Ptr<ItemSchema> _item;
};

}  // namespace game
