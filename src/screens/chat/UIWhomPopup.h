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
    /// What was typed, without the number with which the chat shows names.
    String Name() const;

private:
    Ref<UIInput> input;
    Ptr<UISwitcherByBool> switcherHasName;
};

}  // namespace game
