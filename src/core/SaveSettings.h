#pragma once

#include <exception>

#include "core/Game.h"
#include "engine/base/Func.h"

namespace game {

/// Waits until all settings that were set so far are on the device. Throws std::system_error when it doesn't take them.
void SaveSettings();

/// Told on the main thread when the device hasn't taken some: whoever talks to the player sets it.
Func<void(std::exception_ptr failure)>& WhenSettingsAreNotSaved();

}  // namespace game
