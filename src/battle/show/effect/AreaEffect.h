#pragma once

#include "battle/rules/actor/AnimationState.h"
#include "core/Game.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Template.h"

namespace engine {
class Figure;
}

namespace game {

class AreaEffect;
class AreaOfEffect;
class IActor;
class PoolingEffect;
class SoundHandle;

/// Gives an area of effect its look and its sounds, for as long as it works.
class AreaOfEffectLook : public Component {
    COMPONENT(AreaOfEffectLook, Component)
public:
    void Show(AreaOfEffect& area, const IActor& caster);

protected:
    void OnLateUpdate() override;
    void OnDestroy() override;

private:
    AreaEffect* Effect() const;
    void ShowFigure(const String& modelName, AnimationStateType start, Vec3 scale);
    void LeaveFigure(AnimationStateType end);

    Ref<PoolingEffect> _look;
    Ref<Figure> _figure;
    Ptr<SoundHandle> _progressLoop;
};

/// What a template does with the moments of its area.
class AreaEffect : public Component {
    COMPONENT(AreaEffect, Component)
public:
    virtual void Init(float /*range*/) {}
    virtual void Cleanup() {}
    virtual void OnBegin() {}
    virtual void OnProgress() {}
    virtual void OnEnd(bool /*triggered*/) {}  // by somebody, or by time
};

/// One effect for each of its moments.
class BasicAreaEffect : public AreaEffect {
    COMPONENT(BasicAreaEffect, AreaEffect)
public:
    AssetRef<const Template> beginPrefab, progressPrefab, endPrefab, triggeredEndPrefab;

    void Cleanup() override;
    void OnBegin() override;
    void OnProgress() override;
    void OnEnd(bool triggered) override;

private:
    /// Forgets the effect when it has ended by itself: its instance may serve somebody else then.
    void Play(const AssetRef<const Template>& prefab, Ref<PoolingEffect>* kept);
    Ref<PoolingEffect> _beginEffect, _progressEffect;
};

/// Rains things on random spots of the area, and splashes where they land.
class ArrowRainEffect : public AreaEffect {
    COMPONENT(ArrowRainEffect, AreaEffect)
public:
    AssetRef<const Template> arrowPrefab, splashPrefab;
    float height = 5, speed = 1, interval = 0.1f;  // units a second, seconds
    int32_t maxCount = 20;

    void Init(float range) override;
    void Cleanup() override;

protected:
    void OnUpdate() override;

private:
    void Drop();
    std::vector<Ref<PoolingEffect>> _arrows;
    float _interval = 0, _range = 0;
};

}  // namespace game
