#pragma once

#include "engine/object/Routine.h"
#include "ui/UIPopupBase.h"

namespace engine {
class UILabel;
}

namespace game {

/// Why the game is closed, and for how long still.
class UIMaintenancePopup : public UIPopupBase {
    COMPONENT(UIMaintenancePopup, UIPopupBase)
public:
    /// `endTime` by the server's clock.
    static void Show(const String& message, int64_t endTime, UIPopupCallback callback);

private:
    void Set(const String& message, int64_t endTime);
    Routine CountDown();

    Ref<UILabel> labelMessage, labelRemainedTime;
    int64_t endTime = 0;
};

}  // namespace game
