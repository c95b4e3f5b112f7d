#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// The folders in which a client keeps things on this device. They exist once asked for.
class AppPath {
public:
    /// What must last: settings, tables, content.
    static const String& persistentDataPath();
    /// What can be fetched or made again.
    static const String& temporaryCachePath();

    /// Keeps both below one folder, so that several games run side by side. Without it they lie where the system wants them.
    static void SetHome(const String& folder);
};

}  // namespace game
