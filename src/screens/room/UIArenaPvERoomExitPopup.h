#pragma once

#include "ui/UIPopupBase.h"

namespace game {

/// Asks the host of a raid's or a great boss's room whether to leave it.
class UIArenaPvERoomExitPopup : public UIPopupBase {
    COMPONENT(UIArenaPvERoomExitPopup, UIPopupBase)
public:
    static void Show(UIPopupCallback callback) {
        UIPopupBase::Show<UIArenaPvERoomExitPopup>("Ui/Popup/Arena/Raid/RaidRoomExitPopup", std::move(callback));
    }
};

}  // namespace game
