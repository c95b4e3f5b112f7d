#pragma once

#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {

/// Something to press: shrinks a little under the finger, sounds, and tells of the click.
class UIButton : public Component {
    COMPONENT(UIButton, Component)
public:
    Event<> OnClick;
    float pressedScale = 0.96f;
    int32_t sound = 0;       // what the game's table of interface sounds calls it; 0: the usual one, -1: none
    Ref<GameObject> scaled;  // what shrinks; without it the button itself

    /// A grey button takes no clicks, but may say why it doesn't.
    bool Usable() const { return usable; }
    void SetUsable(bool value);
    Event<> OnRefused;

    /// Plays the sound of a press; set by the game.
    static inline Func<void(int32_t sound)> playSound;

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Press(bool down);
    bool usable = true;
    Vec3 restScale{1, 1, 1};
    bool pressed = false;
};

}  // namespace engine
