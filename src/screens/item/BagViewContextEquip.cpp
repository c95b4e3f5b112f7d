/*
 * Drives the bag tabs for things that heroes wear, where one thing can be looked at and used, or
 * several sold. Entering restores the filter, chip and choice, then renews the list once; chips,
 * the filter popup, account changes and sales renew it again. The list reports selections to
 * OnSelectedItem and OnUnselectedItem, which move the tooltip and, in sell mode, keep _sellList up
 * to date. Sale choices are kept as ids, so they outlive the list elements. The sort order and the
 * list's height depend on the mode, so leaving sell mode has to put both back.
 */
#include "screens/item/BagViewContextEquip.h"

#include <algorithm>

#include "account/item/ItemDeals.h"
#include "account/progress/UnlockDescTool.h"
#include "account/team/Session.h"
#include "account/team/TeamSaveData.h"
#include "core/ByItself.h"
#include "core/TimeUtil.h"
#include "data/HeroRecords.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "engine/ui/UILabel.h"
#include "engine/ui/UIPanel.h"
#include "engine/ui/UIScrollView.h"
#include "engine/ui/UISprite.h"
#include "engine/ui/UIToggle.h"
#include "screens/parts/item/BagSequences.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "screens/parts/item/UIForgeQuickMenuPopup.h"
#include "screens/parts/item/UIItemSheetPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(BagViewContextEquip, rootTooltip, infoNormalTooltip, infoPotentialTooltip, scrollViewsTooltip, labelTotalSellPrice,
        labelSellEquipCount, switcherLocked, switcherCanUse, switcherCanSell, switcherPotential, switcherByMode, sprSellInfoBg)
METHODS(BagViewContextEquip, SwitchToNormalTooltip, SwitchToPotentialTooltip, SwitchToNormalMode, SwitchToSellMode, SellItem, LockItem,
        UseItem, ShowFilterPopup, ShowSheet)

namespace {

/// What differs from tab to tab. An unknown one is like the first.
struct Tab {
    const char* name;
    Ptr<EquipFilterContext> (*filter)();
    void (TeamSaveData::*markAsSeen)(int64_t);
    const char* sellCount;
};
// Gives each tab a plain function pointer that makes its own kind of filter, returned as the
// common base type.
template <class Context>
Ptr<EquipFilterContext> Make() {
    return std::make_shared<Context>();
}
const Tab& TabOf(const String& name) {
    static const Tab tabs[] = {
        {"Equip", Make<EquipFilterContext>, &TeamSaveData::SetLatestEquipmentTimestamp, "code.bagviewcontextequip.7"},
        {"Rune", Make<EquipRuneFilterContext>, &TeamSaveData::SetLatestRuneTimestamp, "code.bagviewcontextequip.10"},
        {"ElStone", Make<EquipElStoneFilterContext>, &TeamSaveData::SetLatestElStoneTimestamp, "code.bagviewcontextequip.11"},
        {"Pet", Make<EquipPetFilterContext>, &TeamSaveData::SetLatestPetTimestamp, "code.bagviewcontextequip.12"},
    };
    for (const Tab& tab : tabs)
        if (name == tab.name) return tab;
    // The first row doubles as the fallback, so its place in the table matters.
    return tabs[0];
}

}  // namespace

// With the filter dropped, the next OnEnter makes a new one unless the parameter brings one.
void BagViewContextEquip::ResetPrivateVariables() {
    _selectedItem = nullptr;
    _itemFilterCtx = nullptr;
    _curModeType = ModeType::Normal;
    _curTooltipModeType = TooltipModeType::Normal;
    _sellList.clear();
}

// ---- coming and going ----

void BagViewContextEquip::OnEnter() {
    BagViewParam::EquipContextParam& param = Param()->equipContextParam;
    _sellList.clear();
    // A filter handed over in the parameter goes before the one the tab still holds.
    if (param.startupEquipFilterCtx) _itemFilterCtx = param.startupEquipFilterCtx;
    if (!_itemFilterCtx) _itemFilterCtx = TabOf(GetName()).filter();  // else it is as he left it for another tab
    _curModeType = ModeType::Normal;
    if (switcherByMode) switcherByMode->Switch("Normal");
    if (listItem) listItem->SetSelectMode(UIListSelectMode::SingleSelect);
    // Setting up the chip calls ChangeFilter, which then just notes the chip in the filter.
    // Without the flag the list would be built here and again below.
    isEntering = true;
    if (tabFilter) tabFilter->Init(_itemFilterCtx->EquipType());
    isEntering = false;
    // Renews the list and then looks for the wanted thing. With NilId neither list has a match,
    // the choice is left alone, and ChooseAgain brings back what was chosen before the tab was
    // left.
    ChooseOrNext(param.startupEquipId, [this] { RenewEquipList(); });
    if (param.startupEquipId == NilId) ChooseAgain();
    // Comes after the choice, because showing a tooltip applies the mode that was current until
    // then.
    SwitchTooltip(param.startupTooltipMode == "Potential" ? TooltipModeType::Potential : TooltipModeType::Normal);
    RefreshSelection();
    RefreshBagSize();
    // What was handed over holds for one entry. Otherwise the next visit would jump to the same
    // thing again.
    param = {};
}

void BagViewContextEquip::OnExit() {
    // Has to come before the list is cleared and set back to single selection, as it reads both
    // the choice and the select mode.
    KeepChoice();
    if (listItem) {
        listItem->Clear();
        listItem->SetSelectMode(UIListSelectMode::SingleSelect);
    }
    MarkAsSeen();
    // EndSellOrder tests the mode, so it goes before the mode is reset. ResizeList reads the mode
    // too, and goes after, to give the list its full height back.
    EndSellOrder();
    _curModeType = ModeType::Normal;
    ResizeList();
}

/// The plainest come first only while he sells.
void BagViewContextEquip::EndSellOrder() {
    if (_curModeType == ModeType::Sell) _itemFilterCtx->isAscending = false;
}
void BagViewContextEquip::Remember() {
    BagViewParam::EquipContextParam& param = Param()->equipContextParam;
    // The filter is handed on as a shared pointer and the tab comes back in normal mode, so the
    // order used for selling must not travel with it.
    EndSellOrder();
    param.startupTooltipMode = _curTooltipModeType == TooltipModeType::Potential ? "Potential" : "Normal";
    param.startupEquipFilterCtx = _itemFilterCtx;
    if (_selectedItem) param.startupEquipId = _selectedItem->Source()->_id;
}

void BagViewContextEquip::MarkAsSeen() const {
    // Each tab has its own time mark, picked from the table as a pointer to a member function.
    // Without save data nothing is noted.
    if (TeamSaveData* seen = Session::Instance().TeamSaveData()) (seen->*TabOf(GetName()).markAsSeen)(Now());
}

// ---- the shelf ----

void BagViewContextEquip::ChangeFilter(const String& tab) {
    if (!_itemFilterCtx) return;
    _itemFilterCtx->SetEquipType(tab);
    // The chip is stored in the filter even while entering; just the renewal is held back, since
    // OnEnter does it itself.
    if (!isEntering && listItem) listItem->KeepChosen([this] { RenewEquipList(); });
}

/// Also what heroes wear.
List<Ptr<ItemSchema>> BagViewContextEquip::Things() {
    // Worn things come from all presets of each hero and stand before those in the team's own
    // list. The list is gathered anew on each call, so it can be compared with what is on show.
    const TeamSchema& team = Team();
    List<Ptr<ItemSchema>> items = Empty;
    for (const auto& hero : team.actors)
        for (const auto& worn : hero->GetAllPresetEquips()) items.push_back(worn);
    items.insert(items.end(), team.items.begin(), team.items.end());
    return items;
}

/// What is in the player's hand stays there.
void BagViewContextEquip::OnAccountChanged() {
    // The list is rebuilt just when its things differ; many account changes touch none of them,
    // and rebuilding would disturb the player.
    if (listItem && listItem->Sources() != Things()) {
        // While selling, NilId makes ChooseOrNext leave the selection alone; the chosen things are
        // marked again from _sellList. The id is copied, as the renewal drops _selectedItem.
        const String held = _selectedItem && _curModeType == ModeType::Normal ? _selectedItem->Source()->_id : NilId;
        ChooseOrNext(held, [this] { RenewEquipList(); });
    }
    RefreshBagSize();
}

void BagViewContextEquip::RenewEquipList() {
    // _selectedItem points to a list element that may stand for another thing after the renewal,
    // so it is let go of first.
    ShowTooltip(nullptr);
    if (!listItem) return;
    // Runs for elements as the list fills them, and sets the toggle of those already chosen for
    // sale. OnSelectedItem knows such ids and ignores the repeated report.
    listItem->postProcessor = [this](UIItemListElem& elem) {
        SetTags(elem);
        if (UIToggle* toggle = _sellList.Contains(elem.Source()->_id) ? elem.Object().Get<UIToggle>() : nullptr) toggle->Set(true);
    };
    listItem->customSorter = UIEquipFilterPopup::SorterOf(*_itemFilterCtx, ViewType::NoView);
    listItem->kindTypeFilters = UIEquipFilterPopup::Filter(*_itemFilterCtx);
    // What is chosen for sale stays so, under whichever chip it lies.
    const List<String> kept = std::exchange(_sellList, Empty);
    // Unselecting reports to OnUnselectedItem, which erases ids from _sellList. The ids are
    // therefore set aside before and put back after.
    listItem->UnselectAll();
    _sellList = kept;
    listItem->SetSourceList(Things()).Renew();
    if (_curModeType == ModeType::Sell) RefreshSellInfo();
    // The untouched clip region is measured once, on a renewal in normal mode. Measured again
    // while selling, the shortened region would be taken for the full one, and the list would
    // shrink further each time.
    if (const UIScrollView* scroll = listItem->ScrollView(); scroll && !_itemListBaseRegion)
        if (const UIPanel* panel = scroll->Object().Get<UIPanel>()) _itemListBaseRegion = {panel->ClipCenter(), panel->ClipSize()};
    Switch(switcherHasFilterItem, listItem->FilteredSourceCount() > 0);
    Switch(switcherIsFromElsewhere, _itemFilterCtx->EquipType() == "ElStoneSub");
}

void BagViewContextEquip::SetTags(UIItemListElem& elem) const {
    elem.SetTagActive("Potential", _itemFilterCtx->sorterType == "Potential");
    // Worn things are marked just while selling, where the mark explains why they can't be chosen.
    elem.SetTagActive("Equipped", _curModeType == ModeType::Sell && elem.Source()->IsEquipped());
    elem.SetTagActive("Lock", elem.Source()->locked);
}
void BagViewContextEquip::RefreshEquipListTags() {
    if (!listItem) return;
    // Updates the elements in place, without a renewal, so the choice and the scroll position
    // stay. Elements that hold nothing are passed over.
    for (UIItemListElem* elem : listItem->ContElems())
        if (elem && elem->Source()) SetTags(*elem);
    listItem->RefreshAllTagsOfElems();
}

void BagViewContextEquip::ShowFilterPopup() {
    // The popup works on the tab's own filter object, so the renewal afterwards finds the new
    // settings there. The tab may be gone when the popup answers, hence the Ref.
    UIEquipFilterPopup::Show(_itemFilterCtx, [tab = Ref<BagViewContextEquip>(this)](bool canRenew) {
        if (tab && canRenew && tab->listItem) tab->listItem->KeepChosen([&tab] { tab->RenewEquipList(); });
    });
}

// ---- the thing in one's hand ----

void BagViewContextEquip::OnSelectedItem(UIItemListElem& elem) {
    const Ptr<ItemSchema> item = elem.Source();
    if (!item) return;
    if (_curModeType == ModeType::Sell) {
        // Without this a renewed list would enter the same id twice, and its price would be
        // counted twice.
        if (_sellList.Contains(item->_id)) return;  // chosen before the list was made anew
        if (item->locked || item->IsEquipped()) {
            // The list has selected the element already, so a refusal has to take that back.
            // Comparing addresses hits exactly the element that was tapped. A thing both locked
            // and worn gets the message about the lock.
            listItem->Unselect([&elem](UIItemListElem& other) { return &other == &elem; });
            return UIAlert::Refuse(item->locked ? "code.bagviewcontextequip.8" : "code.bagviewcontextequip.6");
        }
        _sellList.push_back(item->_id);
        RefreshSellInfo();
    }
    ShowTooltip(&elem);
}

void BagViewContextEquip::OnUnselectedItem(UIItemListElem& elem) {
    if (_curModeType == ModeType::Sell && elem.Source()) {
        // Erasing an id that isn't in the list does no harm, as happens when a refused element is
        // unselected.
        std::erase(_sellList, elem.Source()->_id);
        RefreshSellInfo();
    }
    ShowTooltip(nullptr);
}

// Sets the selection that the buttons work on, and shows or hides the tooltip with it. Null clears
// both.
void BagViewContextEquip::ShowTooltip(UIItemListElem* elem) {
    _selectedItem = elem;
    Show(rootTooltip, elem != nullptr);
    RefreshSelection();
    if (!elem) return;
    const Ptr<ItemSchema> item = elem->Source();
    if (infoNormalTooltip) infoNormalTooltip->SetSource(item);
    if (infoPotentialTooltip) {
        // The preview raises the level on a clone. Set on the item itself, it would change the
        // team's own record.
        const Ptr<ItemSchema> grown = Clone(item);
        grown->level = item->CachedMaxLevel();
        infoPotentialTooltip->SetSource(grown);
    }
    SwitchTooltip(_curTooltipModeType);
}

void BagViewContextEquip::SwitchTooltip(TooltipModeType mode) {
    _curTooltipModeType = mode;
    Switch(switcherPotential, mode == TooltipModeType::Potential);
    // A long text may have been scrolled down, so each newly shown tooltip starts at the top.
    for (const auto& scroll : scrollViewsTooltip)
        if (scroll) scroll->ResetPosition();
}

void BagViewContextEquip::RefreshSelection() {
    // Without a selection both switchers go off, which the test for null before each access takes
    // care of.
    Switch(switcherLocked, _selectedItem && _selectedItem->Source()->locked);
    Switch(switcherCanUse, _selectedItem && UnlockDescTool::IsUnlocked(UnlockId::EquipEnchant));
}

void BagViewContextEquip::LockItem() {
    if (_curModeType == ModeType::Sell) return UIAlert::Refuse("ui.bag.lockwhileselling");
    if (!_selectedItem) return UIAlert::Refuse("code.bagviewcontextequip.9");
    const ItemSchema& item = *_selectedItem->Source();
    // Asks for the opposite of the present state. The list isn't rebuilt on success, since a lock
    // changes a tag and not which things are listed.
    LockItemSeqeunce::Run(item._id, !item.locked, {this, [this](bool done) {
        if (!done) return;
        RefreshSelection();
        RefreshEquipListTags();
    }});
}

/// What he locks while he sells he wants to keep.
void BagViewContextEquip::KeepLocked() {
    if (_curModeType != ModeType::Sell || !listItem) return;
    // Unselecting goes through OnUnselectedItem, which takes the id out of _sellList and updates
    // the price.
    listItem->Unselect(
        [this](UIItemListElem& elem) { return elem.Source() && elem.Source()->locked && _sellList.Contains(elem.Source()->_id); });
}

void BagViewContextEquip::ShowSheet() {
    if (!_selectedItem) return;
    UIItemSheetPopup::Show(_selectedItem->Source(), nullptr, [tab = Ref(this)] {
        if (!tab) return;
        // Comes first, because it may clear the selection that RefreshSelection then reads.
        tab->KeepLocked();
        tab->RefreshSelection();
        tab->RefreshEquipListTags();
    });
}

void BagViewContextEquip::UseItem() {
    if (!_selectedItem) return UIAlert::Refuse("code.bagview.4");
    if (!UnlockDescTool::IsUnlocked(UnlockId::EquipEnchant)) return UIAlert::Show(UnlockDescTool::BuildLockNotice(UnlockId::EquipEnchant));
    UIForgeQuickMenuPopup::Show(_selectedItem->Source());
}

// ---- selling ----

void BagViewContextEquip::SwitchToSellMode() {
    // A second press must not reach SwitchMode, which would empty the sale list.
    if (_curModeType == ModeType::Sell) return;
    MarkAsSeen();
    SwitchMode(ModeType::Sell);
}
void BagViewContextEquip::SwitchToNormalMode() {
    if (_curModeType == ModeType::Sell) SwitchMode(ModeType::Normal);
}

bool BagViewContextEquip::GoBack() {
    // Read before the switch, which changes the mode. True tells the view that the press was used
    // to end selling, so the screen stays open.
    const bool sells = _curModeType == ModeType::Sell;
    SwitchToNormalMode();
    return sells;
}

/// For sale the plainest things come first.
void BagViewContextEquip::SwitchMode(ModeType mode) {
    const bool sells = mode == ModeType::Sell;
    // Set before anything is unselected, since the callbacks, ResizeList and RenewEquipList all go
    // by the mode.
    _curModeType = mode;
    Switch(switcherByMode, sells ? "Sell" : "Normal");
    _itemFilterCtx->isAscending = sells;
    // Both directions sort by rarity; just the direction of the order differs.
    _itemFilterCtx->sorterType = "Rarity";
    if (listItem) {
        listItem->UnselectAll();
        listItem->SetSelectMode(sells ? UIListSelectMode::MultiSelect : UIListSelectMode::SingleSelect);
    }
    // Cleared before the renewal, which would otherwise carry the old ids over and mark them
    // again.
    _sellList.clear();
    ResizeList();
    RenewEquipList();
}

void BagViewContextEquip::ResizeList() {
    const UIScrollView* scroll = listItem ? listItem->ScrollView() : nullptr;
    UIPanel* panel = scroll && _itemListBaseRegion ? scroll->Object().Get<UIPanel>() : nullptr;
    if (!panel) return;
    const float less = _curModeType == ModeType::Sell && sprSellInfoBg ? float(sprSellInfoBg->Height()) : 0;
    const auto& [center, size] = *_itemListBaseRegion;
    // Cuts the height from below and keeps the upper edge. With centre 0, height 600 and a sprite
    // 100 high, the centre moves to 50 and the height to 500: the top stays at 300, the bottom
    // rises from -300 to -200. Starting from the stored region keeps repeated calls from adding
    // up.
    panel->SetClip({center.x, center.y + less / 2}, {size.x, size.y - less});
}

List<Ptr<ItemSchema>> BagViewContextEquip::ItemsToSell() const {
    List<Ptr<ItemSchema>> items = Empty;
    // Ids are looked up in the team each time, so a thing that has gone since it was chosen is
    // left out instead of being held by an old pointer.
    for (const String& id : _sellList)
        if (const Ptr<ItemSchema> item = Team().FindItemById(id)) items.push_back(item);
    return items;
}

void BagViewContextEquip::RefreshSellInfo() {
    Write(labelTotalSellPrice, FormatValue(ItemDeals::PriceOf(ItemsToSell())).Text("N0"));
    if (labelSellEquipCount) labelSellEquipCount->SetText(Localizer::LTFormat(TabOf(GetName()).sellCount, _sellList.size()));
    Switch(switcherCanSell, !_sellList.empty());
}

void BagViewContextEquip::SellItem() {
    SellItemInEquipSequence::Run(ItemsToSell(), {this, [this](bool done) {
        if (!done) return;
        // Sold ids must go before the renewal, which keeps whatever is in the list. The mode stays
        // Sell, so the next sale can follow at once.
        _sellList.clear();
        const ByItself happens;  // whoever sells on goes on where he was
        RenewEquipList();
        RefreshBagSize();
    }});
}

}  // namespace game
