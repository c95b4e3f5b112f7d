#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/object/Component.h"
#include "engine/object/Ease.h"

namespace engine {
struct Material;
}

namespace game {

/// Lets the light and the substance of a figure change by curves: it glows and fades, or crumbles and comes back.
class AnimatedEffectShaderParameter : public Component {
    COMPONENT(AnimatedEffectShaderParameter, Component)
public:
    enum class ParameterType : int32_t {
        None,
        AdditionPower = 100,  // how much it shines by itself
        RimColor = 200,       // at its edges
        RimPower = 201,
        DissolvePower = 301
    };
    enum class LoopType : int32_t { Once, Repeat, PingPong };
    enum class ResetType : int32_t { NoReset, OnEnable };
    struct Config {
        ParameterType type = ParameterType::None;
        float startDelay = 0, duration = 1;  // seconds; until the delay is over it stays at the curve's beginning
        LoopType loopType = LoopType::Once;
        ResetType resetType = ResetType::NoReset;
        Curve floatCurve;
        Color startColor, endColor;  // for colours: the curve goes from one to the other
        static const RecordType Type;

        void Update(float seconds, Material& look);
        void ResetOn(ResetType reason) { elapsed = reason == resetType ? 0 : elapsed; }
        float Value() const;
        float elapsed = 0;
    };
    List<Ptr<Config>> configs = Empty;

protected:
    void OnEnable() override;
    void OnUpdate() override;

private:
    void Apply(float seconds);
};

}  // namespace game
