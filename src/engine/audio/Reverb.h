#pragma once

#include <cstdint>
#include <vector>

namespace engine {

/// A wooden room: eight damped delay lines that feed each other.
class Reverb {
public:
    Reverb(int rate, float seconds);
    /// Adds the room's answer to `in` to `out`, both left, right, left ...
    void Process(const float* in, float* out, uint32_t frames);
    /// It has died away: until there is something to answer again, nothing needs to be done.
    bool IsQuiet() const { return quietFor > Longest; }

private:
    static constexpr uint32_t Lines = 8, Longest = 1 << 12;
    uint32_t length[Lines];
    float gain[Lines], damped[Lines] = {};
    std::vector<float> memory;
    uint32_t position = 0;
    uint32_t quietFor = Longest + 1;  // frames; a sound may still be on its way through the lines
};

}  // namespace engine
