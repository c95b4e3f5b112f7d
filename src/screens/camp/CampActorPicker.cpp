/*
 * Turns a click into the hero whose middle lies nearest to the touch and hands him, or null, to
 * the callback.
 */
#include "screens/camp/CampActorPicker.h"

#include <limits>

#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"
#include "engine/ui/UISystem.h"

namespace game {

MEMBERS(CampActorPicker)
METHODS(CampActorPicker, OnClick)

void CampActorPicker::OnClick() {
    const UISystem& ui = GetWorld().Service<UISystem>();
    const UITouch* touch = ui.CurrentTouch();
    if (!camera || !touch) return;
    Character* nearest = nullptr;
    float least = std::numeric_limits<float>::max();
    for (const Ref<Character>& actor : actors) {
        if (!actor) continue;
        float depth = 0;
        const Vec2 away = camera->FromWorld(actor->Position() + Vec3{0, actor->Height() / 2, 0}, &depth) - touch->position;
        // The offsets are fractions of the window, so they are scaled to its size before they are
        // compared. Depth counts as a third axis: of two heroes at the same point the one with
        // less depth wins.
        const float distance = Length(Vec3{away.x * ui.WindowSize().x, away.y * ui.WindowSize().y, depth});
        if (distance >= least) continue;
        least = distance;
        nearest = actor.Get();
    }
    if (onCampActorPicked) onCampActorPicked(nearest);
}

}  // namespace game
