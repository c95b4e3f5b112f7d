#pragma once

#include "screens/parts/hero/UIActorFilterPopup.h"
#include "screens/parts/item/UIItemList.h"

namespace game {

/// Which of the player's own things of one kind? The forge needs a second one beside the thing that grows.
class UIItemSelectionPopup : public UIPopupBase {
    COMPONENT(UIItemSelectionPopup, UIPopupBase)
public:
    /// `reqHeroes`: only those with exactly these bonus heroes; empty: any. Without a `selectTargetItem` the one that is missed least is
    /// chosen beforehand. The callback hears what was chosen, however the popup closed; null: nothing. `gain` says what becomes of it,
    /// and what the player gets for it.
    static void Show(int32_t reqItemType, const List<int32_t>& reqHeroes, const Ptr<ItemSchema>& excludeItem,
                     const Ptr<ItemSchema>& selectTargetItem, const String& gain,
                     Func<void(UIPopupResult, const Ptr<ItemSchema>&)> callback);
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;

    void OnItemSelected(UIItemListElem& elem);
    void OnItemUnselected(UIItemListElem& elem);
    void OnSelectBtn() { Yes(); }
    /// Where one more of the kind can be got.
    void FindMore();

private:
    void Init(int32_t reqItemType, const List<int32_t>& reqHeroes, const Ptr<ItemSchema>& excludeItem,
              const Ptr<ItemSchema>& selectTargetItem);

    Ref<UILabel> labelTitle, labelGain;
    Ref<UIItemInfo> infoSelectedItem, infoTarget;
    Ref<UIItemList> listItem;
    Ptr<UISwitcherByBool> switcherHasSelectedItem, switcherHasSelectableItem, switcherStrongerGoes;
    Ptr<ItemSchema> _selectedItem, _staying;
    List<int32_t> _heroes;  // that the other one must be for
};

/// For which hero? Cards that suit anybody, draws and some goods become somebody's.
class UIItemActorCardSelectionPopup : public UIPopupBase {
    COMPONENT(UIItemActorCardSelectionPopup, UIPopupBase)
public:
    /// `races` may be chosen; null: every hero there is. The callback hears the race, or 0. In the order "Collection" the company's own
    /// stand first.
    static void Show(const List<int32_t>& races, Func<void(int32_t race)> callback, const String& title = Empty,
                     int32_t initialRaceType = 0, const String& order = "OnlyCollectionRace");
    /// The title that asks who gets such a thing.
    static String TitleFor(int32_t itemType);

    int32_t SelectedRaceType() const { return _selectedRaceType; }
    void OnActorSelected(UIActorListElem& elem);
    void OnActorUnSelected(UIActorListElem& elem);
    void OnSelected();

private:
    void Init(const List<int32_t>& races, const String& title, int32_t initialRaceType, const String& order);

    Ref<UILabel> labelTitle;
    Ref<UIActorList> listActor;
    Ref<UIActorFilterPopup> actorFilter;
    Ptr<UISwitcherByBool> selectedElem, switcherIsEmptyList;
    int32_t _selectedRaceType = 0;
};

}  // namespace game
