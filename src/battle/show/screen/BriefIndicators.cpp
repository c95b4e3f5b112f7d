/*
 * Runs two short-lived marks that follow an actor. A static Show stores whom and for how long;
 * OnLateUpdate then counts down, moves the effect and lets go of it through Remove. Another Show
 * while a mark is up renews its time and reuses the effect for the new actor.
 */
#include "battle/show/screen/BriefIndicators.h"

#include "battle/rules/actor/IActor.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"

namespace game {

MEMBERS(AttackRangeIndicator)
MEMBERS(LastTargetIndicator)

namespace {

void Remove(Ref<PoolingEffect>& effect) {
    if (effect) effect->Stop(true);
    effect = nullptr;
}

}  // namespace

void AttackRangeIndicator::Show(IActor& actor, float range) {
    constexpr float Seconds = 0.8f;
    AttackRangeIndicator& self = Instance();
    self._actor = &actor;
    if (!self._effect) self._effect = EffectLoader::SpawnPoolingEffectByPath("Effect/Skill/Common/Effect_Common_SkillRange_04");
    if (!self._effect) return;
    self._effect->SetLoop(true);  // its time is ours
    // The range is a radius and the scale a width: a range of 3 becomes 6 in x and z.
    self._effect->Object().SetLocalScale({range * 2, 1, range * 2});
    self._visibleTime = Seconds;
}

void AttackRangeIndicator::OnLateUpdate() {
    constexpr Vec3 AboveGround = {0, 0.3f, 0};
    if (!_effect) return;
    _visibleTime -= GetWorld().Clock().delta;
    // An actor who has gone ends the ring early, before his position is read.
    if (_visibleTime <= 0 || !_actor) Remove(_effect);
    else _effect->Object().SetPosition(_actor->Position() + AboveGround);
}

void LastTargetIndicator::Show(IActor& target) {
    LastTargetIndicator& self = Instance();
    self._target = &target;
    self._visibleTime = 1;
}

void LastTargetIndicator::OnLateUpdate() {
    if (_target && !_target->IsDead()) _visibleTime -= GetWorld().Clock().delta;
    else _target = nullptr;
    if (_visibleTime <= 0) _target = nullptr;
    // With nobody to mark this is the usual way out, frame after frame; Remove copes with an
    // effect that is already null.
    if (!_target) return Remove(_effect);
    if (!_effect) _effect = BattleEffectUtil::Spawn(BattleEffectTable::Instance().targetCircle, _target->Position());
    if (_effect) _effect->Object().SetPosition(_target->Position());
}

}  // namespace game
