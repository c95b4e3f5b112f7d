/*
 * Adds a handler, owned by the popup, that runs before a view is cleaned up. If the next view is
 * one of the listed errands, `reserve` gets the parameters of the view being left.
 */
#include "ui/PopupReturns.h"

#include <algorithm>
#include <iterator>

#include "ui/ViewLoader.h"

namespace game {

void ReturnAfterErrands(const UIPopupBase& popup, Func<void(ViewParam& left)> reserve) {
    ViewLoader::Instance().onBeforeCleanupView.Add(&popup, [reserve = std::move(reserve)](ViewBase& view) {
        using enum ViewType;
        constexpr ViewType Errands[] = {BagView,         GotchaPickView,    BattleView,  MobDivisionView,
                                        EllaDefenseView, CookingRecipeView, KnifeHitView};
        // The top of the stack is already the next view here, while `view` is the one being left.
        const ViewType next = ViewLoader::Instance().ViewStack().back()->viewType;
        auto* left = view.GetViewParam<ViewParam>();
        if (left && std::ranges::find(Errands, next) != std::end(Errands)) reserve(*left);
    });
}

}  // namespace game
