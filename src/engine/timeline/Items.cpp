// The kinds of items that need no game.

#include "engine/timeline/Items.h"
#include "engine/audio/AudioClip.h"
#include "engine/audio/AudioSource.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace engine {

MEMBERS(ObjectItem, target, active)
MEMBERS(ShotItem, camera, eye, lookAt, fieldOfView, approach)
MEMBERS(MoveAction, target, points, turnTo)
MEMBERS(StateItem, figure, state, fade, at)
MEMBERS(SoundItem, sound, volume)
MEMBERS(LightAction, to)

void ObjectItem::Fire(Timeline&) {
    if (!target) return;
    wasActive = target->ActiveSelf();
    target->SetActive(active);
}
void ObjectItem::Reverse(Timeline&) {
    if (target) target->SetActive(wasActive);
}

void ShotItem::Fire(Timeline&) { Process(0); }
void ShotItem::Process(float share) const {
    if (!camera) return;
    const Vec3 from = eye + (lookAt - eye) * (approach * share);
    camera->Object().SetPosition(from);
    camera->Object().SetRotation(LookRotation(from - lookAt));
    camera->fieldOfView = fieldOfView;
}
void ShotItem::Process(Timeline&, float seconds) { Process(duration > 0 ? seconds / duration : 1); }

void MoveAction::Fire(Timeline&) {
    if (!target) return;
    start = target->LocalPosition();
    startTurn = target->LocalAngles().y;
}
void MoveAction::Process(Timeline&, float seconds) {
    if (!target) return;
    const float share = duration > 0 ? Clamp01(seconds / duration) : 1;
    float length = 0;
    Vec3 from = start;
    for (const Vec3& point : points) {
        length += Length(point - from);
        from = point;
    }
    float way = length * share;
    from = start;
    Vec3 ahead;
    for (const Vec3& point : points) {
        const float part = Length(point - from);
        if (part > 0.001f) ahead = (point - from) * (1 / part);
        if (way <= part || &point == &points.back()) {
            target->SetLocalPosition(from + ahead * std::min(way, part));
            break;
        }
        way -= part;
        from = point;
    }
    constexpr float Degrees = 180 / Pi, TurnSeconds = 0.18f;
    const bool turnsOnly = length < 0.001f;
    const float wanted = turnsOnly || share >= 1 ? turnTo : std::atan2(ahead.x, ahead.z) * Degrees;
    const float turned = turnsOnly ? share : share >= 1 ? 1 : Clamp01(seconds / TurnSeconds);
    const float way360 = std::remainder(wanted - startTurn, 360.0f);
    target->SetLocalAngles({0, startTurn + way360 * turned, 0});
}

void StateItem::Fire(Timeline&) {
    if (!figure || state.empty()) return;
    Animator& animator = figure->GetAnimator();
    if (fade > 0) animator.CrossFade(state.View(), fade);
    else animator.Play(state.View(), at);
}

void SoundItem::Fire(Timeline&) {
    if (!sound) return;
    AudioSource& source = Object().GetOrAdd<AudioSource>();
    source.clip = sound.Get();
    source.volume = volume;
    source.Play();
}

void LightAction::Fire(Timeline&) {
    light = Object().GetInParent<Timeline>() ? Object().GetInParent<Timeline>()->Object().GetInChildren<SceneLighting>() : nullptr;
    if (light && !known) {
        usual = light->grade;
        known = true;
    }
}

}  // namespace engine
