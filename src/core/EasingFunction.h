#pragma once

#include <cstdint>

namespace game {

/// Named ways from one value to another. Tweens have their own (engine::Ease), which end exactly and never run past their ends.
class EasingFunction {
public:
    enum class Ease : int32_t {
        None,
        Linear,
        EaseInQuad,
        EaseOutQuad,
        EaseInOutQuad,
        EaseInCubic,
        EaseOutCubic,
        EaseInOutCubic,
        EaseInQuart,
        EaseOutQuart,
        EaseInOutQuart,
        EaseInQuint,
        EaseOutQuint,
        EaseInOutQuint,
        EaseInSine,
        EaseOutSine,
        EaseInOutSine,
        EaseInExpo,
        EaseOutExpo,
        EaseInOutExpo,
        EaseInCirc,
        EaseOutCirc,
        EaseInOutCirc,
        Spring,
        EaseInBounce,
        EaseOutBounce,
        EaseInOutBounce,
        EaseInBack,
        EaseOutBack,
        EaseInOutBack,
        EaseInElastic,
        EaseOutElastic,
        EaseInOutElastic,
        Max
    };
    /// `value` is the progress from 0 to 1. Beyond that range only Linear and Spring stand still.
    using Function = float(float start, float end, float value);

    /// Null for None, Max and unknown values.
    static Function* GetEasingFunction(Ease ease);

    static Function Linear, Spring;
    static Function EaseInQuad, EaseOutQuad, EaseInOutQuad, EaseInCubic, EaseOutCubic, EaseInOutCubic, EaseInQuart, EaseOutQuart,
        EaseInOutQuart, EaseInQuint, EaseOutQuint, EaseInOutQuint, EaseInSine, EaseOutSine, EaseInOutSine, EaseInExpo, EaseOutExpo,
        EaseInOutExpo, EaseInCirc, EaseOutCirc, EaseInOutCirc, EaseInBounce, EaseOutBounce, EaseInOutBounce, EaseInBack, EaseOutBack,
        EaseInOutBack, EaseInElastic, EaseOutElastic, EaseInOutElastic;
};

}  // namespace game
