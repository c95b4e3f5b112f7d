#pragma once

#include <vector>

#include "engine/base/Func.h"
#include "engine/base/Math.h"
#include "engine/object/Ease.h"
#include "engine/object/Ref.h"

namespace engine {

class GameObject;

/// Scaled stands still while the game is paused.
enum class TweenClock : uint8_t { Scaled, Unscaled };

struct TweenOptions {
    float seconds = 0.3f;
    float delay = 0;
    Ease ease = Ease::Linear;
    Ptr<Curve> curve = nullptr;  // for Ease::Curve
    TweenClock clock = TweenClock::Scaled;
    int times = 1;                // 0: without end
    bool thereAndBack = false;    // every second time runs backwards
    Func<void()> done = nullptr;  // not called when cancelled
};

struct TweenHandle {
    uint32_t index = 0, id = 0;
};

/// Values that change over time. A tween may belong to an object or component: it then ends, silently, with it.
///
/// A World has one and moves it every frame; whoever needs a clock of his own makes another and calls Update.
class Tweens {
public:
    /// `step` gets every value between, and exactly `to` before `done` runs.
    TweenHandle Run(Living* owner, float from, float to, const TweenOptions& options, Func<void(float)> step);
    /// Calls later, once. Without an owner it outlives scenes.
    TweenHandle After(Living* owner, float seconds, Func<void()> call, TweenClock clock = TweenClock::Scaled);

    TweenHandle Move(GameObject& object, Vec3 to, const TweenOptions& options);  // below its parent
    TweenHandle MoveInWorld(GameObject& object, Vec3 to, const TweenOptions& options);
    TweenHandle Scale(GameObject& object, Vec3 to, const TweenOptions& options);
    TweenHandle Turn(GameObject& object, Vec3 toDegrees, const TweenOptions& options);

    void Cancel(TweenHandle handle);
    void CancelAllOf(const Living* owner);  // delayed calls too
    bool IsRunning(TweenHandle handle) const;
    bool IsAnyRunning(const Living* owner) const;

    void Update(float scaledDelta, float unscaledDelta);

private:
    struct Tween {
        Func<void(float)> step;
        Func<void()> done;
        Ptr<Curve> curve;
        Ref<Living> owner;
        float from, to, seconds, elapsed;
        int timesLeft;  // 0: without end
        uint32_t id;    // 0: free
        Ease ease;
        TweenClock clock;
        bool owned, thereAndBack, backwards;
    };
    void Advance(size_t index, float delta);

    std::vector<Tween> tweens;
    std::vector<uint32_t> free;
    uint32_t lastId = 0;
};

/// Follows a moving goal without jerks. `velocity` is kept by the caller between frames.
float SmoothDamp(float current, float goal, float& velocity, float smoothTime, float topSpeed, float delta);
float SmoothDampAngle(float current, float goal, float& velocity, float smoothTime, float topSpeed, float delta);
Vec3 SmoothDamp(Vec3 current, Vec3 goal, Vec3& velocity, float smoothTime, float topSpeed, float delta);

}  // namespace engine
