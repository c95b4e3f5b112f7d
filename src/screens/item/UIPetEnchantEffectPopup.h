#pragma once

#include "engine/object/Routine.h"
#include "ui/UIPopupBase.h"

namespace game {

class UIModelViewer;

/// A pet that has learned something comes running, turns to the player and says hello. Then one sees what has become of it.
class UIPetEnchantEffectPopup : public UIPopupBase {
    COMPONENT(UIPetEnchantEffectPopup, UIPopupBase)
public:
    /// `before`: the pet as it was. The callback hears when its result was seen; at once when nothing can be shown.
    static void Show(const Ptr<ItemSchema>& before, const Ptr<ItemSchema>& pet, UIPopupCallback callback);

private:
    Routine Run();

    Ref<UIModelViewer> modelViewer;
    Ref<GameObject> burstLightEffRoot;  // seen while it greets
    float petRunFrom = -760;            // beside its place, in units
    float petRunAnimSec = 0.9f, petRotationSec = 0.3f, burstLightEffDelay = 0.25f, popupDelay = 0.9f;
};

}  // namespace game
