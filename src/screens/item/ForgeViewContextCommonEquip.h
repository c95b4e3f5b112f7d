#pragma once

#include "screens/item/ForgeView.h"
#include "screens/parts/item/UIItemList.h"

namespace game {

/// The thing that was chosen from the forge's shelf, as it is or as it could become.
class ForgeViewToolTipWidget : public UIInfo<ItemSchema> {
    COMPONENT(ForgeViewToolTipWidget, UIInfo<ItemSchema>)
public:
    Func<void()> ActionDelegate, LockDelegate;

    void Show(const Ptr<ItemSchema>& item);
    void Hide() { Object().SetActive(false); }
    void SwitchToPotential() { Switch(true); }
    void SwitchToNormal() { Switch(false); }
    void Action() { ActionDelegate(); }
    void Lock() { LockDelegate(); }

protected:
    void OnRefresh() override;

private:
    void Switch(bool isGrown);

    Ref<UIItemInfo> selectedItemTooltipBySelectMode, selectedItemTooltipPotentialInfo;
    Ptr<UISwitcherByBool> switcherTooltipPotential, switcherLocked;
};

/// Which thing shall be worked on? Whoever comes to the forge without one chooses it here: from what heroes wear, outfit by outfit, or
/// from the bag. The open tab goes on with it.
class ForgeViewContextCommonEquip : public ForgeViewContext {
    COMPONENT(ForgeViewContextCommonEquip, ForgeViewContext)
public:
    void ChangeEquipTab(const String& tab);
    void OnSelectedItem(UIItemListElem& elem);
    void OnUnselectedItem(UIItemListElem& elem);
    void OnViewBackgroundChanged() override { Ask(); }
    void OnAccountChanged() override;
    /// Back to the thing that was on the anvil when the player wanted another one; false when there is none.
    bool GoOnAsBefore();

protected:
    void ResetPrivateVariables() override { _targetEquip = nullptr; }
    void OnEnter() override;
    void OnExit() override;

private:
    void ShowOutfits();
    void Ask();
    List<Ptr<ItemSchema>> Things() const;
    void Renew();
    void LockItem();
    void ChangeToActionMode();
    void GoOnWith(const ItemSchema& item);

    Ref<UITabString> tabEquip;  // an outfit, or "Unequipped"
    Ref<UIItemList> listItem;
    Ref<ForgeViewToolTipWidget> toolTip;
    Ptr<UISwitcherByBool> switcherHasItems;

    Ptr<ItemSchema> _targetEquip;
    String workedOn = NilId;  // when the player wanted another
    bool isEntering = false;
};

}  // namespace game
