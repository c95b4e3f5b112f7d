#pragma once

#include "core/Game.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"

namespace game {

/// Lets one number of a figure's look go by a curve, once, from when it first shows: "_AdditionPower" (how much it shines by itself),
/// "_RimIntensity", "_DissolvePower".
class AnimatedShaderFloat : public Component {
    COMPONENT(AnimatedShaderFloat, Component)
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    String parameterName;
    Curve anim;  // by seconds
    float _elapsed = 0;
};

/// The same for what all things of a scene share: "_LightStrength", "_FogFrom", "_FogTo".
class AnimatedGlobalShaderFloat : public Component {
    COMPONENT(AnimatedGlobalShaderFloat, Component)
protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    String parameterName;
    Curve anim;
    float _elapsed = 0;
};

}  // namespace game
