/*
 * Reads wall time, running time and the local offset from the system in milliseconds, unless
 * another clock stands in.
 */
#include "core/Clock.h"

#include <ctime>

#include "engine/base/DateTime.h"

namespace game {

namespace {

int64_t Read(clockid_t id) {
    timespec t{};
    clock_gettime(id, &t);
    return int64_t(t.tv_sec) * 1000 + t.tv_nsec / 1000000;
}

class DeviceClock final : public Clock {
public:
    int64_t UtcMs() const override { return Read(CLOCK_REALTIME); }
    // Unlike CLOCK_MONOTONIC, this one also counts the time spent asleep.
    int64_t MonotonicMs() const override { return Read(CLOCK_BOOTTIME); }
    int64_t LocalOffsetMs(int64_t utcMs) const override {
        // Rounded down, not towards zero: -1 ms belongs to second -1.
        const time_t seconds = time_t(FloorDiv(utcMs, 1000));
        tm local{};
        return localtime_r(&seconds, &local) ? int64_t(local.tm_gmtoff) * 1000 : 0;
    }
};

// Not owned.
const Clock* standIn = nullptr;

}  // namespace

const Clock& Clock::Device() {
    static const DeviceClock clock;
    return standIn ? *standIn : clock;
}
void Clock::StandInForDevice(const Clock& clock) { standIn = &clock; }

}  // namespace game
