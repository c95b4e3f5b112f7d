#pragma once

#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// What one more shout costs.
class UIChatPaidShoutPopup : public UIPopupBase {
    COMPONENT(UIChatPaidShoutPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback);

private:
    Ref<UILabel> labelCost;
};

}  // namespace game
