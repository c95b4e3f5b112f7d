#pragma once

#include "screens/parts/item/UIItemList.h"
#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"

namespace game {

/// How far somebody has looked through what suits a hero. Whoever opens the popup keeps it, and opens it at the same place again.
struct RecommendedEquipPlace {
    String tab;            // "Weapon", "Armor", "Acc", "Rune" or "ElStone"
    int32_t itemType = 0;  // what is chosen there
};

/// Clothes that belong together.
struct UIRecommendedEquipSetInfoSource {
    int32_t itemSetBonusType = 0;
    List<Ptr<ItemSchema>> itemSchemas = Empty;
};
class UIRecommendedEquipSetInfo : public UIInfo<UIRecommendedEquipSetInfoSource> {
    COMPONENT(UIRecommendedEquipSetInfo, UIInfo<UIRecommendedEquipSetInfoSource>)
public:
    void OnSelectItem(UIItemListElem& element);
    UIItemList* Items() const { return itemList.Get(); }

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelSetName, labelSetBonus;
    Ref<UIItemList> itemList;
};
class UIRecommendedEquipSetList : public UIList<UIRecommendedEquipSetInfo, UIRecommendedEquipSetInfoSource> {
    COMPONENT(UIRecommendedEquipSetList, UIList<UIRecommendedEquipSetInfo, UIRecommendedEquipSetInfoSource>)
};

/// What suits a hero, and where it can be got. What the company has already stands out.
class UIRecommendedEquipPopup : public UIPopupBase {
    COMPONENT(UIRecommendedEquipPopup, UIPopupBase)
public:
    static void Show(int32_t race, const Ptr<RecommendedEquipPlace>& place, UIPopupCallback callback);
    void OnChangeTab(const String& tabName);
    void OnSelectEquip(UIItemListElem& element);
    void ShowLocations();
    void OnEquipCollectionBtnClick();

    /// In the shade while the company has none.
    void MarkMissing(UIItemListElem& element) const;

private:
    void RefreshAcquiredItemList();
    void LookAgain();
    void TellUse();
    void BuildItemList();
    void FocusAndSelect(int32_t itemType);
    String WhyItSuits(const ItemSchema& item) const;

    Ref<UITabString> tabEquipType;
    Ref<UIItemList> listRecommendedEquip;
    Ref<UIRecommendedEquipSetList> listRecommendedSetItem;
    Ref<UILabel> labelHeroName, labelEquipName, labelEquipBonus;
    Ref<UITexture> texHeroPortrait;
    Ptr<UISwitcherByBool> switcherIsItemSelected, switcherHasEquip, switcherIsSetArmor;

    int32_t _selectedRace = 0;
    Ptr<RecommendedEquipPlace> _place;
    Ptr<ItemSchema> _selected;
    List<Ptr<ItemSchema>> _itemSchemas;
    List<int32_t> acquired;  // types
};

}  // namespace game
