#pragma once

#include "engine/object/Routine.h"
#include "screens/hero/HeroView.h"
#include "screens/parts/hero/UIActorInfoDetailPopup.h"
#include "screens/parts/item/UIItemCompareInfo.h"
#include "screens/parts/item/UIItemList.h"

namespace game {

class UIModelViewer;

/// What the hero wears, and what the chosen thing would change. One class for gear, runes, lamp glass and pets: the tab's name says which.
class HeroViewContextGear : public HeroViewContext {
    COMPONENT(HeroViewContextGear, HeroViewContext)
public:
    void OnSelectedActor(const Ptr<ActorSchema>& hero) override;
    void OnAccountChanged() override;
    String GetCameraZoomOutConfigName() const override { return "HeroView_Equip"; }
    bool OnWhenBackCallback() override;

    void ChangeEquipSet(int32_t presetIdx);
    void OnChangeEquipTypeTab(const String& tab);
    void OnShowFilterPopup();
    void OnSelectedEquippedItem(UIItemListElem& element);
    void OnSelectedUnequippedItem(UIItemListElem& element);
    void OnUnselectedItem(UIItemListElem&);
    void Wear();
    void TakeOff();
    void Lock();
    /// All that it does, and what it could become.
    void LookCloser();
    void MoveToForge();
    void DoAutoEquip();
    void DoAutoUnequip();
    void OpenRuneCostLevelUpPopup();
    void ShowRecommendedEquip();

    // ---- selling: what is touched on the shelf is sold together ----
    void SwitchToSellMode() { SetSelling(true); }
    void SwitchToEquipMode() { SetSelling(false); }
    void ExtendBagSize();
    void SellItem();
    void KeepAfterAll(UIItemListElem& element);

protected:
    void ResetPrivateVariables() override;
    void OnEnter() override;
    void OnExit() override;
    void OnCleanup() override;

private:
    List<Ptr<ItemSchema>> Spare() const;
    void Renew();
    void KeepInHand(void (HeroViewContextGear::*renew)());
    void RenewEquippedItemList();
    void RenewUnequippedItemList();
    void ChooseUsable();
    void ChoosePlaceFor(const ItemSchema& thing, int32_t slot);
    void SetMarks(UIItemListElem& element) const;
    void SetTags(UIItemListElem& element) const;
    void RefreshCompareTags();
    /// Where a thing would go; 0: nowhere.
    void LightPlace(int32_t slot);
    EquipSlotType ChosenPlace() const;
    void ShowOutfits();
    List<Ptr<ItemSchema>> WornIn(int32_t presetIdx) const;
    void ShowPet(const List<Ptr<ItemSchema>>& worn);
    void OpenRecommendedEquip(const Ptr<RecommendedEquipPlace>& place);
    engine::Routine Compare();
    engine::Routine LookForBetter();
    int32_t BagId() const;
    void RefreshBagSize();
    void HoldOutFor(EquipSlotType place);
    /// Asks first; then it lies among what is to be sold.
    void TakeOffToSell(const Ptr<ItemSchema>& item);
    void ShowChoice(const Ptr<ItemSchema>& item, bool isWorn);
    /// The amber button, unless "Wear the best" is.
    void LightNext() const;
    void OpenTabOf(const ItemSchema& item);
    void Changed(bool done);
    /// A flare where it is now.
    void PutOn(const Ptr<ItemSchema>& item);
    int32_t SlotFor(const ItemSchema& item) const;
    /// The hero as he would be with the thing at that place; without one: as he would be without what is there.
    Ptr<ActorSchema> HeroWith(const Ptr<ItemSchema>& item, int32_t slot) const;
    int32_t PowerWith(const Ptr<ItemSchema>& item, int32_t slot) const;
    bool TellStronger();
    Ptr<UIItemInfoParam> AboutItems() const;
    void Remember();
    void KeepFilter();
    void MarkAsSeen() const;
    void SetSelling(bool value);
    void RefreshSellInfo();

    Ref<UIActorInfo> infoActor;
    Ref<UIItemList> listEquippedItem, listUnequippedItem, listToSell;
    Ref<UIItemInfo> infoItem;
    Ref<UIActorAbilityCompareInfo> infoCompare;  // his figures, and what the chosen thing would change
    Ref<UIItemCompareInfo> infoDifference;       // the chosen thing beside the one that is worn at its place
    Ref<UITabInt> tabEquipSet;
    Ref<GameObject> objDefaultPresetHasEquipped, objRaidPresetHasEquipped, objPvpPresetHasEquipped;  // on the outfits that hold something
    Ref<UIModelViewer> modelViewer;                                                                  // the pet
    Ref<UITabString> tabEquipType;
    Ref<UILabel> labelPower, labelBagSize, labelEquippedRuneCost, labelTotalSellPrice, labelSellEquipCount, labelWhoCan;
    Ptr<UISwitcherByBool> switcherHasItemOfEquipType, switcherHasChoice, switcherIsWorn, switcherLocked, switcherCanAutoEquip,
        switcherHasBetter, switcherCanRaiseLimit, switcherCanAutoUnequip, switcherCanWear, switcherIsNext, switcherReplaces,
        switcherIsSelling, switcherIsSelectedItemToSell;
    Ptr<UISwitcherByBool> switcherIsNoDefaultAndHasNoEquippedItem;  // the road's things count here
    Ptr<UISwitcherByBool> switcherIsFromElsewhere;                  // what the chip lists, than the page's other things
    Ptr<UISwitcherByBool> switcherCanAdvise;                        // not while he sells
    // ---- what a young company has no use for yet isn't there ----
    Ptr<UISwitcherByBool> switcherHasOutfits, switcherHasMany, switcherHasForge, switcherCanExtend;

    Ptr<EquipFilterContext> _filterCtx;
    Ptr<ItemSchema> chosen;
    EquipSlotType touchedPlace{};  // a free one, until something is put on
    bool isSelling = false;
    bool hasBetter = false, weakens = false;  // "Wear the best" has something; the chosen thing would make him weaker
    List<Ptr<ItemSchema>> toSell = Empty;
    engine::RoutineHandle comparing, lookingForBetter;
    size_t compared = 0;  // so many have been looked at
};

}  // namespace game
