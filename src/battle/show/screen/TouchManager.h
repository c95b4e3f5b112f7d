#pragma once

#include "core/FlickDetector.h"
#include "core/Singleton.h"

namespace game {

/// Tells the game's world of every finger, wherever it comes down: whoever listens leaves those on the interface alone.
class TouchManager : public Component, public Singleton<TouchManager> {
    COMPONENT(TouchManager, Component)
public:
    static constexpr const char* ObjectName = "~TouchManager";
    static constexpr int LeadingKeys = 1000;  // the finger of W A S D and the arrows

    /// Where something is on the screen, from its share of the window.
    static Vec2 InUnits(Vec2 position);

    Event<const CustomInput&> TouchStart, Drag, TouchEnd;  // Drag in every frame in which a finger is down, moved or not
    /// While it is set, only fingers that come down on it in the world are told of: a lesson points at it.
    Ref<GameObject> exclusiveLockObj;
    FlickDetector flickDetector;
    Event<const FlickEventArgs&>&FlickStart = flickDetector.FlickStart, &FlickComplete = flickDetector.FlickComplete;

protected:
    void OnUpdate() override;

private:
    struct Finger {
        int id;
        double downTime;
    };
    std::vector<Finger> fingers;  // those that are down
    double lastFrame = 0;
    std::vector<engine::UITouch> touches;  // of this frame
};

}  // namespace game
