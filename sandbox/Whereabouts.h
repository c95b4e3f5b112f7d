#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

struct GuildSchema;
struct TeamSchema;

/// Where the road's companies are. It follows from the clock alone and changes every hour; whoever shows one of them somewhere asks here,
/// so that nobody is met in two yards, and whoever is met has time.
struct Whereabouts {
    /// Who strolls about in a channel of the common yard.
    static List<String> InChannel(int32_t channel, int64_t now);
    static bool IsInChannel(const String& teamId, int64_t now);  // whichever
    /// Some of those who live in that house, and aren't out; first those who have time.
    static List<String> InHouse(const GuildSchema& guild, int64_t now);
    /// Whether it answers notes, and comes when it is asked along: two of three do, and the others were there in the last hour.
    static bool HasTime(const TeamSchema& company, int64_t now);
    /// Whether somebody, one of them or a player, could come to such a game when he is asked: not every raid is open to everybody.
    /// For a duel one asks whom one has met in a yard: he is there.
    static bool CanCome(const TeamSchema& company, int32_t gameType, int64_t now);
};

}  // namespace game
