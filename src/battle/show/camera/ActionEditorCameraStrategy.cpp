/*
 * Orbits a camera around a target by mouse, for scenes in which actions are tried out. Input
 * events only set the turning flag and add up wheel notches; UpdateCamera uses them once a frame,
 * together with how far the mouse has moved since the last one. The component at the top merely
 * puts a CameraController on its object and then removes itself.
 */
#include "battle/show/camera/ActionEditorCameraStrategy.h"

#include <algorithm>
#include <cmath>

#include "battle/rules/ground/MathHelper.h"
#include "battle/show/camera/CameraController.h"
#include "engine/app/Application.h"
#include "engine/input/Buttons.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(ActionEditorCamera)

void ActionEditorCamera::OnEnable() {
    Object().GetOrAdd<CameraController>();
    GetWorld().Destroy(*this);
}

ActionEditorCameraStrategy::ActionEditorCameraStrategy(CameraController& camera) : ICameraStrategy(camera) {
    Init();
    if (Application* app = Application::Instance()) app->SystemEvent.Add(&camera, [this](const InputEvent& event) { Hear(event); });
}

// Takes the angles from where the camera looks already, so that the first turn goes on from there.
// Looking down with ahead.y = -0.5 gives _y = 30, which places the camera above the target.
void ActionEditorCameraStrategy::Init() {
    constexpr float Degrees = 180 / Pi;
    const Vec3 ahead = Rotate(camera.Object().Rotation(), {0, 0, -1});
    _x = -std::atan2(ahead.x, ahead.z) * Degrees;
    _y = -std::asin(Clamp(ahead.y, -1, 1)) * Degrees;
}

void ActionEditorCameraStrategy::Hear(const InputEvent& event) {
    using Kind = InputEvent::Kind;
    // Losing the focus ends the turning too, since the button's release may then never be heard.
    if (event.finger == SecondButton) _turns = event.kind == Kind::PointerDown;
    else if (event.kind == Kind::Unfocus || event.kind == Kind::Background) _turns = false;
    else if (event.kind == Kind::Wheel && Enabled) _wheel += event.delta.y;
}

static Vec2 Mouse() {
    const auto& touches = Application::Instance()->Ui().Touches();
    const auto mouse = std::ranges::find(touches, 0, &UITouch::finger);
    return mouse == touches.end() ? Vec2{} : mouse->position;
}

void ActionEditorCameraStrategy::UpdateCamera() {
    constexpr float XSpeed = 120, YSpeed = 120, Slower = 0.02f, YMinLimit = -20, YMaxLimit = 80;
    constexpr float DistanceMin = 0.5f, DistanceMax = 60, Notch = 0.5f;
    constexpr float Width = 64, Height = 36;  // of the window, in the steps that a mouse counts
    constexpr Vec3 Chest = {0, 1, 0};

    // Position and wheel are consumed even without a target, so that what piled up meanwhile
    // doesn't make the camera jump once there is one.
    const Vec2 mouse = Mouse(), moved = mouse - std::exchange(_mouse, mouse);
    const float notches = std::exchange(_wheel, 0.0f);
    if (!_target) return;
    if (_turns) {
        // Sideways turning grows with the distance: a tenth of the window at distance 5 is 120 *
        // 0.1 * 64 * 5 * 0.02 = 76.8 degrees.
        _x += XSpeed * moved.x * Width * _distance * Slower;
        _y += YSpeed * moved.y * Height * Slower;  // down the window is down
    }
    _y = MathHelper::ClampAngle(_y, YMinLimit, YMaxLimit);
    _distance = Clamp(_distance - notches * Notch, DistanceMin, DistanceMax);
    const Vec3 center = _target->Position() + Chest;
    camera.Place(center + Rotate(Euler({_y, -_x, 0}), {0, 0, -_distance}), center);
}

}  // namespace game
