/*
 * Keeps up to two pooled circles for each registered actor: one under the actor while it is
 * controlled, one under its living lock-on target. The manager creates an indicator at
 * registration, switches it with the actor's Showed and Hided events and drops it on Destroyed. In
 * between, each late update compares the circles with the actor's present state, so no caller has
 * to report a change of control or target.
 */
#include "battle/show/screen/ActorIndicator.h"

#include <algorithm>

#include "battle/rules/actor/IActor.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/screen/PlayerController.h"
#include "engine/object/Members.h"

namespace game {

MEMBERS(ActorIndicatorManager)

namespace {

void Remove(Ref<PoolingEffect>& circle) {
    if (circle) circle->Stop(true);
    circle = nullptr;
}

}  // namespace

ActorIndicator::ActorCircleType ActorIndicator::GetCircleType() const {
    return _body && _body->IsControlled() ? ActorCircleType::ControlActor : ActorCircleType::None;
}

// Switching on spawns nothing by itself; the next Update does. Switching off clears both circles
// at once, and the destructor relies on that too.
void ActorIndicator::SetActive(bool active) {
    _active = active;
    if (active) return;
    Remove(_actorCircle);
    ShowTarget(nullptr);
}

void ActorIndicator::Update() {
    if (!_active || !_body) return;
    const bool isLed = GetCircleType() == ActorCircleType::ControlActor;
    const bool celebrates = _body->AnimationSystem().CurState() == AnimationStateType::Victory1;
    if (!isLed || celebrates) Remove(_actorCircle);
    else if (!_actorCircle) _actorCircle = BattleEffectUtil::Spawn(BattleEffectTable::Instance().controlPlayerCircle, *_body);

    // Outside Playing the target circle stays as it was, while the actor's own circle has already
    // been updated above.
    if (PlayerController::Instance().ControlState() != ControlState::Playing) return;
    IActor* target = isLed ? _body->AISystem().GetLockOnTarget() : nullptr;
    ShowTarget(target && !target->IsDead() ? target : nullptr);
}

void ActorIndicator::ShowTarget(IActor* target) {
    // A failed spawn leaves _targetCircle null with _target set, so the same target gets another
    // try on the next call.
    if (_target.Get() == target && (_targetCircle || !target)) return;
    Remove(_targetCircle);
    _target = target;
    if (!target) return;
    PoolingEffect* circle = BattleEffectUtil::Spawn(BattleEffectTable::Instance().targetCircle, *target);
    if (!circle) return;
    circle->SetLoop(true);
    constexpr float Usual = 0.5f;  // the radius that the circle fits as it is
    // Radii up to 0.5 add nothing. A radius of 0.8 adds (0.8 - 0.5) * 2 = 0.6 to the scale on each
    // axis.
    const float wider = std::max(target->Radius() - Usual, 0.0f) * 2;
    circle->Object().SetLocalScale(circle->Object().LocalScale() + Vec3{wider, wider, wider});
    _targetCircle = circle;
}

void ActorIndicatorManager::Register(IActor& actor) {
    _indicators.push_back(std::make_unique<ActorIndicator>(actor));
    actor.Events().Destroyed.Add(this, [this](IActor& gone) {
        // Entries whose actor reference is already null go as well. Erasing an indicator runs its
        // destructor, which stops its circles.
        std::erase_if(_indicators, [&gone](const auto& indicator) { return !indicator->Actor() || indicator->Actor() == &gone; });
    });
    const auto activate = [this](bool active) {
        return [this, active](IActor& who) {
            if (ActorIndicator* indicator = GetIndicator(who)) indicator->SetActive(active);
        };
    };
    actor.Events().Showed.Add(this, activate(true));
    actor.Events().Hided.Add(this, activate(false));
}

ActorIndicator* ActorIndicatorManager::GetIndicator(const IActor& actor) const {
    const auto found = std::ranges::find_if(_indicators, [&actor](const auto& indicator) { return indicator->Actor() == &actor; });
    return found == _indicators.end() ? nullptr : found->get();
}

void ActorIndicatorManager::OnLateUpdate() {
    for (const auto& indicator : _indicators) indicator->Update();
}

}  // namespace game
