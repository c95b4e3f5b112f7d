#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct Arena_GameInfo;
struct GameResourceApplyParam;
struct GameResourceData;
struct ItemSchema;
struct RaidSchema;
struct TeamSchema;

namespace GameRequest {

/// A fresh key with which the arena network client authenticates to an arena server.
struct GetArenaAuthKey {
    using RequestData = NoData;
    struct ResponseData {
        String authKey;
        static const RecordType Type;
    };
    GAME_REQUEST(GetArenaAuthKey, GameRequestOption::NoOption)
};

/// The address and key of a lobby server. Without a name it is the one where the player was last.
struct GetLobbyServerInfo {
    struct RequestData {
        String serverName;
        static const RecordType Type;
    };
    struct ResponseData {
        String ip;
        int32_t port = 0;
        String authKey;
        static const RecordType Type;
    };
    GAME_REQUEST(GetLobbyServerInfo, GameRequestOption::NoOption)
};

/// The address and key of the guild server.
struct GetGuildServerInfo {
    using RequestData = NoData;
    struct ResponseData {
        String ip;
        int32_t port = 0;
        String authKey;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildServerInfo, GameRequestOption::NoOption)
};

/// The token of an arena game that the player may still be in.
struct GetArenaToken {
    using RequestData = NoData;
    struct ResponseData {
        String token;
        static const RecordType Type;
    };
    GAME_REQUEST(GetArenaToken, GameRequestOption::NoOption)
};

/// Sets the hero (and its equipment preset) that represents the player on the arena servers: the hero selection command of the arena
/// network client sends the chosen hero and the preset it is given.
struct SetActorInfo {
    struct RequestData {
        String actorId;
        int32_t equipPresetIdx = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetActorInfo, GameRequestOption::NoOption)
};

/// Sets the hero of a rotation game by race, with the costume the player's hero of that race wears (0 when the player has none).
struct SetRotationActorInfo {
    struct RequestData {
        int32_t gameType = 0;
        int32_t race = 0;
        int32_t costume = 0;
        List<int32_t> supportBuffs;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetRotationActorInfo, GameRequestOption::NoOption)
};

/// Chooses a user bot for an arena game from the invite popup: a hero of another team (isMyHero false) or one of the player's own heroes
/// (isMyHero true), with the equipment preset of the game's category.
struct SetUserBotActorInfo {
    struct RequestData {
        String teamId;
        String actorId;
        int32_t presetIdx = 0;
        bool isMyHero = false;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetUserBotActorInfo, GameRequestOption::NoOption)
};

/// Candidate user bots of a team for the given races, with their teams, heroes and items.
struct GetArenaUserBots {
    struct RequestData {
        List<int32_t> raceTypes;
        String targetTeamId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<ItemSchema>> items;
        static const RecordType Type;
    };
    GAME_REQUEST(GetArenaUserBots, GameRequestOption::NoOption)
};

/// The state of listed teams for an arena game (friends, recently met players, guild members, or the teams found by name), with their raid
/// records and the ids among them that can be invited.
struct GetArenaUserInfos {
    struct RequestData {
        int32_t gameType = 0;
        List<String> teamIds;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<RaidSchema>> raids;
        List<String> possibleTargetIds;
        static const RecordType Type;
    };
    GAME_REQUEST(GetArenaUserInfos, GameRequestOption::NoOption)
};

/// The arena games to which the player is invited.
struct GetArenaInvitationList {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<Arena_GameInfo>> list;
        static const RecordType Type;
    };
    GAME_REQUEST(GetArenaInvitationList, GameRequestOption::NonBlock)
};

/// Invites teams to an arena game.
struct SendArenaInvitation {
    struct RequestData {
        String gameId;
        List<String> targetIds;
        static const RecordType Type;
    };
    struct ResponseData {
        List<String> invitedTargetIds;
        static const RecordType Type;
    };
    GAME_REQUEST(SendArenaInvitation, GameRequestOption::NoOption)
};

struct StartArenaBattle {
    struct ActorInfo {
        String _id;
        String teamId;
        int32_t race = 0;
        int32_t grade = 0;
        int32_t awkLevel = 0;
        bool isFriend = false;
        static const RecordType Type;
    };
    struct RequestData {
        int32_t type = 0;
        bool isHelper = false;
        bool isSolo = false;
        int32_t mainActorRace = 0;
        List<Ptr<ActorInfo>> userBots;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(StartArenaBattle, GameRequestOption::NoOption)
};

/// Asks for a revive of the player's hero in a running arena game, counting the hero's deaths so far.
struct CreateArenaReviveTicket {
    struct RequestData {
        String gameId;
        int32_t gameType = 0;
        int32_t deathCount = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        bool useCost = false;
        static const RecordType Type;
    };
    GAME_REQUEST(CreateArenaReviveTicket, GameRequestOption::NoOption)
};

/// Reports the end of the player's arena game and collects its result.
struct EndArenaBattle {
    struct ActorRecord {
        String id;
        int32_t race = 0;
        int32_t damageDealt = 0;
        int32_t damageTaken = 0;
        int32_t maxDamageDealt = 0;
        static const RecordType Type;
    };
    struct EntryRecord {
        String teamId;
        String guildId;
        static const RecordType Type;
    };
    struct ActorLogData {
        String actorId;
        int32_t race = 0;
        float damageDealt = 0;
        float maxDamageDealt = 0;
        static const RecordType Type;
    };
    struct EntryData {
        String teamId;
        String guidId;
        bool isBot = false;
        bool isHelper = false;
        List<Ptr<ActorLogData>> actors = Empty;
        static const RecordType Type;
    };
    struct LogData {
        String master;
        int64_t endTime = 0;
        List<Ptr<EntryData>> entries = Empty;
        static const RecordType Type;
    };
    struct ExtraData {
        int32_t resultState = 0;
        int32_t gameScore = 0;
        List<Ptr<ActorRecord>> actorRecords = Empty;
        List<Ptr<EntryRecord>> entryRecords = Empty;
        Ptr<LogData> logData;
        static const RecordType Type;
    };
    struct ActorData {
        String _id;
        int32_t race = 0;
        int32_t kill = 0;
        int32_t death = 0;
        int32_t assist = 0;
        int32_t proficiency = 0;
        static const RecordType Type;
    };
    struct RequestData {
        bool checkLostAndFound = true;  // asks for the result of a game whose report never arrived
        int32_t resultState = 0;
        Ptr<ExtraData> extraData;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t gameType = 0;
        String sourceId;
        int32_t result = 0;
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewards;
        Ptr<GameResourceApplyParam> applyParam;
        List<Ptr<ActorData>> actors;
        int32_t lp = 0;
        int32_t tier = 0;
        List<int32_t> promotionSeries = Empty;
        List<int32_t> demotionSeries = Empty;
        int32_t myRank = 0;
        bool isRewardShared = false;
        bool isHelper = false;
        int32_t helpCnt = 0;
        int32_t helpCntOfRace = 0;
        int32_t helpRace = 0;
        int32_t score = 0;
        int32_t myHuntScore = 0;
        int32_t myHuntRank = 0;
        int32_t myTotalDamageDealtRank = 0;
        int32_t myTotalDamageDealtScore = 0;
        int32_t myDamageTakenRank = 0;
        int32_t myDamageTakenScore = 0;
        int32_t playTime = 0;
        int32_t sameGuildMemberCnt = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EndArenaBattle, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
