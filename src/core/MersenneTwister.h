#pragma once

#include <cstdint>
#include <utility>

#include "core/Game.h"

namespace game {

/// The MT19937 generator, with fixed rules that turn its numbers into ranges.
///
/// Seeded battles, rewards and shops are drawn by the server and by other players' games too: every one must draw the
/// same numbers, and the same number of them, in the same order.
class MersenneTwister {
public:
    /// Seeded from the clock.
    MersenneTwister();
    explicit MersenneTwister(int32_t seed) { Initialize(seed); }
    void Initialize(int32_t seed);

    /// For draws that nobody has to repeat.
    static MersenneTwister& Instance();

    uint32_t genrand_int32();
    int32_t Next() { return int32_t(genrand_int32() >> 1); }
    /// From 0 to `maxValue`, both included.
    int32_t Next(int32_t maxValue) { return Next(0, maxValue); }
    /// Both ends included, in either order. Always takes one number, also for a range of one.
    int32_t Next(int32_t minValue, int32_t maxValue);
    static int32_t Range(int32_t minValue, int32_t maxValue) { return Instance().Next(minValue, maxValue); }
    /// From 0 to 1; rounding can give exactly 1.
    float NextFloat() { return float(NextDouble()); }
    /// From 0 up to, but never, 1.
    double NextDouble() { return genrand_int32() * (1.0 / 4294967296.0); }

private:
    static constexpr int N = 624, M = 397;

    void Refill();

    uint32_t mt[N];
    int mti;
};

/// Brings a list into random order. Takes one number less than there are elements.
template <class L>
void Shuffle(MersenneTwister& rng, L& list) {
    using std::swap;
    for (int32_t i = int32_t(list.size()) - 1; i > 0; --i) swap(list[i], list[rng.Next(i)]);
}

}  // namespace game
