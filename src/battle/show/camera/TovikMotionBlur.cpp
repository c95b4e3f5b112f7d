#include "battle/show/camera/TovikMotionBlur.h"

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(TovikMotionBlur, blurAmount)

void TovikMotionBlur::OnLateUpdate() {
    blurAmount = Clamp(blurAmount, 0.0f, 0.92f);
    if (SceneCamera* camera = Object().Get<SceneCamera>()) camera->effects.trail = blurAmount;
}
void TovikMotionBlur::OnDisable() {
    if (SceneCamera* camera = Object().Get<SceneCamera>()) camera->effects.trail = 0;
}

}  // namespace game
