#include "ui/PopupReturns.h"

#include "ui/ViewLoader.h"

namespace game {

void ReturnAfterErrands(const UIPopupBase& popup, Func<void(ViewParam& left)> reserve) {
    ViewLoader::Instance().onBeforeCleanupView.Add(&popup, [reserve = std::move(reserve)](ViewBase& view) {
        using enum ViewType;
        const ViewType next = ViewLoader::Instance().ViewStack().back()->viewType;
        auto* left = view.GetViewParam<ViewParam>();
        if (left && (next == BagView || next == GotchaPickView || next == BattleView)) reserve(*left);
    });
}

}  // namespace game
