/*
 * Lists the members that belong to each guild war record; one that is left out, such as the team
 * of GuildWarFortressSchema, is no part of the record.
 */
#include "data/GuildWarRecords.h"

#include "data/GuildRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"

namespace game {

// The names must match the struct's members, so a renamed member has to change here as well.
RECORD(GuildWarOffenseRecordSchema, teamId, time, score)
RECORD(GuildWarDefenseFortressSchema, type, teamId, defCount, totalDef, hp)
RECORD(GuildWarOffenseFortressSchema, type, hp, teamId, guildId, records, rewarded)
RECORD(GuildWarDailySchema, guildId, season, day, opponents, defForts, offForts)
RECORD(GuildWarEntryStateGuildSchema, guildId, battleCnt, fortressesInCombat, fortressesTried)
RECORD(GuildWarEntryStateSchema, teamId, refuseAssign, resetTime, guilds)
RECORD(GuildWarFortressUnitSchema, id, type)
RECORD(GuildWarFortressUnitLocationSchema, id, x, z, angle)
RECORD(GuildWarFortressHeroLocationSchema, id, x, z)
RECORD(GuildWarFortressSchema, teamId, season, day, bp, mercHireCount, units, unitLocations, heroLocations)

}  // namespace game
