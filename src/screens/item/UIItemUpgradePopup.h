#pragma once

#include "screens/item/UIItemAllInOneInfo.h"
#include "ui/UIPopupBase.h"

namespace game {

/// What a thing was, and what has become of it.
class UIItemUpgradePopup : public UIPopupBase {
    COMPONENT(UIItemUpgradePopup, UIPopupBase)
public:
    /// Null when it can't open; the callback then hears Close.
    static UIItemUpgradePopup* Show(const Ptr<ItemSchema>& oldItem, const Ptr<ItemSchema>& newItem, UIPopupCallback callback = nullptr);

private:
    Ref<GameObject> maxLevelEffectTarget;  // seen when it has grown as far as it can
    Ref<UIItemAllInOneInfo> oldItemInfo, newItemInfo;
};

}  // namespace game
