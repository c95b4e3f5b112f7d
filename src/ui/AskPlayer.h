#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"

namespace game {

/// A question with a yes and a no. `yes` runs when the player agrees while `owner` is still there.
void AskPlayer(Component& owner, const String& question, Func<void()> yes);

}  // namespace game
