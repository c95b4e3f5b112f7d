#pragma once

#include "account/economy/Deal.h"
#include "data/GuildRecords.h"
#include "data/RewardRecords.h"

namespace game {

/// What a company does in and with its house.
struct GuildDeals {
    static Deal Found();
    /// Its old house is behind it; whatever it had asked for or was asked is settled.
    static void MoveIn(TeamSchema& team, const Ptr<GuildSchema>& guild);
    /// By itself, or because there is no house any more. For a while no other one lets it in.
    static void MoveOut(TeamSchema& team, int64_t now);
    static Deal Rename(GuildSchema& guild, const String& name, int64_t now);

    /// A sign, a yard or an ornament may be lent for a time: what the next while costs, and how long it is.
    struct Lease {
        int32_t cost = 0;
        int64_t duration = 0, expireTime = 0;  // 0: it stays for ever
        /// Less than one lease is left.
        bool CanExtend(int64_t now) const { return duration > 0 && expireTime > 0 && expireTime - now < duration; }
    };
    /// Without a house: as it would be.
    static Lease LeaseOf(const GuildSchema* guild, GameResourceType kind, int32_t type);
    static Deal Extend(GuildSchema& guild, GameResourceType kind, int32_t type, int64_t now);

    /// So many more of it are of use: one yard or sign of each kind, and a few of each ornament. What isn't for a house has no limit.
    static int32_t RoomFor(const GuildSchema* guild, const GameResourceData& product);
    static bool Has(const GuildSchema* guild, const GameResourceData& product);
};

}  // namespace game
