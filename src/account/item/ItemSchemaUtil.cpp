/*
 * Makes stacks of materials, finds where an item is worn, and answers for a single item from its
 * row in the data. A new stack gets its type first, because the rarity is then looked up by it.
 */
#include "account/item/ItemSchemaUtil.h"

#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"

namespace game {

Ptr<ItemSchema> ItemSchemaUtil::CreateMaterial(int32_t itemType, int32_t itemCount) {
    const ItemData* data = RowOf::Item(itemType);
    // Only the wildcard card passes without a row; its grade is then 0.
    if (!data && itemType != ItemTypeUtil::ActorCard_Wildcard) return nullptr;
    const auto item = std::make_shared<ItemSchema>();
    item->_id = Global::CreateObjectId();
    item->type = itemType;
    item->count = itemCount;
    item->grade = data ? data->grade : 0;
    item->SettleRarity();
    return item;
}

int32_t ItemSchemaUtil::GetEquippedSlotType(const ItemSchema& item, int32_t presetIdx, bool useDefaultPresetWhenCurPresetIsEmpty) {
    for (const auto& slot : item.slots)
        if (slot && slot->preset == presetIdx) return slot->slot;
    // The second call asks for preset 0 with the fallback off, so the recursion ends after one
    // step.
    return useDefaultPresetWhenCurPresetIsEmpty && presetIdx != 0 ? GetEquippedSlotType(item, 0, false) : int32_t(EquipSlotType::None);
}

// ---- one item ----

const ItemData* ItemSchema::CachedItemData() const { return RowOf::Item(type); }
int32_t ItemSchema::CachedMaxLevel() const {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    return items ? items->FindEnchantMaxLevel(rarity, type) : 0;
}
int64_t ItemSchema::createdTime() const { return Global::GetObjectIdTicks(_id); }

void ItemSchema::SettleRarity() {
    // What doesn't stack keeps the rarity that it has.
    const ItemData* data = ItemTypeUtil::IsStackable(type) ? CachedItemData() : nullptr;
    if (data) rarity = data->minRarity;
}

void ItemSchema::Clear() {
    // Whatever isn't moved over here, _id and type included, falls back to its default.
    ItemSchema fresh;
    fresh.guildId = std::move(guildId);
    fresh.heroes = std::move(heroes);
    fresh.heroBonus = heroBonus;
    fresh.locked = locked;
    *this = std::move(fresh);
}

}  // namespace game
