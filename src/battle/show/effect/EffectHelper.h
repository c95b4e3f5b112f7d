#pragma once

#include <vector>

#include "core/Game.h"
#include "engine/object/Component.h"

namespace engine {
class Drawable;
class GrowingShape;
class ParticleSystem;
class Trail;
}  // namespace engine

namespace game {

/// Knows the parts of an effect, so that it begins anew whenever its instance is used again, and hides and pauses as a whole.
class EffectHelper : public Component {
    COMPONENT(EffectHelper, Component)
public:
    /// The object's own; one that it had begins anew.
    static EffectHelper& Attach(GameObject& object);
    static void Reset(GameObject& object);
    static float GetLifeTime(const GameObject& object);  // 0 without a helper
    /// Of a template's instance that nobody has attached to yet.
    static float GetEffectLifeTime(const GameObject& object);

    /// All effects there are now; later ones ask for it when they are made.
    /// The particles of an effect lie along that way.
    static void AlignParticleDirection(GameObject& effect, Vec3 way);

    static bool HideAndPauseAll() { return *_hideAndPauseAll; }
    static void SetHideAndPauseAll(bool value);
    void SetHideAndPause(bool value);
    bool HideAndPause() const { return _hideAndPause; }

    void Reset();
    void AddParticleSize(float add);

protected:
    void OnEnable() override;
    void OnDisable() override;

private:
    void Init();

    std::vector<Ref<Drawable>> _renderers;
    std::vector<Ref<GrowingShape>> _shapes;
    std::vector<Ref<ParticleSystem>> _particles;
    std::vector<Ref<Trail>> _trails;
    float _lifeTime = 0;
    bool _init = false, _hideAndPause = false;
    static inline PerWorld<bool> _hideAndPauseAll;
    static inline PerWorld<std::vector<EffectHelper*>> _effectHelpers;
};

}  // namespace game
