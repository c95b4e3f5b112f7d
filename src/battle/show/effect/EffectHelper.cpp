/*
 * Gathers the renderers, shapes, particles and trails below an effect's object once, so that a
 * reused instance can be restarted and hidden without searching it again. Attach gives an object
 * its helper through Init, or restarts the one it has through Reset. Enabled helpers also stand in
 * a list for their world, which SetHideAndPauseAll walks.
 */
#include "battle/show/effect/EffectHelper.h"

#include "battle/rules/actor/ActorManager.h"
#include "engine/effects/GrowingShape.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/effects/Trail.h"
#include "engine/object/Members.h"
#include "engine/scene/SceneCamera.h"

namespace game {

MEMBERS(EffectHelper)

namespace {

/// Below an object, itself first. What copies others has no life of its own.
template <class Visit>
void ForEachPart(const GameObject& object, const Visit& visit) {
    // Only the components of such an object are passed over; its children are still visited.
    if (object.Tag() != "Duplicator")
        for (const auto& component : object.Components())
            if (!component->IsDying()) visit(*component);
    for (const auto& child : object.Children()) ForEachPart(*child, visit);
}

float LifeTimeOf(const Component& part) {
    if (const auto* shape = dynamic_cast<const GrowingShape*>(&part)) return shape->LifeTime();
    // A trail with a time of 2 that lasts 0.5 counts as 2.5; one without a time adds nothing to
    // the longest life.
    if (const auto* trail = dynamic_cast<const Trail*>(&part)) return trail->time > 0 ? trail->time + trail->lasts : 0;
    return 0;
}

}  // namespace

EffectHelper& EffectHelper::Attach(GameObject& object) {
    if (EffectHelper* helper = object.Get<EffectHelper>()) {
        helper->Reset();
        return *helper;
    }
    EffectHelper& made = object.Add<EffectHelper>();
    made.Init();
    return made;
}
void EffectHelper::Reset(GameObject& object) {
    if (EffectHelper* helper = object.Get<EffectHelper>()) helper->Reset();
}
float EffectHelper::GetLifeTime(const GameObject& object) {
    const EffectHelper* helper = object.Get<EffectHelper>();
    return helper ? helper->_lifeTime : 0;
}
float EffectHelper::GetEffectLifeTime(const GameObject& object) {
    float longest = 0;
    ForEachPart(object, [&](const Component& part) { longest = std::max(longest, LifeTimeOf(part)); });
    return longest;
}

void EffectHelper::Init() {
    // The parts are gathered once, so those added to the object later are not in the lists and do
    // not change the stored life time.
    if (_init) return;
    _init = true;
    ForEachPart(Object(), [this](Component& part) {
        if (auto* renderer = dynamic_cast<Drawable*>(&part)) _renderers.push_back(renderer);
        if (auto* shape = dynamic_cast<GrowingShape*>(&part)) _shapes.push_back(shape);
        if (auto* particles = dynamic_cast<ParticleSystem*>(&part)) _particles.push_back(particles);
        if (auto* trail = dynamic_cast<Trail*>(&part)) _trails.push_back(trail);
    });
    _lifeTime = GetEffectLifeTime(Object());
}

void EffectHelper::Reset() {
    Init();
    SetHideAndPause(false);  // parts may have gone out one by one, and its last life may have ended hidden
    for (const auto& shape : _shapes)
        if (shape) shape->Play();
    for (const auto& trail : _trails)
        if (trail) trail->Play();
    // The size is kept on the particle systems, so what a charge added in the last life must go
    // before they play again.
    AddParticleSize(0);
    for (const auto& particles : _particles) {
        if (!particles) continue;
        particles->Clear();
        // Takes back the turn that AlignParticleDirection gave; whoever wants one must ask again
        // after the reset.
        particles->turned = 0;
        particles->Play();
        if (particles->Object().Tag() == "PrewarmParticle") particles->Simulate(particles->duration);
    }
}

void EffectHelper::AddParticleSize(float add) {
    for (const auto& particles : _particles)
        if (particles) particles->addedSize = add;
}

void EffectHelper::AlignParticleDirection(GameObject& effect, Vec3 way) {
    std::vector<ParticleSystem*> all;
    effect.GetAllInChildren(all, true);
    // The angle is in radians about the upright axis: a way of (0, 0, 1) gives 0, and (1, 0, 0)
    // gives minus a quarter turn. Height plays no part.
    for (ParticleSystem* particles : all) particles->turned = std::atan2(-way.x, way.z);
}

void EffectHelper::SetHideAndPause(bool value) {
    _hideAndPause = value;
    for (const auto& renderer : _renderers)
        if (renderer) renderer->SetEnabled(!value);
}
void EffectHelper::SetHideAndPauseAll(bool value) {
    *_hideAndPauseAll = value;
    if (value || ActorManager::HasInstance()) ActorManager::Instance().HoldsActions = value;
    // Walks a copy, since a helper switched on or off meanwhile changes the list itself.
    for (EffectHelper* helper : std::vector(*_effectHelpers)) helper->SetHideAndPause(value);
}
void EffectHelper::OnEnable() { _effectHelpers->push_back(this); }
void EffectHelper::OnDisable() { std::erase(*_effectHelpers, this); }

}  // namespace game
