#pragma once

#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

/// Counts what others have said and nobody has read: the numbers on the badges.
struct UnreadChat {
    enum class RoomType : int32_t { Private = 2, Guild = 3 };  // other rooms aren't counted

    /// A message has come in that the player may read, and isn't just looking at.
    static void Count(int32_t roomType, const String& roomId, const String& senderTeamId, int64_t timestamp);
    /// Where the player talks with single others.
    static inline Hook<List<String>()> privateRooms{"UnreadChat::privateRooms", "the chat"};
};

}  // namespace game
