#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"

namespace game {

/// It keeps a side at home until the battle is played, and then sinks out of the way. The Prop beside it is what one walks around.
class DominionGate : public Component {
    COMPONENT(DominionGate, Component)
public:
    /// All that stand, with one sound.
    static void Open();
    /// Whoever comes later never sees them.
    static void Hide();

protected:
    void OnCreate() override;

private:
    float openDuration = 1;  // seconds
};

}  // namespace game
