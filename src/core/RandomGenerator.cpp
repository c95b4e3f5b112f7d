/*
 * Draws doubles from a ring of sixteen words, which the constructor fills from a temporary
 * MersenneTwister seeded by the thread's shared one.
 */
#include "core/RandomGenerator.h"

namespace game {

Well512Generator::Well512Generator() {
    MersenneTwister seeds(MersenneTwister::Instance().Next());
    for (uint32_t& word : state) word = uint32_t(seeds.Next() | seeds.Next()) & 0xFFFF;
}

double Well512Generator::NextDouble() {
    const auto at = [this](int ahead) -> uint32_t& { return state[(state_i + ahead) & 15]; };
    const uint32_t a = at(0), c = at(13), d = at(9);
    const uint32_t b = a ^ c ^ (a << 16) ^ (c << 15);
    const uint32_t e = d ^ (d >> 11);
    const uint32_t mixed = at(0) = b ^ e;
    const uint32_t f = mixed ^ ((mixed << 5) & 0xDA442D24u);
    // Moves back one place, from 0 to 15, so at(0) below is a different word from the one just
    // written.
    state_i = (state_i + 15) & 15;
    const uint32_t next = at(0);
    at(0) = next ^ b ^ f ^ (next << 2) ^ (b << 18) ^ (e << 28);
    return at(0) * (1.0 / 4294967296.0);
}

}  // namespace game
