#include "battle/show/camera/TovikMotionBlur.h"

#include <cmath>
#include <utility>

#include "engine/app/Application.h"
#include "engine/object/GameObject.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(TovikMotionBlur, blurAmount)

void TovikMotionBlur::OnLateUpdate() {
    blurAmount = Clamp(blurAmount, 0.0f, 0.92f);
    // Where few frames are drawn, each is as much further from the one before, and everybody would stand there twice. So it is in
    // photographs, too, before which nothing has been drawn for long.
    const float frames = std::max(1.0f, GetWorld().Clock().unscaledDelta * 60);
    const bool goesOn = !std::exchange(isCut, false) && Application::Instance()->drawnOf == 1;
    const float trail = goesOn ? std::pow(blurAmount, frames * frames) : 0;
    if (SceneCamera* camera = Object().Get<SceneCamera>()) camera->effects.trail = trail;
}
void TovikMotionBlur::OnDisable() {
    if (SceneCamera* camera = Object().Get<SceneCamera>()) camera->effects.trail = 0;
}

}  // namespace game
