// The Night Watch's cards: looked for, fought or swept, or thrown away.

#include "account/modes/RaidDeals.h"
#include "core/MersenneTwister.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/GameType.h"
#include "data/Global.h"
#include "data/LayoutRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Victories.h"
#include "sandbox/live/LiveServer.h"
#include "server/requests/RaidRequests.h"

namespace game {
namespace {

/// As it is today.
RaidSchema& RaidOf(Caller& caller) {
    RaidSchema& raid = *caller.Team().GetRaid();
    // Renewed before anyone reads it, so that the counts compared with the daily limits below are
    // those of today. Whoever takes the raid straight from the team goes without this.
    RaidDeals::Renew(raid, caller.Now());
    return raid;
}
Ptr<RaidCardSchema> OpenCard(Caller& caller, const String& id) {
    const Ptr<RaidCardSchema> card = RaidOf(caller).FindCard(id);
    // A card that is done is refused like one that was never there, so callers get one that can
    // still be played.
    if (!card || card->done) throw Refusal("Raid_NoCard");
    return card;
}

const Answers<GameRequest::EnterRaid> enter([](Caller& caller, const auto& sent, auto& answer) {
    RaidSchema& raid = RaidOf(caller);
    raid.maxDegree = sent.maxDegree;
    answer.lastResetTime = raid.lastResetTime;
    answer.freeJoinCount = raid.freeJoinCount;
    answer.freeSearchCount = raid.freeSearchCount;
    answer.paidSearchCount = raid.paidSearchCount;
    answer.paidJoinTicketCount = raid.paidJoinTicketCount;
    answer.paidJoinTicketBuyCount = raid.paidJoinTicketBuyCount;
    answer.cards = raid.cards;
    answer.commonRewardCount = CountShares(caller);
});

const Answers<GameRequest::SearchRaidCard> search([](Caller& caller, const auto& sent, auto& answer) {
    const ArenaBalanceData& arena = ArenaRows();
    const RaidCardCommonData& rules = *arena.raidCardCommon;
    RaidSchema& raid = RaidOf(caller);
    const RaidCardData* row = arena.FindRaidCardData(sent.type);
    // An unknown type leaves the degree null as well, so one test below covers both.
    const RaidCardDegreeData* degree = row ? row->GetDegreeData(sent.degree) : nullptr;
    // The order matters: the degree has to exist before its bosses are looked at, and without a
    // boss there would be nothing to choose from further down.
    if (!degree || degree->bossSet.empty() || !raid.CheckRequirements(*degree, caller.Team())) throw Refusal("Raid_NotPossible");
    // Each card in the list takes a place, also one that is done but not yet removed.
    if (int32_t(raid.cards.size()) >= rules.maxCardCount) throw Refusal("Raid_NotPossible");
    // Free and paid searches have a counter and a limit each; only the one asked for is tested, so
    // used-up free searches don't stop a paid one.
    if (sent.paid ? raid.paidSearchCount >= rules.dailyPaidSearchCount : raid.freeSearchCount >= rules.dailyFreeSearchCount)
        throw Refusal("Raid_NotPossible");

    const auto card = std::make_shared<RaidCardSchema>();
    card->id = Global::CreateObjectId();
    card->type = sent.type;
    card->degree = sent.degree;
    // Both ends of the range can come up, hence the - 1: three bosses give an index from 0 to 2.
    card->bossType = degree->bossSet[size_t(MersenneTwister::Range(0, int32_t(degree->bossSet.size()) - 1))]->raceType;
    card->randSeed = NewSeed();
    // Fixed once at the search: found at 1000 with a keepTime of 600, the card expires at 1600.
    card->expireTime = caller.Now() + row->keepTime;
    // The card isn't put into the raid here but handed to RaidDeals::Search, and only after all
    // refusals above.
    Agree(caller, answer, RaidDeals::Search(raid, card, sent.paid));
    answer.card = card;
    // Read after the search has been booked, so the client sees the new counts.
    answer.freeSearchCount = raid.freeSearchCount;
    answer.paidSearchCount = raid.paidSearchCount;
});

const Answers<GameRequest::DeleteRaidCard> drop([](Caller& caller, const auto& sent, auto&) {
    // The first id without a card ends it with a refusal. An id named twice fails at its second
    // turn, its card being gone by then.
    for (const String& id : sent.cardIds)
        if (!caller.Team().GetRaid()->DeleteCard(id)) throw Refusal("Raid_NoCard");
});

/// The live server opens the room, or the client's own for those who go alone.
const Answers<GameRequest::CreateRaid> create([](Caller& caller, const auto& sent, auto&) {
    // Only its refusal matters here: no room for a card that is missing or done.
    OpenCard(caller, sent.cardId);
    caller.Live().desk.TakeJoin(caller.Team()._id);
});

const Answers<GameRequest::SweepRaid> sweep([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<RaidCardSchema> card = OpenCard(caller, sent.cardId);
    // Type and degree come from the stored card; the client can only say which card it means. Set
    // before Pay, which is given the game type from the answer.
    answer.gameType = GameType::Make(GameCategoryType::Raid, card->type, card->degree);
    answer.sourceId = card->id;
    answer.result = 1;
    Pay(caller, answer, {{answer.gameType, card->id, false, true}, Anybody(caller.Team())});
});

// ---- other companies' raids ----

const Answers<GameRequest::JoinRaid> join([](Caller& caller, const auto& sent, auto&) {
    // Stands before both ways out, so helpers and refused teams pass through it too.
    caller.Live().desk.TakeJoin(caller.Team()._id);
    // A helper leaves before the joins are counted, so helping is possible with none left.
    if (sent.helper) return;
    if (RaidOf(caller).GetRemainedJoinCount() < 1) throw Refusal("Raid_NotPossible");
    caller.Live().desk.Join(caller.Team()._id);
});
const Answers<GameRequest::BuyPaidRaidJoinTicket> buyTicket([](Caller& caller, const auto&, auto& answer) {
    RaidSchema& raid = RaidOf(caller);
    if (raid.GetRemainedPaidJoinTicketBuyCount() < 1) throw Refusal("Raid_NotPossible");
    Agree(caller, answer, RaidDeals::BuyJoinTicket(raid));
    // Both numbers are read after the purchase and include the new ticket.
    answer.ticketCount = raid.paidJoinTicketCount;
    answer.buyCount = raid.paidJoinTicketBuyCount;
});

}  // namespace
}  // namespace game
