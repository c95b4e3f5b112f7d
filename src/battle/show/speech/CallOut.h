#pragma once

#include "core/Game.h"

namespace game {

class IActor;

/// Somebody says what matters now: for a moment the fight is slow, and whom he speaks of has a mark.
void CallOut(IActor& speaker, const String& key, IActor& about);

}  // namespace game
