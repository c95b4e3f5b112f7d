#pragma once

#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// Is that the price for all that was chosen?
class UIItemSellPopup : public UIPopupBase {
    COMPONENT(UIItemSellPopup, UIPopupBase)
public:
    static void Show(int32_t price, UIPopupCallback callback);

private:
    Ref<UILabel> labelPrice;
};

/// One more step for a bag: how large it is and would be, and what that costs.
class UIExtendBagSizePopup : public UIPopupBase {
    COMPONENT(UIExtendBagSizePopup, UIPopupBase)
public:
    static void Show(const String& contextName, int32_t bagId, UIPopupCallback callback);

private:
    void Init(const String& contextName, int32_t bagId);
    Ref<UILabel> labelMsg, labelCurBagSize, labelNextBagSize, labelRemainedExtendCount, labelCost;
};

}  // namespace game
