#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/object/Tween.h"
#include "engine/record/Record.h"

namespace game {

/// Effects that a screen plays by key, with their sounds; some fly from one widget to another.
///
///     effects->SpawnMove("start", "orb", "hit", potion, experienceBar);
class UIEffectSpawner : public Component {
    COMPONENT(UIEffectSpawner, Component)
public:
    struct SpawnConfig {
        String key, effectPath;
        int32_t soundType = 0;  // UISoundType; 0: none
        float moveDuration = 0.5f;
        Ease moveTweenType = Ease::Linear;
        Vec2 moveCurveVariance;  // sideways and backwards; 0: straight
        static const RecordType Type;

        TweenHandle impactTweenDescr;  // the push at the end of the last flight,
        Ref<GameObject> impactTarget;  // and whom it pushes
    };

    GameObject* Spawn(std::string_view key, GameObject& target);
    GameObject* Spawn(std::string_view key) { return Spawn(key, Object()); }
    void Preload(std::string_view key);
    /// `endKey` is played where it lands, and the target gives way to it. Keys may be empty.
    void SpawnMove(std::string_view startKey, std::string_view moveKey, std::string_view endKey, GameObject& startTarget,
                   GameObject& endTarget);
    void StopAllEffects();
    static void SetParticleSystemLoop(GameObject& object, bool loop);

protected:
    void OnDisable() override { StopAllEffects(); }

private:
    Ptr<SpawnConfig> GetSpawnConfig(std::string_view key) const;
    GameObject* Remember(GameObject* effect);
    void Land(const Ptr<SpawnConfig>& flight, const String& endKey, GameObject& target);

    List<Ptr<SpawnConfig>> configs;
    List<Ref<GameObject>> effects;
};

/// One effect, for as long as its object is seen.
class UIEffectSpawn : public Component {
    COMPONENT(UIEffectSpawn, Component)
protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    String prefabPath;
    Ref<GameObject> _effect;
};

}  // namespace game
