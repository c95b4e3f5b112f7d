#pragma once

#include <cstdint>

#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/String.h"

namespace game {

enum class UnlockId : int32_t;

/// Words for contents that are locked, and for those that have just opened.
struct UnlockDescTool {
    /// Whether the signed-in player has a content (UnlockManager). Offline everything is open.
    static bool IsUnlocked(int32_t id);
    static bool IsUnlocked(UnlockId id) { return IsUnlocked(int32_t(id)); }
    static String BuildLockNotice(int32_t id);
    static String BuildLockNotice(UnlockId id) { return BuildLockNotice(int32_t(id)); }
    /// For what waits for a quest.
    static String BuildQuestLockNotice(const String& questName);
    static String BuildUnlockContentName(int32_t id);
    /// The first four of them, in one line.
    static String BuildUnlockContentNames(const List<int32_t>& ids);
    static String BuildUnlockContentDesc(int32_t id);
    static String BuildUnlockAlertText(int32_t id);

    /// What a content says that waits for a quest. Set by the quests; null, or without them, the general notice.
    static inline Hook<String(const String& questName)> questLockNotice{"UnlockDescTool::questLockNotice", "quests"};
};

}  // namespace game
