#pragma once

#include <cstdint>
#include <vector>

namespace engine {

/// Keeps a stream below full scale without bending it: it sees a peak coming, lowers both sides together until that has passed, and
/// recovers slowly. Quiet streams come out as they are, 2 ms later.
class Limiter {
public:
    static constexpr float Ceiling = 0.89f;

    explicit Limiter(int rate);
    /// In place: left, right, left ...
    void Process(float* samples, uint32_t frames);

private:
    const uint32_t ahead;        // frames
    const float recovery;        // share of the way back in one frame
    std::vector<float> waiting;  // frames that have come and not gone out
    std::vector<float> allowed;  // the most that each of them can be multiplied by
    uint32_t position = 0, hold = 0;
    float gain = 1, target = 1, step = 0;
};

}  // namespace engine
