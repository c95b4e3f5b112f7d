#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/input/InputEvent.h"
#include "engine/object/Component.h"

namespace game {

/// Lets a battle be played with keys. A key owns a finger of its own, which comes down where a hand would put one: so locks, lessons and
/// tests need no second way. W A S D and the arrows lead, space strikes, Q E R F are skills, whose stick the mouse then drags, 1 to 5
/// choose who is led, tab gathers all. The mouse's other button takes an aimed skill back, and its wheel moves the camera.
class KeyFingers : public Component {
    COMPONENT(KeyFingers, Component)
protected:
    void OnEnable() override;
    void OnDisable() override;
    void OnUpdate() override;

private:
    struct Finger {
        Key key;
        int id;
        Vec2 from, mouse;  // where it came down, and where the mouse was then, in shares of the window
    };
    void Hear(const InputEvent& event);
    void Press(Key key);
    void Release(Key key);
    void Steer();
    void ReleaseAll();

    std::vector<Finger> fingers;
    int ways = 0;  // keys that lead, by bit
    bool leads = false;
    Vec2 leadsFrom, led;
    Vec2 stickAt;  // when it was last looked at
};

}  // namespace game
