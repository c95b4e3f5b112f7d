/*
 * Tells devices with little memory apart and hands free heap memory back to the system.
 */
#include "core/MemoryUtility.h"

#include <malloc.h>

#include "core/Clock.h"
#include "core/DeviceInfo.h"

namespace game {

bool MemoryUtility::IsLowMemory() {
    static const bool low = DeviceInfo::SystemMemoryMb() < 1200;
    return low;
}

void MemoryUtility::GC(bool force) {
    // Far in the past, so the first call passes; halved so that the subtraction doesn't overflow.
    static int64_t last = INT64_MIN / 2;
    const int64_t now = Clock::Device().MonotonicMs();
    if (!force && now - last < 1000) return;
    last = now;
    malloc_trim(0);
}

}  // namespace game
