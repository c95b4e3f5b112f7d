/*
 * Turns the touches that the interface system lists into a start, drags and an end for each
 * finger. OnUpdate compares that list with the fingers it has already told of, tells the listeners
 * what became of each, and then feeds the same input to the flick detector.
 */
#include "battle/show/screen/TouchManager.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "battle/show/camera/PickingHelper.h"
#include "core/VantorHelper.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/physics/Collider.h"
#include "engine/ui/UICamera.h"
#include "engine/ui/UISystem.h"

namespace game {

MEMBERS(TouchManager)

static bool IsAimedAt(const GameObject& object, Vec2 position) {
    const auto hit = PickingHelper::ProcessPicking(position, [&object](const IActor& actor) { return &actor.Object() == &object; });
    return hit && (hit->actor || (hit->groundCollider && &hit->groundCollider->Object() == &object));
}

Vec2 TouchManager::InUnits(Vec2 position) {
    const UICamera* camera = Instance().GetWorld().Service<UISystem>().CameraOf(LayerUi);
    const Vec2 units = camera ? camera->Size() : Vec2{1280, 720};
    return {position.x * units.x, position.y * units.y};
}

void TouchManager::OnUpdate() {
    touches = GetWorld().Service<UISystem>().Touches();  // listeners may bring others
    for (const UITouch& touch : touches) {
        const auto known = std::ranges::find(fingers, touch.finger, &Finger::id);
        CustomInput input;
        input.touchId = touch.finger;
        input.position = touch.position;
        input.screenPosition = InUnits(touch.position);
        input.time = GetWorld().Clock().time;
        if (known == fingers.end()) {
            // One that came and went within a frame is told now, and its end in the next.
            if (!touch.down && touch.downTime < lastFrame) continue;
            // Asked of unknown fingers only: one that was told of before goes on to its end, even
            // if the lock is set meanwhile.
            if (exclusiveLockObj && !IsAimedAt(*exclusiveLockObj, touch.position)) continue;
            fingers.push_back({touch.finger, touch.downTime});
            input.isDown = true;
            TouchStart(input);
        } else if (touch.down && touch.downTime == known->downTime) {
            input.isDrag = true;
            Drag(input);
        } else {
            // Also reached when the same id was pressed anew, which the other downTime shows: the
            // old touch ends now, and the new one starts in the next frame if it is still down.
            fingers.erase(known);
            input.isUp = true;
            TouchEnd(input);
        }
        flickDetector.Enqueue(input);
    }
    lastFrame = GetWorld().Clock().unscaledTime;
}

}  // namespace game
