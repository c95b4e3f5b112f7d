/*
 * Leaves a fading copy of an actor's model behind. Create spawns the same model in the same
 * costume, takes over transform and animation player, stops the animator and colours the copy.
 * From then on OnUpdate alone runs its life by elapsed time: fade in, hold, fade out, destroy.
 */
#include "battle/effect/AfterImageEffect.h"

#include "battle/actor/IActor.h"
#include "battle/actor/ModelData.h"
#include "battle/view/ModelLoader.h"
#include "core/VantorHelper.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(AfterImageEffect)

AfterImageEffect* AfterImageEffect::Create(const IActor& actor, const Look& look) {
    const GameObject& body = actor.Object();
    Figure* source = body.Get<Figure>();
    if (!source || !actor.GetWorld().Service<SceneSystem>().CameraOf(body.Layer())) return nullptr;
    GameObject* spawned = ModelLoader::SpawnByModelName(actor.ModelData().modelName, source->costume);
    if (!spawned) return nullptr;
    GameObject& object = *spawned;
    VantorHelper::SetLayer(object, body.Layer());
    // The offset is in the actor's own axes, so it turns with him.
    object.SetPosition(actor.Position() + Rotate(body.Rotation(), look.offset));
    object.SetRotation(body.Rotation());
    object.SetLocalScale(body.LocalScale());
    Figure& ghost = *object.Get<Figure>();
    ghost.GetAnimator().Player() = source->GetAnimator().Player();
    ghost.GetAnimator().SetEnabled(false);  // it keeps the pose
    constexpr float AllOverIt = 7;
    ghost.look.queue = Queue::Glass;
    ghost.look.castsShadow = ghost.look.takesShadow = false;
    ghost.look.flash = {look.color.r, look.color.g, look.color.b, AllOverIt};

    AfterImageEffect& made = object.Add<AfterImageEffect>();
    made._look = look;
    made._figure = &ghost;
    made._originalScale = body.LocalScale();
    made.OnUpdate();
    return &made;
}

// With the default look, alpha is 0.25 at 0.05 seconds, stays at 0.5 from 0.1 to 0.2, is back at
// 0.25 at 0.25, and the object goes at 0.3.
void AfterImageEffect::OnUpdate() {
    _elapsed += GetWorld().Clock().delta;
    const float shown = _look.fadeInDuration + _look.duration;
    if (_elapsed >= shown + _look.fadeOutDuration) return Object().Destroy();
    // A duration of 0 counts as already over, which also avoids dividing by zero.
    const auto share = [](float time, float of) { return of > 0 ? Clamp01(time / of) : 1; };
    const float alpha = _elapsed < shown ? share(_elapsed, _look.fadeInDuration) : 1 - share(_elapsed - shown, _look.fadeOutDuration);
    _figure->look.tint = {1, 1, 1, _look.color.a * alpha};
    if (_look.scale == 1) return;
    const float grown = EaseAt(_look.scaleTweenType, share(_elapsed, _look.scaleDuration));
    // The goal is an absolute scale, not a factor: an actor of scale 2 with a look of scale 3 ends
    // at 3, not 6.
    Object().SetLocalScale(Lerp(_originalScale, Vec3{_look.scale, _look.scale, _look.scale}, grown));
}

}  // namespace game
