#pragma once

#include "arena/net/ArenaNet.h"

namespace game::ArenaNet {

/// Takes over a battle as its server has it: who is there, what lies on the ground, what has been set off. Once it is loaded, and again
/// after a line was lost.
struct GetWorldInfo : Command<ArenaPacketId::NET_ARENA_GET_WORLD_INFO_REQUEST> {
    /// `reconnect`: nobody makes an entrance.
    void Request(Func<void(Arena::ResultCode)> callback, bool reconnect);
};

}  // namespace game::ArenaNet
