/*
 * Names the members through which the record system handles each ranking record; a member not
 * listed here, like cachedRank, stays outside it.
 */
#include "data/RankRecords.h"

#include "data/RewardRecords.h"
#include "engine/record/Record.h"

namespace game {

RECORD(ActorRatingSchema, type, rating)
RECORD(ActorTotalRatingSchema, type, totalRating, count)
RECORD(ActorBattlePowerRankSchema, _id, teamId, race, level, encLevel, grade, awkLevel, costume, hiredCnt, helpCnt, challengeProgress)
RECORD(ChessRankEntrySchema, teamId, teamName, leagueTier, lp, rank, battleCnt, winCnt)
RECORD(RankDataSchema, m, s)
RECORD(RankData, teamId, rank)

}  // namespace game
