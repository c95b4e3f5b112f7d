#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Event.h"

namespace game {

/// One finger, or the mouse, in one frame.
struct CustomInput {
    int touchId = 0;
    Vec2 position;        // shares of the window
    Vec2 screenPosition;  // units, from the upper left
    double time = 0;      // seconds
    bool isDown = false, isDrag = false, isUp = false;

    // Over the last samples of this finger, as the flick detector has found them.
    bool isFlicking = false;
    float levelingTime = 0;
    Vec2 movedDistance, levelingOriginSpeedVector;
    Vec2 SpeedVector() const { return levelingTime < 0.0001f ? Vec2() : movedDistance * (1 / levelingTime); }
    Vec2 AccelerationVector() const {
        return levelingTime < 0.0001f ? Vec2() : (SpeedVector() - levelingOriginSpeedVector) * (1 / levelingTime);
    }
};

struct FlickEventArgs {
    enum class Direction4 : int32_t { None = -1, Up, Left, Down, Right };

    CustomInput startInput, endInput;

    Vec2 MovedDistance() const { return endInput.screenPosition - startInput.screenPosition; }
    float ElapsedTime() const { return float(endInput.time - startInput.time); }
    float Speed() const;
    float Acceleration() const;
    Direction4 Direction() const { return VectorDirection4(MovedDistance().x, -MovedDistance().y); }
    /// With y pointing up. Exactly between two, up and down win.
    static Direction4 VectorDirection4(float x, float y);
};

/// Notices fingers that are thrown across the screen.
class FlickDetector {
public:
    int levelingFrameCount = 5;       // samples over which speed is measured
    float detectAcceleration = 1000;  // units per second squared: above it a flick starts
    float defeatSpeed = 100;          // units per second: above it a flick goes on
    float minFlickDistance = 0;       // units that a flick must cover to be complete
    bool continuousDetect = true;     // more than one flick may start during one touch

    Event<const FlickEventArgs&> FlickStart, FlickComplete;

    void Enqueue(CustomInput current);

private:
    struct Finger {
        int id;
        std::vector<CustomInput> pastInputs;  // the oldest first
        CustomInput flickStartInput;
        bool isDetected = false;  // a flick has started since the finger came down
    };
    void Follow(Finger& finger, CustomInput& current);
    std::vector<Finger> fingers;
};

}  // namespace game
