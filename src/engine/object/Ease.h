#pragma once

#include <cstdint>

#include "engine/base/List.h"
#include "engine/base/Ptr.h"

namespace engine {

struct RecordType;

/// How a change runs between its ends. The numbers travel in messages and stand in stored data: never renumber.
enum class Ease : int32_t {
    None,
    Linear,
    OutQuad,
    InQuad,
    InOutQuad,
    InCubic,
    OutCubic,
    InOutCubic,
    InQuart,
    OutQuart,
    InOutQuart,
    InQuint,
    OutQuint,
    InOutQuint,
    InSine,
    OutSine,
    InOutSine,
    InExpo,
    OutExpo,
    InOutExpo,
    InCirc,
    OutCirc,
    InOutCirc,
    InBounce,
    OutBounce,
    InOutBounce,
    InBack,
    OutBack,
    InOutBack,
    InElastic,
    OutElastic,
    InOutElastic,
    Spring,
    Shake,
    Punch,
    Once,
    Clamp,
    PingPong,
    Curve,
};
struct EnumType;
const EnumType* EnumNames(const Ease*);

struct CurveKey {
    float time = 0, value = 0;
    float in = 0, out = 0;  // slopes before and after the key
    static const RecordType Type;
};

/// An authored curve through its keys; flat before the first and after the last.
struct Curve {
    List<CurveKey> keys;

    float At(float time) const;
    float LastTime() const { return keys.empty() ? 0 : keys.back().time; }
    static Curve Line(float from = 0, float to = 1);
    static const RecordType Type;
};

/// Share of the way at share `t` of the time. Both ends are exact, but for Shake, Punch and free curves.
float EaseAt(Ease ease, float t, const Curve* curve = nullptr);

}  // namespace engine
