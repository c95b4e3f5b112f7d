#pragma once

#include <vector>

#include "sandbox/live/LiveDesk.h"

namespace game {

class Caller;
struct ArenaRule;

/// Games that a player's own machine has served, with nobody beside him: what can be true of them, by the measure of live servers.
struct SoloGames {
    /// The attack of all heroes whom the company can have had there.
    static float MightOf(const Caller& caller, const ArenaRule& rule, const std::vector<HiredHero>& hired);
    /// Seconds that the boss lasts against them.
    static double LeastSeconds(const ArenaRule& rule, float might);
    /// What they can have dealt out, and whoever comes there can have lost.
    static double MostDamage(const ArenaRule& rule, float might, double seconds);
};

}  // namespace game
