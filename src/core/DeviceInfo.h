#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// What the game needs to know of the device that it runs on.
class DeviceInfo {
public:
    /// Tells this installation from all others, and says nothing else: a random number, kept in the game's folder.
    static String UniqueIdentifier();
    static int SystemMemoryMb();
    // For letters to those who help.
    static String Model();
    static String OperatingSystem();
};

}  // namespace game
