#pragma once

#include "core/Game.h"

namespace game {

struct GuildSchema;

/// What counts for a house's achievements. In the client the account's events tell it; here nobody listens to those.
struct GuildGrowth {
    static void AddLore(GuildSchema& guild, int64_t lore, int64_t now);
    /// It has just come to the level that it has now.
    static void Raised(GuildSchema& guild, int32_t formerLevel, int64_t now);
};

}  // namespace game
