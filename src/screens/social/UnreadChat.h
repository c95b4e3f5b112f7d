#pragma once

#include "core/Game.h"
#include "engine/base/Hook.h"
#include "engine/base/List.h"
#include "engine/base/String.h"

namespace game {

/// Counts what others have said and nobody has read: the numbers on the badges.
struct UnreadChat {
    enum class RoomType : int32_t { Private = 2, Guild = 3 };  // other rooms aren't counted

    /// A message has come in. One that he is just reading doesn't count, nor when he hears it again after the next sign-in.
    /// True for news: a message that this player had not been sent before.
    static bool Count(int32_t roomType, const String& roomId, const String& senderTeamId, int64_t timestamp, bool isRead);
    /// Where the player talks with single others.
    static inline Hook<List<String>()> privateRooms{"UnreadChat::privateRooms", "the chat"};
};

}  // namespace game
