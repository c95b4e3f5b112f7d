#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class SceneCamera;
}

namespace game {

/// Looks at the board: it glides in when the pieces are set up, leans towards the player's piece whose turn it is, and shakes at great
/// blows.
class ChessCameraController : public Component {
    COMPONENT(ChessCameraController, Component)
public:
    static ChessCameraController* Instance();

    void PlayStartAnim();
    void ForceEndAnim();
    void PlayShake();
    void AddTarget(GameObject& node) { _targets.emplace_back(&node); }
    void RemoveTarget(const GameObject& node);

protected:
    void OnCreate() override;
    void OnLateUpdate() override;

private:
    Vec3 DefaultCameraPos() const;
    Vec3 DesiredCameraPos() const;

    Ref<SceneCamera> _startCamera;
    bool _isChosen = false, _playStartAnim = false, _isSet = false;
    float _startAnimElapsed = 0;
    Vec3 _pos, _posVelocity;
    float _shakeIntensity = 0, _shakeLeft = 0;
    std::vector<Ref<GameObject>> _targets;
};

}  // namespace game
