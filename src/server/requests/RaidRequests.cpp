/*
 * Lists the fields of the requests for raid cards, raid games, the raid office and the hire and
 * help rankings. Entering the raid brings the full set of counters; later answers carry only some
 * of them, such as the two search counts after a search. Creating, joining, deleting and assigning
 * answer with no data.
 */
#include "server/requests/RaidRequests.h"

#include "data/ArenaRecords.h"
#include "data/GameResourceApplyParam.h"
#include "data/GuildRecords.h"
#include "data/RankRecords.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "server/DefineRequest.h"

namespace game::GameRequest {

// Every name must match a member of the header's RequestData or ResponseData, so rename in both
// places. SweepRaid's ActorData is listed just before the request whose response holds a list of
// it.
REQUEST(EnterRaid, (actorId, maxDegree),
        (lastResetTime, freeJoinCount, freeSearchCount, paidSearchCount, paidJoinTicketCount, paidJoinTicketBuyCount, cards,
         commonRewardCount))
REQUEST(SearchRaidCard, (type, degree, paid), (card, freeSearchCount, paidSearchCount))
REQUEST(DeleteRaidCard, (cardIds), ())
RECORD_IN(SweepRaid, ActorData, _id, race, kill, death, assist, proficiency)
REQUEST(SweepRaid, (cardId),
        (gameType, sourceId, result, rewards, gotchaRewards, applyParam, actors, lp, tier, promotionSeries, demotionSeries, myRank,
         isRewardShared, isHelper, helpCnt, helpCntOfRace, helpRace, score, myHuntScore, myHuntRank, myTotalDamageDealtRank,
         myTotalDamageDealtScore, myDamageTakenRank, myDamageTakenScore, playTime, sameGuildMemberCnt))
REQUEST(ReceiveRaidReward, (cardId), (rewards, gotchaRewards, applyParam))
REQUEST(BuyPaidRaidJoinTicket, (), (ticketCount, buyCount))
REQUEST(CreateRaid, (cardId), ())
REQUEST(JoinRaid, (creatorId, paid, helper), ())
REQUEST(EnterRaidOffice, (), (lastOfficeResetTime, lastOfficeSlotNum, actors))
REQUEST(AssignActorToRaidOfficeSlot, (slotId, actorId), ())
REQUEST(GetRaidOfficeReward, (), (rewards, applyParam))
REQUEST(GetArenaHireHelpRankingPaged, (isHire, isMonthly, isTop, page),
        (pageRanks, myRank, myScore, totalRank, teams, pageTopRank, page2ndRank, myPageIndex, minPageIndex, maxPageIndex, page))
REQUEST(GetArenaHireHelpRankingDetailInfo, (targetTeamId), (team, guild, actor, battlePower))

}  // namespace game::GameRequest
