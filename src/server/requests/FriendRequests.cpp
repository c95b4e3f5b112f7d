/*
 * Lists the fields of the calls for friend lists, team and hero profiles, invitations and common
 * rewards.
 */
#include "server/requests/FriendRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/GuildRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// GetFriends and GetInviters differ only in their first response field; FindNewFriends answers no
// actorRanks. The name rewards covers two types: FriendCommonRewardRewardSchema entries in
// GetFriendCommonRewards and RemoveExpiredFriendCommonRewards, but GameResourceData in
// ReceiveFriendCommonRewards.
REQUEST(GetFriends, (), (friends, teams, actors, guilds, actorRanks))
REQUEST(GetInviters, (), (inviters, teams, actors, guilds, actorRanks))
REQUEST(GetRecommendedFriends, (), (teams, actors, guilds, actorRanks))
REQUEST(FindNewFriends, (name), (teams, actors, guilds))
REQUEST(GetFriendTeamInfo, (friendTeamId), (team, guild, actorIds, raceTypes, repActorRaceType))
REQUEST(GetFriendActorInfo, (friendTeamId, raceType), (actor, items, actorRank, challengeProgress))
REQUEST(InviteFriend, (targetTeamId), ())
REQUEST(AcceptFriendInvitation, (inviterId), ())
REQUEST(RejectFriendInvitation, (inviterId), ())
REQUEST(RemoveFriend, (friendId), ())
REQUEST(SendFriendships, (friendTeamIds), ())
REQUEST(GetFriendCommonRewards, (), (rewards))
REQUEST(ReceiveFriendCommonRewards, (rewardIds), (rewards, gotchaRewards, applyParam))
REQUEST(RemoveExpiredFriendCommonRewards, (), (rewards))

}  // namespace game::GameRequest
