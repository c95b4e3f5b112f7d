#pragma once

#include "sandbox/chat/ChatRooms.h"

namespace game {

struct ItemSchema;
struct TeamSchema;

/// What the other companies of the road say, so that nobody talks into the dark.
struct NeighbourTalk {
    /// Words of that kind, by somebody who has time then; `who` chooses him. No two in a row say the same.
    static ChatLine Next(ChatLine::Kind kind, size_t who, int64_t now);
    static String NickOf(const TeamSchema& team);
    /// The best that their first hero wears. Only while one sees the servers' accounts: requests dress heroes, too.
    static Ptr<ItemSchema> GearOf(const TeamSchema& team);
};

}  // namespace game
