/*
 * Leaves a fading, one-coloured copy of an actor's body where he stood. The loader takes an idle
 * image with the same guid or makes a new object, and the image copies pose, place and size, then
 * runs a chain of tweens: in, stay, out. The last of them hands the image back to the loader,
 * which switches it off and keeps it for the next time.
 */
#include "battle/show/view/AfterImageEffect.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "battle/show/view/LookArg.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(AfterImageEffectLoader)
MEMBERS(AfterImageEffect)

void AfterImageEffectLoader::Create(const String& guid, IActor& actor, const ActionArg::CreateAfterImage& how) {
    if (!actor.GetWorld().Service<SceneSystem>().CameraFor("") || !actor.RenderingSystem().Enabled()) return;
    AfterImageEffectLoader& self = Instance();
    auto& idle = self._effects;
    // Images that are gone must leave the list first, since the search below reads the Guid of
    // each one left.
    std::erase_if(idle, [](const auto& effect) { return !effect; });
    const auto found = std::find_if(idle.begin(), idle.end(), [&](const auto& effect) { return effect->Guid == guid; });
    AfterImageEffect* effect = nullptr;
    if (found != idle.end()) {
        effect = found->Get();
        // An image in use is not in the list, so a second call during its fade gets another object
        // instead of cutting it short.
        idle.erase(found);
        effect->Object().SetActive(true);
    } else {
        effect = &self.GetWorld().Create("AfterImage (" + guid + ")", &self.Object()).Add<AfterImageEffect>();
        effect->Guid = guid;
    }
    effect->Play(actor, how);
}

void AfterImageEffectLoader::Destroy(AfterImageEffect& effect) {
    // Without the loader there is no list to go back to.
    if (!HasInstance()) return;
    if (FigureCopy* body = effect.Object().Get<FigureCopy>()) body->LetGo();
    effect.Object().SetActive(false);
    Instance()._effects.push_back(&effect);
}

void AfterImageEffect::SetColor(Color color, float opacity) {
    FigureCopy* body = Object().Get<FigureCopy>();
    if (!body) return;
    constexpr float Whole = 10;  // not only the edges
    body->look.flash = {color.r, color.g, color.b, Whole};
    body->look.tint.a = opacity;
}

void AfterImageEffect::Play(IActor& actor, const ActionArg::CreateAfterImage& how) {
    Figure* figure = actor.Object().Get<Figure>();
    // With no figure to copy, the image goes straight back among the idle ones.
    if (!figure) return AfterImageEffectLoader::Destroy(*this);
    FigureCopy& body = Object().GetOrAdd<FigureCopy>();
    body.Take(*figure);  // anew each time: the same step may find another costume and another pose
    body.look.queue = Queue::Glass;
    body.look.oneLayer = true;
    body.look.castsShadow = body.look.takesShadow = false;

    Object().SetLayer(actor.Object().Layer());  // for the cameras that see the actor
    const Quat turn = actor.Object().Rotation();
    Object().SetPosition(actor.Position() + Rotate(turn, how.offset));
    Object().SetRotation(turn);
    Object().SetLocalScale(actor.Object().LocalScale());

    Tweens& tweens = GetWorld().GetTweens();
    // The object is used again, so a tween left from its last use could still change opacity or
    // size. Fades run under this component and growth under the object, hence both calls.
    tweens.CancelAllOf(this);
    tweens.CancelAllOf(&Object());
    if (how.scale != 1) {
        TweenOptions grows;
        grows.seconds = how.scaleDuration;
        grows.ease = how.scaleTweenType ? Ease(how.scaleTweenType) : Ease::Linear;
        tweens.Scale(Object(), Vec3{how.scale, how.scale, how.scale}, grows);
    }
    const Color color = how.color;
    // The callbacks run long after Play has returned, so they hold copies of this function, the
    // colour and the times, not references to the step.
    const auto fade = [this, color](float from, float to, float seconds, Func<void()> done) {
        TweenOptions options;
        options.seconds = seconds;
        options.done = std::move(done);
        GetWorld().GetTweens().Run(this, from, to, options, [this, color](float opacity) { SetColor(color, opacity); });
    };
    // Unseen from the start; otherwise the look of the last use could show until the first fade
    // step.
    SetColor(color, 0);
    // With 0.1 in, 0.3 to stay, 0.2 out and an alpha of 0.8, opacity climbs to 0.8, holds until
    // 0.4 and is back at 0 at 0.6, when the image is returned.
    fade(0, color.a, how.fadeInDuration, [this, fade, color, stays = how.duration, leaves = how.fadeOutDuration] {
        GetWorld().GetTweens().After(
            this, stays, [this, fade, color, leaves] { fade(color.a, 0, leaves, [this] { AfterImageEffectLoader::Destroy(*this); }); });
    });
}

}  // namespace game
