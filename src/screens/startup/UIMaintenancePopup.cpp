/*
 * Opens a popup with a message and counts down to the given end time. Set stores the end before it
 * starts CountDown, which reads it on its first pass.
 */
#include "screens/startup/UIMaintenancePopup.h"

#include "core/TimeUtil.h"
#include "engine/object/Members.h"
#include "engine/object/Routine.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "text/TimeFormatter.h"

namespace game {

MEMBERS(UIMaintenancePopup, labelMessage, labelRemainedTime)

void UIMaintenancePopup::Show(const String& message, int64_t endTime, UIPopupCallback callback) {
    if (auto* popup = ShowFromResource<UIMaintenancePopup>("_Prefab/MaintenancePopup", std::move(callback))) popup->Set(message, endTime);
}

void UIMaintenancePopup::Set(const String& message, int64_t end) {
    endTime = end;
    // An empty message leaves the label as the prefab has it.
    if (labelMessage && !message.empty()) labelMessage->SetText(message);
    if (labelRemainedTime) GetWorld().Start(*this, CountDown());
}

Routine UIMaintenancePopup::CountDown() {
    for (;;) {
        const int64_t left = std::max<int64_t>(endTime - Now(), 0);
        labelRemainedTime->SetText(Format(Localizer::LT("code.uimaintenancepopup.1"), TimeFormatter::GetRemainTimeString(left)));
        if (left == 0) co_return;
        // Sleeps until just past the next whole second: with 2500 ms left it waits 0.501 s and
        // then finds 1999.
        co_await UnscaledSeconds(float(left % 1000 + 1) / 1000);
    }
}

}  // namespace game
