#pragma once

#include "core/Game.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"

namespace game {

/// Beside the field for whose words a popup has opened: one writes at once, in place of what stands there, and goes on after a notice above
/// it. As long as nothing is written, Escape leaves the popup, as it does without a field.
class UIFirstField : public Component {
    COMPONENT(UIFirstField, Component)
protected:
    void OnStart() override;
    void OnUpdate() override;
    void OnDisable() override { wasOnTop = false; }  // on another tab

private:
    String first;  // what stood there when somebody began
    bool wasOnTop = false, hasOpened = false;
};

}  // namespace game
