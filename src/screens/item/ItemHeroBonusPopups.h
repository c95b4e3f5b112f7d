#pragma once

#include "data/ItemRecords.h"
#include "screens/item/UIItemCraftBuffOpGroupInfo.h"
#include "screens/parts/item/UIItemInfo.h"
#include "ui/UIPopupBase.h"
#include "ui/resource/UIGameResourceList.h"

namespace engine {
class UITexture;
}

namespace game {

/// What gear can do more for somebody.
class UIItemHeroBonusInfo : public UIInfo<const ItemHeroBonusData> {
    COMPONENT(UIItemHeroBonusInfo, UIInfo<const ItemHeroBonusData>)
    LAYOUT_ASKS((None, Name, Hero), (Always))
protected:
    void OnRefresh() override;

private:
    Ref<UITexture> texPortrait;  // of the first whom it suits
};
class UIItemHeroBonusListElem : public UIItemHeroBonusInfo {
    COMPONENT(UIItemHeroBonusListElem, UIItemHeroBonusInfo)
};
class UIItemHeroBonusList : public UIList<UIItemHeroBonusListElem, const ItemHeroBonusData> {
    COMPONENT(UIItemHeroBonusList, UIList<UIItemHeroBonusListElem, const ItemHeroBonusData>)
};

/// Who orders a piece of gear says for whom, and sees what it will do more for him.
class UIItemHeroBonusOptionSelectionPopup : public UIPopupBase {
    COMPONENT(UIItemHeroBonusOptionSelectionPopup, UIPopupBase)
public:
    /// `potentialTableType` says how strong its options can be. The callback hears the choice, and nothing when there is none.
    static void Show(const Ptr<ItemSchema>& item, int32_t potentialTableType, int32_t selectedHeroBonusType, int32_t selectedRaceType,
                     Func<void(int32_t heroBonusType, int32_t raceType)> onConfirm);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    void OnSelectedHeroBonus(UIItemHeroBonusListElem& elem);
    /// For bonuses that suit several.
    void OnSelectActor();

private:
    struct Choice {
        int32_t heroBonusType = 0, raceType = 0;
        bool operator==(const Choice&) const = default;
    };
    Choice Chosen() const { return {_item->heroBonus, _item->heroes.ValueAt(0)}; }
    void Choose(Choice choice);

    Ref<UIItemCraftBuffOpGroupInfo> infoCraftBuffOpGroup;
    Ref<UIItemHeroBonusList> listHeroBonus;
    Ref<UILabel> labelTitle, labelActorName;
    Ptr<UISwitcherByBool> switcherHasHero, switcherSuitsSeveral;

    Ptr<ItemSchema> _item;  // a copy: the caller's changes only by what he hears
    int32_t _potentialTableType = 0;
    Choice _old;
    Func<void(int32_t, int32_t)> _onConfirm;
};

/// What was made for somebody does less for others, or nothing: the player sees once more what it is, for whom, and what it takes.
class UIItemHeroBonusOptionConfirmPopup : public UIPopupBase {
    COMPONENT(UIItemHeroBonusOptionConfirmPopup, UIPopupBase)
public:
    /// 0 stands for nothing chosen, and for a thing that isn't known yet. Yes: he wants it so.
    static void Show(const String& msg, int32_t itemType, int32_t selectedHeroBonusType, int32_t selectedRaceType,
                     const GameResources& price, UIPopupCallback callback);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

private:
    /// Why these don't go together; null: they do.
    const char* WhyNot() const;

    Ref<UILabel> labelMsg, labelItemName, labelBonusName, labelActorName;
    Ref<UITexture> texPortrait;
    Ref<UIItemInfo> infoItem;
    Ref<UIGameResourceList> listPrice;
    Ptr<UISwitcherByBool> switcherHasHeroBonusType, switcherHasRaceType, switcherHasItem, switcherIsForHimAlone, switcherIsByLot;
    int32_t _itemType = 0, _selectedHeroBonusType = 0, _selectedRaceType = 0;
};

}  // namespace game
