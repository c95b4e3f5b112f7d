/*
 * Shows an item through a common info and through the part that matches its kind. OnRefresh tests
 * the item's type against a small table of root, info and condition, then switches the roots and
 * passes source and parameter on. The tooltip wraps one such info and hides other objects when it
 * gets an item.
 */
#include "screens/parts/item/UIItemAllInOneInfo.h"

#include <algorithm>

#include "data/ItemTypeUtil.h"
#include "engine/object/Members.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIItemAllInOneInfo, infoCommon, rootEquipment, infoEquipment, rootMaterial, infoMaterial, rootEmoticon, infoEmoticon, rootActorCard,
        infoActorCard, rootWildCard, infoWildCard)
MEMBERS(UIItemAllInOneListElem)
MEMBERS(UIItemAllInOneList, kindTypeFilters)
MEMBERS(UIItemAllInOneInfoTooltip, itemAllInOneInfo, hideOthers)

void UIItemAllInOneInfo::OnRefresh() {
    if (!Source()) return;
    const int32_t type = Source()->type;
    const auto bind = [this](const Ref<UIItemInfo>& info) {
        if (info) info->SetSource(Source(), Param());
    };
    bind(infoCommon);

    const struct {
        const Ref<GameObject>& root;
        const Ref<UIItemInfo>& info;
        bool isKind;
    } parts[] = {
        {rootEquipment, infoEquipment, ItemTypeUtil::IsEquipment(type)},
        {rootEmoticon, infoEmoticon, ItemTypeUtil::IsEmblem(type) || ItemTypeUtil::IsEmoticon(type)},
        {rootWildCard, infoWildCard, type == ItemTypeUtil::ActorCard_Wildcard},
        {rootActorCard, infoActorCard, ItemTypeUtil::IsActorCard(type) && type != ItemTypeUtil::ActorCard_Wildcard},
        {rootMaterial, infoMaterial,
         ItemTypeUtil::IsStackable(type) && !ItemTypeUtil::IsActorCard(type) && !ItemTypeUtil::IsEmblem(type) &&
             !ItemTypeUtil::IsEmoticon(type)},
    };
    // With a type that fits no part, the roots stay as they were instead of all being hidden. This
    // needs the whole table, so it is settled before the loop.
    const bool isKnown = std::ranges::any_of(parts, [](const auto& part) { return part.isKind; });
    for (const auto& part : parts) {
        if (part.root && isKnown) part.root->SetActive(part.isKind);
        // A part may lack its root and still get the item.
        if (part.isKind) bind(part.info);
    }
}

void UIItemAllInOneInfoTooltip::SetSource(const Ptr<ItemSchema>& item) {
    if (itemAllInOneInfo) {
        itemAllInOneInfo->Object().SetActive(true);
        itemAllInOneInfo->SetSource(item);
    }
    for (const auto& other : hideOthers) Show(other, false);
}

}  // namespace game
