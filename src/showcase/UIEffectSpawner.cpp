/*
 * Looks up effects by key in a configured list, hangs them on widgets and remembers them, so that
 * all can be ended together when the component is disabled. SpawnMove joins up to three of them: a
 * start effect, one that flies along a curve, and on arrival Land, which plays the end effect and
 * gives the target a push. The record of the flight also holds that push, so flights with the same
 * key share it.
 */
#include "showcase/UIEffectSpawner.h"

#include "battle/show/effect/EffectLoader.h"
#include "core/MersenneTwister.h"
#include "data/tables/SoundTables.h"
#include "engine/effects/ParticleSystem.h"
#include "engine/object/Members.h"
#include "engine/object/World.h"
#include "showcase/UIEffectUtil.h"

namespace game {

RECORD_IN(UIEffectSpawner, SpawnConfig, key, effectPath, soundType, moveDuration, moveTweenType, moveCurveVariance)
MEMBERS(UIEffectSpawner, configs)
MEMBERS(UIEffectSpawn, prefabPath)

Ptr<UIEffectSpawner::SpawnConfig> UIEffectSpawner::GetSpawnConfig(std::string_view key) const {
    for (const auto& config : configs)
        if (config && config->key == key) return config;
    return nullptr;
}

GameObject* UIEffectSpawner::Remember(GameObject* effect) {
    // Effects may be destroyed elsewhere and leave empty references; clearing them at each
    // addition keeps the list from growing.
    std::erase_if(effects, [](const Ref<GameObject>& each) { return !each; });
    if (effect) effects.push_back(effect);
    return effect;
}

GameObject* UIEffectSpawner::Spawn(std::string_view key, GameObject& target) {
    const Ptr<SpawnConfig> config = GetSpawnConfig(key);
    if (!config) return nullptr;
    // Played before the effect is made, so the sound is heard even if the template can't be
    // loaded.
    if (config->soundType != 0) UISoundTable::PlaySound(UISoundType(config->soundType));
    return Remember(UIEffectUtil::AttachEffect(config->effectPath, target, target.Layer()));
}
void UIEffectSpawner::Preload(std::string_view key) {
    if (const Ptr<SpawnConfig> config = GetSpawnConfig(key)) EffectLoader::LoadPrefab(config->effectPath);
}

void UIEffectSpawner::StopAllEffects() {
    for (const Ref<GameObject>& effect : effects)
        if (effect) effect->Destroy();
    effects.clear();
}

void UIEffectSpawner::SetParticleSystemLoop(GameObject& object, bool loop) {
    std::vector<ParticleSystem*> particles;
    object.GetAllInChildren(particles, true);
    for (ParticleSystem* each : particles) {
        each->loops = loop;
        // Switching the loop off also ends the emission at once, instead of at the end of the
        // current round.
        if (!loop) each->StopEmitting();
    }
}

void UIEffectSpawner::SpawnMove(std::string_view startKey, std::string_view moveKey, std::string_view endKey, GameObject& startTarget,
                                GameObject& endTarget) {
    if (!startKey.empty()) Spawn(startKey, startTarget);
    const Ptr<SpawnConfig> flight = GetSpawnConfig(moveKey);
    GameObject* effect = flight ? Remember(UIEffectUtil::AttachEffect(flight->effectPath, startTarget, startTarget.Layer())) : nullptr;
    if (!effect) return;
    effect->SetParent(&Object());  // it leaves the widget where it began
    SetParticleSystemLoop(*effect, true);

    const Vec3 from = startTarget.Position(), to = endTarget.Position(), way = to - from;
    Vec3 bend{};
    if (Length(way) > 0) {
        // Stretches a random number from 0 to 1 over -1 to 1, so flights swerve to either side:
        // 0.75 gives 0.5.
        const float side = 2 * MersenneTwister::Instance().NextFloat() - 1;
        // The sideways part is a length, the backward part a share of the way. For a way of (100,
        // 0, 0), a variance of (40, 0.2) and a side of 0.5 the bend is (-20, -20, 0). A way of no
        // length has no direction, hence the check above.
        bend = Cross(Normalized(way), {0, 0, 1}) * (side * flight->moveCurveVariance.x) - way * flight->moveCurveVariance.y;
    }
    // The flight outlasts this call, so its functions hold references that become empty when an
    // object goes, and a shared pointer to the record.
    const Ref<UIEffectSpawner> self = this;
    const Ref<GameObject> target = &endTarget, flying = effect;
    const float pieces = 1;
    GetWorld().GetTweens().Run(effect, 0, pieces,
                               {.seconds = flight->moveDuration,
                                .ease = flight->moveTweenType,
                                .done =
                                    [self, flight, target, flying, end = String(endKey)] {
        if (flying) SetParticleSystemLoop(*flying, false);
        if (self && target) self->Land(flight, end, *target);
    }},
                               [flying, from, to, bend](float t) {
        // A cubic Bézier curve whose two inner points are the ends moved by the bend. At t = 0.5
        // the weights are 1/8, 3/8, 3/8 and 1/8, so the effect is off the straight line by three
        // quarters of the bend.
        const float u = 1 - t;
        if (flying)
            flying->SetPosition(from * (u * u * u) + (from + bend) * (3 * u * u * t) + (to + bend) * (3 * u * t * t) + to * (t * t * t));
    });
}

void UIEffectSpawner::Land(const Ptr<SpawnConfig>& flight, const String& endKey, GameObject& target) {
    if (!endKey.empty()) Spawn(endKey.View(), target);
    // The push before may still be running on this target or another; left alone, it would go on
    // scaling against the new one.
    GetWorld().GetTweens().Cancel(flight->impactTweenDescr);
    if (flight->impactTarget) flight->impactTarget->SetLocalScale({1, 1, 1});  // another one may still be small
    flight->impactTarget = &target;
    flight->impactTweenDescr = UIEffectUtil::PushMotion(target, 0.9f, 2, Ease::OutExpo);
}

void UIEffectSpawn::OnEnable() {
    if (!prefabPath.empty() && !_effect) _effect = UIEffectUtil::AttachEffect(prefabPath, Object(), Object().Layer());
}
void UIEffectSpawn::OnDisable() {
    if (_effect) _effect->Destroy();
    _effect = nullptr;
}

}  // namespace game
