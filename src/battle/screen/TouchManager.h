#pragma once

#include "core/Singleton.h"
#include "engine/base/Math.h"
#include "engine/object/Event.h"

namespace game {

/// One finger, or the mouse, in one frame.
struct CustomInput {
    int touchId = 0;
    Vec2 position;        // shares of the window
    Vec2 screenPosition;  // units, from the upper left
    bool isDown = false, isDrag = false, isUp = false;
};

/// Tells the game's world of every finger, wherever it comes down: whoever listens leaves those on the interface alone.
class TouchManager : public Component, public Singleton<TouchManager> {
    COMPONENT(TouchManager, Component)
public:
    static constexpr const char* ObjectName = "~TouchManager";

    Event<const CustomInput&> TouchStart, Drag, TouchEnd;  // Drag in every frame in which a finger is down, moved or not

protected:
    void OnUpdate() override;

private:
    struct Finger {
        int id;
        double downTime;
    };
    std::vector<Finger> fingers;  // those that are down
    double lastFrame = 0;
};

}  // namespace game
