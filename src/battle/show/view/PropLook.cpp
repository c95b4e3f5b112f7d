/*
 * Gives props and moving platforms their sights and sounds by subscribing to the events of each
 * one. A prop's events start effects, sounds, clips, tints and the swinging of its leaves; Break
 * replaces its parts with rubble or splinters. A platform plays one clip forwards or backwards.
 * The helpers look up figure and effect anew at each call and do nothing where there is none.
 */
#include "battle/rules/stage/MovingPlatform.h"
#include "battle/rules/stage/Prop.h"
#include "battle/rules/stage/StagePart.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/effect/ShakeManager.h"
#include "core/TimeController.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "sound/SoundManager.h"

// How things of the stage break, open and move.

namespace game {

/// A part of a thing that swings on its hinge, where its object stands: "Open" turns it there, "Close" back.
class PropLeaf : public Component {
    COMPONENT(PropLeaf, Component)
public:
    float opensTo = 90;  // degrees

    void Swing(float share) {
        TweenOptions options;
        // The time goes with the way left: from half open to open takes 0.45 seconds, not 0.9.
        options.seconds = std::abs(share - _open) * Whole;
        options.ease = Ease::InOutQuad;
        // Two tweens at once would both turn the leaf and both write `_open`.
        GetWorld().GetTweens().CancelAllOf(this);
        GetWorld().GetTweens().Run(this, _open, share, options, [this](float now) {
            // Turns by the difference to the last step, so the rotation at rest needn't be stored.
            // With `opensTo` 90, going from 0.2 to 0.3 adds 9 degrees. `_open` has to follow right
            // after, or the same angle would be added again.
            Object().SetLocalRotation(AxisAngle({0, 1, 0}, opensTo * (now - _open)) * Object().LocalRotation());
            _open = now;
        });
    }

private:
    static constexpr float Whole = 0.9f;  // seconds
    float _open = 0;
};
MEMBERS(PropLeaf, opensTo)

namespace {

void Play(GameObject& thing, const String& clipName, float speed) {
    Figure* figure = thing.GetInChildren<Figure>();
    // Backwards a clip has to begin at its end, hence 1 for a negative speed.
    if (!figure || !figure->GetAnimator().Play(clipName, speed < 0 ? 1 : 0)) return;
    figure->GetAnimator().Player().SetSpeed(speed);
}
void PlaySound(const GameObject& thing, const String& clip) {
    if (!clip.empty()) SoundManager::Instance().Play3D(clip, thing.Position());
}
void PlayEffect(const GameObject& thing, const String& path, float size = 1) {
    PoolingEffect* effect = EffectLoader::SpawnPoolingEffectByPath(path);
    if (!effect) return;
    effect->Object().SetPosition(thing.Position());
    effect->Object().SetRotation(thing.Rotation());
    effect->Object().SetLocalScale(size);
}

void Break(const Prop& prop, float force) {
    constexpr float Ordinary = 25, Most = 2;
    const bool isStone = prop.interiorType == Prop::InteriorType::Stone;
    if (prop.interiorType != Prop::InteriorType::None) {
        PlayEffect(prop.Object(), isStone ? "Effect/Stage/rubble" : "Effect/Stage/splinters",
                   std::min(Most, std::sqrt(std::sqrt(force / Ordinary))));
        PlaySound(prop.Object(), isStone ? "battle_on_iron" : "battle_on_wood");
    }
    // Just the children are switched off; the prop's own object stays active.
    for (const auto& part : prop.Object().Children()) part->SetActive(false);
}

const StagePart<Prop> props([](Prop& prop) {
    prop.Happened.Add([&prop](Prop::EventType type) {
        // No stop at the first match: one event may have several actions.
        for (const Prop::Action& action : prop.actions) {
            if (action.eventType != type) continue;
            if (action.actionType == Prop::ActionType::PlayEffect) PlayEffect(prop.Object(), action.strParameter);
            if (action.actionType == Prop::ActionType::PlaySound) PlaySound(prop.Object(), action.strParameter);
        }
    });
    prop.Animated.Add([&prop](const String& clipName, float speed) {
        Play(prop.Object(), clipName, speed);
        std::vector<PropLeaf*> leaves;
        prop.Object().GetAllInChildren(leaves);
        // Leaves go by the clip's name alone, and `speed` means nothing to them. Other clips leave
        // them where they are.
        for (PropLeaf* leaf : leaves)
            if (clipName == "Open" || clipName == "Close") leaf->Swing(clipName == "Open" ? 1 : 0);
        // The first entry with this name is heard, further ones aren't.
        for (const Prop::AnimationSound& sound : prop.animationSounds)
            if (sound.name == clipName) return PlaySound(prop.Object(), sound.clipPath);
    });
    prop.Tinted.Add([&prop](Color color) {
        std::vector<Figure*> figures;
        prop.Object().GetAllInChildren(figures, true);
        for (Figure* figure : figures) figure->look.tint = color;
    });
    prop.Broken.Add([&prop](float force) { Break(prop, force); });
    prop.Events().Damaged.Add([](IActor& hit, const DamageInfo&) {
        Figure* figure = hit.Object().GetInChildren<Figure>();
        // No shaking for what is already dead, nor while time runs slower than usual.
        if (figure && !hit.IsDead() && TimeController::Instance().TimeScale() >= 1)
            ShakeManager::Instance().Shake(figure->Object(), {.intensity = 0.1f, .decay = 0.01f, .duration = 0.1f});
    });
});

const StagePart<MovingPlatform> platforms([](MovingPlatform& platform) {
    // Closing is the same clip "open", played from its end with speed -1.
    platform.Opened.Add([&platform](bool opens) { Play(platform.Object(), "open", opens ? 1 : -1); });
});

}  // namespace
}  // namespace game
