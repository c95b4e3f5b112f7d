#pragma once

#include "ui/UIPopupBase.h"

namespace game {

/// Says what the game wants to be allowed on this device, then lets the system ask. Closes only when all of it is granted.
class UIAppPermissionPopup : public UIPopupBase {
    COMPONENT(UIAppPermissionPopup, UIPopupBase)
public:
    /// At once when there is nothing to ask for.
    static void Show(Func<void()> callback);

    void CheckWhenClose(UIPopupResult, Func<void(bool)> answer) override;
};

}  // namespace game
