#include "screens/item/UIItemUpgradePopup.h"

#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(UIItemUpgradePopup, maxLevelEffectTarget, oldItemInfo, newItemInfo)

UIItemUpgradePopup* UIItemUpgradePopup::Show(const Ptr<ItemSchema>& oldItem, const Ptr<ItemSchema>& newItem, UIPopupCallback callback) {
    auto* popup = UIPopupBase::Show<UIItemUpgradePopup>("Ui/Popup/Item/ItemUpgradePopup", std::move(callback));
    if (!popup) return nullptr;
    if (popup->oldItemInfo) popup->oldItemInfo->SetSource(oldItem);
    if (popup->newItemInfo) popup->newItemInfo->SetSource(newItem);
    const ItemBalanceData& rules = *BalanceManager::GetItemBalanceData();
    if (popup->maxLevelEffectTarget)
        popup->maxLevelEffectTarget->SetActive(newItem->grade >= rules.GetMaxGradeByRarity(oldItem->rarity) &&
                                               newItem->level >= newItem->CachedMaxLevel());
    return popup;
}

}  // namespace game
