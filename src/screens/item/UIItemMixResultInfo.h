#pragma once

#include "engine/object/Routine.h"
#include "screens/parts/item/UIItemInfo.h"

namespace game {

/// What will come of several: only its rarity is known, so it is still wrapped.
class UIItemMixResultInfo : public UIItemInfo {
    COMPONENT(UIItemMixResultInfo, UIItemInfo)
protected:
    void OnRefresh() override;

private:
    Ref<UISprite> sprWrapped;
};

/// One more thing goes into the mix: it stirs, and then what will come of it.
class UIEffectItemMixSelect : public Component {
    COMPONENT(UIEffectItemMixSelect, Component)
public:
    void OnSelect();
    void OnUnSelect();

private:
    Routine Run();

    Ref<GameObject> mixItem_1, mixItem_2;  // the second stirs first
    float itemScaleDelay_1 = 0.15f, itemScaleDelay_2 = 0;
    String sequenceEffectPath;
    Ref<GameObject> sequenceEffectTarget;

    Ref<GameObject> effect;
    RoutineHandle running;
};

}  // namespace game
