#pragma once

#include "ui/UIPopupBase.h"

namespace game {

class UIActorList;

/// What orders mean, and who of all heroes counts as what.
class UIFlagPvpFirstTargetInfoPopup : public UIPopupBase {
    COMPONENT(UIFlagPvpFirstTargetInfoPopup, UIPopupBase)
public:
    static void Show();

private:
    void Init();

    Ref<UIActorList> gridMelee, gridRange, gridMeleeAssassin;
};

}  // namespace game
