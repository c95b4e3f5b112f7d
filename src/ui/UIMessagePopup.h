#pragma once

#include "ui/UIPopupBase.h"
#include "ui/UISwitcher.h"

namespace engine {
class UILabel;
}

namespace game {

/// The general message, with one button or two.
class UIMessagePopup : public UIPopupBase {
    COMPONENT(UIMessagePopup, UIPopupBase)
public:
    /// As the text of the 'no' button: two buttons, with the template's own word for no.
    static constexpr const char* OwnNo = "#NO";

    static UIMessagePopup* Show(UIPopupCallback callback);
    /// One button, which answers Yes.
    static UIMessagePopup* Show(const String& message, UIPopupCallback callback);
    static UIMessagePopup* Show(const String& title, const String& message, UIPopupCallback callback);
    static UIMessagePopup* Show(const String& title, const String& message, const String& yes, const String& no, UIPopupCallback callback);
    static UIMessagePopup* ShowButtonSwapped(const String& title, const String& message, const String& yes, const String& no,
                                             UIPopupCallback callback);

    void Set(const String& title, const String& message, const String& yes, const String& no, bool buttonSwapped);
    void SetMessage(const String& message);
    /// Each of its buttons does something: whoever wants none of that leaves by a cross, or by a touch beside it, and answers Close.
    void ShowCross();
    /// A message without a title stands in the middle of both places, and a title without a message.
    static void UseRoomOfBoth(const Ref<UILabel>& title, const Ref<UILabel>& message);

private:
    Ref<UILabel> labelTitle, labelMessage, labelYes, labelYes2, labelNo;
    Ref<GameObject> cross;
    Ptr<UISwitcherByBool> switcherIsOneButton;
};

}  // namespace game
