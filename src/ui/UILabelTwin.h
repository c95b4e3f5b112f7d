#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// The label beside it says what another one says. What a grey button costs is so told by the label of the one that can be pressed.
class UILabelTwin : public Component {
    COMPONENT(UILabelTwin, Component)
protected:
    void OnEnable() override { OnLateUpdate(); }
    void OnLateUpdate() override;

private:
    Ref<UILabel> of;
};

}  // namespace game
