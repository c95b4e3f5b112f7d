#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct GameResourceApplyParam;
struct GuildSchema;
struct GuildSquareSchema;
struct RankDataSchema;
struct TeamSchema;

namespace GameRequest {

/// Asks whether a name can be used for a new guild: OK means it can.
struct CheckGuildName {
    struct RequestData {
        String name;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(CheckGuildName, GameRequestOption::NoOption)
};

/// Founds a guild with a name, description, mark type, GuildOpenType (Open 1, HalfOpen 2, Closed 3) and join requirements (team level, hero
/// grade, number of heroes of that grade).
struct CreateGuild {
    struct RequestData {
        String name;
        String desc;
        int32_t mark = 0;
        int32_t openType = 0;
        int32_t joinReqTeamLv = 0;
        int32_t joinReqActorGrade = 0;
        int32_t joinReqActorGradeCnt = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GuildSchema> guild;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(CreateGuild, GameRequestOption::NoOption)
};

/// Fetches one guild with its squares and its ranking rank and score.
struct FindGuildById {
    struct RequestData {
        String guildId;
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GuildSchema> guild;
        List<Ptr<GuildSquareSchema>> guildSquares;
        int32_t rank = 0;
        int32_t score = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(FindGuildById, GameRequestOption::NoOption)
};

/// Searches a guild by exact name.
struct FindGuildByName {
    struct RequestData {
        String name;
        int32_t type = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GuildSchema> guild;
        List<Ptr<GuildSquareSchema>> guildSquares;
        static const RecordType Type;
    };
    GAME_REQUEST(FindGuildByName, GameRequestOption::NoOption)
};

/// Guilds that the server recommends to a team without a guild.
struct GetRecommendedGuilds {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<GuildSchema>> guilds;
        static const RecordType Type;
    };
    GAME_REQUEST(GetRecommendedGuilds, GameRequestOption::NoOption)
};

/// The guilds that have invited the team.
struct GetInvitedGuilds {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<GuildSchema>> guilds;
        static const RecordType Type;
    };
    GAME_REQUEST(GetInvitedGuilds, GameRequestOption::NoOption)
};

/// Joins a guild or applies to it.
struct RequestGuildJoin {
    struct RequestData {
        String guildId;
        bool isApplication = false;
        static const RecordType Type;
    };
    struct ResponseData {
        bool isMember = false;
        Ptr<GuildSchema> joinedGuild;
        static const RecordType Type;
    };
    GAME_REQUEST(RequestGuildJoin, GameRequestOption::NoOption)
};

/// Withdraws the team's pending application.
struct CancelGuildJoin {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(CancelGuildJoin, GameRequestOption::NoOption)
};

/// Accepts a guild's invitation and joins it.
struct AcceptGuildInvitation {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GuildSchema> joinedGuild;
        static const RecordType Type;
    };
    GAME_REQUEST(AcceptGuildInvitation, GameRequestOption::NoOption)
};

/// Declines a guild's invitation, after confirmation.
struct RejectGuildInvitation {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RejectGuildInvitation, GameRequestOption::NoOption)
};

/// The team leaves its guild (guild management settings, after confirmation).
struct LeaveGuild {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(LeaveGuild, GameRequestOption::NoOption)
};

/// Accepts the application of the team targetTeamId.
struct AcceptGuildJoin {
    struct RequestData {
        String guildId;
        String targetTeamId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(AcceptGuildJoin, GameRequestOption::NoOption)
};

/// Rejects an application, singly or once per applicant in the same way.
struct RejectGuildJoin {
    struct RequestData {
        String guildId;
        String targetTeamId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RejectGuildJoin, GameRequestOption::NoOption)
};

/// Invites a team to the guild (guild invitation popup).
struct SendGuildInvitation {
    struct RequestData {
        String guildId;
        String targetTeamId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SendGuildInvitation, GameRequestOption::NoOption)
};

/// Expels a member, after confirmation.
struct RemoveGuildMember {
    struct RequestData {
        String guildId;
        String targetTeamId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RemoveGuildMember, GameRequestOption::NoOption)
};

/// The teams with the ids teamIds, with their representative heroes.
struct GetGuildElemTeams {
    struct RequestData {
        String guildId;
        List<String> teamIds;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildElemTeams, GameRequestOption::NoOption)
};

/// All members of a guild with their representative heroes.
struct GetGuildMemberList {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildMemberList, GameRequestOption::NoOption)
};

/// The members' scores in the guild (one row per member: team id and score) with the members' teams and representative heroes.
struct GetGuildMemberRanking {
    struct RequestData {
        String guildId;
        bool needAllMemberInfo = false;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> ranks;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildMemberRanking, GameRequestOption::NoOption)
};

/// One page of the guild ranking in the paged form above (rows are guild ids and scores, guilds the guilds on the page).
struct GetGuildRankingPaged {
    struct RequestData {
        String guildId;
        bool isTop = false;
        int32_t page = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<RankDataSchema>> pageRanks;
        List<Ptr<GuildSchema>> guilds;
        int32_t totalRank = 0;
        int32_t myRank = 0;
        int32_t myScore = 0;
        int32_t pageTopRank = 0;
        int32_t page2ndRank = 0;
        int32_t myPageIndex = 0;
        int32_t minPageIndex = 0;
        int32_t maxPageIndex = 0;
        int32_t page = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildRankingPaged, GameRequestOption::NoOption)
};

/// The guild's rank and the number of ranked guilds, for the guild ranking reward popup of the quick menu.
struct GetGuildRewardRanking {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    struct ResponseData {
        int32_t myGuildRank = 0;
        int32_t totalGuildRank = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetGuildRewardRanking, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
