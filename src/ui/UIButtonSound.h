#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// The sound of a touch on what is no UIButton, which has its own.
class UIButtonSound : public Component {
    COMPONENT(UIButtonSound, Component)
protected:
    void OnStart() override;

private:
    int32_t soundType = 0;  // as UIButton::playSound knows it; 0: none
};

}  // namespace game
