#pragma once

#include "data/ForgeRecords.h"
#include "screens/parts/flow/RequestSequence.h"
#include "screens/parts/item/UIItemList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace game {

/// What has just been made.
class UIItemCraftEffectPopup : public UIPopupBase {
    COMPONENT(UIItemCraftEffectPopup, UIPopupBase)
public:
    static void Show(const Ptr<ItemSchema>& item, OwnedCallback<UIPopupResult> callback);

private:
    Ref<UIItemInfo> itemInfo;
};

/// Some recipes take one thing more, which the player chooses from his own.
class UIItemCraftCustomItemCostSelectPopup : public UIPopupBase {
    COMPONENT(UIItemCraftCustomItemCostSelectPopup, UIPopupBase)
public:
    /// The callback hears the chosen one's id, or an empty one.
    static void Choose(int32_t craftItemType, const String& selectedCustomItemCostId, OwnedCallback<String> callback);

    bool CheckCondition(const ItemSchema& item) const;
    bool CanSelectUsableItem(const ItemSchema& item) const { return !item.IsEquipped() && !item.locked && CheckCondition(item); }
    void OnSelectUsableItem(UIItemListElem& elem);
    void OnUnselectUsableItem(UIItemListElem& elem);
    void FindKind(UIItemListElem& elem);
    void Confirm();

private:
    void Init(int32_t craftItemType, const String& selectedId);

    Ref<UILabel> labelCond;
    Ref<UIItemList> listCustomItem, listUsableItem;
    Ptr<UISwitcherByBool> switcherByHasUsableItem, switcherByCanConfirm;

    const ItemCraftData* _craftData = nullptr;
    Ref<UIItemListElem> _selectedUsableItemElem;
    String _selectedCustomItemCostId;
};

}  // namespace game
