#pragma once

#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// The plain message box: a message and one way to close it. The callback hears once, when it is closed, in whatever way.
class UINoticePopup : public UIPopupBase {
    COMPONENT(UINoticePopup, UIPopupBase)
public:
    static UINoticePopup* Show(UIPopupCallback callback);
    static UINoticePopup* Show(const String& message, UIPopupCallback callback = nullptr);
    static UINoticePopup* Show(const String& title, const String& message, UIPopupCallback callback);

    /// Empty texts leave what the template says.
    void Set(const String& title, const String& message);

private:
    Ref<UILabel> labelTitle, labelMessage;
};

}  // namespace game
