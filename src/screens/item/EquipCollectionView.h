#pragma once

#include "screens/parts/item/ForgeViewParam.h"
#include "screens/parts/item/UIItemInfo.h"
#include "ui/UISwitcher.h"
#include "ui/UITab.h"
#include "ui/ViewBase.h"

namespace game {

struct EquipCollectionCategoryData;

/// A thing's place on the shelf: grey as long as the company never had one.
class UIEquipCollectionThing : public UIInfo<int32_t> {
    COMPONENT(UIEquipCollectionThing, UIInfo<int32_t>)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprIcon, sprRarity;
};
class UIEquipCollectionThingList : public UIList<UIEquipCollectionThing, int32_t> {
    COMPONENT(UIEquipCollectionThingList, UIList<UIEquipCollectionThing, int32_t>)
};

/// One compartment: a set, a shape of weapons, a family of runes.
struct UIEquipCollectionShelfSource {
    String name;
    List<int32_t> itemTypes = Empty;
    List<int32_t> counted = Empty;  // also those in the rows where it goes on; beside its name stands how many the company has had
};
class UIEquipCollectionShelf : public UIInfo<UIEquipCollectionShelfSource> {
    COMPONENT(UIEquipCollectionShelf, UIInfo<UIEquipCollectionShelfSource>)
public:
    void OnSelectThing(UIEquipCollectionThing& thing);
    UIEquipCollectionThingList* Things() const { return listThing.Get(); }

protected:
    void OnRefresh() override;

private:
    Ref<UILabel> labelName;
    Ref<UIEquipCollectionThingList> listThing;
};
class UIEquipCollectionShelfList : public UIList<UIEquipCollectionShelf, UIEquipCollectionShelfSource> {
    COMPONENT(UIEquipCollectionShelfList, UIList<UIEquipCollectionShelf, UIEquipCollectionShelfSource>)
};

/// Everything that there is of a kind of things, page by page, and what of it the company has ever had.
class EquipCollectionView : public ViewBaseEx<EquipCollectionViewParam> {
    COMPONENT(EquipCollectionView, ViewBaseEx<EquipCollectionViewParam>)
public:
    /// First out of the thing that is chosen.
    void CheckWhenBack(Func<void(bool)> callback) override;
    void OnSelectCategory(const String& key);
    void SelectThing(int32_t itemType);
    void LookCloser();
    void FindIt();

    using Shelves = List<Ptr<UIEquipCollectionShelfSource>>;
    /// In the order of the pages. Sets have a compartment each; a long row goes on in the next one.
    static Shelves ShelvesOf(const EquipCollectionCategoryData& category);
    /// Of each type once, in hundredths, rounded down.
    static int32_t GatherRate(const List<int32_t>& itemTypes);

protected:
    void ResetPrivateVariables() override {
        collected = 0;
        selected = sought = 0;
    }
    void OnStartup() override;
    void OnCleanup() override;

private:
    void OpenBook();
    void KeepChoice();
    const List<const EquipCollectionCategoryData*>& CategoryDatas() const;
    void ShowChoice();
    int32_t HeroBonus() const;

    Ptr<UISwitcherByInt> switchByCollectionViewType;
    Ref<UITabString> equipTabMode, runeTabMode, elStoneTabMode, petTabMode;
    Ref<UIEquipCollectionShelfList> listSet, listRow;  // small compartments side by side, or one below the other
    Ref<UIProgressBar> barGatherRate;
    Ref<UILabel> labelLocalGatherRate, labelTotalGatherRate, npcSpeech;
    Ptr<UISwitcherByBool> switcherByAnyEquipDetail;
    Ref<UIItemInfo> infoTargetEquipment;

    size_t collected = 0;              // kinds that the company had had when the page was drawn
    int32_t selected = 0, sought = 0;  // item types: the chosen one, and the one for which the player was sent here
};

}  // namespace game
