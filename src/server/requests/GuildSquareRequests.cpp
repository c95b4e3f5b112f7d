/*
 * Supplies the field lists for requests that change a guild's settings, roles, marks and squares,
 * and for SyncGuild, which returns guild state in one response. Most of the setters answer with
 * NoData, while SetGuildName returns an applyParam and the three extend requests return an
 * expireTime.
 */
#include "server/requests/GuildSquareRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/GuildRecords.h"
#include "data/ShopRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Keep each list in step with the struct's members. The three extend requests share one shape
// (guildId, type, shopType, productId), so a change to one usually concerns the others. SyncGuild
// has guildId and units on both sides, as separate members of each record.
REQUEST(SetGuildName, (guildId, name), (applyParam))
REQUEST(SetGuildDesc, (guildId, desc), ())
REQUEST(SetGuildNotice, (guildId, notice), ())
REQUEST(SetGuildOpenType, (guildId, openType), ())
REQUEST(SetGuildJoinRequirements, (guildId, joinReqTeamLv, joinReqActorGrade, joinReqActorGradeCnt), ())
REQUEST(SetGuildMark, (guildId, mark), ())
REQUEST(SetGuildMaster, (guildId, targetTeamId), ())
REQUEST(SetGuildViceMaster, (guildId, targetTeamId, set), ())
REQUEST(SetGuildMemberPosition, (guildId, targetTeamId, position), ())
REQUEST(RemoveGuild, (guildId), ())
REQUEST(ExtendGuildMarkExpireTime, (guildId, type, shopType, productId), (expireTime))
REQUEST(ExtendGuildOrnamentExpireTime, (guildId, type, shopType, productId), (expireTime))
REQUEST(ExtendGuildSquareExpireTime, (guildId, type, shopType, productId), (expireTime))
REQUEST(SetGuildSquare, (guildId, square), ())
REQUEST(SetGuildSquarePlaces, (guildId, type, places), ())
REQUEST(SyncGuild, (guildId, units, lastGetGuildMailsTime),
        (guildId, units, guild, guildSquares, guildShops, newGuildMails, team, guildRank, guildScore, lastSeasonGuildWarRank,
         guildMemberWeeklyAchievementScore))

}  // namespace game::GameRequest
