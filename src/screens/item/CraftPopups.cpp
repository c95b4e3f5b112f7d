/*
 * Two popups of crafting: one shows the thing just made, the other lets the player pick one of his
 * own things to go into a recipe. Choose opens the second, and Init fills its lists from the
 * recipe: the kinds it accepts and the player's things of those kinds. Selecting a row only
 * remembers it; Confirm copies its id and ends with Yes. Any other ending gives the caller an
 * empty id.
 */
#include "screens/item/CraftPopups.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/item/ItemDeals.h"
#include "account/item/ItemDescTool.h"
#include "account/team/Session.h"
#include "data/BalanceManager.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/RowOf.h"
#include "data/TeamRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "screens/parts/economy/UILocationInfo.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"
#include "ui/UIAlert.h"

namespace game {

MEMBERS(UIItemCraftEffectPopup, itemInfo)
MEMBERS(UIItemCraftCustomItemCostSelectPopup, labelCond, listCustomItem, listUsableItem, switcherByHasUsableItem, switcherByCanConfirm)
METHODS(UIItemCraftCustomItemCostSelectPopup, OnSelectUsableItem, OnUnselectUsableItem, FindKind, Confirm)

void UIItemCraftEffectPopup::Show(const Ptr<ItemSchema>& item, OwnedCallback<UIPopupResult> callback) {
    auto* popup = UIPopupBase::Show<UIItemCraftEffectPopup>("Ui/Popup/Item/ItemCraftEffectPopup",
                                                            [callback](UIPopupResult result) { callback(result); });
    if (popup && popup->itemInfo) popup->itemInfo->SetSource(item);
}

// ---- the thing that goes into another ----

using Popup = UIItemCraftCustomItemCostSelectPopup;

void Popup::Choose(int32_t craftItemType, const String& selectedId, OwnedCallback<String> callback) {
    // The callback is built before Show has returned the popup, so both share this holder, which
    // is filled by the assignment. A Ref captured by value would stay empty.
    const auto chosen = std::make_shared<Ref<Popup>>();
    *chosen = UIPopupBase::Show<Popup>("Ui/Popup/Item/ItemCraftCustomItemCostSelectPopup", [callback, chosen](UIPopupResult result) {
        callback(result == UIPopupResult::Yes && *chosen ? (*chosen)->_selectedCustomItemCostId : String(Empty));
    });
    if (*chosen) (*chosen)->Init(craftItemType, selectedId);
}

// Dereferences _craftData, so it may run only after Init has found the recipe.
bool Popup::CheckCondition(const ItemSchema& item) const { return ItemDeals::IsMainPiece(item, *_craftData); }

void Popup::Init(int32_t craftItemType, const String& selectedId) {
    _craftData = ItemRows().FindCraftData(craftItemType);
    if (!_craftData) return;
    const List<int32_t>& types = _craftData->customItemCostTypes;
    List<Ptr<ItemSchema>> kinds = Empty, own = Empty;
    for (const int32_t type : types) {
        const ItemData* data = RowOf::Item(type);
        if (!data) continue;
        kinds.push_back(std::make_shared<ItemSchema>());
        kinds.back()->type = type;
        // The kind is shown at the rarity that would do: with a lowest rarity of 3 and a recipe
        // asking for 5, it shows 5.
        kinds.back()->rarity = std::max(data->minRarity, _craftData->customItemCostRarity);
    }
    // Filters by type alone. Things that are worn, locked or too weak are listed too, so that the
    // validator can tell the player why they won't do.
    const auto add = [&](const Ptr<ItemSchema>& item) {
        if (types.Contains(item->type)) own.push_back(item);
    };
    const TeamSchema& team = Team();
    for (const auto& hero : team.actors) std::ranges::for_each(hero->GetAllPresetEquips(), add);
    std::ranges::for_each(team.items, add);
    std::ranges::sort(own, {}, [this](const Ptr<ItemSchema>& item) {
        // False sorts before true, so selectable things come first; the minus signs put higher
        // values first, level 10 before level 3. Type and id settle ties, which keeps the order
        // the same at each opening.
        return std::tuple(!CanSelectUsableItem(*item), -item->rarity, -item->level, -item->awkLevel, item->type,
                          std::string(item->_id.View()));
    });

    if (listCustomItem) listCustomItem->SetSourceList(kinds).Renew();
    if (listUsableItem) {
        listUsableItem->selectionValidator = [this](UIItemListElem& elem) {
            const ItemSchema& item = *elem.Source();
            // The first reason that applies is the one told: a thing both locked and worn is
            // refused as locked.
            const char* whyNot = item.locked             ? "code.uiitemcraftcustomitemcostselectpopup.1"
                                 : item.IsEquipped()     ? "code.uiitemcraftcustomitemcostselectpopup.2"
                                 : !CheckCondition(item) ? "code.uiitemcraftcustomitemcostselectpopup.3"
                                                         : nullptr;
            if (whyNot) UIAlert::Refuse(whyNot);
            return !whyNot;
        };
        listUsableItem->postProcessor = [this](UIItemListElem& elem) {
            const ItemSchema& item = *elem.Source();
            elem.SetTagActive("Lock", item.locked);
            // A worn thing gets no Disable tag, though the validator refuses it. A loose one gets
            // it when locked or failing the condition.
            elem.SetTagActive("Disable", !item.IsEquipped() && !CanSelectUsableItem(item));
        };
        listUsableItem->SetSourceList(own).Renew();
    }
    if (labelCond)
        labelCond->SetText(Localizer::LTFormat(
            "code.uiitemcraftcustomitemcostselectpopup.4", ItemDescTool::GetRarityColorForText(_craftData->customItemCostRarity),
            _craftData->customItemCostRarity, _craftData->customItemCostLevel, _craftData->customItemCostAwkLevel,
            ItemDescTool::BuildItemRarityName(_craftData->customItemCostRarity)));
    Switch(switcherByHasUsableItem, !own.empty());
    // Must stay ahead of the preselection: when that leads to OnSelectUsableItem, confirming is
    // switched on, and a later false would undo it.
    Switch(switcherByCanConfirm, false);
    if (listUsableItem && !selectedId.empty())
        listUsableItem->SelectAndFocus([&selectedId](UIItemListElem& elem) { return elem.Source()->_id == selectedId; });
}

void Popup::OnSelectUsableItem(UIItemListElem& elem) {
    _selectedUsableItemElem = &elem;
    Switch(switcherByCanConfirm, true);
}
void Popup::OnUnselectUsableItem(UIItemListElem&) {
    _selectedUsableItemElem = nullptr;
    Switch(switcherByCanConfirm, false);
}
void Popup::FindKind(UIItemListElem& elem) { UIGameResourceLocationInfoPopup::Show(GameResourceDataUtil::MakeItemReward(elem.Source())); }
void Popup::Confirm() {
    if (!_selectedUsableItemElem) return UIAlert::Refuse("code.uiitemcraftcustomitemcostselectpopup.5");
    // Stored before Yes, because the callback made in Choose reads this field when the popup ends.
    _selectedCustomItemCostId = _selectedUsableItemElem->Source()->_id;
    Yes();
}

}  // namespace game
