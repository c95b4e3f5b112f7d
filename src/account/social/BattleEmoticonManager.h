#pragma once

#include "core/Game.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

/// What the player has said by pictures lately, and how soon he may say something again: each screen counts for itself.
struct BattleEmoticonManager {
    static constexpr int32_t CooldownSeconds = 3;

    /// Emoticons, emblems and medals; the last one first.
    static List<int32_t> EmoticonAndEmblemBookmarkList();
    static void SaveEmoticonAndEmblemBookmark(int32_t itemType);

    /// Something was said on the screen of that name.
    static void SaveTickByContentsName(const String& contentsName);
    static int64_t GetSendCooldownMs(const String& contentsName);
    static int32_t GetSendCooldownSeconds(const String& contentsName) { return int32_t((GetSendCooldownMs(contentsName) + 999) / 1000); }
};

}  // namespace game
