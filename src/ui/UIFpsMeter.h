#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class UILabel;
}

namespace game {

/// How many pictures a second the player sees, above everything else.
class UIFpsMeter : public Component {
    COMPONENT(UIFpsMeter, Component)
public:
    /// One at most, which stays across scenes.
    static void Show(bool value);

protected:
    void OnUpdate() override;

private:
    Ref<UILabel> label;
    int frames = 0;
    double since = 0;  // of the unscaled clock
};

}  // namespace game
