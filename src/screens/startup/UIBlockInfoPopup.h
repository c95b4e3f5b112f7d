#pragma once

#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// What the player is barred from, why, and until when.
class UIBlockInfoPopup : public UIPopupBase {
    COMPONENT(UIBlockInfoPopup, UIPopupBase)
public:
    /// A reason that begins with "[LT]" is the key of a text. Empty custom texts leave what the template says.
    static void Show(const String& blockName, int64_t blockStartTime, int64_t blockEndTime, const String& blockReason,
                     UIPopupCallback callback, const String& customNoticeText = Empty, const String& customCloseButtonText = Empty);

private:
    void Init(const String& blockName, int64_t blockEndTime, const String& blockReason);

    Ref<UILabel> labelName, labelReason, labelDate, labelNotice, labelCloseButton;
};

}  // namespace game
