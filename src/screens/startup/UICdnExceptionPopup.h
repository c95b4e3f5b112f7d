#pragma once

#include "content/Exception.h"
#include "engine/text/Format.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// Says what kept content from arriving, or anything from being written, in the player's words and in a line for support.
class UICdnExceptionPopup : public UIPopupBase {
    COMPONENT(UICdnExceptionPopup, UIPopupBase)
public:
    /// `callback` runs when it is closed, in whatever way. An address that the server names instead is opened first.
    static void Show(const Exception& exception, Func<void()> callback = nullptr, std::initializer_list<FormatValue> args = {});
    /// The middle part of the text's key: "Network", "DiskFull" ...
    static const char* KindOf(const Exception& exception);

private:
    Ref<UILabel> labelMsg, labelDetail, labelExMsg;
};

/// Warns before a download for which the device may have no room.
class UICdnDiskFullWarningPopup : public UIPopupBase {
    COMPONENT(UICdnDiskFullWarningPopup, UIPopupBase)
public:
    static void Show(const String& message, Func<void()> callback);

private:
    Ref<UILabel> labelMsg;
};

}  // namespace game
