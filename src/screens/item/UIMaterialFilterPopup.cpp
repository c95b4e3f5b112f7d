/*
 * Opens the material sorting popup with the caller's context, and turns such a context into the
 * sorter for a list.
 */
#include "screens/item/UIMaterialFilterPopup.h"

#include "engine/object/Members.h"

namespace game {

MEMBERS(UIMaterialFilterPopup)
METHODS(UIMaterialFilterPopup, SortAscending, SortDescending, ChangeSorterType)

void UIMaterialFilterPopup::Show(const Ptr<MaterialFilterContext>& ctx, CallbackDelegate callback) {
    if (auto* popup = UIPopupBase::Show<UIMaterialFilterPopup>("Ui/Popup/FilterPopup/MaterialFilterPopup"))
        popup->Init(ctx, std::move(callback));
}

UIItemListSorter::Sorter UIMaterialFilterPopup::Sorter(const MaterialFilterContext& ctx, const List<ItemKindType>& kinds) {
    if (ctx.sorterType == "Amount") return UIItemListSorter::AmountSorter(nullptr, ctx.isAscending);
    if (ctx.sorterType == "Name") return UIItemListSorter::NameSorter(nullptr, ctx.isAscending, true);
    // Whatever is neither "Amount" nor "Name" ends here, the default "Kind" included.
    const UIItemListSorter::Context order{kinds, Empty};
    // The flag is turned round for this sorter alone: an ascending context passes false.
    return UIItemListSorter::ItemKindTypeSorter(&order, !ctx.isAscending);
}

}  // namespace game
