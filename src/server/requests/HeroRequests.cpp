/*
 * Ties the hero request structs to the field names of their records. Each REQUEST names a struct,
 * then the members of its RequestData, then those of its ResponseData; an empty list stands where
 * the header uses NoData.
 */
#include "server/requests/HeroRequests.h"

#include "data/GameResourceApplyParam.h"
#include "data/GuildRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Names follow the members' spelling and order in the header, so a renamed member must be renamed
// here too. LogData needs its own RECORD_IN because REQUEST lists only the two outer records.
REQUEST(LevelUpActor, (actorId, usedItems), ())
REQUEST(EnchantActor, (actorId, maxEnchantableTimes), (seed))
REQUEST(EvolveActor, (actorId), ())
REQUEST(UseActorGrowTicket, (actorId, itemType), ())
REQUEST(LevelUpActorRuneCostLevel, (actorId), (applyParam))
REQUEST(LevelUpActorAttr, (actorId, attrType), (applyParam))
REQUEST(LevelUpActorAwakeningLevel, (actorId), (applyParam))
REQUEST(OpenAwakeningTemple, (actorId), (applyParam))
REQUEST(StartAwakeningBattle, (actorId, stageId), (battleSeed))
RECORD_IN(EndAwakeningBattle, LogData, actorPower)
REQUEST(EndAwakeningBattle, (battleSeed, isCleared, actorId, logData), ())
REQUEST(ChangeCostume, (actorId, costumeType), ())
REQUEST(GetActorRatings, (raceType), (ratings, updateTime))
REQUEST(SetActorRatings, (raceType, ratings), ())
REQUEST(GetActorTotalRatings, (raceType), (ratings))
REQUEST(GetActorBattlePowerRankingPaged, (raceType, isTop, page),
        (pageRanks, myRank, myScore, totalRank, teams, guilds, actorRanks, pageTopRank, page2ndRank, myPageIndex, minPageIndex,
         maxPageIndex, page))
REQUEST(GetActorRankDetailInfo, (targetTeamId, race), (actor, equips))
REQUEST(PostActorBattlePowerOnRanking, (raceType), ())

}  // namespace game::GameRequest
