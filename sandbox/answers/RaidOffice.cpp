// Ledga's book: which heroes a company lends to others, what that has earned, and who is asked for most.

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/modes/RaidOfficeDeals.h"
#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/GuildRecords.h"
#include "data/HeroRecords.h"
#include "data/PlanSchemaUtil.h"
#include "data/TeamRecords.h"
#include "sandbox/HireHelp.h"
#include "sandbox/Neighbours.h"
#include "sandbox/Payment.h"
#include "sandbox/RankingPage.h"
#include "server/requests/RaidRequests.h"

namespace game {
namespace {

// Keeps the raid office, where a team puts heroes into slots for others to hire, and answers the
// pages about hiring and helping. Entering closes the book when it is due, makes up hirings for
// the days away and shows the heroes with their new counts. Taking pay closes the book too, before
// it asks whether anything is due. What BeHired adds up goes to HireHelp, from which the ranking
// pages are read. RaidOf presumes that the team has a raid record.
RaidSchema& RaidOf(const Caller& caller) { return *caller.Team().GetRaid(); }

/// Others have hired them meanwhile, up to three times a day each.
void BeHired(const Caller& caller, const RaidSchema& raid, int64_t days) {
    constexpr int32_t MostADay = 3;
    int32_t times = 0;
    for (const auto& slot : raid.officeSlots) {
        const Ptr<ActorSchema> hero = caller.Team().FindActor(slot->actorId);
        // A slot without a hero of this team, be it empty or left behind, earns nothing.
        if (!hero) continue;
        // One roll stands for all the days: a roll of 2 over 3 days gives 6. With at most 7 days,
        // a hero gains 21 at most.
        const int32_t own = MersenneTwister::Range(1, MostADay) * int32_t(days);
        hero->hiredCnt += own;
        times += own;
    }
    // The heroes keep their own counts; the team is credited once with the sum.
    HireHelp::Count(caller, HireHelp::Hired, times);
}

const Answers<GameRequest::EnterRaidOffice> enter([](Caller& caller, const auto&, auto& answer) {
    constexpr int64_t LongestAway = 7;  // days
    RaidSchema& raid = RaidOf(caller);
    // Read before CloseBook, which may set a new time; the days away are counted from the old one.
    const int64_t last = raid.lastOfficeResetTime;
    // CloseBook stands first so that it runs on each visit. A time of 0 means there was no earlier
    // book, and nobody can have been hired from it.
    if (RaidOfficeDeals::CloseBook(raid, caller.Now()) && last > 0)
        BeHired(caller, raid, std::clamp<int64_t>((caller.Now() - last) / PlanSchemaUtil::OneDay, 1, LongestAway));
    answer.lastOfficeResetTime = raid.lastOfficeResetTime;
    answer.lastOfficeSlotNum = raid.lastOfficeSlotNum;
    // Slots without a hero are left out, so there may be fewer cards than slots.
    for (const auto& slot : raid.officeSlots)
        if (const Ptr<ActorSchema> hero = caller.Team().FindActor(slot->actorId)) {
            answer.actors.push_back(Neighbours::Card(*hero));
            // Holds what BeHired has just added, which is why that comes before the cards are
            // made.
            answer.actors.back()->hiredCnt = hero->hiredCnt;
        }
    // Reads the finished cards, so it has to follow the loop.
    Agree(caller, answer, RaidOfficeDeals::CountHired(caller.Team(), answer.actors));
});

const Answers<GameRequest::AssignActorToRaidOfficeSlot> assign([](Caller& caller, const auto& sent, auto&) {
    RaidSchema& raid = RaidOf(caller);
    if (!RaidOfficeDeals::CanAssign(caller.Team(), sent.slotId, sent.actorId)) throw Refusal("Actor_NotPossible");
    raid.AssignActorToOfficeSlot(sent.slotId, sent.actorId);
});

const Answers<GameRequest::GetRaidOfficeReward> pay([](Caller& caller, const auto&, auto& answer) {
    RaidSchema& raid = RaidOf(caller);
    // The player may come for the pay without having entered since the book was due. The result
    // isn't used: hirings are made up only on entering.
    RaidOfficeDeals::CloseBook(raid, caller.Now());
    if (!raid.CanGetOfficeReward(caller.Now())) throw Refusal("Event_NothingToTake");
    // The sum is worked out before TakePay gets hold of the raid.
    answer.rewards = {
        GameResourceDataUtil::MakePoint(GameResourceType::Gold, GameResourceOpType::Reward, RaidOfficeDeals::Pay(raid, caller.Now()))};
    Agree(caller, answer, RaidOfficeDeals::TakePay(raid));
});

// ---- who is asked for ----

const Answers<GameRequest::GetArenaHireHelpRankingPaged> getPage([](Caller& caller, const auto& sent, auto& answer) {
    const auto rows = HireHelp::Ranking(caller, sent.isHire ? HireHelp::Hired : HireHelp::Helped, sent.isMonthly);
    const RankingPage page(rows, caller.Team()._id, sent.isTop, sent.page, answer);
    // The end is not part of the page: 10 to 20 means rows 10 to 19. A team that can't be found is
    // skipped, so the answer may hold fewer teams than the page has rows.
    for (size_t i = page.begin; i < page.end; ++i)
        if (const Ptr<TeamSchema> team = Neighbours::Find(caller, rows[i]->m)) answer.teams.push_back(Neighbours::Card(*team));
});

const Answers<GameRequest::GetArenaHireHelpRankingDetailInfo> getDetail([](Caller& caller, const auto& sent, auto& answer) {
    const Ptr<TeamSchema> team = Neighbours::Find(caller, sent.targetTeamId);
    if (!team) throw Refusal("Friend_Gone");
    answer.team = Neighbours::Card(*team);
    answer.guild = Neighbours::HouseOf(caller, *team);
    const Ptr<ActorSchema> hero = Neighbours::Representative(*team);
    // No refusal: team and guild are already in the answer, and the client gets them without a
    // hero.
    if (!hero) return;
    Neighbours::With(hero->race);
    answer.actor = Neighbours::Card(*hero);
    answer.battlePower = ActorSchemaUtil::CalcBattlePower(*hero, 0, 15);
});

}  // namespace
}  // namespace game
