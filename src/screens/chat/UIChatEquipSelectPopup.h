#pragma once

#include "screens/parts/item/EquipFilterContext.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

/// Lets the player choose one of his better things, to show it to others.
class UIChatEquipSelectPopup : public UIPopupBase {
    COMPONENT(UIChatEquipSelectPopup, UIPopupBase)
public:
    static void Show(Func<void(const Ptr<ItemSchema>&)> selectCallback);
    void OnSelectedItem(UIItemListElem& elem);
    void SelectItem();
    void ChangeFilter(const String& tab);
    void ShowFilterPopup();
    /// As it is, or as it will be at its highest level.
    void SwitchToNormalTooltip() { Switch(switcherPotential, false); }
    void SwitchToPotentialTooltip() { Switch(switcherPotential, true); }

private:
    void RenewEquipList();
    static void Switch(const Ptr<UISwitcherByBool>& switcher, bool on) {
        if (switcher) switcher->Switch(on);
    }

    Ref<UITabString> tabFilter;
    Ref<UIItemList> listItem;
    Ref<UILabel> labelNothing;
    Ref<UIItemInfo> infoNormalTooltip, infoPotentialTooltip;
    Ref<GameObject> rootTooltip;
    Ptr<UISwitcherByBool> switcherHasFilterItem, switcherPotential;
    Ptr<EquipFilterContext> _itemFilterCtx;
    Ptr<ItemSchema> _selectedItem;
    Func<void(const Ptr<ItemSchema>&)> _selectCallback;
};

}  // namespace game
