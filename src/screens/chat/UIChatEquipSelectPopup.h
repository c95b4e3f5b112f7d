#pragma once

#include "screens/item/UIItemList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// Lets the player choose one of his better things, to show it to others.
class UIChatEquipSelectPopup : public UIPopupBase {
    COMPONENT(UIChatEquipSelectPopup, UIPopupBase)
public:
    static void Show(Func<void(const Ptr<ItemSchema>&)> selectCallback);
    void OnSelectedItem(UIItemListElem& elem);
    void SelectItem();

private:
    void RenewEquipList();
    Ref<UIItemList> listItem;
    Ref<UIItemInfo> infoNormalTooltip;
    Ref<GameObject> rootTooltip;
    Ptr<UISwitcherByBool> switcherHasFilterItem;
    Ptr<ItemSchema> _selectedItem;
    Func<void(const Ptr<ItemSchema>&)> _selectCallback;
};

}  // namespace game
