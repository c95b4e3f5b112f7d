#pragma once

#include <cstdint>

#include "core/Game.h"

namespace game {

/// Where the game reads the device's time from. Tests put their own in its place.
class Clock {
public:
    virtual ~Clock() = default;

    virtual int64_t UtcMs() const = 0;                       // since 1970; jumps when the player or the network sets the device's clock
    virtual int64_t MonotonicMs() const = 0;                 // only ever grows, also while the device sleeps
    virtual int64_t LocalOffsetMs(int64_t utcMs) const = 0;  // what local time is ahead of UTC at that moment

    /// The device's own, or what stands in for it.
    static const Clock& Device();
    /// For tests of another year. It must outlive its use.
    static void StandInForDevice(const Clock& clock);
};

}  // namespace game
