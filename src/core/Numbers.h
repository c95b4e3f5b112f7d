#pragma once

#include "core/Game.h"
#include "engine/base/Math.h"

namespace game {

/// Turns a computed float into the whole number that was meant: 2.9999998 is 3. Rules of the game data round this way.
struct FloatUtil {
    static int32_t ToInt(float value) { return exact::ToInt(value + value * 0.000001f); }
};

struct DoubleUtil {
    static int32_t ToInt(double value) { return int32_t(exact::ToInt64(value * 10) / 10); }
};

/// The nearest number that an int32 holds. Sums and products over data are made in 64 bits and end here.
constexpr int32_t Saturated(int64_t value) { return value < INT32_MIN ? INT32_MIN : value > INT32_MAX ? INT32_MAX : int32_t(value); }

/// To the nearest whole number, halves to the even one.
inline int32_t RoundHalfToEven(double value) { return exact::ToInt(std::nearbyint(value)); }

}  // namespace game
