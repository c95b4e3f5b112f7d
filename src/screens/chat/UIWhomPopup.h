#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
}

namespace game {

/// Asks for a company's name. Until one stands there, its button is grey.
class UIWhomPopup : public UIPopupBase {
    COMPONENT(UIWhomPopup, UIPopupBase)
public:
    void OnTyped();

protected:
    void OnStart() override;
    Ref<UIInput> input;

private:
    Ptr<UISwitcherByBool> switcherHasName;
};

}  // namespace game
