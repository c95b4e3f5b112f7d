#pragma once

#include "core/Game.h"

namespace game {

/// Whether the program is ending. What is taken down then neither signs off elsewhere nor makes services anew.
class AssertApplicationRunning {
public:
    static bool IsApplicationQuitting() { return quitting; }
    /// Told by the main loop before anything is taken down.
    static void SetApplicationQuitting(bool value) { quitting = value; }

private:
    static inline bool quitting = false;
};

}  // namespace game
