/*
 * Animates the waiting text and counts down, frame by frame in unscaled time, until the popup lets
 * itself be closed with any result.
 */
#include "screens/startup/UIAuthCancelPopup.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/text/Format.h"
#include "engine/ui/UILabel.h"
#include "text/Localizer.h"
#include "ui/OptionalParts.h"

namespace game {

MEMBERS(UIAuthCancelPopup, timeout, labelAnimationPeriod, switcherTimeout, labelInProgress, labelCancel)

void UIAuthCancelPopup::OnUpdate() {
    if (elapsedTime == 0 && switcherTimeout) switcherTimeout->Switch(false);
    elapsedTime += GetWorld().Clock().unscaledDelta;
    if (labelInProgress) {
        // Runs from 1 to 4 dots, with none only at exact multiples of four periods. With a period
        // of 0.4, 1.0 s gives 2.5 and so 3 dots; 1.7 s gives 4.25, wraps to 0.25 and shows 1.
        const auto dots = size_t(std::ceil(std::fmod(elapsedTime / labelAnimationPeriod, 4.0f)));
        std::string text = Localizer::LT("code.uiauthcancelpopup.1") + std::string(dots, '.');
        if (isTimeout) text += "\n\n" + Localizer::LT("ui.authcancelpopup.popup.state_timeout.label_msg");
        labelInProgress->SetText(text);
    }
    if (isTimeout) return;
    if (elapsedTime >= timeout) {
        isTimeout = true;
        Switch(switcherTimeout, true);
    } else if (labelCancel) {
        // Cut to whole seconds: 5 - 1.2 shows 3, and the last second shows 0.
        labelCancel->SetText(Format(Localizer::LT("code.uiauthcancelpopup.2"), int32_t(timeout - elapsedTime)));
    }
}

}  // namespace game
