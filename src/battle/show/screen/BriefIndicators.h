#pragma once

#include "core/Singleton.h"
#include "engine/object/Component.h"

namespace game {

class IActor;
class PoolingEffect;

/// A ring as wide as somebody's blows reach. It goes along with him, and is gone within a second.
class AttackRangeIndicator : public Component, public Singleton<AttackRangeIndicator> {
    COMPONENT(AttackRangeIndicator, Component)
public:
    static constexpr const char* ObjectName = "~AttackRangeIndicator";
    static constexpr bool DiesWithItsScene = true;

    static void Show(IActor& actor, float range);

protected:
    void OnLateUpdate() override;

private:
    Ref<IActor> _actor;
    float _visibleTime = 0;
    Ref<PoolingEffect> _effect;
};

/// A circle under whoever was meant last, for a second of his life.
class LastTargetIndicator : public Component, public Singleton<LastTargetIndicator> {
    COMPONENT(LastTargetIndicator, Component)
public:
    static constexpr const char* ObjectName = "~LastTargetIndicator";
    static constexpr bool DiesWithItsScene = true;

    static void Show(IActor& target);

protected:
    void OnLateUpdate() override;

private:
    float _visibleTime = 0;
    Ref<IActor> _target;
    Ref<PoolingEffect> _effect;
};

}  // namespace game
