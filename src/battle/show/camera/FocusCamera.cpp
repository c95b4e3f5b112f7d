/*
 * Draws the figures of one layer again, over a shade that darkens the rest, with a second camera
 * made when first needed. TurnOn and TurnOff only edit a list of wishes; OnLateUpdate drops the
 * dying from it, follows the main camera's field of view and fades the shade.
 */
#include "battle/show/camera/FocusCamera.h"

#include <algorithm>

#include "battle/show/camera/CameraController.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(FocusCamera)

void FocusCamera::TurnOn(const Living& who, Color shade, bool atOnce) {
    // Leaves one wish per figure and moves a repeated one to the end, where its shade counts.
    TurnOff(who);
    wishes.push_back({const_cast<Living*>(&who), shade});
    // Run right away, so that the camera exists when `atOnce` sets its colour; without a battle
    // camera it still doesn't.
    OnLateUpdate();
    if (atOnce && cam) cam->clearColor = shade;
}
void FocusCamera::TurnOff(const Living& who) {
    std::erase_if(wishes, [&who](const Wish& wish) { return wish.who.Get() == &who; });
}
SceneCamera* FocusCamera::Eye() const { return cam && cam->Enabled() ? cam.Get() : nullptr; }

void FocusCamera::OnLateUpdate() {
    constexpr float Speed = 4;
    std::erase_if(wishes, [](const Wish& wish) { return !wish.who || wish.who->IsDying(); });
    const CameraController* controller = CameraController::Instance();
    if (!controller || (wishes.empty() && !cam)) return;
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
    // With no wish left the colour stays and only its alpha goes to 0, so the shade fades out in
    // its own tone.
    const Color wanted = wishes.empty() ? Color{cam->clearColor.r, cam->clearColor.g, cam->clearColor.b, 0} : wishes.back().shade;
    const float alpha = cam->clearColor.a;
    cam->clearColor = wanted;
    // Four a second: an alpha of 0.6 is reached from 0 in 0.15 seconds. The limits stop it exactly
    // there.
    cam->clearColor.a = alpha < wanted.a ? std::min(wanted.a, alpha + step) : std::max(wanted.a, alpha - step);
    // Stays on after the last wish until the shade has faded.
    cam->SetEnabled(!wishes.empty() || cam->clearColor.a > 0);
}

}  // namespace game
