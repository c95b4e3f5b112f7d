/*
 * Gives a projectile its look: Show attaches a looping effect to this object and, where the look
 * asks for it, spawns a second one that OnLateUpdate keeps near the ground below. The projectile's
 * Exploded event leads to Burst, and OnDestroy lets both effects go. Each part of the look may be
 * absent, so the later steps test for it.
 */
#include "battle/show/effect/ProjectileEffect.h"

#include "battle/rules/actor/IActor.h"
#include "battle/rules/ground/PathFinder.h"
#include "battle/rules/skill/Projectile.h"
#include "battle/rules/skill/SkillTasks.h"
#include "battle/show/effect/BattleEffectPool.h"
#include "battle/show/effect/EffectHelper.h"
#include "battle/show/effect/EffectLoader.h"
#include "battle/show/effect/PoolingEffect.h"
#include "battle/show/view/ActorSounds.h"
#include "data/HeroRecords.h"
#include "engine/object/Members.h"
#include "sound/SoundManager.h"

namespace game {

MEMBERS(ProjectileLook, explosionPrefab, dissolvePrefab, followEffectPrefab, followEffectHeightOffset)
MEMBERS(ProjectileEffect)

void ProjectileEffect::Show(Projectile& projectile) {
    const ActionArg::FireProjectile& arg = projectile.Action();
    const IActor& shooter = *projectile.Shooter();
    // Added before the look is spawned, so the sound of the burst is played even when there is no
    // look and Show returns early.
    projectile.Exploded.Add(this, [this, shot = &projectile](IActor* met, Vec3 at) { Burst(*shot, met, at); });
    _look =
        EffectLoader::SpawnPoolingEffectByPath(arg.costumeResourcePathInfo.For(shooter.Parameter().Schema()->costume, arg.resourcePath));
    if (!_look) return;
    GameObject& object = _look->Object();
    _look->SetLoop(true);
    _look->SetForceLayer(Object().Layer());
    // The parent comes first, because the local position and rotation set next refer to it.
    object.SetParent(&Object());
    object.SetLocalPosition({});
    object.SetLocalRotation({});
    if (auto* helper = object.Get<EffectHelper>())
        helper->SetHideAndPause(!shooter.HasTag(CutsceneActor) && EffectHelper::HideAndPauseAll());
    if (arg.alignToShooterDir) EffectHelper::AlignParticleDirection(object, Rotate(Object().Rotation(), {0, 0, 1}));
    const auto* charge = shooter.ActionSystem().Task<ChargeTask>(false);
    if (auto* helper = charge && charge->IsActive() ? object.Get<EffectHelper>() : nullptr) helper->AddParticleSize(charge->Gauge());
    const ProjectileLook* more = Look();
    _followEffect =
        more && more->followEffectPrefab.IsSet() ? EffectLoader::SpawnPoolingEffectByPrefab(more->followEffectPrefab.Get()) : nullptr;
    if (_followEffect) _followEffect->SetLoop(true);
}

const ProjectileLook* ProjectileEffect::Look() const { return _look ? _look->Object().Get<ProjectileLook>() : nullptr; }

void ProjectileEffect::OnLateUpdate() {
    if (!_followEffect) return;
    const ProjectileLook* look = Look();
    Vec3 below = Object().Position();
    // A projectile at height 5 over ground at 1, with an offset of 0.2, puts the effect at 1.2. It
    // isn't parented to the projectile, so it has to be moved here.
    below.y = PathFinder::GetBottomHeight(below) + (look ? look->followEffectHeightOffset : 0);
    _followEffect->Object().SetPosition(below);
}

void ProjectileEffect::Burst(const Projectile& projectile, const IActor* met, Vec3 at) const {
    const ProjectileLook* look = Look();
    if (look && look->explosionPrefab.IsSet())
        if (PoolingEffect* burst = EffectLoader::SpawnPoolingEffectByPrefab(look->explosionPrefab.Get())) {
            burst->Object().SetPosition(at);
            // Without an actor there is no radius to go by, and the burst stays at the given
            // point.
            if (met) BattleEffectUtil::TranslateToCamera(burst->Object(), met->Radius());
        }
    if (const String& sound = projectile.Action().explosionSound; !sound.empty())
        SoundManager::Instance().Play3D(ActorSounds::TakeOf(sound), at);
}

void ProjectileEffect::OnDestroy() {
    // Show didn't make it a child of this object, so it has to be stopped separately.
    if (_followEffect) _followEffect->Stop(true);
    if (!_look) return;
    // Its body is gone; its trail fades where it is.
    _look->Object().SetParent(nullptr);
    _look->StopBodies();
    _look->Stop(true);
}

}  // namespace game
