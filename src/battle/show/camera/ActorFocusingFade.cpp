/*
 * Fades a dark layer in and out with a second camera that draws over the battle's own. Begin only
 * sets the direction; OnLateUpdate creates the camera the first time it is needed, moves its alpha
 * and switches it off at 0.
 */
#include "battle/show/camera/ActorFocusingFade.h"

#include <algorithm>

#include "battle/show/camera/CameraController.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(ActorFocusingFade)

void ActorFocusingFade::Begin(Type type) {
    // HasInstance is asked first, so that a return to light doesn't create the component just to
    // do nothing.
    if (!CameraController::Instance() || (type == Type::In && !HasInstance())) return;
    Instance().isDark = type == Type::Out;
}

void ActorFocusingFade::OnLateUpdate() {
    constexpr float Speed = 4, Darkest = 0.8f;
    const CameraController* controller = CameraController::Instance();
    if (!controller || (!isDark && !cam)) return;
    const SceneCamera& eye = controller->Eye();
    if (!cam) {
        // Hangs on the camera that it follows, so that both always see from the same place.
        GameObject& object = GetWorld().Create("FocusCamera");
        object.SetParent(&controller->Eye().Object(), true);
        cam = &object.Add<SceneCamera>();
        cam->order = eye.order + 1;
        cam->mask = 1 << LayerFocus;
        cam->clears = false;
        cam->clearColor.a = 0;
        cam->usage = "Focus";
    }
    cam->fieldOfView = eye.fieldOfView;
    const float step = GetWorld().Clock().unscaledDelta * Speed;
    float& dark = cam->clearColor.a;
    // At 4 a second the full 0.8 takes 0.2 seconds, in unscaled time, so slow motion doesn't
    // stretch the fade.
    dark = std::clamp(dark + (isDark ? step : -step), 0.0f, Darkest);
    cam->SetEnabled(dark > 0);
}

}  // namespace game
