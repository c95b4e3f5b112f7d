#pragma once

#include "core/Game.h"
#include "engine/object/GameObject.h"

namespace game {

/// While anything is locked in, fingers reach nothing else: the player is shown one thing to touch.
struct UILock {
    static void AddExclusiveLock(GameObject* lockObj);
    static void RemoveExclusiveLock(GameObject* lockObj);
    static bool HasAnyExclusiveLock();
    /// The very object: what lies below it isn't meant.
    static bool IsEnabled(const GameObject* obj);

private:
    static std::vector<Ref<GameObject>>& Locked();  // without those that have gone
};

}  // namespace game
