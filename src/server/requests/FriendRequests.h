#pragma once

#include "core/RecordBasics.h"
#include "server/GameRequest.h"

namespace game {

struct ActorSchema;
struct FriendCommonRewardRewardSchema;
struct FriendSchema;
struct GameResourceApplyParam;
struct GameResourceData;
struct GuildSchema;
struct ItemSchema;
struct RankData;
struct TeamSchema;

namespace GameRequest {

/// The player's friends with their teams, heroes, guilds and hero ranks.
struct GetFriends {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<FriendSchema>> friends;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<RankData>> actorRanks;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFriends, GameRequestOption::NoOption)
};

/// The teams that invited the player, for the inviter tab.
struct GetInviters {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<FriendSchema>> inviters;
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<RankData>> actorRanks;
        static const RecordType Type;
    };
    GAME_REQUEST(GetInviters, GameRequestOption::NoOption)
};

/// Teams that the server recommends as friends, for the recommendation tab.
struct GetRecommendedFriends {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<GuildSchema>> guilds;
        List<Ptr<RankData>> actorRanks;
        static const RecordType Type;
    };
    GAME_REQUEST(GetRecommendedFriends, GameRequestOption::NoOption)
};

/// Searches teams by name: the text the player typed into the friend invite popup or the guild invite popup.
struct FindNewFriends {
    struct RequestData {
        String name;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<TeamSchema>> teams;
        List<Ptr<ActorSchema>> actors;
        List<Ptr<GuildSchema>> guilds;
        static const RecordType Type;
    };
    GAME_REQUEST(FindNewFriends, GameRequestOption::NoOption)
};

/// Another team's profile: the team, its guild, the ids and races of its heroes, and the race of its representative hero.
struct GetFriendTeamInfo {
    struct RequestData {
        String friendTeamId;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<TeamSchema> team;
        Ptr<GuildSchema> guild;
        List<String> actorIds;
        List<int32_t> raceTypes;
        int32_t repActorRaceType = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFriendTeamInfo, GameRequestOption::NoOption)
};

/// Another team's hero of a race with its items, its rank and its challenge progress.
struct GetFriendActorInfo {
    struct RequestData {
        String friendTeamId;
        int32_t raceType = 0;
        static const RecordType Type;
    };
    struct ResponseData {
        Ptr<ActorSchema> actor;
        List<Ptr<ItemSchema>> items;
        int32_t actorRank = 0;
        int32_t challengeProgress = 0;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFriendActorInfo, GameRequestOption::NoOption)
};

/// Invites a team to become a friend.
struct InviteFriend {
    struct RequestData {
        String targetTeamId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(InviteFriend, GameRequestOption::NoOption)
};

/// Accepts the invitation of the team inviterId.
struct AcceptFriendInvitation {
    struct RequestData {
        String inviterId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(AcceptFriendInvitation, GameRequestOption::NoOption)
};

/// Rejects it.
struct RejectFriendInvitation {
    struct RequestData {
        String inviterId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RejectFriendInvitation, GameRequestOption::NoOption)
};

/// Removes a friend.
struct RemoveFriend {
    struct RequestData {
        String friendId;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(RemoveFriend, GameRequestOption::NoOption)
};

/// Sends friendship to the listed friends at once, from the friend tab.
struct SendFriendships {
    struct RequestData {
        List<String> friendTeamIds;
        static const RecordType Type;
    };
    using ResponseData = NoData;
    GAME_REQUEST(SendFriendships, GameRequestOption::NoOption)
};

/// The common rewards waiting for the player.
struct GetFriendCommonRewards {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<FriendCommonRewardRewardSchema>> rewards;
        static const RecordType Type;
    };
    GAME_REQUEST(GetFriendCommonRewards, GameRequestOption::NoOption)
};

/// Collects the listed common rewards (by their id).
struct ReceiveFriendCommonRewards {
    struct RequestData {
        List<String> rewardIds;
        static const RecordType Type;
    };
    struct ResponseData {
        List<Ptr<GameResourceData>> rewards;
        List<List<Ptr<GameResourceData>>> gotchaRewards;
        Ptr<GameResourceApplyParam> applyParam;
        static const RecordType Type;
    };
    GAME_REQUEST(ReceiveFriendCommonRewards, GameRequestOption::NoOption)
};

/// Removes the expired common rewards and answers the remaining list.
struct RemoveExpiredFriendCommonRewards {
    using RequestData = NoData;
    struct ResponseData {
        List<Ptr<FriendCommonRewardRewardSchema>> rewards;
        static const RecordType Type;
    };
    GAME_REQUEST(RemoveExpiredFriendCommonRewards, GameRequestOption::NoOption)
};

}  // namespace GameRequest
}  // namespace game
