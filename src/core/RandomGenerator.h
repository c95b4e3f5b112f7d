#pragma once

#include "core/MersenneTwister.h"

namespace game {

/// For whoever draws and doesn't care from what.
class RandomGenerator {
public:
    virtual ~RandomGenerator() = default;
    /// From 0 up to, but never, 1.
    virtual double NextDouble() = 0;
};

/// Draws from its own generator, or from one that others use too and that outlives its use here.
class MersenneTwisterGenerator final : public RandomGenerator {
public:
    MersenneTwisterGenerator() = default;
    explicit MersenneTwisterGenerator(int32_t seed) : own(seed) {}
    explicit MersenneTwisterGenerator(MersenneTwister& shared) : random(&shared) {}
    MersenneTwisterGenerator(const MersenneTwisterGenerator&) = delete;
    MersenneTwisterGenerator& operator=(const MersenneTwisterGenerator&) = delete;

    void SetRandom(MersenneTwister& shared) { random = &shared; }
    double NextDouble() override { return random->NextDouble(); }

private:
    MersenneTwister own;
    MersenneTwister* random = &own;
};

/// The small WELL512 generator, seeded from the clock: for looks, never for what must repeat.
class Well512Generator final : public RandomGenerator {
public:
    Well512Generator();
    double NextDouble() override;

private:
    int state_i = 0;
    uint32_t state[16];
};

}  // namespace game
