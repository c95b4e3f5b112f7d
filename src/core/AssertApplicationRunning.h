#pragma once

#include "core/Game.h"
#include "engine/base/PerWorld.h"

namespace game {

/// Whether the client is ending. What is taken down then neither signs off elsewhere nor makes services anew.
class AssertApplicationRunning {
public:
    static bool IsApplicationQuitting() { return *quitting; }
    /// Told by the main loop before anything is taken down.
    static void SetApplicationQuitting(bool value) { *quitting = value; }

private:
    static inline PerWorld<bool> quitting;
};

}  // namespace game
