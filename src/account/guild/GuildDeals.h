#pragma once

#include "account/economy/Deal.h"
#include "data/GuildRecords.h"

namespace game {

/// What a company does in and with its house.
struct GuildDeals {
    static Deal Found();
    /// Its old house is behind it; whatever it had asked for or was asked is settled.
    static void MoveIn(TeamSchema& team, const Ptr<GuildSchema>& guild);
    /// By itself, or because there is no house any more. For a while no other one lets it in.
    static void MoveOut(TeamSchema& team, int64_t now);
    static Deal Rename(GuildSchema& guild, const String& name, int64_t now);
};

}  // namespace game
