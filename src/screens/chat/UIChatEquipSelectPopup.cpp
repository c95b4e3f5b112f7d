/*
 * Offers the player's equipment of four stars and more, and hands the chosen piece to whoever
 * opened the popup. Show sets up the callback and the filter, then the tab and the filter popup
 * lead to RenewEquipList, which gathers the things anew and fills the list. The list's choice
 * comes back through OnSelectedItem, which keeps it and fills both tooltips. SelectItem passes it
 * on and closes.
 */
#include "screens/chat/UIChatEquipSelectPopup.h"

#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/record/Copy.h"
#include "screens/parts/item/UIEquipFilterPopup.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChatEquipSelectPopup, tabFilter, listItem, labelNothing, infoNormalTooltip, infoPotentialTooltip, rootTooltip,
        switcherHasFilterItem, switcherPotential)
METHODS(UIChatEquipSelectPopup, OnSelectedItem, SelectItem, ChangeFilter, ShowFilterPopup, SwitchToNormalTooltip, SwitchToPotentialTooltip)

void UIChatEquipSelectPopup::Show(Func<void(const Ptr<ItemSchema>&)> selectCallback) {
    auto* popup = UIPopupBase::Show<UIChatEquipSelectPopup>("Ui/Popup/Chat/ChatEquipSelectPopup");
    if (!popup) return;
    popup->_selectCallback = std::move(selectCallback);
    // ChangeFilter uses this context without a check, so it must be there before the tab is set
    // up.
    popup->_itemFilterCtx = std::make_shared<EquipFilterContext>();
    popup->SwitchToNormalTooltip();
    popup->tabFilter->Init("All");
}
void UIChatEquipSelectPopup::ChangeFilter(const String& tab) {
    _itemFilterCtx->SetEquipType(tab);
    listItem->KeepChosen([this] { RenewEquipList(); });
}
void UIChatEquipSelectPopup::ShowFilterPopup() {
    // The filter popup may outlive this one, hence the Ref that is tested before use.
    UIEquipFilterPopup::Show(_itemFilterCtx, [self = Ref<UIChatEquipSelectPopup>(this)](bool canRenew) {
        if (self && canRenew) self->listItem->KeepChosen([&self] { self->RenewEquipList(); });
    });
}

void UIChatEquipSelectPopup::RenewEquipList() {
    constexpr int32_t Better = 4;  // stars from which on a thing is worth a word
    List<Ptr<ItemSchema>> things = Empty;
    // Presets may have empty places, and one thing may be worn in several of them; it is listed
    // once. Three stars are left out, four are taken.
    const auto add = [&](const Ptr<ItemSchema>& item) {
        if (item && item->rarity >= Better && ItemTypeUtil::IsEquipment(item->type) && !things.Contains(item)) things.push_back(item);
    };
    for (const auto& hero : Team().actors)
        for (const Ptr<ItemSchema>& worn : hero->GetAllPresetEquips()) add(worn);
    for (const Ptr<ItemSchema>& item : Team().items) add(item);
    // The old choice goes before Renew, which chooses anew. Clearing it afterwards would wipe out
    // the new one.
    _selectedItem = nullptr;
    // The namespace has to be named, because the popup's own Show hides the free function.
    game::Show(rootTooltip, false);
    listItem->postProcessor = [](UIItemListElem& elem) { elem.SetTagActive("Lock", elem.Source()->locked); };
    listItem->customSorter = UIEquipFilterPopup::SorterOf(*_itemFilterCtx, ViewType::NoView);
    listItem->kindTypeFilters = UIEquipFilterPopup::Filter(*_itemFilterCtx);
    listItem->SetSourceList(things).Renew();  // chooses the first
    Switch(switcherHasFilterItem, listItem->FilteredSourceCount() > 0);
    // The first text is for a player who owns nothing suitable, the second for things that the
    // filter has hidden. SelectItem reads the label again for its alert.
    Write(labelNothing, Localizer::LT(things.empty() ? "code.uichatequipselectpopup.2" : "code.uichatequipselectpopup.3"));
}

void UIChatEquipSelectPopup::OnSelectedItem(UIItemListElem& elem) {
    _selectedItem = elem.Source();
    game::Show(rootTooltip, _selectedItem != nullptr);
    if (!_selectedItem) return;
    if (infoNormalTooltip) infoNormalTooltip->SetSource(_selectedItem);
    if (!infoPotentialTooltip) return;
    // The level is raised on a copy, so the player's own thing stays as it is. One at level 10
    // that can reach 60 shows as 10 in the normal tooltip and 60 in the other.
    const Ptr<ItemSchema> grown = Clone(_selectedItem);
    grown->level = _selectedItem->CachedMaxLevel();
    infoPotentialTooltip->SetSource(grown);
}

void UIChatEquipSelectPopup::SelectItem() {
    if (listItem->FilteredSourceCount() == 0 && labelNothing) return UIAlert::Show(labelNothing->Text());
    if (!_selectedItem) return UIAlert::Refuse("code.uichatequipselectpopup.1");
    // The callback is taken out before it runs, so a second call of SelectItem can't run it again.
    if (const auto callback = std::exchange(_selectCallback, nullptr)) callback(_selectedItem);
    Close();
}

}  // namespace game
