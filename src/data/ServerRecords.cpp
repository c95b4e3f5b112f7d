/*
 * Lists the fields that make up the message records; RankDataSchema's cachedRank and cachedName
 * stay out, being filled in locally.
 */
#include "data/ServerRecords.h"

#include "engine/record/Record.h"

namespace game {

RECORD(ResourceBuySchema, type, cnt, cntResetTime)
RECORD(ShopEventSchema, shopType, bannerUrl, startDate, endDate, eventBonusRate, maxEventBuyCnt)
RECORD(ChessRankEntrySchema, teamId, teamName, leagueTier, lp, rank, battleCnt, winCnt)
RECORD(RankData, teamId, rank)
RECORD(RankDataSchema, m, s)

}  // namespace game
