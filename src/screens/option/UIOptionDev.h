#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UIToggle;
}

namespace game {

/// The options' page for those who develop the game.
class UIOptionDev : public Component {
    COMPONENT(UIOptionDev, Component)
public:
    void ToggleFps();
    void ToggleRecording();
    void ToggleShowActorState();

protected:
    void OnStart() override;

private:
    Ref<UIToggle> toggleFps, toggleRecording, toggleShowActorState;
};

}  // namespace game
