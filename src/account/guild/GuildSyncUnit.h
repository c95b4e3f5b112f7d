#pragma once

#include "data/GuildRecords.h"

namespace game {

/// What of a house is brought up to date together. One bit each.
enum class GuildSyncUnit : int32_t {
    None = 0,
    Basic = 1,
    Mark = 2,
    Square = 4,
    Ornaments = 8,
    Achievement = 16,
    Member = 32,
    Position = 64,
    Applicant = 128,
    Leaver = 256,
    Raid = 512,
    SquareSchema = 1024,
    GuildShop = 2048,
    GuildMail = 4096,
    Team = 8192,
    GuildRank = 16384,
    CurrSquareSchema = 32768,
    LastSeasonGuildWarRank = 65536,

    AllGuildSchemaUnits = 1023,
    AllUnits = 32767,
    AllTempUnits = 114688  // once known, they stay as they are until somebody asks
};
constexpr GuildSyncUnit operator|(GuildSyncUnit a, GuildSyncUnit b) { return GuildSyncUnit(int32_t(a) | int32_t(b)); }
constexpr GuildSyncUnit operator&(GuildSyncUnit a, GuildSyncUnit b) { return GuildSyncUnit(int32_t(a) & int32_t(b)); }
constexpr GuildSyncUnit& operator|=(GuildSyncUnit& a, GuildSyncUnit b) { return a = a | b; }
constexpr bool Contains(GuildSyncUnit units, GuildSyncUnit unit) { return (units & unit) != GuildSyncUnit::None; }

/// Copies what these units hold of the house's own record: the server into its answer, the client out of it.
void CopyGuildUnits(GuildSyncUnit units, const GuildSchema& from, GuildSchema& to);

}  // namespace game
