#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/object/Component.h"
#include "engine/object/Routine.h"

namespace game {

/// Brings the game's rows from the content beside the program: nobody has signed in.
Routine LoadBuiltInRows(Ref<Component> owner, Func<void(bool)> callback);

}  // namespace game
