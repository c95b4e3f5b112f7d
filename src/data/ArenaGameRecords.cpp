/*
 * Defines the Type of three records of an arena game, with the members that it lists by name. What
 * Arena_GameInfo declares after its Type, from exState to kickList, is left out here, so code that
 * walks the members doesn't meet it.
 */
#include "data/ArenaGameRecords.h"

#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD_NAMED(Arena_GameEntryInfo, "Arena.GameEntryInfo", id, isBot, teamName, teamFlag, isReady, isConnecting, isEntered, isRetired, tier,
             loadingProgress, mmr, guildId, guildName, guildMark, isHelper, actorInfo, subActorInfos)
RECORD_NAMED(Arena_GameInfo, "Arena.GameInfo", id, creatorId, creatorName, creatorGuildId, creatorGuildName, creatorGuildMark, creatorLevel,
             creatorRaceType, type, state, entries, lobbyServerName, plazaId, arenaServerGuid, arenaServerIp, arenaServerPort, createdTime,
             startTime, endTime, master, isCustom, isPrivate, reqBattlePower, bossKillTime, sourceId, randSeed, randBoss)
RECORD_NAMED(Arena_GameToken, "Arena.GameToken", type, teamFlag, gameId, teamId, serverGuid, ip, port, createdTime, randBoss, randSeed)

}  // namespace game
