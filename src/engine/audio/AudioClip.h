#pragma once

#include <atomic>
#include <cstdint>
#include <memory>
#include <vector>

#include "engine/base/Ptr.h"
#include "engine/base/String.h"

namespace engine {

/// A sound in memory. Its beginning is there at once; a worker decodes the rest while it already plays.
class AudioClip {
public:
    static constexpr const char* AssetKind = "sound";

    /// From a sound file of any usual kind. The clip is named like the file, without its extension. Null when it can't be read.
    static Ptr<AudioClip> Load(const String& path, String* error = nullptr);
    static Ptr<AudioClip> Read(const String& name, std::vector<uint8_t> file, String* error = nullptr);
    /// From samples: left, right, left ...
    static Ptr<AudioClip> FromSamples(const String& name, const std::vector<int16_t>& samples, int rate = 44100);

    const String& Name() const { return name; }
    float Length() const { return float(frames) / float(rate); }  // seconds
    int Rate() const { return rate; }
    uint32_t Frames() const { return frames; }

    /// Where a looping play jumps from and to, in frames. By default the whole clip.
    uint32_t LoopStart() const { return loopStart; }
    uint32_t LoopEnd() const { return loopEnd; }
    void SetLoop(uint32_t start, uint32_t end);

    /// Frames that can be read so far. One more than all stand there: what follows the last one in a loop.
    uint32_t Ready() const { return ready.load(std::memory_order_acquire); }
    const int16_t* Samples() const { return samples.get(); }

    // ---- for whoever decodes it: one thread ----
    AudioClip(const String& name, int rate, uint32_t frames);
    /// Adds frames at `at`, which is where the last ones ended. Returns the new end; what goes past the clip's length is dropped.
    uint32_t Append(uint32_t at, const int16_t* more, uint32_t count);
    /// No more will come; what is missing stays silent.
    void Complete(uint32_t decoded);

private:
    friend class AudioDecoding;

    String name;
    int rate;
    uint32_t frames, loopStart = 0, loopEnd;
    struct Free {
        void operator()(int16_t* memory) const;
    };
    std::unique_ptr<int16_t[], Free> samples;  // touched by nobody before it is decoded: a tune has megabytes
    std::atomic<uint32_t> ready = 0;
};

}  // namespace engine
