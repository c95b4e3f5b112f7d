#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct GameResourceApplyParam;
struct GuildSchema;
struct GuildSquarePlaceSchema;
struct GuildSquareSchema;
struct MailSchema;
struct ShopSchema;
struct TeamSchema;

namespace GameRequest {

/// Renames the guild.
struct SetGuildName {
    struct RequestData {
        String guildId;
        String name;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(SetGuildName, GameRequestOption::NoOption)
};

/// Sets the guild's description.
struct SetGuildDesc {
    struct RequestData {
        String guildId;
        String desc;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildDesc, GameRequestOption::NoOption)
};

/// Sets the notice shown to members (guild notice edit popup).
struct SetGuildNotice {
    struct RequestData {
        String guildId;
        String notice;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildNotice, GameRequestOption::NoOption)
};

/// Sets how teams join, a GuildOpenType (Open 1, HalfOpen 2, Closed 3).
struct SetGuildOpenType {
    struct RequestData {
        String guildId;
        int32_t openType = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildOpenType, GameRequestOption::NoOption)
};

/// Sets the join requirements: team level, hero grade and the number of heroes of at least that grade.
struct SetGuildJoinRequirements {
    struct RequestData {
        String guildId;
        int32_t joinReqTeamLv = 0;
        int32_t joinReqActorGrade = 0;
        int32_t joinReqActorGradeCnt = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildJoinRequirements, GameRequestOption::NoOption)
};

/// Shows another owned mark type (mark of GuildSchema).
struct SetGuildMark {
    struct RequestData {
        String guildId;
        int32_t mark = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildMark, GameRequestOption::NoOption)
};

/// Hands the master role to the member targetTeamId.
struct SetGuildMaster {
    struct RequestData {
        String guildId;
        String targetTeamId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildMaster, GameRequestOption::NoOption)
};

/// Makes the member a vice master (set true) or takes the role away (set false).
struct SetGuildViceMaster {
    struct RequestData {
        String guildId;
        String targetTeamId;
        bool set = false;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildViceMaster, GameRequestOption::NoOption)
};

/// Gives a member a GuildMemberPosition chosen in the position popup.
struct SetGuildMemberPosition {
    struct RequestData {
        String guildId;
        String targetTeamId;
        int32_t position = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildMemberPosition, GameRequestOption::NoOption)
};

/// Disbands the guild, after confirmation.
struct RemoveGuild {
    struct RequestData {
        String guildId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RemoveGuild, GameRequestOption::NoOption)
};

/// Extends the ownership of the guild mark type by buying the product productId of the shop shopType (a guild shop product that carries
/// that mark).
struct ExtendGuildMarkExpireTime {
    struct RequestData {
        String guildId;
        int32_t type = 0;
        int32_t shopType = 0;
        int32_t productId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int64_t expireTime = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(ExtendGuildMarkExpireTime, GameRequestOption::NoOption)
};

/// The same for the ornament type type, with the same handling.
struct ExtendGuildOrnamentExpireTime {
    struct RequestData {
        String guildId;
        int32_t type = 0;
        int32_t shopType = 0;
        int32_t productId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int64_t expireTime = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(ExtendGuildOrnamentExpireTime, GameRequestOption::NoOption)
};

/// The same for the square type type, with the same handling.
struct ExtendGuildSquareExpireTime {
    struct RequestData {
        String guildId;
        int32_t type = 0;
        int32_t shopType = 0;
        int32_t productId = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        int64_t expireTime = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(ExtendGuildSquareExpireTime, GameRequestOption::NoOption)
};

/// Makes another owned square type the guild's square.
struct SetGuildSquare {
    struct RequestData {
        String guildId;
        int32_t square = 0;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildSquare, GameRequestOption::NoOption)
};

/// Stores the ornament placement of the square type type.
struct SetGuildSquarePlaces {
    struct RequestData {
        String guildId;
        int32_t type = 0;
        List<Ptr<GuildSquarePlaceSchema>> places;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SetGuildSquarePlaces, GameRequestOption::NoOption)
};

struct SyncGuild {
    struct RequestData {
        String guildId;
        int32_t units = 0;
        int64_t lastGetGuildMailsTime = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        String guildId;
        int32_t units = 0;
        Ptr<GuildSchema> guild;
        List<Ptr<GuildSquareSchema>> guildSquares;
        List<Ptr<ShopSchema>> guildShops;
        List<Ptr<MailSchema>> newGuildMails;
        Ptr<TeamSchema> team;
        int32_t guildRank = 0;
        int32_t guildScore = 0;
        int32_t lastSeasonGuildWarRank = 0;
        int32_t guildMemberWeeklyAchievementScore = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(SyncGuild, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
