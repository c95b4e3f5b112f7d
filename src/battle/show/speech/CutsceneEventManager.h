#pragma once

#include "core/Game.h"
#include "engine/base/Func.h"
#include "engine/base/String.h"

namespace game {

/// What battles and speech ask of cutscenes. Whoever plays them fills these in; without him there are none.
struct CutsceneEventManager {
    static inline Func<bool(const String& name)> playByName;
    static inline Func<bool()> isPlaying, canJumpToNextPoint, jumpToNextPoint;
    static inline Func<void(bool on)> hold;  // stands still, and goes on

    /// False: there is none of that name.
    static bool PlayByName(const String& name) { return playByName && playByName(name); }
    static bool IsPlaying() { return isPlaying && isPlaying(); }
    static bool CanJumpToNextPoint() { return canJumpToNextPoint && canJumpToNextPoint(); }
    static bool JumpToNextPoint() { return jumpToNextPoint && jumpToNextPoint(); }
    static void Hold() {
        if (hold) hold(true);
    }
    static void Resume() {
        if (hold) hold(false);
    }
};

}  // namespace game
