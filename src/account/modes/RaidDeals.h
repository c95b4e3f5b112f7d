#pragma once

#include "account/economy/Deal.h"

namespace game {

struct RaidCardSchema;
struct RaidSchema;

/// What the Night Watch's cards do to the account. Victories are ArenaDeals.
struct RaidDeals {
    /// Counts of a former day begin anew, and cards whose time is up are gone.
    static void Renew(RaidSchema& raid, int64_t now);
    /// What still counts of an account that the servers haven't renewed yet: they do so only when somebody comes to the Night Watch.
    static RaidSchema Today(RaidSchema raid, int64_t now);
    /// Cards, and what is left of the day's tries and ways, as the server has them now. The rest of `now` is left alone.
    static void Follow(RaidSchema& raid, const RaidSchema& now);
    static Deal Search(RaidSchema& raid, const Ptr<RaidCardSchema>& found, bool isPaid);
    static Deal BuyJoinTicket(RaidSchema& raid);
    /// Somebody else's raid: first the free ways of the day, then tickets. False: there is none left.
    static bool Join(RaidSchema& raid);
};

}  // namespace game
