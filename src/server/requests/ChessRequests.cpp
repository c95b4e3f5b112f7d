/*
 * Ties the chess requests to their field lists: each REQUEST names a request struct from the
 * header, then the fields of its RequestData and those of its ResponseData, in declaration order.
 */
#include "server/requests/ChessRequests.h"

#include "data/ChessRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// An empty list stands where the header declares NoData, as for the request side of
// PrepareChessBattle and the response side of LevelUpChessActor.
REQUEST(EnterChessMainView, (queryRankData),
        (chess, curSeasonStartTime, nextSeasonStartTime, myLeagueTier, myLp, myRank, myBattleCnt, myWinCnt))
REQUEST(GetChessTopRanking, (startRank, num), (rankEntries))
REQUEST(GetChessRankingPaged, (isTop, page),
        (pageEntries, myTeamId, totalRank, myRank, myLp, myBattleCnt, myWinCnt, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(PrepareChessBattle, (), (entryServerIp, entryServerPort, teamId, token))
REQUEST(EndChessBattle, (isWin, killCount), (lp, rank, rewards, applyParam, isAchievementUpdated))
REQUEST(LevelUpChessActor, (raceType, incLevel), ())
REQUEST(GotchaChess, (id, cnt), (rewards, applyParam))
REQUEST(UseChessActorRewardTicket, (itemType, idx, count), (rewards, applyParam))

}  // namespace game::GameRequest
