/*
 * Shows an item before and after an upgrade and singles out one option that changed. Show asks
 * WhatRose for the kind of gain, switches the layout by it and lets ShowOption look for the option
 * to present. If a changed potential makes no visible difference to the amount, ShowPotential
 * fills in percentages instead. All of it compares two items, so `oldItem` has to be a separate
 * object that still has the values from before the upgrade, and neither may be null.
 */
#include "screens/item/UIItemUpgradePopup.h"

#include <algorithm>

#include "account/hero/SkillDescTool.h"
#include "account/item/ItemDescTool.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIItemUpgradePopup, maxLevelEffectTarget, oldItemInfo, newItemInfo, switcherByWhat, compareInfo, infoOption, rootPotential,
        labelPotentialOf, labelPotentialBefore, labelPotentialAfter)

UIItemUpgradePopup* UIItemUpgradePopup::Show(const Ptr<ItemSchema>& oldItem, const Ptr<ItemSchema>& newItem, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIItemUpgradePopup>("Ui/Popup/Item/ItemUpgradePopup", std::move(callback));
    if (!popup) return nullptr;
    if (popup->oldItemInfo) popup->oldItemInfo->SetSource(oldItem);
    if (popup->newItemInfo) popup->newItemInfo->SetSource(newItem);
    const Rose what = WhatRose(*oldItem, *newItem);
    constexpr const char* words[] = {"Level", "Rarity", "Awakening", "Potential"};
    // `words` is indexed by the number of the Rose value, so its order has to follow that enum.
    if (popup->switcherByWhat) popup->switcherByWhat->Switch(words[size_t(what)]);
    popup->ShowOption(what, oldItem, newItem);
    if (popup->compareInfo) popup->compareInfo->SetSource(std::make_shared<UIItemCompareInfoSource>(newItem, oldItem));
    const ItemBalanceData& rules = ItemRows();
    // Reserved for a rise in level that ends at the top: the grade has reached the maximum for the
    // rarity, and the level its own cap.
    if (popup->maxLevelEffectTarget)
        popup->maxLevelEffectTarget->SetActive(what == Rose::Level && newItem->grade >= rules.GetMaxGradeByRarity(oldItem->rarity) &&
                                               newItem->level >= newItem->CachedMaxLevel());
    return popup;
}

UIItemUpgradePopup::Rose UIItemUpgradePopup::WhatRose(const ItemSchema& oldItem, const ItemSchema& newItem) {
    // The order decides when several values differ. An item that goes from rarity 2 to 3 and from
    // level 10 to 1 counts as Rarity; one that gains both awakening and level counts as Awakening.
    // Potential is what remains when none of the three has risen.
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
                // An awakening from 2 to 3 shows the option that unlocks at exactly 3, not those
                // that were open before.
                return ItemSchemaUtil::GetBuffOpUnlockAwkLevel(option, newItem->type) == newItem->awkLevel;
            case Rose::Potential:
                // Picks an option that has a value on the new item and either had none on the old
                // one or a different one. `was` is compared only after it has been filled.
                return option.TryGetMatchedOpVal(*newItem, is) && !(option.TryGetMatchedOpVal(*oldItem, was) && was == is);
            default:
                return false;
        }
    };
    // Only the first match is presented. Level and Rarity match nothing, so both the option and
    // the potential stay hidden for them.
    const auto shown = std::ranges::find_if(after, isShown);
    const bool showsPotential = what == Rose::Potential && shown != after.end() && ShowPotential(*shown, *oldItem, *newItem);
    // Needs the namespace, because inside the class the plain name finds its own Show.
    game::Show(rootPotential, showsPotential);
    infoOption->Object().SetActive(shown != after.end() && !showsPotential);
    if (shown == after.end() || showsPotential) return;
    const auto pair = std::make_shared<UIItemBuffOpCompareInfoSource>();
    pair->sourceOp = std::make_shared<ItemBuffOpResultData>(*shown);
    // The old counterpart is found by `orgOp`, not by position, since the two lists may differ in
    // length. If there is none, compareTargetOp stays null.
    const auto old = std::ranges::find(before, shown->orgOp, &ItemBuffOpResultData::orgOp);
    if (what == Rose::Awakening) pair->compareTargetOp = pair->sourceOp;  // it is new: all of it is the difference
    else if (old != before.end()) pair->compareTargetOp = std::make_shared<ItemBuffOpResultData>(*old);
    pair->sourceItem = newItem;
    pair->compareTartetItem = oldItem;
    infoOption->SetSource(pair);
}

/// Where the trait itself reads as before, its potential tells that something has come of the try.
bool UIItemUpgradePopup::ShowPotential(const ItemBuffOpResultData& option, const ItemSchema& oldItem, const ItemSchema& newItem) {
    int32_t was = 0, is = 0;
    // False leaves the labels alone and sends the caller back to the ordinary comparison; that is
    // also the way for an option the old item didn't have.
    if (!option.TryGetMatchedOpVal(oldItem, was) || !option.TryGetMatchedOpVal(newItem, is)) return false;
    const auto amountWith = [&](int32_t op) {
        // Type, rarity and level come from the new item for both values, so that only the seed can
        // make a difference.
        const float amount = option.orgOp->GetAmount(newItem.type, newItem.rarity, newItem.level, ItemSchemaUtil::GetItemOpSeed(op));
        return ItemDescTool::BuildItemBuffOpAmount(option.abilityType, amount);
    };
    const auto potentialOf = [](int32_t op) {
        return Format("{0}%",
                      ItemDescTool::BuildItemBuffOpPotentialRate(ItemSchemaUtil::ConvertSeedToRate(ItemSchemaUtil::GetItemOpSeed(op))));
    };
    // Compares the texts as players read them: two seeds whose amounts are written alike count as
    // no visible change, and just then the percentages are shown.
    if (amountWith(was) != amountWith(is)) return false;
    Write(labelPotentialOf,
          Localizer::LTFormat("ui.forge.potentialof", SkillDescTool::BuildAbilityName(ActorAbilityType(option.abilityType))));
    Write(labelPotentialBefore, potentialOf(was));
    Write(labelPotentialAfter, potentialOf(is));
    return true;
}

}  // namespace game
