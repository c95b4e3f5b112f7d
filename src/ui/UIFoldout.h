#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// A button that opens what has no room beside it. A touch on anything else closes it again.
class UIFoldout : public Component {
    COMPONENT(UIFoldout, Component)
public:
    void Toggle();

protected:
    void OnEnable() override;

private:
    Ref<GameObject> content;
};

}  // namespace game
