#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace game {

/// Shakes whatever it points at: it swells, stays, and dies away. For great results on screens; a battle's own camera shakes by itself.
class CameraShake : public Component {
    COMPONENT(CameraShake, Component)
public:
    void StartShake();
    void StopShake();
    /// How far it reaches at a time, in the object's own measure.
    float CalcIntensity(float elapsed) const;

    Ref<GameObject> target;
    float intensity = 0;
    float increaseTime = 0, keepTime = 0, decreaseTime = 0;  // seconds

protected:
    void OnDisable() override { StopShake(); }

private:
    Routine Shake();
    RoutineHandle _shaking;
    Vec3 _startPos;
};

}  // namespace game
