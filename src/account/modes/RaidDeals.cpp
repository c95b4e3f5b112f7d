/*
 * Keeps an account's raid cards, searches and join tickets, and puts a price on the paid ones.
 * Renew brings a record up to the present, and Today does so on a copy. Search and BuyJoinTicket
 * count without testing a limit, so that is the caller's part.
 */
#include "account/modes/RaidDeals.h"

#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/PlanSchemaUtil.h"
#include "engine/record/Copy.h"

namespace game {

void RaidDeals::Renew(RaidSchema& raid, int64_t now) {
    // Cards expire one by one, so this runs on every call and not only when a period begins.
    std::erase_if(raid.cards, [now](const auto& card) { return card->expireTime <= now; });
    if (raid.lastResetTime >= PlanSchemaUtil::GetPeriodStart(ArenaRows().raidResetPlan, now)) return;
    raid.lastResetTime = now;
    // paidJoinTicketCount isn't among these: tickets bought but not used last into the next
    // period.
    raid.freeSearchCount = raid.paidSearchCount = raid.freeJoinCount = raid.paidJoinTicketBuyCount = 0;
}

RaidSchema RaidDeals::Today(RaidSchema raid, int64_t now) {
    Renew(raid, now);
    return raid;
}

// Takes over only the fields named here; whatever else a record holds stays as it was.
void RaidDeals::Follow(RaidSchema& raid, const RaidSchema& now) {
    raid.lastResetTime = now.lastResetTime;
    raid.cards = now.cards;
    raid.freeSearchCount = now.freeSearchCount;
    raid.paidSearchCount = now.paidSearchCount;
    raid.freeJoinCount = now.freeJoinCount;
    raid.paidJoinTicketCount = now.paidJoinTicketCount;
    raid.paidJoinTicketBuyCount = now.paidJoinTicketBuyCount;
    raid.maxDegree = now.maxDegree;
}
Deal RaidDeals::Search(RaidSchema& raid, const Ptr<RaidCardSchema>& found, bool isPaid) {
    raid.AddCard(found);
    Deal deal{.cause = AnalyticsActionType::SearchRaid};
    ++(isPaid ? raid.paidSearchCount : raid.freeSearchCount);
    if (isPaid) deal.costs = {Clone(*ArenaRows().raidCardCommon->paidSearchCost)};
    return deal;
}

Deal RaidDeals::BuyJoinTicket(RaidSchema& raid) {
    // Two counts: Join uses up the first, while the second tells how many were bought in this
    // period and is cleared by Renew.
    ++raid.paidJoinTicketCount;
    ++raid.paidJoinTicketBuyCount;
    return {.cause = AnalyticsActionType::BuyPaidRaidTicket, .costs = {Clone(*ArenaRows().raidCardCommon->paidJoinCost)}};
}

bool RaidDeals::Join(RaidSchema& raid) {
    // Free joins go before tickets. With none free and one ticket, the first call gives true and
    // the second false, which leaves the record unchanged.
    if (raid.GetRemainedFreeJoinCount() > 0) return ++raid.freeJoinCount, true;
    return raid.paidJoinTicketCount > 0 && raid.paidJoinTicketCount-- > 0;
}

}  // namespace game
