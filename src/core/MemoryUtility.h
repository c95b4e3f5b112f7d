#pragma once

#include "core/Game.h"

namespace game {

class MemoryUtility {
public:
    /// Little memory on this device: fewer things are kept ready. The answer never changes during a run.
    static bool IsLowMemory();
    /// Gives memory that is no longer used back to the system: after a screen has gone, say. At most once a second unless forced.
    static void GC(bool force = false);
};

}  // namespace game
