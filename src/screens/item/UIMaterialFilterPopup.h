#pragma once

#include "screens/parts/item/UIItemListSorter.h"
#include "ui/FilterContextBase.h"
#include "ui/UIFilterBasePopup.h"

namespace game {

/// How the bag sorts what stacks: by kind, number or name.
struct MaterialFilterContext : FilterContextBase {
    MaterialFilterContext() { sorterType = "Kind"; }
};

class UIMaterialFilterPopup : public UIFilterBasePopup<MaterialFilterContext> {
    COMPONENT(UIMaterialFilterPopup, UIFilterBasePopup<MaterialFilterContext>)
public:
    static void Show(const Ptr<MaterialFilterContext>& ctx, CallbackDelegate callback);
    /// `kinds` in the order in which they lie unless somebody turns it round.
    static UIItemListSorter::Sorter Sorter(const MaterialFilterContext& ctx, const List<ItemKindType>& kinds);
};

}  // namespace game
