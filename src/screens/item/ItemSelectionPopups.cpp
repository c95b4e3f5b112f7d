/*
 * Two popups in which the player picks one thing: another item of a given type from those he owns,
 * or a hero from a list of races. Both Show methods open the popup first and then call Init, which
 * fills the list and may preselect an entry. The selection handlers keep the current pick in a
 * field, and the closing callback reads it from there. The item popup passes its pick on with any
 * result, so the caller has to look at the result; the hero popup gives a race only on Ok and 0
 * otherwise.
 */
#include "screens/item/ItemSelectionPopups.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "screens/parts/item/UIItemListSorter.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIItemSelectionPopup, labelTitle, labelGain, infoSelectedItem, infoTarget, listItem, switcherHasSelectedItem,
        switcherHasSelectableItem, switcherStrongerGoes)
METHODS(UIItemSelectionPopup, OnItemSelected, OnItemUnselected, OnSelectBtn, FindMore)
MEMBERS(UIItemActorCardSelectionPopup, labelTitle, listActor, actorFilter, selectedElem, switcherIsEmptyList)
METHODS(UIItemActorCardSelectionPopup, OnActorSelected, OnActorUnSelected, OnSelected)

// ---- one more of the same kind ----

void UIItemSelectionPopup::Show(int32_t reqItemType, const List<int32_t>& reqHeroes, const Ptr<ItemSchema>& excludeItem,
                                const Ptr<ItemSchema>& selectTargetItem, const String& gain,
                                Func<void(UIPopupResult, const Ptr<ItemSchema>&)> callback) {
    // The closing callback has to be handed over before the popup exists. Both share this holder,
    // which is empty at first and filled once Show returns.
    const auto opened = std::make_shared<Ref<UIItemSelectionPopup>>();
    *opened = UIPopupBase::Show<UIItemSelectionPopup>("Ui/Popup/Item/ItemSelectionPopup", [opened, callback](UIPopupResult result) {
        // The pick is passed on even if the popup was cancelled, and it is null when nothing was
        // selected.
        if (callback) callback(result, *opened ? (*opened)->_selectedItem : nullptr);
    });
    if (!*opened) return;
    Write((*opened)->labelGain, gain);
    (*opened)->Init(reqItemType, reqHeroes, excludeItem, selectTargetItem);
}

void UIItemSelectionPopup::Init(int32_t reqItemType, const List<int32_t>& reqHeroes, const Ptr<ItemSchema>& excludeItem,
                                const Ptr<ItemSchema>& selectTargetItem) {
    const auto suits = [&](const Ptr<ItemSchema>& item) {
        // No required heroes means that any will do. Otherwise the same heroes are needed, in any
        // order: {7, 9} matches an item for {9, 7}, but not one for {7} or for {7, 9, 3}.
        const bool hasHeroes =
            reqHeroes.empty() || (item->heroes.size() == reqHeroes.size() &&
                                  std::ranges::all_of(reqHeroes, [&](int32_t race) { return item->heroes.Contains(race); }));
        // The item that stays is left out by its _id, so another object for the same item is
        // recognised, too.
        return item->type == reqItemType && hasHeroes && (!excludeItem || item->_id != excludeItem->_id);
    };
    List<Ptr<ItemSchema>> items = Empty;
    std::ranges::copy_if(Team().items, std::back_inserter(items), suits);
    Write(labelTitle, Localizer::LTFormat(items.size() < 2 ? "ui.forge.another" : "code.uiitemselectionpopup.3",
                                          ItemDescTool::GetItemName(reqItemType)));
    // Kept for FindMore, which runs Init again with them, and for the comparison in
    // OnItemSelected.
    _staying = excludeItem;
    _heroes = reqHeroes;
    // Init can run more than once on the same popup, so the switchers are set back before anything
    // is selected again.
    Switch(switcherHasSelectedItem, false);
    Switch(switcherStrongerGoes, false);
    Switch(switcherHasSelectableItem, !items.empty());
    if (infoTarget && excludeItem) infoTarget->SetSource(excludeItem);
    if (!listItem) return;
    listItem->customSorter = UIItemListSorter::SpareFirst();
    // Locked and worn items stay visible in the list but can't be selected; the alert says why.
    // Locked is tested first, so an item that is both gives that message.
    listItem->selectionValidator = [](UIItemListElem& elem) {
        const ItemSchema& item = *elem.Source();
        if (item.locked) UIAlert::Refuse("code.uiitemselectionpopup.1");
        else if (item.IsEquipped()) UIAlert::Refuse("code.forgeviewcontextenchant.2");
        return !item.locked && !item.IsEquipped();
    };
    listItem->postProcessor = [](UIItemListElem& elem) { elem.SetTagActive("Lock", elem.Source()->locked); };
    listItem->SetSourceList(items).Renew();
    // The local list is sorted by the same rule as the one on display, so that the first free item
    // found below is also the first free one the player sees.
    listItem->customSorter(items);
    const auto free = std::ranges::find_if(items, [](const auto& item) { return !item->locked && !item->IsEquipped(); });
    // A wanted item goes before the first free one. If none is wanted and all are locked or worn,
    // offered is null and nothing is selected.
    const Ptr<ItemSchema> offered = selectTargetItem || free == items.end() ? selectTargetItem : *free;
    if (offered && !offered->_id.empty())
        listItem->SelectAndFocus([&](UIItemListElem& elem) { return elem.Source()->_id == offered->_id; });
}

void UIItemSelectionPopup::OnItemSelected(UIItemListElem& elem) {
    _selectedItem = elem.Source();
    if (infoSelectedItem) infoSelectedItem->SetSourceOf(&elem);
    Switch(switcherHasSelectedItem, true);
    // One of the two being higher is enough: against a staying item with awkLevel 2 and main
    // option 10, a pick with 1 and 12 turns this on. Without a staying item there is nothing to
    // compare.
    Switch(switcherStrongerGoes, _staying && (_selectedItem->awkLevel > _staying->awkLevel ||
                                              UIItemListSorter::MainOptionOf(*_selectedItem) > UIItemListSorter::MainOptionOf(*_staying)));
}
void UIItemSelectionPopup::OnItemUnselected(UIItemListElem&) {
    _selectedItem = nullptr;
    Switch(switcherHasSelectedItem, false);
    Switch(switcherStrongerGoes, false);
}
void UIItemSelectionPopup::CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) {
    // Only Yes needs a pick; leaving in any other way is let through.
    const bool isMissing = result == UIPopupResult::Yes && !_selectedItem;
    if (isMissing) UIAlert::Refuse("code.uiitemselectionpopup.2");
    answer(!isMissing);
}

void UIItemSelectionPopup::FindMore() {
    // The staying item is the only record of the type looked for, so without it there is nothing
    // to search.
    if (!_staying) return;
    UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeItemReward(_staying), nullptr,
                                          [self = Ref<UIItemSelectionPopup>(this)](UIPopupResult) {
        // Init gets the popup's own fields by reference and assigns them to themselves. If it
        // cleared _staying or _heroes first, it would lose its own arguments. No target is passed,
        // so the first free item is offered.
        if (self) self->Init(self->_staying->type, self->_heroes, self->_staying, nullptr);  // one may have been bought on the spot
    });
}

// ---- somebody's ----

void UIItemActorCardSelectionPopup::Show(const List<int32_t>& races, Func<void(int32_t race)> callback, const String& title,
                                         int32_t initialRaceType, const String& order) {
    // Shared with the closing callback, which is made before the popup is known. The caller's
    // callback is called without a test, so it must be set.
    const auto opened = std::make_shared<Ref<UIItemActorCardSelectionPopup>>();
    *opened = UIPopupBase::Show<UIItemActorCardSelectionPopup>(
        "Ui/Popup/Item/ItemActorCardSelectionPopup",
        [opened, callback](UIPopupResult result) { callback(result == UIPopupResult::Ok && *opened ? (*opened)->_selectedRaceType : 0); });
    if (*opened) (*opened)->Init(races, title, initialRaceType, order);
}

String UIItemActorCardSelectionPopup::TitleFor(int32_t itemType) {
    return Localizer::LTFormat("ui.forge.forwhom", ItemDescTool::GetItemName(itemType));
}

void UIItemActorCardSelectionPopup::Init(const List<int32_t>& races, const String& title, int32_t initialRaceType, const String& order) {
    Write(labelTitle, title.empty() ? Localizer::LT("code.uiitemactorcardselectionpopup.2") : title);
    // Set back before the preselection below, which may turn it on again.
    Switch(selectedElem, false);
    if (!listActor || !actorFilter) return;
    // The filter gets this function to report how many heroes are shown; the Ref guards against a
    // call after the popup is gone.
    const auto shown = [self = Ref(this)](int count) {
        if (self) Switch(self->switcherIsEmptyList, count == 0);
    };
    actorFilter->ListRaces(*listActor, races, shown, order);
    // Comes after the filter has filled the list, as there would be no element to find before. A
    // race that isn't listed matches none.
    if (initialRaceType != 0)
        listActor->SelectAndFocus([initialRaceType](UIActorListElem& elem) { return elem.Source()->race == initialRaceType; });
}

void UIItemActorCardSelectionPopup::OnActorSelected(UIActorListElem& elem) {
    _selectedRaceType = elem.Source()->race;
    Switch(selectedElem, true);
}
void UIItemActorCardSelectionPopup::OnActorUnSelected(UIActorListElem& elem) {
    // Guards against the order of events: on a change from 7 to 9 the list may report 9 as
    // selected before it reports 7 as unselected. 7 is then no longer the current race, and 9
    // stays.
    if (elem.Source()->race != _selectedRaceType) return;
    _selectedRaceType = 0;
    Switch(selectedElem, false);
}
void UIItemActorCardSelectionPopup::OnSelected() {
    // The list itself is asked whether something is selected. Ok is the one result for which the
    // callback gets the race; without a selection the popup stays open.
    if (listActor && !listActor->SelectedElems().empty()) return Ok();
    UIAlert::Refuse("code.uiitemactorcardselectionpopup.1");
}

}  // namespace game
