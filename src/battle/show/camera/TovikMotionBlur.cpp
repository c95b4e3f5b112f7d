#include "battle/show/camera/TovikMotionBlur.h"

#include <cmath>
#include <utility>

#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(TovikMotionBlur, blurAmount)

void TovikMotionBlur::OnLateUpdate() {
    blurAmount = Clamp(blurAmount, 0.0f, 0.92f);
    // Where few frames are drawn, each is as much further from the one before, and everybody would stand there twice.
    const float frames = std::max(1.0f, GetWorld().Clock().unscaledDelta * 60);
    const float trail = std::exchange(isCut, false) ? 0 : std::pow(blurAmount, frames * frames);
    if (SceneCamera* camera = Object().Get<SceneCamera>()) camera->effects.trail = trail;
}
void TovikMotionBlur::OnDisable() {
    if (SceneCamera* camera = Object().Get<SceneCamera>()) camera->effects.trail = 0;
}

}  // namespace game
