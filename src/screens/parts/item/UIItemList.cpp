/*
 * Narrows lists of things by kind and matches things to the places on a hero. UIItemList filters
 * its sources through FilterByKind, or with predefined entries finds the thing worn in each
 * element's place. Each UIItemListElem clears its tags and sets its sound before UIItemInfo takes
 * the source over.
 */
#include "screens/parts/item/UIItemList.h"

#include "data/ItemRecords.h"
#include "engine/object/Members.h"
#include "engine/ui/UIToggle.h"
#include "screens/parts/item/UIItemTags.h"

namespace game {

MEMBERS(UIItemListElem, slotType)
MEMBERS(UIItemList, kindTypeFilters, presetIdx, predefinedEquipSlotTypes)
MEMBERS(UIItemInfoTooltip, itemInfo)

List<Ptr<ItemSchema>> FilterByKind(const List<Ptr<ItemSchema>>& items, const List<ItemKindType>& kinds) {
    if (kinds.empty()) return items;
    List<Ptr<ItemSchema>> found = Empty;
    // Null entries and types without a row are dropped here, but with no kinds the list comes back
    // as it was.
    for (const auto& item : items)
        if (const ItemData* data = item ? item->CachedItemData() : nullptr; data && kinds.Contains(ItemKindType(data->kindType)))
            found.push_back(item);
    return found;
}

UISource<ItemSchema>& UIItemListElem::SetSourceOnly(const Value& source, const Ptr<UIParam>& param) {
    ResetTags();
    if (auto* sound = Object().Get<UIItemButtonSound>()) {
        sound->ItemType = source ? source->type : 0;
        // A thing with a type silences the toggle's own sound; an empty one sets it to
        // SoundOfEntries.
        if (auto* toggle = Object().Get<UIToggle>()) toggle->sound = sound->ItemType ? 0 : SoundOfEntries;
    }
    return UIItemInfo::SetSourceOnly(source, param);
}

List<UIItemList::Value> UIItemList::DoFilter(const List<Value>& sources) { return FilterByKind(sources, kindTypeFilters); }

UIItemList::Value UIItemList::SelectPredefinedSource(const List<Value>& sources, UIItemListElem& elem, int index) {
    const EquipSlotType slot = predefinedEquipSlotTypes.empty() ? elem.slotType : predefinedEquipSlotTypes.ValueAt(index);
    for (const auto& item : sources)
        if (ItemSchemaUtil::GetEquippedSlotType(*item, presetIdx, true) == int32_t(slot)) return item;
    return std::make_shared<ItemSchema>();
}

Ptr<ItemSchema> UIItemList::FindItemSchemaAtSlot(EquipSlotType slotType) const {
    // The first element for the slot settles it: if its thing isn't worn, the answer is null.
    for (const UIItemListElem* elem : ContElems())
        if (elem && elem->slotType == slotType) return elem->Source() && elem->Source()->IsEquipped() ? elem->Source() : nullptr;
    return nullptr;
}

void UIItemInfoTooltip::SetSource(const Ptr<ItemSchema>& item) {
    if (itemInfo) itemInfo->SetSource(item);
}

}  // namespace game
