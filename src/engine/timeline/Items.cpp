/*
 * Carries out what a timeline sets off on objects, cameras, figures, sounds and light. Fire keeps
 * what later calls need: the earlier state for Reverse, or the starting values for Process.
 * Process works out each moment from the seconds passed and not from the last frame, so uneven
 * frames don't add up to errors; for walking and light, Fire must have come first. An item whose
 * target is missing does nothing.
 */
#include "engine/timeline/Items.h"

#include <cmath>

#include "engine/audio/AudioSource.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace engine {

MEMBERS(ObjectItem, target, active)
MEMBERS(ShotItem, camera, arm, eye, lookAt, fieldOfView)
MEMBERS(MoveAction, target, points, turnTo)
MEMBERS(StateItem, figure, state, fade, at, parameter, value)
MEMBERS(SoundItem, sound, volume)
MEMBERS(LightAction, place, from, to)
MEMBERS(ShakeAction, camera, intensity)

void ObjectItem::Fire(Timeline&) {
    if (!target) return;
    wasActive = target->ActiveSelf();
    target->SetActive(active);
}
void ObjectItem::Reverse(Timeline&) {
    if (target) target->SetActive(wasActive);
}

void ShotItem::Fire(Timeline&) {
    if (!camera || !arm) return;
    arm->SetPosition(eye);
    arm->SetRotation(LookRotation(eye - lookAt));
    camera->fieldOfView = fieldOfView;
}

void MoveAction::Fire(Timeline&) {
    if (!target) return;
    start = target->LocalPosition();
    startTurn = target->LocalAngles().y;
}
void MoveAction::Reverse(Timeline&) {
    if (!target) return;
    target->SetLocalPosition(start);
    target->SetLocalAngles({0, startTurn, 0});
}
void MoveAction::Process(Timeline&, float seconds) {
    if (!target) return;
    const float share = duration > 0 ? Clamp01(seconds / duration) : 1;
    float whole = 0;
    Vec3 from = start;
    for (const Vec3& point : points) {
        whole += Length(point - from);
        from = point;
    }
    float wanted = turnTo;
    if (whole > 0) {
        float way = whole * share;
        from = start;
        for (const Vec3& point : points) {
            const float part = Length(point - from);
            // The last point is taken even if rounding leaves `way` a little longer than its part.
            // With legs of 3 and 1 units in 2 seconds, 1.75 seconds give a share of 0.875 and a
            // way of 3.5: the first leg takes off 3, and `done` is 0.5 of the second.
            if (way <= part || &point == &points.back()) {
                constexpr float Degrees = 180 / Pi;
                const float done = part > 0 ? Clamp01(way / part) : 1;
                target->SetLocalPosition(from + (point - from) * done);
                if (share < 1) wanted = std::atan2(point.x - from.x, point.z - from.z) * Degrees;
                break;
            }
            way -= part;
            from = point;
        }
    }
    // He turns on his first steps, and again where he arrives.
    constexpr float TurnSeconds = 0.2f;
    const float left = duration - seconds;
    const bool arrives = whole > 0 && left < TurnSeconds;
    // On arrival the turn runs from the leg's direction to `turnTo`: 0.1 seconds before the end
    // `turned` is 0.5.
    const float turned = duration <= 0 || share >= 1 ? 1 : arrives ? 1 - left / TurnSeconds : Clamp01(seconds / TurnSeconds);
    const float begin = arrives ? wanted : startTurn, end = arrives ? turnTo : wanted;
    // The remainder picks the shorter way round: from 350 to 10 degrees it turns by 20, not by
    // -340.
    target->SetLocalAngles({0, begin + std::remainder(end - begin, 360.0f) * turned, 0});
}

void StateItem::Fire(Timeline&) {
    if (!figure || state.empty()) return;
    Animator& animator = figure->GetAnimator();
    // Set before the state starts, so that it already holds when the state begins.
    if (!parameter.empty()) animator.Player().SetBool(parameter.View(), value);
    if (fade > 0) animator.CrossFade(state.View(), fade);
    else animator.Play(state.View(), at);
}

void SoundItem::Fire(Timeline&) {
    if (!sound.Get()) return;
    AudioSource& source = Object().GetOrAdd<AudioSource>();
    source.SetClip(sound.Get());
    source.SetVolume(volume);
    source.Play();
}

namespace {

/// How the light's going changes a picture: all of it becomes darker and a little bluer, and then the darkest parts are gone.
struct Dusk {
    Color share;
    float taken;

    // Light 1 changes nothing. At 0 the shares are 0.2, 0.26 and 0.4, and 0.05 is taken, so a red
    // of 0.5 becomes 0.05. Between 0 and 1 no share reaches 0, by which Before would divide.
    explicit Dusk(float light) {
        constexpr Color Gone{0.8f, 0.74f, 0.6f, 0};
        constexpr float Deepest = 0.05f;
        const float dark = 1 - light;
        share = {1 - Gone.r * dark, 1 - Gone.g * dark, 1 - Gone.b * dark, 1};
        taken = Deepest * dark;
    }
    Color Of(Color c) const { return {c.r * share.r - taken, c.g * share.g - taken, c.b * share.b - taken, c.a}; }
    Color Before(Color c) const { return {(c.r + taken) / share.r, (c.g + taken) / share.g, (c.b + taken) / share.b, c.a}; }
};

}  // namespace

void LightAction::Fire(Timeline&) {
    lighting = place ? place->Get<SceneLighting>() : nullptr;
    if (!lighting) return;
    // The grade found here counts as already darkened to `from` and is brought back to full light.
    // So an action from 0 to 1 can follow one from 1 to 0 without a jump.
    const Dusk now(from);
    darks = now.Before(lighting->grade.lo);
    brights = now.Before(lighting->grade.hi);
}
void LightAction::Process(Timeline&, float seconds) {
    if (!lighting) return;
    const float share = duration > 0 ? Clamp01(seconds / duration) : 1;
    const Dusk now(from + (to - from) * share);
    lighting->grade.lo = now.Of(darks);
    lighting->grade.hi = now.Of(brights);
}

void ShakeAction::Process(Timeline&, float seconds) {
    if (!camera) return;
    const float rest = duration > 0 ? 1 - Clamp01(seconds / duration) : 0;
    camera->SetLocalPosition(Vec3{std::sin(seconds * 71), std::sin(seconds * 93 + 1), 0} * (intensity * rest));
}
void ShakeAction::End(Timeline&) {
    // A timeline that is stopped midway calls End without a last Process, which would leave the
    // camera off its place.
    if (camera) camera->SetLocalPosition({});
}

}  // namespace engine
