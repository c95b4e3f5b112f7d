#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/Math.h"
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
    String said;               // by that one
    std::optional<Color> own;  // of this label, while it isn't red
};

}  // namespace game
