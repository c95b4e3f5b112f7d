#pragma once

#include "data/GuildRecords.h"

namespace game {

/// The guild's rules.
class GuildApi {
public:
    static int32_t GetGuildLevel(int64_t accumExp);
    static int64_t GetGuildExp(int64_t accumExp);  // within the level
    /// One that has a warden, a member and a name. Null isn't.
    static bool IsFormalGuildSchema(const GuildSchema* guild);

    // What the guild owns. Some of it is lent for a time, which begins at `timestamp`.
    static void AddToSetGuildMark(GuildSchema& guild, int32_t guildMarkType, int64_t timestamp);
    static void AddToSetGuildSquare(GuildSchema& guild, int32_t guildSquareType, int64_t timestamp);
    static void IncGuildOrnament(GuildSchema& guild, int32_t guildOrnamentType, int64_t timestamp);
};

}  // namespace game
