#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// What slides over a screen: it and all panels in it, its lists too, stand above those of the screen.
class UIRaisedPanels : public Component {
    COMPONENT(UIRaisedPanels, Component)
protected:
    void OnStart() override;

private:
    int32_t by = 20;  // more than the screen's own panels have
};

}  // namespace game
