#pragma once

#include "core/RecordBasics.h"

namespace game {

struct ActorSchema;

struct Arena_GameEntryInfo {
    String id;
    bool isBot = false;
    String teamName;
    int32_t teamFlag = 0;
    bool isReady = false;
    bool isConnecting = false;
    bool isEntered = false;
    bool isRetired = false;
    int32_t tier = 0;
    int32_t loadingProgress = 0;
    float mmr = 0;
    String guildId;
    String guildName;
    int32_t guildMark = 0;
    bool isHelper = false;
    Ptr<ActorSchema> actorInfo;
    List<Ptr<ActorSchema>> subActorInfos = Empty;
    static const RecordType Type;
};

/// One arena game as the game server lists it. Its last members live on the client only.
struct Arena_GameInfo {
    String id;
    String creatorId;
    String creatorName;
    String creatorGuildId;
    String creatorGuildName;
    int32_t creatorGuildMark = 0;
    int32_t creatorLevel = 0;
    int32_t creatorRaceType = 0;
    int32_t type = 0;
    int32_t state = 0;
    List<Ptr<Arena_GameEntryInfo>> entries;
    String lobbyServerName;
    int32_t plazaId = 0;
    String arenaServerGuid;
    String arenaServerIp;
    int32_t arenaServerPort = 0;
    int64_t createdTime = 0;
    int64_t startTime = 0;
    int64_t endTime = 0;
    String master;
    bool isCustom = false;
    bool isPrivate = false;
    int32_t reqBattlePower = 0;
    int64_t bossKillTime = 0;
    String sourceId;
    int32_t randSeed = 0;
    int32_t randBoss = 0;
    static const RecordType Type;

    int32_t exState = 0;  // how its end is told
    int64_t roundStartTime = 0, roundEndTime = 0, invitedTime = 0;
    List<int32_t> rounds = Empty;  // the side that won each finished round
    List<String> kickList = Empty;
};

/// The ticket to an arena game.
struct Arena_GameToken {
    int32_t type = 0;
    int32_t teamFlag = 0;
    String gameId;
    String teamId;
    String serverGuid;
    String ip;
    int32_t port = 0;
    int64_t createdTime = 0;
    int32_t randBoss = 0;
    int32_t randSeed = 0;
    static const RecordType Type;
};

}  // namespace game
