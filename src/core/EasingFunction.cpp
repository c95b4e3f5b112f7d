/*
 * Computes eased values between a start and an end. Each family has one curve that starts slowly,
 * and a macro derives the three public functions from it by mirroring. GetEasingFunction picks one
 * by its number. Nothing here keeps state.
 */
#include "core/EasingFunction.h"

#include <cmath>
#include <iterator>

#include "core/Game.h"
#include "engine/base/Math.h"

namespace game {
namespace {

// The 'in' form of each family, from 0 to 1; the others are it, turned round.

template <int N>
float Power(float v) {
    float power = v;
    for (int i = 1; i < N; ++i) power *= v;
    return power;
}
float Sine(float v) { return 1 - exact::Cos(v * Pi / 2); }
// At 0 this gives 2^-10, about 0.001, so the curve starts slightly off its start value.
float Expo(float v) { return exact::Pow(2, 10 * (v - 1)); }
// Beyond 1 the root would be of a negative number and give NaN, so progress must stay in range.
float Circ(float v) { return 1 - std::sqrt(1 - v * v); }
// Dips below 0 before it rises: at 0.5 it is about -0.09. The factors differ by 1, so it still
// ends at 1.
float Back(float v) { return v * v * (2.70158f * v - 1.70158f); }
// A deeper dip for the in-out form, which halves the curve's height.
float FarBack(float v) { return v * v * (3.5949094f * v - 2.5949094f); }
// The ends are returned as they are; at 0 the formula would leave about -0.0005.
float Elastic(float v) { return v == 0 || v == 1 ? v : -exact::Pow(2, 10 * (v - 1)) * exact::Sin((v - 1 - 0.075f) * 2 * Pi / 0.3f); }
float Bounce(float v) {
    // The arcs are written for the form that bounces at its end, so progress is turned round here
    // and the result is taken from 1.
    v = 1 - v;
    if (v < 1 / 2.75f) return 1 - 7.5625f * v * v;
    if (v < 2 / 2.75f) return v -= 1.5f / 2.75f, 1 - (7.5625f * v * v + 0.75f);
    if (v < 2.5f / 2.75f) return v -= 2.25f / 2.75f, 1 - (7.5625f * v * v + 0.9375f);
    return v -= 2.625f / 2.75f, 1 - (7.5625f * v * v + 0.984375f);
}

}  // namespace

// Out is the in curve turned round in time and height; in-out plays it at double speed and half
// height, then mirrored. From 0 to 10 at 0.25, Quad gives 0.625 for in, 4.375 for out and 1.25 for
// in-out; at 0.75 in-out gives 8.75.
#define EASINGS(family, in, inOut)                                                                                                     \
    float EasingFunction::EaseIn##family(float start, float end, float value) { return start + (end - start) * in(value); }            \
    float EasingFunction::EaseOut##family(float start, float end, float value) { return start + (end - start) * (1 - in(1 - value)); } \
    float EasingFunction::EaseInOut##family(float start, float end, float value) {                                                     \
        return start + (end - start) * (value < 0.5f ? inOut(2 * value) / 2 : 1 - inOut(2 - 2 * value) / 2);                           \
    }
EASINGS(Quad, Power<2>, Power<2>)
EASINGS(Cubic, Power<3>, Power<3>)
EASINGS(Quart, Power<4>, Power<4>)
EASINGS(Quint, Power<5>, Power<5>)
EASINGS(Sine, Sine, Sine)
EASINGS(Expo, Expo, Expo)
EASINGS(Circ, Circ, Circ)
EASINGS(Bounce, Bounce, Bounce)
EASINGS(Back, Back, FarBack)
EASINGS(Elastic, Elastic, Elastic)
#undef EASINGS

float EasingFunction::Linear(float start, float end, float value) { return start + (end - start) * Clamp01(value); }
float EasingFunction::Spring(float start, float end, float value) {
    // The clamp also keeps the base of the power below from going negative.
    const float v = Clamp01(value);
    const float swing = v + exact::Sin(v * Pi * (0.2f + 2.5f * v * v * v)) * exact::Pow(1 - v, 2.2f);
    // It passes the end and comes back: from 0 to 1 it is already about 1.05 at half the time. At
    // 1 both extra terms vanish and the end is met.
    return start + (end - start) * swing * (1 + 1.2f * (1 - v));
}

EasingFunction::Function* EasingFunction::GetEasingFunction(Ease ease) {
    // The order must be that of the Ease enum. The assertion below compares only the number of
    // entries, so two that are swapped would go unnoticed.
    static constexpr Function* functions[] = {nullptr,       Linear,         EaseInQuad,      EaseOutQuad,  EaseInOutQuad,  EaseInCubic,
                                              EaseOutCubic,  EaseInOutCubic, EaseInQuart,     EaseOutQuart, EaseInOutQuart, EaseInQuint,
                                              EaseOutQuint,  EaseInOutQuint, EaseInSine,      EaseOutSine,  EaseInOutSine,  EaseInExpo,
                                              EaseOutExpo,   EaseInOutExpo,  EaseInCirc,      EaseOutCirc,  EaseInOutCirc,  Spring,
                                              EaseInBounce,  EaseOutBounce,  EaseInOutBounce, EaseInBack,   EaseOutBack,    EaseInOutBack,
                                              EaseInElastic, EaseOutElastic, EaseInOutElastic};
    static_assert(std::size(functions) == size_t(Ease::Max));
    // The enum is signed, so the lower bound also turns away negative values before they become an
    // index.
    return ease > Ease::None && ease < Ease::Max ? functions[size_t(ease)] : nullptr;
}

}  // namespace game
