#pragma once

#include "account/economy/Deal.h"

namespace game {

/// What games on live servers cost their players.
struct ArenaDeals {
    /// Somebody else's hero, hired for one game.
    struct Hired {
        String teamId;
        int32_t grade = 0, awkLevel = 0;
        bool isFriend = false;
    };
    /// Paid by whoever opened the game, once it begins. One's own heroes come along for nothing, and helpers don't pay to enter.
    static Deal Start(int32_t gameType, bool isHelper, const List<Hired>& hired);
    /// One more life, once the free ones are used up.
    static Deal Revive(int32_t gameType);
};

}  // namespace game
