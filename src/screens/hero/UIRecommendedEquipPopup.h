#pragma once

#include "screens/item/UIItemList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

/// What suits a hero, and where it can be got. What the company has already stands out.
class UIRecommendedEquipPopup : public UIPopupBase {
    COMPONENT(UIRecommendedEquipPopup, UIPopupBase)
public:
    /// `selectedTabStr`: "Weapon", "Armor", "Acc", "Rune" or "ElStone".
    static void Show(int32_t race, const String& selectedTabStr, UIPopupCallback callback);
    void OnChangeTab(const String& tabName);
    void OnSelectEquip(UIItemListElem& element);
    void ShowLocations();

private:
    void RefreshAcquiredItemList();
    void BuildItemList();

    Ref<UITabString> tabEquipType;
    Ref<UIItemList> listRecommendedEquip;
    Ref<UILabel> labelHeroName, labelEquipName;
    Ref<UITexture> texHeroPortrait;
    Ptr<UISwitcherByBool> switcherIsItemSelected, switcherHasEquip;

    int32_t _selectedRace = 0;
    List<Ptr<ItemSchema>> _itemSchemas;
    List<int32_t> acquired;  // types
};

}  // namespace game
