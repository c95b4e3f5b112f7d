#pragma once

#include "screens/parts/item/EquipFilterContext.h"
#include "screens/parts/item/UIItemListSorter.h"
#include "ui/UIFilterBasePopup.h"

namespace game {

/// Sorts and narrows a list of equipment, runes, el-stones or pets while it is open.
class UIEquipFilterPopup : public UIFilterBasePopup<EquipFilterContext> {
    COMPONENT(UIEquipFilterPopup, UIFilterBasePopup<EquipFilterContext>)
public:
    static void Show(const Ptr<EquipFilterContext>& ctx, CallbackDelegate callback);
    static void ShowRuneEnchantFilter(const Ptr<EquipFilterContext>& ctx, CallbackDelegate callback);

    void Init(const Ptr<EquipFilterContext>& ctx, CallbackDelegate callback) override;
    void Reset() override { ResetByEquipType("All"); }
    void ResetByEquipType(const String& equipType);
    void ChangeFilterEquipType(const String& equipType);

    // ---- what a list does with the context ----
    static UIItemListSorter::Sorter EquipSorter(const EquipFilterContext& ctx, ViewType viewType);
    static UIItemListSorter::Sorter RuneSorter(const EquipFilterContext& ctx, ViewType viewType);
    static UIItemListSorter::Sorter ElStoneSorter(const EquipFilterContext& ctx, ViewType viewType);
    static UIItemListSorter::Sorter PetSorter(const EquipFilterContext& ctx);
    /// The one of these four that suits the context.
    static UIItemListSorter::Sorter SorterOf(const EquipFilterContext& ctx, ViewType viewType);
    static List<ItemKindType> Filter(const EquipFilterContext& ctx) { return ctx.Kinds(); }

private:
    Ref<UITabString> equipTypeFilterTab;
};

}  // namespace game
