#pragma once

#include "ui/UIPopupBase.h"

namespace game {

/// Asks whether to leave the game.
class UIClosePopup : public UIPopupBase {
    COMPONENT(UIClosePopup, UIPopupBase)
public:
    static void Show();
    /// Last things before the program ends, such as notices on the device.
    static Event<>& onQuit();
};

}  // namespace game
