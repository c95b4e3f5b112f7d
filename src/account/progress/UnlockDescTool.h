#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/String.h"

namespace game {

/// Words for contents that are locked, and for those that have just opened.
struct UnlockDescTool {
    static String BuildLockNotice(int32_t id);
    /// For what waits for a quest.
    static String BuildQuestLockNotice(const String& questName);
    static String BuildUnlockContentName(int32_t id);
    static String BuildUnlockContentDesc(int32_t id);
    static String BuildUnlockAlertText(int32_t id);

    /// Whether the signed-in player has a content. Set by the rules of unlocks; without them all are open.
    static inline Hook<bool(int32_t id)> isUnlocked{"UnlockDescTool::isUnlocked", "rules of unlocks"};
    /// What a content says that waits for a quest. Set by the quests; null, or without them, the general notice.
    static inline Hook<String(const String& questName)> questLockNotice{"UnlockDescTool::questLockNotice", "quests"};
    static bool IsUnlocked(int32_t id) { return !isUnlocked || isUnlocked(id); }
};

}  // namespace game
