#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct GuildSchema;
struct GuildWarDailySchema;
struct GuildWarDefenseFortressSchema;
struct GuildWarEntryStateSchema;
struct GuildWarFortressHeroLocationSchema;
struct GuildWarFortressSchema;
struct GuildWarFortressUnitLocationSchema;
struct GuildWarFortressUnitSchema;
struct GuildWarOffenseFortressSchema;
struct ItemSchema;
struct RankDataSchema;
struct TeamSchema;

namespace GameRequest {

/// The guild war main screen's data: the player's entry state, the days' match-ups with their guilds, and the guild ranking of the season.
struct EnterGuildWarMainView {
    struct RankData {
        String guildId;
        int32_t score = 0;
        int32_t rank = 0;
        static const RecordType Type;
    };
    using RequestData = NoData;
    struct ResponseData {
        Ptr<GuildWarEntryStateSchema> entryState;
        List<Ptr<GuildWarDailySchema>> dailies;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<RankData>> ranks;
        int32_t totalRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterGuildWarMainView, GameRequestOption::NoOption)
};

/// The season's top-ranked teams with their guilds and representative heroes.
struct GetGuildWarTopRankerList {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<ActorSchema>> repActors;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildWarTopRankerList, GameRequestOption::NonBlock)
};

/// The defence screen's data: the player's guild, the current season and day, its fortresses today and yesterday, the defending teams, and
/// the opponent's day record and teams.
struct EnterGuildWarDefenseView {
    using RequestData = NoData;
    struct ResponseData {
        Ptr<GuildSchema> guild;
        int32_t season = 0;
        int32_t day = 0;
        List<Ptr<GuildWarDefenseFortressSchema>> fortresses;
        List<Ptr<GuildWarDefenseFortressSchema>> yesterdayFortresses;
        List<Ptr<TeamSchema>> teams;
        Ptr<GuildWarDailySchema> oppDaily;
        List<Ptr<TeamSchema>> oppTeams;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterGuildWarDefenseView, GameRequestOption::NoOption)
};

/// The management screen's data for assigning members: tomorrow's day record, the members with their representative heroes, tomorrow's
/// fortresses and the members' entry states.
struct EnterGuildWarMgrView {
    using RequestData = NoData;
    struct ResponseData {
        Ptr<GuildWarDailySchema> tomorrow;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<GuildWarFortressSchema>> fortresses;
        List<Ptr<GuildWarEntryStateSchema>> entryStates;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterGuildWarMgrView, GameRequestOption::NoOption)
};

/// The offense screen's data for attacking the guild guildId: the day record, the player's score, the player's entry state, that guild's
/// fortresses as attack targets, the guild and its defending teams.
struct EnterGuildWarOffenseView {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GuildWarDailySchema> daily;
        int32_t score = 0;
        Ptr<GuildWarEntryStateSchema> entryState;
        List<Ptr<GuildWarOffenseFortressSchema>> fortresses;
        Ptr<GuildSchema> guild;
        List<Ptr<TeamSchema>> teams;
        static const RecordType Type;
    };
    GAME_REQUEST(EnterGuildWarOffenseView, GameRequestOption::NoOption)
};

/// Assigns the member teams targetIds to tomorrow's fortresses.
struct AssignGuildFortressEntry {
    struct RequestData {
        List<String> targetIds;
        static const RecordType Type;
    };
    struct ResponseData {
        List<String> assignedIds;
        static const RecordType Type;
    };
    GAME_REQUEST(AssignGuildFortressEntry, GameRequestOption::NoOption)
};

/// Takes the member team targetId off the fortress of the day day of season season (the management screen sends tomorrow's season and day).
struct DeassignGuildFortressEntry {
    struct RequestData {
        int32_t season = 0;
        int32_t day = 0;
        String targetId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(DeassignGuildFortressEntry, GameRequestOption::NoOption)
};

/// Sets whether the player's team refuses to be assigned to a fortress.
struct SetRefuseAssignGuildFortressEntry {
    struct RequestData {
        bool refuse = false;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetRefuseAssignGuildFortressEntry, GameRequestOption::NoOption)
};

/// The fortress that the team teamId will defend tomorrow, with that team's heroes and items and its refusal setting.
struct GetTomorrowGuildWarFortress {
    struct RequestData {
        String teamId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GuildWarFortressSchema> fortress;
        Ptr<TeamSchema> team;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<ItemSchema>> items;
        bool refuseAssign = false;
        static const RecordType Type;
    };
    GAME_REQUEST(GetTomorrowGuildWarFortress, GameRequestOption::NoOption)
};

/// Stores the placement of the fortress's towers and mercenaries (units) and heroes (heroes) with the layout's battle power bp.
struct SaveGuildWarFortressLayout {
    struct RequestData {
        int32_t season = 0;
        int32_t day = 0;
        int32_t bp = 0;
        List<Ptr<GuildWarFortressUnitLocationSchema>> units;
        List<Ptr<GuildWarFortressHeroLocationSchema>> heroes;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SaveGuildWarFortressLayout, GameRequestOption::NoOption)
};

/// Buys a tower of the unit type type (chosen in the tower buy popup) for the fortress.
struct BuyGuildWarFotressTower {
    struct RequestData {
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GuildWarFortressUnitSchema> unit;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(BuyGuildWarFotressTower, GameRequestOption::NoOption)
};

/// Hires a mercenary for the fortress: unit is the new mercenary, mercHireCount the number of hires made so far, costs what the hire cost.
struct HireGuildWarFortressMercenary {
    using RequestData = NoData;
    struct ResponseData {
        int32_t mercHireCount = 0;
        Ptr<GuildWarFortressUnitSchema> unit;
        Ptr<GameResourceApplyParam> applyParam;
        List<Ptr<GameResourceData>> costs;
        static const RecordType Type;
    };
    GAME_REQUEST(HireGuildWarFortressMercenary, GameRequestOption::NoOption)
};

/// Dismisses the mercenary unit unitId, after confirmation.
struct FireGuildWarFortressMercenary {
    struct RequestData {
        String unitId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(FireGuildWarFortressMercenary, GameRequestOption::NoOption)
};

/// Starts an attack on the fortress of type type of the guild guildId.
struct StartGuildWarOffense {
    struct RequestData {
        String guildId;
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t battleSeed = 0;
        Ptr<GuildWarFortressSchema> fortress;
        Ptr<TeamSchema> team;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<ItemSchema>> items;
        List<Ptr<GuildWarFortressUnitSchema>> units;
        static const RecordType Type;
    };
    GAME_REQUEST(StartGuildWarOffense, GameRequestOption::NoOption)
};

/// Reports an offense: the clear time of every cleared area in order, the number of enemies in the area where the battle ended and how many
/// of them were killed, and the battle's seed.
struct EndGuildWarOffense {
    struct RequestData {
        List<float> areaClearTimes;
        int32_t enemyNumInCurArea = 0;
        int32_t killNumInCurArea = 0;
        int32_t battleSeed = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t guildRank = 0;
        int32_t score = 0;
        String teamName;
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(EndGuildWarOffense, GameRequestOption::NoOption)
};

/// Collects the occupation rewards of the fortresses of the types targetTypes of the guild targetGuildId.
struct GetGuildWarOccupyReward {
    struct RequestData {
        String targetGuildId;
        List<int32_t> targetTypes;
        static const RecordType Type;
    };
    struct ResponseData {
        List<int32_t> appliedTargetTypes;
        List<Ptr<GameResourceData>> rewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildWarOccupyReward, GameRequestOption::NoOption)
};

/// One page of the guild war guild ranking.
struct GetGuildWarGuildRankingPaged {
    struct RequestData {
        String guildId;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t totalRank = 0;
        List<Ptr<GuildSchema>> guilds;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildWarGuildRankingPaged, GameRequestOption::NoOption)
};

/// One page of the ranking of the members of the player's guild.
struct GetGuildWarMemberRankingPaged {
    struct RequestData {
        String guildId;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t totalRank = 0;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> repActors;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildWarMemberRankingPaged, GameRequestOption::NoOption)
};

/// One page of the ranking of all teams, with their guilds.
struct GetGuildWarTeamRankingPaged {
    struct RequestData {
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t totalRank = 0;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<ActorSchema>> repActors;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildWarTeamRankingPaged, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
