/*
 * Binds the guild membership, search and ranking requests to the record fields that they send and
 * receive. Each entry names a request struct from the header, then its request fields, then its
 * response fields. An empty list stands where the header uses NoData for that side.
 */
#include "server/requests/GuildRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/GuildRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// The lists repeat the header's members by name and in the same order, so a field added, renamed
// or removed there needs the same change here. CheckGuildName, for example, lists name and then
// nothing, matching its String name and its NoData response.
REQUEST(CheckGuildName, (name), ())
REQUEST(CreateGuild, (name, desc, mark, openType, joinReqTeamLv, joinReqActorGrade, joinReqActorGradeCnt), (guild, applyParam))
REQUEST(FindGuildById, (guildId, type), (guild, guildSquares, rank, score))
REQUEST(FindGuildByName, (name, type), (guild, guildSquares))
REQUEST(GetRecommendedGuilds, (), (guilds))
REQUEST(GetInvitedGuilds, (), (guilds))
REQUEST(RequestGuildJoin, (guildId, isApplication), (isMember, joinedGuild))
REQUEST(CancelGuildJoin, (guildId), ())
REQUEST(AcceptGuildInvitation, (guildId), (joinedGuild))
REQUEST(RejectGuildInvitation, (guildId), ())
REQUEST(LeaveGuild, (guildId), ())
REQUEST(AcceptGuildJoin, (guildId, targetTeamId), ())
REQUEST(RejectGuildJoin, (guildId, targetTeamId), ())
REQUEST(SendGuildInvitation, (guildId, targetTeamId), ())
REQUEST(RemoveGuildMember, (guildId, targetTeamId), ())
REQUEST(GetGuildElemTeams, (guildId, teamIds), (teams, actors))
REQUEST(GetGuildMemberList, (guildId), (teams, actors))
REQUEST(GetGuildMemberRanking, (guildId, needAllMemberInfo), (ranks, teams, actors))
REQUEST(GetGuildRankingPaged, (guildId, isTop, page),
        (pageRanks, guilds, totalRank, myRank, myScore, pageTopRank, page2ndRank, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(GetGuildRewardRanking, (guildId), (myGuildRank, totalGuildRank))

}  // namespace game::GameRequest
