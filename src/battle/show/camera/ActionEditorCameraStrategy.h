#pragma once

#include "battle/show/camera/ICameraStrategy.h"
#include "engine/object/Component.h"

namespace engine {
struct InputEvent;
}

namespace game {

/// Goes around whoever shows his actions: the mouse's other button turns it, the wheel brings it closer.
class ActionEditorCameraStrategy : public ICameraStrategy {
public:
    explicit ActionEditorCameraStrategy(CameraController& camera);
    CameraType Type() const override { return CameraType::ActionEditor; }
    void UpdateCamera() override;
    void ChangeCameraArea(const CameraConfig&) override {}
    void SetTarget(GameObject* target) override { _target = target; }

private:
    void Init();
    void Hear(const InputEvent& event);

    float _distance = 5, _x = 0, _y = 0;  // how far away, and how it is turned: around and down, in degrees
    Ref<GameObject> _target;
    bool _turns = false;
    Vec2 _mouse;       // in the last frame, in shares of the window
    float _wheel = 0;  // notches since then
};

/// Gives a scene that was made for trying actions its camera, and goes.
class ActionEditorCamera : public Component {
    COMPONENT(ActionEditorCamera, Component)
protected:
    void OnEnable() override;
};

}  // namespace game
