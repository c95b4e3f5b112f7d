#pragma once

#include "core/Game.h"
#include "engine/object/Event.h"

namespace game {

/// What the player is told in place of what he wanted. It sounds and looks the same on every screen: see UIAlert.
struct Refusals {
    static Event<const String&>& onRefused();
};

}  // namespace game
