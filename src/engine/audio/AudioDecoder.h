#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/String.h"

namespace engine {

/// Reads a sound file piece by piece as 16-bit stereo.
class AudioDecoder {
public:
    /// Null when the bytes are no sound.
    static std::unique_ptr<AudioDecoder> Open(std::vector<uint8_t> file, String* error);
    virtual ~AudioDecoder() = default;

    int rate = 0;
    uint32_t frames = 0;                  // as the file says
    uint32_t loopStart = 0, loopEnd = 0;  // from its tags; 0, 0: none

    /// Up to `count` frames into `out`; fewer at the end or where the file is damaged.
    virtual uint32_t Read(int16_t* out, uint32_t count) = 0;
};

}  // namespace engine
