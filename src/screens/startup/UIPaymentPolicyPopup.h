#pragma once

#include "ui/UIPopupBase.h"

namespace game {

/// What the law of some countries wants to be read before anything is bought.
class UIPaymentPolicyPopup : public UIPopupBase {
    COMPONENT(UIPaymentPolicyPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback) {
        ShowFromResource<UIPaymentPolicyPopup>("_Prefab/PaymentPolicyPopup", std::move(callback));
    }
};

}  // namespace game
