#pragma once

#include "account/adventure/Quest.h"
#include "ui/UIPopupBase.h"

namespace game {

/// Somebody asks for a favour.
class UIQuestAcceptancePopup : public UIPopupBase {
    COMPONENT(UIQuestAcceptancePopup, UIPopupBase)
public:
    /// Yes: he agrees.
    static void Show(Quest& quest, UIPopupCallback callback);
};

}  // namespace game
