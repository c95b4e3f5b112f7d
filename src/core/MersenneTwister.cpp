/*
 * Produces the MT19937 sequence from a block of 624 words. Initialize fills the block from a seed,
 * genrand_int32 hands out its words one by one in scrambled form, and Refill makes the next block
 * once all are used.
 */
#include "core/MersenneTwister.h"

#include <cmath>

#include "core/Clock.h"
#include "engine/base/Math.h"

namespace game {

MersenneTwister::MersenneTwister() : MersenneTwister(int32_t(Clock::Device().UtcMs() % 1000)) {}

MersenneTwister& MersenneTwister::Instance() {
    thread_local MersenneTwister shared(int32_t(uint32_t(Clock::Device().UtcMs() * 10000)));  // servers draw beside the game
    return shared;
}

void MersenneTwister::Initialize(int32_t seed) {
    mt[0] = uint32_t(seed);
    for (int i = 1; i < N; ++i) mt[i] = 1812433253u * (mt[i - 1] ^ (mt[i - 1] >> 30)) + uint32_t(i);
    // Marks the block as used up, so the first draw refills it.
    mti = N;
}

void MersenneTwister::Refill() {
    const auto twist = [](uint32_t high, uint32_t low) {
        const uint32_t y = (high & 0x80000000u) | (low & 0x7FFFFFFFu);
        return (y >> 1) ^ (y & 1 ? 0x9908B0DFu : 0u);
    };
    for (int i = 0; i < N - M; ++i) mt[i] = mt[i + M] ^ twist(mt[i], mt[i + 1]);
    // From here on the partner word is one that the first loop has already renewed, so the order
    // of the loops matters.
    for (int i = N - M; i < N - 1; ++i) mt[i] = mt[i + M - N] ^ twist(mt[i], mt[i + 1]);
    mt[N - 1] = mt[M - 1] ^ twist(mt[N - 1], mt[0]);
    mti = 0;
}

uint32_t MersenneTwister::genrand_int32() {
    if (mti >= N) Refill();
    uint32_t y = mt[mti++];
    y ^= y >> 11;
    y ^= (y << 7) & 0x9D2C5680u;
    y ^= (y << 15) & 0xEFC60000u;
    return y ^ (y >> 18);
}

int32_t MersenneTwister::Next(int32_t minValue, int32_t maxValue) {
    if (minValue > maxValue) std::swap(minValue, maxValue);
    const int32_t span = int32_t(uint32_t(maxValue) - uint32_t(minValue) + 1u);
    // For 1 to 6 the span is 6, and a draw of 0.5 gives floor(1 + 3) = 4.
    return exact::ToInt(std::floor(minValue + span * NextDouble()));
}

}  // namespace game
