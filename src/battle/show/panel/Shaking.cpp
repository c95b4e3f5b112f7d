/*
 * Moves a widget sideways with a short tween on its local position and puts it back at the end.
 */
#include "battle/show/panel/Shaking.h"

#include "engine/object/World.h"

namespace game {

using namespace engine;

void Shake(GameObject& object) {
    constexpr float Units = 7;
    Tweens& tweens = object.GetWorld().GetTweens();
    // A second tween would take a displaced position for the rest and leave the widget there.
    if (tweens.IsAnyRunning(&object)) return;
    const Vec3 rest = object.LocalPosition();
    TweenOptions options;
    options.seconds = 0.45f;
    options.ease = Ease::Shake;
    options.done = [&object, rest] { object.SetLocalPosition(rest); };
    tweens.Run(&object, 0, Units, options, [&object, rest](float aside) { object.SetLocalPosition(rest + Vec3{aside, 0, 0}); });
}

}  // namespace game
