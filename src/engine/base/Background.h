#pragma once

#include "engine/base/Func.h"

namespace engine {

/// Runs work on a thread of its own that nobody joins, in the world of whoever asks for it. Throws std::system_error when there is no
/// thread to be had.
void InBackground(Func<void()> work);

/// Waits until all such work has ended, for it uses what is gone once main has returned.
void FinishBackground();

}  // namespace engine
