#include "screens/chat/UIChatEquipSelectPopup.h"

#include <algorithm>

#include "account/team/Session.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/TeamRecords.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIChatEquipSelectPopup, listItem, infoNormalTooltip, rootTooltip, switcherHasFilterItem)
METHODS(UIChatEquipSelectPopup, OnSelectedItem, SelectItem)

void UIChatEquipSelectPopup::Show(Func<void(const Ptr<ItemSchema>&)> selectCallback) {
    auto* popup = UIPopupBase::Show<UIChatEquipSelectPopup>("Ui/Popup/Chat/ChatEquipSelectPopup");
    if (!popup) return;
    popup->_selectCallback = std::move(selectCallback);
    popup->RenewEquipList();
}

void UIChatEquipSelectPopup::RenewEquipList() {
    constexpr int32_t Better = 4;  // stars from which on a thing is worth a word
    List<Ptr<ItemSchema>> things = Empty;
    const auto add = [&](const Ptr<ItemSchema>& item) {
        if (item && item->rarity >= Better && ItemTypeUtil::IsEquipment(item->type) && !things.Contains(item)) things.push_back(item);
    };
    for (const auto& hero : Team().actors)
        for (const Ptr<ItemSchema>& worn : hero->GetAllPresetEquips()) add(worn);
    for (const Ptr<ItemSchema>& item : Team().items) add(item);
    std::stable_sort(things.begin(), things.end(),
                     [](const auto& a, const auto& b) { return std::pair(a->rarity, a->level) > std::pair(b->rarity, b->level); });
    game::Show(rootTooltip, false);
    listItem->SetSourceList(things).Renew();  // chooses the first
    Switch(switcherHasFilterItem, !things.empty());
}

void UIChatEquipSelectPopup::OnSelectedItem(UIItemListElem& elem) {
    _selectedItem = elem.Source();
    game::Show(rootTooltip, _selectedItem != nullptr);
    if (infoNormalTooltip && _selectedItem) infoNormalTooltip->SetSource(_selectedItem);
}

void UIChatEquipSelectPopup::SelectItem() {
    if (!_selectedItem) return UIAlert::Show(Localizer::LT("code.uichatequipselectpopup.1"));
    if (const auto callback = std::exchange(_selectCallback, nullptr)) callback(_selectedItem);
    Close();
}

}  // namespace game
