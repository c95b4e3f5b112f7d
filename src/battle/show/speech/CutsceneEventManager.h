#pragma once

#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/String.h"

namespace game {

/// What battles and speech ask of cutscenes. Whoever plays them fills these in; without him there are none.
struct CutsceneEventManager {
    static inline Hook<bool(const String& name)> playByName{"CutsceneEventManager::playByName", "cutscenes"};
    static inline Hook<bool()> isPlaying{"CutsceneEventManager::isPlaying", "cutscenes"};
    static inline Hook<bool()> canJumpToNextPoint{"CutsceneEventManager::canJumpToNextPoint", "cutscenes"};
    static inline Hook<bool()> jumpToNextPoint{"CutsceneEventManager::jumpToNextPoint", "cutscenes"};
    static inline Hook<void(bool on)> hold{"CutsceneEventManager::hold", "cutscenes"};  // stands still, and goes on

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
