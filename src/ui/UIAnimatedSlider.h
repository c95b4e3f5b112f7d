#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"
#include "engine/object/Component.h"

namespace engine {
class UIProgressBar;
}

namespace game {

/// A gauge that glides to its value, with a second one behind it that follows more slowly and so shows what was lost.
class UIAnimatedSlider : public Component {
    COMPONENT(UIAnimatedSlider, Component)
public:
    /// The first value after it was switched on stands at once.
    void SetValue(float value);
    void SetAlpha(float alpha);
    void SetColor(Color main, Color sub);

protected:
    void OnUpdate() override;
    void OnDisable() override;

private:
    Ref<UIProgressBar> mainSlider, subSlider;
    Ref<Component> subSlierAlpha;  // switched on while the second gauge is on its way
    float _value = -1;             // -1: none yet
    float _mainSliderVel = 0, _subSliderVel = 0;
};

}  // namespace game
