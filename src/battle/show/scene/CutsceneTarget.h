#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class GameObject;
}

namespace game {

/// What a scene's camera looks at while it follows somebody.
class CutsceneTarget : public Component {
    COMPONENT(CutsceneTarget, Component)
public:
    /// Glides from where it is onto somebody, and stays on him. In real time: nothing in the scene slows it.
    void StartFollow(GameObject& trans, float interpolateTime);
    /// It stays where it is.
    void StopFollow() { _followTarget = nullptr; }

protected:
    void OnLateUpdate() override;

private:
    Ref<GameObject> _followTarget;
    float _interpolateTime = 0;  // seconds
    double _startTime = 0;
    Vec3 _startPosition;
};

/// Turns its object towards the target.
class CutsceneTargetViewer : public Component {
    COMPONENT(CutsceneTargetViewer, Component)
public:
    Ref<CutsceneTarget> target;

protected:
    void OnLateUpdate() override;
};

}  // namespace game
