#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace game {

/// Opens everyday popups from a screen's template, which binds its buttons to these.
class UIPopupOpener : public Component {
    COMPONENT(UIPopupOpener, Component)
public:
    void ShowNoticePopup(const String& message);
    void ShowContentsLockedNoticePopup();
    void ShowContentsLockedNoticeAlert();
    void ShowOptionPopup();
    void ShowGameNoticePopup();
    void ShowMailBox();
};

}  // namespace game
