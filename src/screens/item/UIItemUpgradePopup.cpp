#include "screens/item/UIItemUpgradePopup.h"

#include <algorithm>

#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(UIItemUpgradePopup, maxLevelEffectTarget, oldItemInfo, newItemInfo, switcherByWhat, compareInfo, infoOption)

UIItemUpgradePopup* UIItemUpgradePopup::Show(const Ptr<ItemSchema>& oldItem, const Ptr<ItemSchema>& newItem, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIItemUpgradePopup>("Ui/Popup/Item/ItemUpgradePopup", std::move(callback));
    if (!popup) return nullptr;
    if (popup->oldItemInfo) popup->oldItemInfo->SetSource(oldItem);
    if (popup->newItemInfo) popup->newItemInfo->SetSource(newItem);
    const Rose what = WhatRose(*oldItem, *newItem);
    constexpr const char* words[] = {"Level", "Rarity", "Awakening", "Potential"};
    if (popup->switcherByWhat) popup->switcherByWhat->Switch(words[size_t(what)]);
    popup->ShowOption(what, oldItem, newItem);
    if (popup->compareInfo) popup->compareInfo->SetSource(std::make_shared<UIItemCompareInfoSource>(newItem, oldItem));
    const ItemBalanceData& rules = ItemRows();
    if (popup->maxLevelEffectTarget)
        popup->maxLevelEffectTarget->SetActive(what == Rose::Level && newItem->grade >= rules.GetMaxGradeByRarity(oldItem->rarity) &&
                                               newItem->level >= newItem->CachedMaxLevel());
    return popup;
}

UIItemUpgradePopup::Rose UIItemUpgradePopup::WhatRose(const ItemSchema& oldItem, const ItemSchema& newItem) {
    return newItem.rarity > oldItem.rarity       ? Rose::Rarity
           : newItem.awkLevel > oldItem.awkLevel ? Rose::Awakening
           : newItem.level > oldItem.level       ? Rose::Level
                                                 : Rose::Potential;
}

/// What it has learned, or what has become stronger by a try. A finer thing begins anew at level 1: its numbers would look like a loss.
void UIItemUpgradePopup::ShowOption(Rose what, const Ptr<ItemSchema>& oldItem, const Ptr<ItemSchema>& newItem) {
    if (!infoOption) return;
    const List<ItemBuffOpResultData> before = ItemSchemaUtil::BuildBuffOps(*oldItem), after = ItemSchemaUtil::BuildBuffOps(*newItem);
    const auto isShown = [&](const ItemBuffOpResultData& option) {
        int32_t was = 0, is = 0;
        switch (what) {
            case Rose::Awakening:
                return ItemSchemaUtil::GetBuffOpUnlockAwkLevel(option, newItem->type) == newItem->awkLevel;
            case Rose::Potential:
                return option.TryGetMatchedOpVal(*newItem, is) && !(option.TryGetMatchedOpVal(*oldItem, was) && was == is);
            default:
                return false;
        }
    };
    const auto shown = std::ranges::find_if(after, isShown);
    infoOption->Object().SetActive(shown != after.end());
    if (shown == after.end()) return;
    const auto pair = std::make_shared<UIItemBuffOpCompareInfoSource>();
    pair->sourceOp = std::make_shared<ItemBuffOpResultData>(*shown);
    const auto old = std::ranges::find(before, shown->orgOp, &ItemBuffOpResultData::orgOp);
    if (what == Rose::Awakening) pair->compareTargetOp = pair->sourceOp;  // it is new: all of it is the difference
    else if (old != before.end()) pair->compareTargetOp = std::make_shared<ItemBuffOpResultData>(*old);
    pair->sourceItem = newItem;
    pair->compareTartetItem = oldItem;
    infoOption->SetSource(pair);
}

}  // namespace game
