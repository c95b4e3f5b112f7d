#pragma once

#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// On a grid of ways: shows those that lead somewhere. What is still closed is named in one line, so that whoever begins finds his few
/// doors and sees that more will come.
class OpenWays : public Component {
    COMPONENT(OpenWays, Component)
protected:
    void OnEnable() override;

private:
    Ref<UILabel> later;
};

}  // namespace game
