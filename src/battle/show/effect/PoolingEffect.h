#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/object/GameObject.h"
#include "engine/object/Routine.h"

namespace engine {
class ParticleSystem;
class Trail;
}  // namespace engine

namespace game {

/// The life of one effect: it ends when its particles are spent, or, while it loops, when it is stopped. Then its instance goes back to the
/// store and is used again, so nobody may hold it beyond OnDespawn.
class PoolingEffect : public Component {
    COMPONENT(PoolingEffect, Component)
public:
    /// Begins the life of an instance that has just been spawned.
    static PoolingEffect& Attach(GameObject& object);
    static void Stop(GameObject& object, bool immediate);

    void SetLoop(bool value) { _loop = value; }
    void SetForceLayer(int layer);
    /// Keeps `localPosition` away from the target, which doesn't turn it. Null: no longer.
    void Follow(GameObject* target, Vec3 localPosition);
    /// Does now what each frame does, so that it stands right in its first one.
    void ForceUpdate() { OnLateUpdate(); }

    /// It fades. `immediate`: only trails play out.
    void Stop(bool immediate);
    void StopWithDelay(float delay);
    void StopForcefully();
    /// Only trails and flying particles are still seen.
    void StopBodies();
    void Despawn();
    /// It crumbles instead of fading.
    void Dissolve(const String& type, float delay, Color edges = {0, 0, 0, 0});
    bool IsPlaying() const { return _spawned && !_stopped; }

    // Each lasts for one life; the last two are told once.
    Event<PoolingEffect&> OnUpdate, OnStop, OnDespawn;

protected:
    void OnLateUpdate() override;

private:
    void Reset();
    void Init();
    void StopEmitting();
    void Told(Event<PoolingEffect&>& event);
    void OnDespawned();
    bool HasTrails() const;
    Routine CheckIfAlive();
    Routine StopSequence(bool immediate, float delay);
    Routine DissolveAway(String type, float delay, Color edges);

    float _lifeTime = 0;
    bool _init = false, _loop = false;
    Ref<ParticleSystem> _particleSystem;  // on the root itself
    std::vector<Ref<ParticleSystem>> _allParticles;
    std::vector<Ref<Trail>> _trails;
    Ref<GameObject> _followTarget;
    Vec3 _localPosition;
    bool _follows = false, _spawned = false, _stopped = false;
    RoutineHandle _aliveCheck;
};

}  // namespace game
