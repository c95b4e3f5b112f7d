#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
}

namespace game {

/// Takes a code that somebody gave the player. What it brings comes as a letter.
class UICouponPopup : public UIPopupBase {
    COMPONENT(UICouponPopup, UIPopupBase)
public:
    static UICouponPopup* Show(UIPopupCallback callback);
    void OnTyped();
    void Confirm();

private:
    String Code() const;

    Ref<UIInput> inputCode;
    Ptr<UISwitcherByBool> switcherHasCode;
};

}  // namespace game
