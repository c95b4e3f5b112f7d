/*
 * Gives the message structs their record descriptions, one list of field names for each struct, in
 * the order of the header. What a list leaves out is no part of the record: that is how the
 * client's own members of Arena_GameInfo, the team of GuildWarFortressSchema and the cached rank
 * and name of RankDataSchema stay out of the messages. The header gets by with forward
 * declarations for records such as ActorSchema and ItemSchema, while the record headers included
 * here belong to the data that the messages carry along.
 */
#include "data/MessageRecords.h"

#include "data/AdventureRecords.h"
#include "data/PlanRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "engine/record/Record.h"

namespace game {

// To add a field that shall travel, put it both into the struct and into its list here; a member
// that is only in the struct keeps its default when a message is read. RECORD_NAMED gives the
// record a name other than that of the struct, needed for the Arena types because a name with a
// dot, such as Arena.GameInfo, can't be a C++ identifier. Renaming such a struct therefore leaves
// its record name alone, and the string must be changed on purpose if that is wanted.
RECORD(GameResourceApplyParam, newEnergy, newLastEnergyTime, usedEnergy, addedActorIds, addedItemIds)
RECORD(KillDesc, raceType, count, isElite)
RECORD(BattleStat, outdated, owned, actorId, masterId, teamId, actorType, masterActorType, towerType, teamFlag, cellX, cellY, race, grade,
       level, encLevel, awkLevel, battlePower, kills, deaths, assists, evades, criticals, damageDealt, minDamageDealt, maxDamageDealt,
       physicalDamageDealt, magicDamageDealt, damageTaken, physicalDamageTaken, magicDamageTaken, pureDamageTaken, minPureDamageTaken,
       maxPureDamageTaken, healed, heal, drainedHp, losedHp, exploitedHp)
RECORD_NAMED(Arena_GameEntryInfo, "Arena.GameEntryInfo", id, isBot, teamName, teamFlag, isReady, isConnecting, isEntered, isRetired, tier,
             loadingProgress, mmr, guildId, guildName, guildMark, isHelper, actorInfo, subActorInfos)
RECORD_NAMED(Arena_GameInfo, "Arena.GameInfo", id, creatorId, creatorName, creatorGuildId, creatorGuildName, creatorGuildMark, creatorLevel,
             creatorRaceType, type, state, entries, lobbyServerName, plazaId, arenaServerGuid, arenaServerIp, arenaServerPort, createdTime,
             startTime, endTime, master, isCustom, isPrivate, reqBattlePower, bossKillTime, sourceId, randSeed, randBoss)
RECORD_NAMED(Arena_GameToken, "Arena.GameToken", type, teamFlag, gameId, teamId, serverGuid, ip, port, createdTime, randBoss, randSeed)
RECORD(ActorRatingSchema, type, rating)
RECORD(ActorTotalRatingSchema, type, totalRating, count)
RECORD(ActorBattlePowerRankSchema, _id, teamId, race, level, encLevel, grade, awkLevel, costume, hiredCnt, helpCnt, challengeProgress)
RECORD(WorldBossRoundSchema, round, score)
RECORD(WorldBossSchema, _id, season, rounds)
RECORD(TournamentSchema, _id, openTime, state)
RECORD(TournamentGroupSchema, _id, tourId, teamIds, round, order, maxSimOrder)
RECORD(TournamentMatchSchema, _id, tourId, groupId, round, order, teamIdA, teamIdB, squadIdxA, squadIdxB, battleSeed, winTeamId, teamIsAIA,
       teamIsAIB, teamNameA, teamNameB, teamLevelA, teamLevelB)
RECORD(TournamentEntrySchema, teamId, tourId, actors, items, squads, selectedSquadIdx, battlePower)
RECORD(FlagPvpStatRecordSchema, race, battleCnt, avgAtk, avgDef, avgHealed, avgHeal, avgEvd, avgCri, avgKill, totDeath)
RECORD(FlagPvpStatSchema, teamId, type, timestamp, round, battleCnt, records)
RECORD(ChessRankEntrySchema, teamId, teamName, leagueTier, lp, rank, battleCnt, winCnt)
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
RECORD(ShopEventSchema, shopType, bannerUrl, startDate, endDate, eventBonusRate, maxEventBuyCnt)
RECORD(EventInfoSchema, type, subType, startDate, endDate, repeatType, timeRanges)
RECORD(AdventureSyncContext, play, remEntityIds, addEntities, remQuestGroupIds, addQuestGroups)
RECORD(RankDataSchema, m, s)
RECORD(RankData, teamId, rank)

}  // namespace game
