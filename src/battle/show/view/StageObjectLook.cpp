/*
 * Gives the things that lie on the stage their light, sounds and motion. One part listens to each
 * StageObject's PhaseChanged event: appearing and being taken bring a shine and a sound, a waiting
 * potion may start to blink, and a taken object fades or shrinks away. The timed effects run on
 * the stage's tweens and take their lengths from the object's own waitingTime and activatingTime,
 * so they stay in step with its phases. The other part listens to the drop manager and puts a
 * notice at each coin gained.
 */
#include <algorithm>

#include "battle/rules/stage/Stage.h"
#include "battle/rules/stage/StageDropManager.h"
#include "battle/rules/stage/StageObject.h"
#include "battle/rules/stage/StagePart.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/hud/HudRoot.h"
#include "data/tables/SoundTables.h"
#include "engine/model/Figure.h"
#include "engine/text/Format.h"
#include "ui/OptionalParts.h"

namespace game {
namespace {

using Phase = StageObject::Phase;

struct Sounds {
    UISoundType dropped, taken;
};
Sounds SoundsOf(StageObjectType type) {
    switch (type) {
        case StageObjectType::Potion:
            return {UISoundType::PotionDrop, UISoundType::PotionAbsorb};
        case StageObjectType::Chest:
            return {UISoundType::NoSound, UISoundType::BoxOpen};
        default:
            return {UISoundType::NoSound, UISoundType::Gold};
    }
}

/// Gold and whatever holds it catches the eye.
void Shine(const StageObject& object) {
    constexpr float Small = 0.6f;
    if (object.Type() == StageObjectType::Potion) return;
    PoolingEffect* light = EffectLoader::SpawnPoolingEffectByPath("Effect/Light/drop_hit");
    if (!light) return;
    light->Object().SetPosition(object.Object().Position());
    light->Object().SetLocalScale(Small);
}

/// An opened chest stands there for a while, and is then no more.
void Fade(StageObject& object, Figure& chest) {
    // The fade fills the last 0.8 s of activatingTime, or all of it if that is shorter. With 2 s
    // the chest stands for 1.2 s and then fades for 0.8 s; with 0.5 s it fades at once.
    const float seconds = std::min(object.activatingTime, 0.8f);
    chest.look.queue = Queue::Glass;
    chest.look.oneLayer = true;
    Stage::Instance()->GetTweens().Run(&object, 1, 0, {.seconds = seconds, .delay = object.activatingTime - seconds},
                                       [shape = Ref<Figure>(&chest)](float alpha) {
        // The figure may be gone before the tween ends, so the Ref is asked at every step.
        if (shape) shape->look.tint.a = alpha;
    });
}

/// Chests open, all else is gone with him who took it.
void ShowTaken(StageObject& object) {
    if (object.Type() == StageObjectType::Chest) {
        Figure* figure = object.Object().GetInChildren<Figure>();
        if (figure) figure->GetAnimator().Play("action2");
        if (figure && Stage::Instance()) Fade(object, *figure);
        return;
    }
    // The empty braces are a scale of zero: the thing shrinks to nothing by the end of
    // activatingTime.
    if (Stage* stage = Stage::Instance()) stage->GetTweens().Scale(object.Object(), {}, {.seconds = object.activatingTime});
}

/// Whatever won't lie there for ever says so before it goes.
void Blink(StageObject& object) {
    constexpr float Lasts = 3, Interval = 0.25f;
    Stage* stage = Stage::Instance();
    Figure* figure = object.Object().GetInChildren<Figure>();
    // What waits 3 s or less never blinks, which also keeps the delay below above zero.
    if (!stage || !figure || object.waitingTime <= Lasts) return;
    const auto blink = [&object, shape = Ref<GameObject>(&figure->Object())](float seconds) {
        // Even quarters of a second show the shape, odd ones hide it: 0.1 s gives 0 and shows, 0.3
        // s gives 1 and hides. Once the phase is no longer Waiting it is shown at each step, so
        // that a potion taken in a dark quarter can be seen as it shrinks.
        Show(shape, object.CurPhase() != Phase::Waiting || int(seconds / Interval) % 2 == 0);
    };
    stage->GetTweens().Run(&object, 0, Lasts, {.seconds = Lasts, .delay = object.waitingTime - Lasts}, blink);
}

const StagePart<StageObject> look([](StageObject& object) {
    object.PhaseChanged.Add([&object](Phase phase) {
        if (phase == Phase::Waiting && object.Type() == StageObjectType::Potion) Blink(object);
        const auto [dropped, taken] = SoundsOf(object.Type());
        if (phase == Phase::Appear) UISoundTable::PlaySound(dropped);
        if (phase == Phase::Appear || phase == Phase::Activating) Shine(object);
        if (phase != Phase::Activating) return;
        UISoundTable::PlaySound(taken);
        ShowTaken(object);
    });
});

const StagePart<StageDropManager> gains([](StageDropManager& drops) {
    drops.GetEvent.Add([](StageDropType type, int32_t amount, StageObject& coin) {
        constexpr float High = 0.2f;
        // For other drops than coins the HUD stays null, and no notice comes.
        HudRoot* hud = type == StageDropType::Coin ? HudRoot::Instance() : nullptr;
        if (hud) hud->AddNotice("coin", Format("+{0:N0}", amount), &coin.Object(), coin.Object().Position(), High, 1);
    });
});

}  // namespace
}  // namespace game
