#pragma once

#include "screens/parts/item/UIItemInfo.h"
#include "ui/UITooltipOpener.h"

namespace game {

enum class EquipSlotType : int32_t;
enum class ItemKindType : int32_t;

class UIItemListElem : public UIItemInfo {
    COMPONENT(UIItemListElem, UIItemInfo)
public:
    using UIItemInfo::SetSourceOnly;
    /// Tags are those of the thing before: whoever sets some sets them again after every renewal.
    UISource<ItemSchema>& SetSourceOnly(const Value& source, const Ptr<UIParam>& param) override;
    EquipSlotType slotType{};  // which place on a hero it stands for, if it stands for one
};

/// Things: what a bag holds, or with predefined entries what a hero wears, place by place.
class UIItemList : public UIList<UIItemListElem, ItemSchema> {
    COMPONENT(UIItemList, UIList<UIItemListElem, ItemSchema>)
public:
    List<ItemKindType> kindTypeFilters;  // empty: all
    int32_t presetIdx = 0;
    List<EquipSlotType> predefinedEquipSlotTypes;

    /// What is worn there and shown here.
    Ptr<ItemSchema> FindItemSchemaAtSlot(EquipSlotType slotType) const;

protected:
    List<Value> DoFilter(const List<Value>& sources) override;
    /// A place where nothing is worn shows an empty thing.
    Value SelectPredefinedSource(const List<Value>& sources, UIItemListElem& elem, int index) override;
    /// Where several are chosen, choosing means selling: nobody does that for the player.
    List<UIItemListElem*> SelectOnRenew(const List<UIItemListElem*>& elements) override {
        return SelectMode() == UIListSelectMode::MultiSelect ? List<UIItemListElem*>() : UIList::SelectOnRenew(elements);
    }
};

/// Those whose type the data know and whose kind is one of these; all of them when there are no kinds.
List<Ptr<ItemSchema>> FilterByKind(const List<Ptr<ItemSchema>>& items, const List<ItemKindType>& kinds);

/// A thing in full, beside its tile.
class UIItemInfoTooltip : public UITooltipBase {
    COMPONENT(UIItemInfoTooltip, UITooltipBase)
public:
    void SetSource(const Ptr<ItemSchema>& item);

private:
    Ref<UIItemInfo> itemInfo;
};

}  // namespace game
