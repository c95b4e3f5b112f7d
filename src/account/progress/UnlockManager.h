#pragma once

#include "core/Game.h"
#include "data/AchievementRecords.h"
#include "data/FeatureRecords.h"
#include "engine/base/List.h"

namespace game {

struct TeamSchema;

/// Which contents of the game a company has. Each waits for a level, a quest, a number of heroes or a raid; UnlockBalanceData has one row
/// for each. Screens usually ask for the signed-in player: UnlockDescTool::IsUnlocked.
struct UnlockManager {
    /// Whether the mode is there at all, for any company.
    static bool IsFeatureOpen(FeatureType feature);
    static bool IsUnlock(const TeamSchema& team, int32_t id);
    static bool IsUnlock(const TeamSchema& team, UnlockId id) { return IsUnlock(team, int32_t(id)); }

    // In the order of the rows.
    static List<int32_t> GetUnlockedTeamLevelContentIds(int32_t teamLevel);
    static List<int32_t> GetNewUnlocksByTeamLevel(int32_t prevLevel, int32_t curLevel);
    static List<int32_t> GetUnlockedActorCountContentIds(int32_t actorCount);
    static List<int32_t> GetNewUnlocksByActorCount(int32_t prevActorCount, int32_t curActorCount);
    /// What that quest opens.
    static List<int32_t> GetUnlocksByQuest(const String& questName);
    static List<int32_t> GetUnlocksByRaid(int32_t raidType);
};

struct UnlockIdUtil {
    /// Whether a popup tells of it when it opens. Tabs of a screen and shelves of a shop open in silence.
    static bool CanPushToPopup(int32_t unlockId);
    static bool CanPushToPopup(UnlockId unlockId) { return CanPushToPopup(int32_t(unlockId)); }
};

}  // namespace game
