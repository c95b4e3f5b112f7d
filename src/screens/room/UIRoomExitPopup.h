#pragma once

#include "ui/UIPopupBase.h"

namespace game {

/// Asks whether to leave a room. It closes by itself when the room ends meanwhile.
class UIRoomExitPopup : public UIPopupBase {
    COMPONENT(UIRoomExitPopup, UIPopupBase)
};

/// Of a raid's room, or a great boss's.
class UIArenaPvERoomExitPopup : public UIRoomExitPopup {
    COMPONENT(UIArenaPvERoomExitPopup, UIRoomExitPopup)
public:
    static void Show(UIPopupCallback callback) {
        UIPopupBase::Show<UIArenaPvERoomExitPopup>("Ui/Popup/Arena/Raid/RaidRoomExitPopup", std::move(callback));
    }
};

}  // namespace game
