/*
 * Turns a share of the time into a share of the way, by fixed formulas or by a curve with keys.
 * EaseAt is the way in: it deals with Curve, Shake and Punch first, pins both ends for the rest,
 * then splits the code into a family and a form. In has one formula per family, and the other
 * forms mirror it. Curve::At blends between the two keys around the time asked for.
 */
#include "engine/object/Ease.h"

#include "engine/base/Math.h"
#include "engine/record/Record.h"

namespace engine {
namespace {

// n must be at least 1, since it is lowered before it is tested: 3 multiplies twice.
float Power(float t, int n) {
    float r = t;
    while (--n) r *= t;
    return r;
}

float OutBounceAt(float t) {
    if (t < 1 / 2.75f) return 7.5625f * t * t;
    // The comma first shifts t to the middle of this bounce; what follows it is returned.
    if (t < 2 / 2.75f) return t -= 1.5f / 2.75f, 7.5625f * t * t + 0.75f;
    if (t < 2.5f / 2.75f) return t -= 2.25f / 2.75f, 7.5625f * t * t + 0.9375f;
    return t -= 2.625f / 2.75f, 7.5625f * t * t + 0.984375f;
}

// The 'in' form of each family; the others are it, turned round.
float In(Ease family, float t) {
    switch (family) {
        case Ease::InQuad:
            return t * t;
        case Ease::InCubic:
            return Power(t, 3);
        case Ease::InQuart:
            return Power(t, 4);
        case Ease::InQuint:
            return Power(t, 5);
        case Ease::InSine:
            return 1 - exact::Cos(t * Pi / 2);
        case Ease::InExpo:
            return exact::Pow(2, 10 * (t - 1));
        case Ease::InCirc:
            return 1 - std::sqrt(1 - t * t);
        case Ease::InBounce:
            return 1 - OutBounceAt(1 - t);
        case Ease::InBack:
            return t * t * (2.70158f * t - 1.70158f);
        default:
            return -exact::Pow(2, 10 * (t - 1)) * exact::Sin((t - 1 - 0.075f) * 2 * Pi / 0.3f);  // InElastic
    }
}

}  // namespace

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    if (time <= keys.front().time) return keys.front().value;
    if (time >= keys.back().time) return keys.back().value;
    size_t i = 1;
    while (keys[i].time < time) ++i;
    // Here a.time < time <= b.time, so span is above zero even where two keys share a time.
    const CurveKey &a = keys[i - 1], &b = keys[i];
    const float span = b.time - a.time;
    const float t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    // Slopes are per unit of time while t runs from 0 to 1, hence the factor span.
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value + (t3 - t2) * span * b.in;
}

// With both slopes equal to the rise the cubic is straight: from 2 to 6, At(0.5) gives 1 + 0.5 + 3
// - 0.5 = 4.
Curve Curve::Line(float from, float to) { return {{{0, from, to - from, to - from}, {1, to, to - from, to - from}}}; }

float EaseAt(Ease ease, float t, const Curve* curve) {
    if (ease == Ease::Curve) return curve ? curve->At(t * curve->LastTime()) : t;
    // This stands before the ends are pinned because both finish at 0, not at 1.
    if (ease == Ease::Shake || ease == Ease::Punch) {  // out and back, dying away
        return t >= 1 ? 0 : exact::Sin(t * Pi * (ease == Ease::Shake ? 14.0f : 6.0f)) * (1 - t) * (1 - t);
    }
    if (t <= 0) return 0;
    if (t >= 1) return 1;
    if (ease == Ease::Spring) {
        return (exact::Sin(t * Pi * (0.2f + 2.5f * t * t * t)) * exact::Pow(1 - t, 2.2f) + t) * (1 + 1.2f * (1 - t));
    }
    const int code = int(ease);
    if (code < int(Ease::OutQuad) || code > int(Ease::InOutElastic)) return t;

    // The quadratic family has 'out' before 'in'; all others come as in, out, in-out.
    const int inFirst = code - int(Ease::InCubic);
    // OutQuart has the number 9: inFirst is 4, form 1 and family 8, which is InQuart.
    const int form = code <= int(Ease::InOutQuad) ? (ease == Ease::InQuad ? 0 : ease == Ease::OutQuad ? 1 : 2) : inFirst % 3;
    const Ease family = code <= int(Ease::InOutQuad) ? Ease::InQuad : Ease(code - form);
    if (form == 0) return In(family, t);
    if (form == 1) return 1 - In(family, 1 - t);
    // Two half-size copies meet at 0.5: InOutQuad gives 0.125 at 0.25 and 0.875 at 0.75.
    return t < 0.5f ? In(family, t * 2) / 2 : 1 - In(family, 2 - t * 2) / 2;
}

RECORD_ENUM(Ease, None, Linear, OutQuad, InQuad, InOutQuad, InCubic, OutCubic, InOutCubic, InQuart, OutQuart, InOutQuart, InQuint, OutQuint,
            InOutQuint, InSine, OutSine, InOutSine, InExpo, OutExpo, InOutExpo, InCirc, OutCirc, InOutCirc, InBounce, OutBounce,
            InOutBounce, InBack, OutBack, InOutBack, InElastic, OutElastic, InOutElastic, Spring, Shake, Punch, Once, Clamp, PingPong,
            Curve)
RECORD(CurveKey, time, value, in, out)
RECORD(Curve, keys)

}  // namespace engine
