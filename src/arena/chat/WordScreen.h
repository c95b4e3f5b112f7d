#pragma once

#include "core/Game.h"
#include "engine/base/String.h"

namespace game {

/// What may be said: banned words are masked in a line of chat and refused elsewhere, but for those that stand within allowed ones.
struct WordScreen {
    static String Filter(const String& text);
    static bool IsBanned(const String& text);
};

}  // namespace game
