/*
 * Animates tint, rim light and dissolving on the figure's material. The setters only note a start,
 * an end and a duration; Step, driven by the actor's time event, advances the three independently.
 * Without a figure nothing is drawn or advanced.
 */
#include "battle/view/ModelRenderingSystem.h"

#include "battle/actor/IActor.h"
#include "engine/model/Figure.h"
#include "engine/object/GameObject.h"

namespace game {

static constexpr float AppearSeconds = 0.6f, DissolveSeconds = 0.9f, RimFade = 0.25f;

void ModelRenderingSystem::Init(IActor& actor) {
    _figure = actor.Object().Get<Figure>();
    ActorEvents& events = actor.Events();
    events.TimeUpdate.Add([this](float seconds, bool) { Step(seconds); });
    events.Showed.Add([this](IActor&) { SetEnabled(true); });
    events.Hided.Add([this](IActor&) { SetEnabled(false); });
}

void ModelRenderingSystem::SetEnabled(bool on) {
    _enabled = on;
    if (_figure) _figure->SetEnabled(on);
}

void ModelRenderingSystem::SetTintColor(Color color, float transitionTime) {
    if (!_figure) return;
    // Starting from the present tint keeps an interrupted change free of jumps. A duration of 0
    // also stops a running change, so Step won't overwrite the colour set below.
    _tint = {_figure->look.tint, color, 0, transitionTime};
    if (transitionTime <= 0) _figure->look.tint = color;
}
void ModelRenderingSystem::SetRimEffectColor(Color color, float duration) { _rim = {color, 0, duration}; }
void ModelRenderingSystem::SetShadowActive(bool active) {
    if (_figure) _figure->look.castsShadow = active;
}

// Any type but "appear" makes the figure vanish. The returned seconds tell the caller how long it
// takes, 0 without a figure.
float ModelRenderingSystem::Dissolve(const String& type) {
    if (!_figure) return 0;
    const bool appears = type == "appear";
    _dissolve = {0, appears ? AppearSeconds : DissolveSeconds, appears};
    _isDissolved = false;
    _figure->look.dissolve = appears ? 1.0f : 0.0f;
    return _dissolve.duration;
}

void ModelRenderingSystem::Step(float seconds) {
    if (!_figure) return;
    Material& look = _figure->look;
    if (_tint.duration > 0) {
        _tint.elapsed += seconds;
        look.tint = Lerp(_tint.from, _tint.to, Clamp01(_tint.elapsed / _tint.duration));
        if (_tint.elapsed >= _tint.duration) _tint.duration = 0;
    }
    if (_rim.duration >= 0) {
        _rim.elapsed += seconds;
        // With a duration of 1 the rim stays full for 1 second, is at half after 1.125 and out
        // after 1.25.
        const float left = 1 - Clamp01((_rim.elapsed - _rim.duration) / RimFade);
        look.rim = {_rim.color.r, _rim.color.g, _rim.color.b, _rim.color.a * left};
        if (left <= 0) _rim.duration = -1;
    }
    if (_dissolve.duration > 0) {
        _dissolve.elapsed += seconds;
        const float share = Clamp01(_dissolve.elapsed / _dissolve.duration);
        look.dissolve = _dissolve.appears ? 1 - share : share;
        if (share >= 1) {
            _dissolve.duration = 0;
            _isDissolved = !_dissolve.appears;
        }
    }
}

}  // namespace game
