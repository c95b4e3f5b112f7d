#pragma once

#include "engine/base/Math.h"
#include "engine/base/String.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

namespace engine {

class UILabel;
class UISprite;

/// Something to press: sinks or shrinks a little under the finger, sounds, and tells of the click.
class UIButton : public Component {
    COMPONENT(UIButton, Component)
public:
    Event<> OnClick;
    float pressedScale = 0.96f;
    int32_t sound = 0;       // what the game's table of interface sounds calls it; 0: the usual one, -1: none
    Ref<GameObject> scaled;  // what shrinks; without it the button itself
    /// Pictures of its own sprite while pressed and while not usable. A button with a pressed picture sinks instead of shrinking.
    String pressedSprite, disabledSprite;
    Ref<UILabel> caption;  // pale while not usable
    Color disabledColor = Color::Rgb(0xC2C5D8);

    /// A grey button takes no clicks, but may say why it doesn't.
    bool Usable() const { return usable; }
    void SetUsable(bool value);
    Event<> OnRefused;

    /// Plays the sound of a press; set by the game.
    static inline Func<void(int32_t sound)> playSound;

protected:
    void OnEnable() override;
    void OnStart() override { ShowState(); }
    void OnDisable() override;

private:
    static constexpr float SinkDepth = 4;
    void Press(bool down);
    void Sink(bool down);
    void ShowState();
    bool usable = true, sunk = false;
    String restSprite;
    Color restColor;
    Vec3 restScale{1, 1, 1};
    bool pressed = false;
};

}  // namespace engine
