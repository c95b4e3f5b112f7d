/*
 * Runs one life of a pooled effect, from Attach to its return to the store. Attach resets the
 * instance and starts CheckIfAlive, which ends an effect that doesn't loop once its particles are
 * spent; Stop, Dissolve and Despawn can end it earlier. These ends meet in OnDespawned, as does a
 * return that the store makes by itself. The flags _spawned and _stopped let OnStop and OnDespawn
 * be told once a life, and what Init gathers is kept for later lives.
 */
#include "battle/show/effect/PoolingEffect.h"

#include "battle/show/effect/EffectHelper.h"
#include "core/ResourceManager.h"
#include "core/VantorHelper.h"
#include "data/tables/BattleTables.h"
#include "engine/effects/GrowingShape.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/Trail.h"
#include "engine/model/Figure.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(PoolingEffect)

namespace {

constexpr float CheckInterval = 0.5f, LongestEmpty = 1;

/// Counts for how long an effect has had no particles, looked at every CheckInterval.
struct EmptyTime {
    float seconds = 0;
    /// Whether it may still become something.
    bool IsAlive(const ParticleSystem& root, bool anyAlive) {
        seconds = root.ParticleCount() == 0 ? seconds + CheckInterval : 0;
        // A root found empty three times in a row, for 0.5, 1 and then 1.5 seconds, is given up
        // even if a child still has particles; a single particle on the root sets the count back
        // to 0.
        return anyAlive && seconds <= LongestEmpty;
    }
};

bool AnyAlive(const std::vector<Ref<ParticleSystem>>& all) {
    return std::any_of(all.begin(), all.end(), [](const auto& particles) { return particles && particles->IsAlive(); });
}

}  // namespace

PoolingEffect& PoolingEffect::Attach(GameObject& object) {
    PoolingEffect& effect = object.GetOrAdd<PoolingEffect>();
    effect.Reset();
    return effect;
}

void PoolingEffect::Reset() {
    OnUpdate.Clear();
    OnStop.Clear();
    OnDespawn.Clear();
    // Nothing of its last user stays with it.
    _follows = _loop = false;
    _spawned = true;
    _stopped = false;
    std::vector<Figure*> figures;
    Object().GetAllInChildren(figures, true);
    for (Figure* figure : figures) {
        figure->look.dissolve = 0;
        figure->look.rim = {0, 0, 0, 0};
        figure->SetEnabled(true);
    }
    if (_init) EffectHelper::Reset(Object());
    else Init();
    VantorHelper::SetLayer(Object(), 0);
    _aliveCheck = GetWorld().Start(*this, CheckIfAlive());
}

void PoolingEffect::Init() {
    _init = true;
    EffectHelper::Attach(Object());
    _lifeTime = EffectHelper::GetLifeTime(Object());
    _particleSystem = Object().Get<ParticleSystem>();
    std::vector<ParticleSystem*> particles;
    Object().GetAllInChildren(particles, true);
    _allParticles.assign(particles.begin(), particles.end());
    std::vector<Trail*> trails;
    Object().GetAllInChildren(trails, true);
    _trails.assign(trails.begin(), trails.end());
    // Init runs once per instance, so this handler is added once and serves each later life.
    if (Recycled* recycled = Object().Get<Recycled>()) recycled->Despawned.Add(this, [this] { OnDespawned(); });
}

void PoolingEffect::SetForceLayer(int layer) { VantorHelper::SetLayer(Object(), layer); }

void PoolingEffect::Follow(GameObject* target, Vec3 localPosition) {
    _followTarget = target;
    _follows = target != nullptr;
    _localPosition = localPosition;
}

void PoolingEffect::OnLateUpdate() {
    OnUpdate(*this);
    if (_follows && _followTarget) Object().SetPosition(_followTarget->Position() + _localPosition);
}

// ---- the end ----

void PoolingEffect::Told(Event<PoolingEffect&>& event) {
    // The handlers are taken out before the call, so one that stops or despawns the effect again
    // can't be called a second time.
    const Event<PoolingEffect&> told = std::exchange(event, {});
    told(*this);
}

void PoolingEffect::StopEmitting() {
    if (std::exchange(_stopped, true)) return;
    for (const auto& trail : _trails)
        if (trail) trail->StopEmitting();
    for (const auto& particles : _allParticles)
        if (particles) particles->StopEmitting();
    Told(OnStop);
}

void PoolingEffect::Stop(bool immediate) {
    if (Object().IsActive()) GetWorld().Start(*this, StopSequence(immediate, 0));
    else StopForcefully();  // nobody sees it fade, and no routine runs there
}
void PoolingEffect::Stop(GameObject& object, bool immediate) {
    if (PoolingEffect* effect = object.Get<PoolingEffect>()) effect->Stop(immediate);
}
void PoolingEffect::StopWithDelay(float delay) {
    if (Object().IsActive()) GetWorld().Start(*this, StopSequence(false, delay));
    else StopForcefully();
}
void PoolingEffect::StopForcefully() {
    StopEmitting();
    Despawn();
}

void PoolingEffect::StopBodies() {
    std::vector<Drawable*> parts;
    Object().GetAllInChildren(parts);
    for (Drawable* part : parts)
        if (dynamic_cast<Figure*>(part) || dynamic_cast<GrowingShape*>(part)) part->SetEnabled(false);
}

void PoolingEffect::Despawn() {
    if (!_spawned) return;
    // Told before the store gets the instance, while it still belongs to its user. If the store
    // then reports the return, _spawned is already false and nothing is told twice.
    OnDespawned();
    if (ResourceManager::IsSpawned(&Object())) ResourceManager::Despawn(&Object());
}

/// Also when the store takes it back by itself.
void PoolingEffect::OnDespawned() {
    if (!std::exchange(_spawned, false)) return;
    StopEmitting();
    Told(OnDespawn);
}

bool PoolingEffect::HasTrails() const {
    return std::any_of(_trails.begin(), _trails.end(), [](const auto& trail) { return trail && trail->HasSegments(); });
}

Routine PoolingEffect::CheckIfAlive() {
    co_await Seconds(_lifeTime);
    EmptyTime empty;
    // A loop leaves this check for good, and turning _loop off later doesn't start it again: such
    // an effect needs a Stop. Without particles on the root, the lifetime alone decides.
    while (_particleSystem && !_loop) {
        co_await Seconds(CheckInterval);
        if (!empty.IsAlive(*_particleSystem, AnyAlive(_allParticles))) break;
    }
    if (!_loop) Despawn();
}

Routine PoolingEffect::StopSequence(bool immediate, float delay) {
    if (delay > 0) co_await Seconds(delay);
    StopEmitting();
    EmptyTime empty;
    while (true) {
        if (!immediate) co_await Seconds(CheckInterval);
        bool isAlive = HasTrails();
        // The right side of |= is evaluated even while trails are alive, so the empty time goes on
        // being counted. With immediate, particles don't matter, and without trails the first pass
        // already leads to the despawn.
        if (!immediate && _particleSystem) isAlive |= empty.IsAlive(*_particleSystem, AnyAlive(_allParticles));
        if (!isAlive) break;
        co_await NextFrame();
    }
    Despawn();
}

void PoolingEffect::Dissolve(const String& type, float delay, Color edges) {
    // Otherwise the end of the particles could take the instance away halfway through the
    // crumbling.
    _aliveCheck.Stop();
    GetWorld().Start(*this, DissolveAway(type, delay, edges));
}

Routine PoolingEffect::DissolveAway(String type, float delay, Color edges) {
    const DissolveConfig* config = ShaderConfigTable::Instance().FindDissolove(type.View());
    // An unknown type gives a duration of 0: the loop that reads config unchecked is then skipped,
    // and the effect just stops after the delay.
    const float duration = config ? config->duration : 0;
    if (delay > 0) co_await Seconds(delay);
    std::vector<Figure*> figures;
    std::vector<GrowingShape*> shapes;
    Object().GetAllInChildren(figures);
    Object().GetAllInChildren(shapes);
    if (duration > 0)
        for (GrowingShape* shape : shapes) shape->FadeOut(duration);
    // Figures may vanish during the waits, so the loop keeps Refs that it can test; the raw
    // pointers are used only before its first wait.
    const std::vector<Ref<Figure>> dissolving(figures.begin(), figures.end());
    if (config && edges.a <= 0) edges = config->emissionColor;
    for (Figure* figure : figures) figure->look.rim = edges;
    // The share is capped at 1, so the last pass lands on the config's end value: with a duration
    // of 1 and frames of 0.4, the shares are 0.4, 0.8 and 1.
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += GetWorld().Clock().delta;
        for (const auto& figure : dissolving)
            if (figure) figure->look.dissolve = Clamp01(Lerp(config->from, config->to, std::min(elapsed / duration, 1.0f)));
        co_await NextFrame();
    }
    Stop(true);
}

}  // namespace game
