/*
 * Describes the guild war messages field by field, from the screens' data through fortress
 * preparation and battles to rewards and paged rankings. An attack spans two requests:
 * StartGuildWarOffense returns a battleSeed, and EndGuildWarOffense sends a battleSeed back with
 * the area times and kill counts. Assigning members and collecting occupation rewards each return
 * their own list, assignedIds or appliedTargetTypes, separate from the list of targets sent.
 */
#include "server/requests/GuildWarRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/GuildRecords.h"
#include "data/GuildWarRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// RankData is nested in EnterGuildWarMainView and declares its own Type, so it has an entry
// besides the request's own two lists. The response's ranks hold these rows of guildId, score and
// rank, whereas the paged rankings below use the shared RankDataSchema. A new field in RankData
// therefore belongs in this entry, not in the REQUEST that follows.
RECORD_IN(EnterGuildWarMainView, RankData, guildId, score, rank)
REQUEST(EnterGuildWarMainView, (), (entryState, dailies, guilds, ranks, totalRank))
REQUEST(GetGuildWarTopRankerList, (), (pageRanks, teams, guilds, repActors, pageTopRank, page2ndRank))
REQUEST(EnterGuildWarDefenseView, (), (guild, season, day, fortresses, yesterdayFortresses, teams, oppDaily, oppTeams))
REQUEST(EnterGuildWarMgrView, (), (tomorrow, teams, actors, fortresses, entryStates))
REQUEST(EnterGuildWarOffenseView, (guildId), (daily, score, entryState, fortresses, guild, teams))
REQUEST(AssignGuildFortressEntry, (targetIds), (assignedIds))
REQUEST(DeassignGuildFortressEntry, (season, day, targetId), ())
REQUEST(SetRefuseAssignGuildFortressEntry, (refuse), ())
REQUEST(GetTomorrowGuildWarFortress, (teamId), (fortress, team, actors, items, refuseAssign))
REQUEST(SaveGuildWarFortressLayout, (season, day, bp, units, heroes), ())
REQUEST(BuyGuildWarFotressTower, (type), (unit, applyParam))
REQUEST(HireGuildWarFortressMercenary, (), (mercHireCount, unit, applyParam, costs))
REQUEST(FireGuildWarFortressMercenary, (unitId), ())
REQUEST(StartGuildWarOffense, (guildId, type), (battleSeed, fortress, team, actors, items, units))
REQUEST(EndGuildWarOffense, (areaClearTimes, enemyNumInCurArea, killNumInCurArea, battleSeed),
        (guildRank, score, teamName, rewards, applyParam))
REQUEST(GetGuildWarOccupyReward, (targetGuildId, targetTypes), (appliedTargetTypes, rewards, applyParam))
REQUEST(GetGuildWarGuildRankingPaged, (guildId, isTop, page),
        (pageRanks, myRank, myScore, totalRank, guilds, pageTopRank, page2ndRank, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(GetGuildWarMemberRankingPaged, (guildId, isTop, page),
        (pageRanks, myRank, myScore, totalRank, teams, repActors, pageTopRank, page2ndRank, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(GetGuildWarTeamRankingPaged, (isTop, page),
        (pageRanks, myRank, myScore, totalRank, teams, guilds, repActors, pageTopRank, page2ndRank, myPageIndex, minPageIndex, maxPageIndex,
         page))

}  // namespace game::GameRequest
