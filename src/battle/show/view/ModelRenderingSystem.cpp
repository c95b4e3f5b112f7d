/*
 * Turns what happens to an actor into the look of his figure: rim, tint, dissolving, glow, size,
 * blinking and the weapon he holds. Init subscribes to the actor's events. Requests such as
 * SetTintColor, Dissolve or PlayScale note a start, a goal and a time, and Step, driven by
 * TimeUpdate, carries them on. Blinking runs apart from that, as a tween on unscaled time. Two
 * sides share the rim: a passing effect holds it while `_rim.duration` isn't negative, and
 * ShowOwnRim and Breathe keep off until it has faded.
 */
#include "battle/show/view/ModelRenderingSystem.h"

#include <cmath>

#include "battle/rules/actor/ModelData.h"
#include "battle/rules/stage/GameCharacterMaker.h"
#include "battle/show/screen/BattleView.h"
#include "battle/show/view/HeldThing.h"
#include "data/tables/BattleTables.h"
#include "engine/model/Figure.h"
#include "engine/object/GameObject.h"
#include "engine/object/World.h"
#include "engine/render/Renderer.h"

namespace game {

static const FighterPart figure([](IActor& actor) { actor.AddSystem<ModelRenderingSystem>(); });

static constexpr float RimFade = 0.25f, EmissionFade = 1;
static constexpr Color MeantRim{1, 0.3f, 0.14f, 2.6f}, LedRim{1, 0.84f, 0.5f, 1.9f};

void ModelRenderingSystem::Init(IActor& actor) {
    _body = &actor;
    _figure = actor.Object().Get<Figure>();
    ShowHeld(0);
    ActorEvents& events = actor.Events();
    events.TimeUpdate.Add([this](float seconds, bool) { Step(seconds); });
    events.AnimationStateChanged.Add([this](IActor&, AnimationStateType, AnimationStateType) {
        // What glowed for the last animation fades to nothing. The fade has the key Empty, so
        // another change of state while it runs doesn't start it anew.
        if (_emission.plays) StartEmissionAnimation(Empty, 0, 0, EmissionFade, Ease::Linear, false);
    });
    events.Showed.Add([this](IActor&) { SetEnabled(true); });
    events.Hided.Add([this](IActor&) { SetEnabled(false); });
    events.LockedOn.Add([this](IActor&, IActor* by) {
        _isMeant = by && by->IsControlled();
        ShowOwnRim();
    });
    // For all others `_eliteRim` keeps an alpha of 0, by which Step knows not to call Breathe.
    if (!actor.HasTag(ShiningActor)) return;
    const EliteRimConfig& elite = ShaderConfigTable::Instance().GetEliteRimConfig(actor.Parameter().RaceType());
    _eliteRim = {elite.color.r, elite.color.g, elite.color.b, elite.intensity};
    ShowOwnRim();
}

/// What stays at his edges. A blow's light lies over it for a moment.
void ModelRenderingSystem::ShowOwnRim() {
    // Being meant goes before being led, and that before the elite's own colour.
    if (_figure && _rim.duration < 0) _figure->look.rim = _isMeant ? MeantRim : _isLed ? LedRim : _eliteRim;
}
/// All elites breathe together.
void ModelRenderingSystem::Breathe() {
    const Curve& breath = ShaderConfigTable::Instance().eliteRimAnim;
    if (_isMeant || _rim.duration >= 0 || breath.LastTime() <= 0) return;
    const double time = _body->GetWorld().Clock().time;
    // The phase comes from the world's clock and not from a timer of his own: with a curve of 2
    // seconds, at 7.5 everybody is at 1.5. Just the alpha changes, so the colour must have been
    // set by ShowOwnRim.
    _figure->look.rim.a = _eliteRim.a * breath.At(float(std::fmod(time, double(breath.LastTime()))));
}

void ModelRenderingSystem::Blink(float duration, Func<void()> done) {
    constexpr float Beat = 0.1f;
    // A blink still running ends first, and its `done` is called before the new one is stored.
    EndBlinking();
    if (!_enabled || !_figure) {
        if (done) done();
        return;
    }
    _blink.done = std::move(done);
    TweenOptions options;
    options.seconds = duration;
    options.clock = TweenClock::Unscaled;
    options.done = [this] { EndBlinking(); };
    _blink.running = _body->GetWorld().GetTweens().Run(_body, 0, duration, options, [this](float time) {
        // Beats 0, 2, 4 hide him and the odd ones show him: at 0.05 he is gone, at 0.15 there.
        // `_enabled` stays untouched, so that EndBlinking knows what to return to.
        if (_figure) _figure->SetEnabled(int(time / Beat) % 2 != 0);
    });
}
void ModelRenderingSystem::EndBlinking() {
    // Handle and callback are taken out before anything is called. So `done` runs once, and may
    // itself start another blink.
    _body->GetWorld().GetTweens().Cancel(std::exchange(_blink.running, {}));
    const Func<void()> done = std::exchange(_blink.done, nullptr);
    if (_figure) _figure->SetEnabled(_enabled);
    if (done) done();
}

void ModelRenderingSystem::SetEnabled(bool on) {
    // Otherwise the tween would show him again on its next odd beat. Switching on leaves a blink
    // running.
    if (!on && _blink.running.id) EndBlinking();
    _enabled = on;
    if (_figure) _figure->SetEnabled(on);
}

void ModelRenderingSystem::SetTintColor(Color color, float transitionTime) {
    if (!_figure) return;
    // Starts from the tint of this moment, so a change in the middle of another doesn't jump. A
    // time of 0 also ends the older transition, as Step passes over a duration of 0.
    _tint = {_figure->look.tint, color, 0, transitionTime};
    if (transitionTime <= 0) _figure->look.tint = color;
}
// Full for `duration`, then RimFade to vanish: with 0.5 it is gone at 0.75. A duration of 0 still
// gives the fade.
void ModelRenderingSystem::SetRimEffectColor(Color color, float duration) { _rim = {color, 0, duration}; }
void ModelRenderingSystem::SetShadowActive(bool active) {
    if (_figure) _figure->look.castsShadow = active;
}

// Returns how long it takes, or 0 if there is no figure or no such type. IsDissolved turns true at
// the end in Step, and for "appear" it stays false.
float ModelRenderingSystem::Dissolve(const String& type) {
    const DissolveConfig* config = _figure ? ShaderConfigTable::Instance().FindDissolove(type.View()) : nullptr;
    if (!config) return 0;
    _dissolve = {config->from, config->to, 0, config->duration, type == "appear"};
    _isDissolved = false;
    _figure->look.dissolve = config->from;
    if (config->emissionColor.a > 0) SetRimEffectColor(config->emissionColor, config->duration);
    return config->duration;
}

// ---- size ----

void ModelRenderingSystem::PlayScale(float scale, float fadeIn, float duration, float fadeOut) {
    // Grows from the size he has now, which may be that of an effect not yet over. The step of 0
    // seconds shows a `fadeIn` of 0 at once.
    _scale = {_body->Object().LocalScale().x, scale, fadeIn, duration, fadeOut, 0, true};
    StepScale(0);
}

/// Bones move with it, and blows start at bones: so it goes by the battle's steps.
void ModelRenderingSystem::StepScale(float seconds) {
    if (!_scale.plays) return;
    _scale.elapsed += seconds;
    // The way back leads to the model's own scale, not to `from`. From 1 to 2 with times 0.5, 1
    // and 0.5 and an own scale of 1: 1.5 at 0.25, 2 until 1.5, 1.5 again at 1.75, and over at 2.
    const float own = _body->ModelData().scale, leaves = _scale.fadeIn + _scale.duration;
    const auto share = [](float elapsed, float whole) { return whole > 0 ? Clamp01(elapsed / whole) : 1; };
    float now = Lerp(_scale.from, _scale.to, share(_scale.elapsed, _scale.fadeIn));
    if (_scale.elapsed >= leaves) {
        const float back = share(_scale.elapsed - leaves, _scale.fadeOut);
        now = Lerp(_scale.to, own, back);
        _scale.plays = back < 1;
    }
    _body->Object().SetLocalScale(now);
}

// ---- shining ----

void ModelRenderingSystem::StartEmissionAnimation(const String& key, float from, float to, float duration, Ease ease, bool pingpong) {
    if (!_figure) return;
    if (duration <= 0) {
        _emission.plays = false;
        _emission.key = Empty;
        _figure->look.glow = to;
        return;
    }
    // The same key again lets the running animation go on, so a caller may repeat itself without
    // setting it back.
    if (_emission.plays && _emission.key == key) return;
    // The first leg starts at the present glow instead of `from`, so that nothing jumps.
    _emission = {key, from, to, duration, ease == Ease::None ? Ease::Linear : ease, pingpong, 0, _figure->look.glow, to, 0, true};
}

/// One way, the light goes there, back and there again; there and back, it goes on until the animation changes.
void ModelRenderingSystem::StepEmission(float seconds) {
    if (!_emission.plays) return;
    _emission.elapsed += seconds;
    const float share = Clamp01(_emission.elapsed / _emission.duration);
    // Some easings overshoot, and a glow below 0 is cut off.
    _figure->look.glow = std::max(0.0f, Lerp(_emission.legFrom, _emission.legTo, EaseAt(_emission.ease, share)));
    if (share < 1) return;
    constexpr int OneWay = 3;
    ++_emission.legs;
    // One way from 0 to 1 with a glow of 0.4 goes 0.4 to 1, 1 to 0, 0 to 1, and stays there. Where
    // `from` equals `to`, as in the fade on a new animation, one leg is enough.
    if ((!_emission.pingpong && _emission.legs >= OneWay) || _emission.from == _emission.to) {
        _emission.plays = false;
        return;
    }
    _emission.legFrom = _emission.legTo;
    _emission.legTo = _emission.legTo == _emission.to ? _emission.from : _emission.to;
    _emission.elapsed = 0;
}

/// In the hero's picture another weapon may be chosen at any time.
void ModelRenderingSystem::ShowHeld(float seconds) {
    constexpr float Again = 0.25f;
    // The call from Init passes 0 seconds and gets through, since the wait begins at 0. After that
    // he is looked at four times a second at most.
    if (!_figure || (_untilHeld -= seconds) > 0) return;
    _untilHeld = Again;
    const int32_t weapon = HeldThing::WeaponOf(_body->Parameter().Schema().get());
    if (std::exchange(_weapon, weapon) != weapon) HeldThing::Show(*_figure, _body->Parameter().RaceType(), weapon);
}

void ModelRenderingSystem::Step(float seconds) {
    // Before the check for a figure, because it scales the actor's object and needs none.
    StepScale(seconds);
    if (!_figure) return;
    if (_body->HasTag(ModelViewerActor | CampActor)) ShowHeld(seconds);
    StepEmission(seconds);
    const bool isLed = _body->IsControlled() && BattleView::Instance();  // on the road nobody has to be found
    if (isLed != std::exchange(_isLed, isLed)) ShowOwnRim();
    if (_eliteRim.a > 0) Breathe();
    Material& look = _figure->look;
    if (_tint.duration > 0) {
        _tint.elapsed += seconds;
        look.tint = Lerp(_tint.from, _tint.to, Clamp01(_tint.elapsed / _tint.duration));
        if (_tint.elapsed >= _tint.duration) _tint.duration = 0;
    }
    if (_rim.duration >= 0) {
        _rim.elapsed += seconds;
        // Below `duration` the clamp gives 0, so the rim stays whole until then.
        const float left = 1 - Clamp01((_rim.elapsed - _rim.duration) / RimFade);
        look.rim = {_rim.color.r, _rim.color.g, _rim.color.b, _rim.color.a * left};
        if (left <= 0) {
            // Must come before ShowOwnRim, which does nothing while an effect holds the rim.
            _rim.duration = -1;
            ShowOwnRim();
        }
    }
    if (_dissolve.duration > 0) {
        _dissolve.elapsed += seconds;
        const float share = Clamp01(_dissolve.elapsed / _dissolve.duration);
        look.dissolve = Lerp(_dissolve.from, _dissolve.to, share);
        if (share >= 1) {
            _dissolve.duration = 0;
            _isDissolved = !_dissolve.appears;
        }
    }
}

}  // namespace game
