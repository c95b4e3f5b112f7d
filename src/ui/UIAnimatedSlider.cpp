/*
 * Moves two bars towards one target value in each update. SetValue only stores the target, except
 * for the first value after a reset, which both bars take at once. A negative _value means that
 * there is no target, so values must be 0 or more.
 */
#include "ui/UIAnimatedSlider.h"

#include <cmath>

#include "engine/object/Members.h"
#include "engine/object/Tween.h"
#include "engine/object/World.h"
#include "engine/ui/UIProgressBar.h"

namespace game {

MEMBERS(UIAnimatedSlider, mainSlider, subSlider, subSlierAlpha)

void UIAnimatedSlider::SetValue(float value) {
    if (_value < 0)
        for (UIProgressBar* bar : {mainSlider.Get(), subSlider.Get()})
            if (bar) bar->Set(value);
    _value = value;
}

void UIAnimatedSlider::SetAlpha(float alpha) {
    for (UIProgressBar* bar : {mainSlider.Get(), subSlider.Get()})
        if (UIWidget* widget = bar ? bar->Object().Get<UIWidget>() : nullptr) widget->SetAlpha(alpha);
}

void UIAnimatedSlider::SetColor(Color main, Color sub) {
    if (UISprite* front = mainSlider ? mainSlider->Front() : nullptr) front->SetColor(main);
    if (UISprite* front = subSlider ? subSlider->Front() : nullptr) front->SetColor(sub);
}

void UIAnimatedSlider::OnUpdate() {
    if (_value < 0 || !mainSlider) return;
    const float delta = GetWorld().Clock().delta;
    if (delta <= 0) return;
    // Asked before the main bar moves. While it falls, the second bar is damped over 0.2 instead
    // of 0.1 and so lags behind.
    const bool falls = mainSlider->Value() > _value;
    mainSlider->Set(SmoothDamp(mainSlider->Value(), _value, _mainSliderVel, 0.1f, 5, delta));
    if (!subSlider) return;
    const bool arrived = std::abs(subSlider->Value() - _value) < 1e-4f;
    if (subSlierAlpha) subSlierAlpha->SetEnabled(!arrived);
    if (!arrived) subSlider->Set(SmoothDamp(subSlider->Value(), _value, _subSliderVel, falls ? 0.2f : 0.1f, falls ? 5 : 2, delta));
}

void UIAnimatedSlider::OnDisable() {
    // The next SetValue jumps again, and no speed is left over from the last glide.
    _value = -1;
    _mainSliderVel = _subSliderVel = 0;
}

}  // namespace game
