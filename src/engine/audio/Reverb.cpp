/*
 * Feeds the input into delay lines, each a ring in one shared block, and adds their outputs with
 * alternating signs, even lines to the left and odd ones to the right.
 */
#include "engine/audio/Reverb.h"

#include <algorithm>
#include <cmath>

namespace engine {

Reverb::Reverb(int rate, float seconds) : memory(Lines * Longest) {
    constexpr float milliseconds[Lines] = {19, 21.5f, 24.1f, 27.2f, 30.6f, 34, 37.4f, 41.2f};
    for (uint32_t k = 0; k < Lines; ++k) {
        length[k] = std::min(uint32_t(milliseconds[k] * float(rate) / 1000) | 1, Longest - 1);
        // One pass through the line loses just enough for 60 dB to be gone after `seconds`: 837
        // frames at a rate of 44100 and 1 second give about 0.877.
        gain[k] = std::pow(10.0f, -3 * float(length[k]) / float(rate) / std::max(seconds, 0.05f));
    }
}

void Reverb::Process(const float* in, float* out, uint32_t frames) {
    constexpr float Damp = 0.3f;
    float loudest = 0;
    for (uint32_t n = 0; n < frames; ++n, ++position) {
        float sum = 0, v[Lines];
        for (uint32_t k = 0; k < Lines; ++k) {
            damped[k] = memory[k * Longest + ((position - length[k]) & (Longest - 1))] * gain[k] * (1 - Damp) + damped[k] * Damp;
            v[k] = damped[k];
            sum += v[k];
        }
        // Taking a quarter of the sum from each of eight lines mixes them without changing their
        // energy, so the decay comes from gain and damping alone.
        for (uint32_t k = 0; k < Lines; ++k)
            memory[k * Longest + (position & (Longest - 1))] = in[2 * n + k % 2] * 0.35f + v[k] - sum * 0.25f;
        const float left = v[0] - v[2] + v[4] - v[6], right = v[1] - v[3] + v[5] - v[7];
        out[2 * n] += left;
        out[2 * n + 1] += right;
        loudest = std::max({loudest, std::abs(left), std::abs(right), std::abs(in[2 * n]), std::abs(in[2 * n + 1])});
    }
    quietFor = loudest < 1e-5f ? std::min(quietFor + frames, 2 * Longest) : 0;
}

}  // namespace engine
