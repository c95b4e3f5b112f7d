#pragma once

#include "core/Game.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Template.h"

namespace game {

class IActor;
class PoolingEffect;
class Projectile;

/// What of a projectile's looks its template tells.
class ProjectileLook : public Component {
    COMPONENT(ProjectileLook, Component)
public:
    AssetRef<const Template> explosionPrefab, dissolvePrefab;  // where it ends; where it bounces off
    AssetRef<const Template> followEffectPrefab;               // goes with it along the ground
    float followEffectHeightOffset = 0;
};

/// What is seen and heard of one projectile. It flies along below its object.
class ProjectileEffect : public Component {
    COMPONENT(ProjectileEffect, Component)
public:
    void Show(Projectile& projectile);

protected:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    const ProjectileLook* Look() const;
    void Burst(const Projectile& projectile, const IActor* met, Vec3 at) const;

    Ref<PoolingEffect> _look, _followEffect;
};

}  // namespace game
