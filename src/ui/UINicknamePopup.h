#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UIInput;
}

namespace game {

/// Asks for a name, and stays open until it has one unless it may go without.
class UINicknamePopup : public UIPopupBase {
    COMPONENT(UINicknamePopup, UIPopupBase)
public:
    static UINicknamePopup* Show(bool canNo, UIPopupCallback callback);
    const String& Nickname() const { return _nickname; }
    void CheckWhenClose(UIPopupResult result, Func<void(bool)> answer) override;
    void OnTyped();

private:
    String Typed() const;
    Ref<UIInput> inputId;
    Ptr<UISwitcherByBool> switcherHasName;
    String _nickname;
    bool _canNo = false;
};

}  // namespace game
