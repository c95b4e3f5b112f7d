// Who stays at the inn, and what is brewed there.

#include <algorithm>
#include <set>

#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardGenDataUtil.h"
#include "account/economy/RewardMaker.h"
#include "account/inn/AlchemyDeals.h"
#include "account/inn/InnDeals.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/InnRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Payment.h"
#include "sandbox/Progress.h"
#include "server/requests/AdventureRequests.h"
#include "server/requests/InnRequests.h"

namespace game {
namespace {

// Answers the requests made at the inn, in two halves: winning over guests, and brewing in
// kettles. Most handlers first ask a rule for an obstacle, which Demand turns into a refusal, and
// only then carry out the matching deal on the caller's team, through Agree where the answer has
// to tell of it. A guest is first taken in, then grows closer with each interaction until Join
// makes a hero of him; scouting leads to the same Join directly. A kettle gets its recipe and
// actors, is started, may be finished early and is collected from.
void Demand(const char* obstacle) {
    if (obstacle) throw Refusal("Inn_NotPossible");
}

// ---- guests ----

const InnRelationData& GuestOf(int32_t race) { return *InnRows().FindRelationData(race); }

/// As the least practised of those who go out on the road.
int32_t LevelAmong(const TeamSchema& team) {
    // Zero stands for nobody seen yet, so the first hero sets the level and later ones can only
    // lower it: 12, 7 and 30 give 12, 7 and 7. Slots without a known hero are skipped.
    int32_t least = 0;
    if (const Ptr<SquadSchema> road = team.GetSquad(0))
        for (const auto& slot : road->slots)
            if (const Ptr<ActorSchema> hero = team.FindActor(slot->actorId))
                least = least == 0 ? hero->level : std::min(least, hero->level);
    // An empty or missing squad leaves 0, which is raised to 1 here.
    return std::max(least, 1);
}

/// He comes along.
GameResources Join(const TeamSchema& team, const InnRelationData& guest, MersenneTwister& random) {
    const auto hero = std::make_shared<ActorSchema>();
    hero->race = guest.race;
    hero->grade = guest.grade;
    // Held to the cap of the tables: a squad whose lowest level is 40 brings a hero of level 30 if
    // that is the highest allowed.
    hero->level = std::min(LevelAmong(team), ActorRows().GetMaxLevel(0));
    return RewardMaker::MakeGameResourcesFromRewardGenDatas({RewardGenDataUtil::CreateActor(1000, hero)}, nullptr, random);
}

const Answers<GameRequest::CreateInnRelation> create([](Caller& caller, const auto& sent, auto& answer) {
    Demand(InnDeals::ToCreate(caller.Team(), sent.race));
    Agree(caller, answer, InnDeals::Create(caller.Team(), sent.race));
});
const Answers<GameRequest::DestroyInnRelation> destroy([](Caller& caller, const auto& sent, auto&) {
    Demand(InnDeals::ToDestroy(caller.Team(), sent.race));
    InnDeals::Destroy(caller.Team(), sent.race);
});

const Answers<GameRequest::InteractionWithInnActor> interact([](Caller& caller, const auto& sent, auto& answer) {
    Demand(InnDeals::ToInteract(caller.Team(), sent.race, sent.interType, caller.Now()));
    // GuestOf uses its row unchecked, so it may only follow a rule that has accepted the race.
    const InnRelationData& guest = GuestOf(sent.race);
    MersenneTwister random(NewSeed());
    const int32_t change = InnDeals::DrawCloseness(*InnDeals::FindInteraction(sent.race, sent.interType), random);
    const int32_t before = caller.Team().inn->FindRelation(sent.race)->closeness;
    // Kept between 0 and the goal: with a goal of 100, 95 + 10 becomes 100, and 3 - 5 would become
    // 0.
    answer.closeness = std::clamp(before + change, 0, guest.targetCloseness);
    // The guest joins in the very interaction that reaches the goal. Until then the rewards are an
    // empty list.
    answer.rewards = answer.closeness >= guest.targetCloseness ? Join(caller.Team(), guest, random) : GameResources(Empty);
    // The deal gets the value already limited and told to the caller, so both go by the same
    // closeness.
    Agree(caller, answer, InnDeals::Interact(caller.Team(), sent.race, sent.interType, answer.closeness, caller.Now()));
});

const Answers<GameRequest::ScoutInnActor> scout([](Caller& caller, const auto& sent, auto& answer) {
    Demand(InnDeals::ToScout(caller.Team(), sent.race));
    MersenneTwister random(NewSeed());
    answer.rewards = Join(caller.Team(), GuestOf(sent.race), random);
    Agree(caller, answer, InnDeals::Scout(caller.Team(), sent.race));
});

// ---- kettles ----

const Answers<GameRequest::ChangeAlchemyRecipe> changeRecipe([](Caller& caller, const auto& sent, auto&) {
    Demand(AlchemyDeals::ToChangeRecipe(caller.Team(), sent.slotIdx, sent.gameResourceType, sent.itemType, caller.Now()));
    AlchemyDeals::ChangeRecipe(caller.Team(), sent.slotIdx, sent.gameResourceType, sent.itemType);
});
const Answers<GameRequest::RemoveAlchemyRecipe> removeRecipe([](Caller& caller, const auto& sent, auto&) {
    Demand(AlchemyDeals::ToRemoveRecipe(caller.Team(), sent.slotIdx, caller.Now()));
    AlchemyDeals::RemoveRecipe(caller.Team(), sent.slotIdx);
});
const Answers<GameRequest::ChangeAlchemyActorSlot> changeActor([](Caller& caller, const auto& sent, auto&) {
    Demand(AlchemyDeals::ToChangeActor(caller.Team(), sent.slotIdx, sent.actorSlotIdx, sent.actorId, caller.Now()));
    AlchemyDeals::ChangeActor(caller.Team(), sent.slotIdx, sent.actorSlotIdx, sent.actorId);
});

/// Each kettle once, and at least one.
template <class Units>
void DemandDifferent(const Units& units) {
    // A second insert of the same slot fails, so 7, 2, 7 is refused at the third unit. The loops
    // that follow may then treat each unit as a kettle of its own.
    std::set<int32_t> seen;
    for (const auto& unit : units)
        if (!seen.insert(unit->slotIdx).second) throw Refusal("Inn_NotPossible");
    if (seen.empty()) throw Refusal("Inn_NotPossible");
}

const Answers<GameRequest::StartAlchemy> start([](Caller& caller, const auto& sent, auto& answer) {
    DemandDifferent(sent.units);
    answer.units = Empty;
    // The kettles are taken in turn, so each is judged by the team as the ones before it have left
    // it.
    for (const auto& unit : sent.units) {
        Demand(AlchemyDeals::ToStart(caller.Team(), unit->slotIdx, unit->tryCnt, caller.Now()));
        const auto told = std::make_shared<GameRequest::StartAlchemy::ResponseUnit>();
        told->reqUnit = unit;
        told->lastCraftStartTime = caller.Now();
        // Settled against the unit's own part of the answer, so each kettle tells its own outcome.
        Agree(caller, *told, AlchemyDeals::Start(caller.Team(), unit->slotIdx, unit->tryCnt, caller.Now()));
        answer.units.push_back(told);
    }
});

const Answers<GameRequest::ImmediateAlchemy> finish([](Caller& caller, const auto& sent, auto& answer) {
    const GameResources costs = AlchemyDeals::GetImmediateCosts(caller.Team(), sent.slotIdx, caller.Now());
    // Having no costs means that there is nothing to finish early. This must come before the
    // kettle is used unchecked below.
    if (costs.empty()) throw Refusal("Inn_NotPossible");
    const int32_t all = caller.Team().FindAlchemySchema(sent.slotIdx)->tryCnt;
    // Splits the brews into those ready by now and those paid for: of 10 with 4 ready, tryCnt is 4
    // and immediateCnt 6. Both are read before the deal changes the kettle.
    answer.tryCnt = caller.Team().GetAlchemyRewardCount(sent.slotIdx, caller.Now());
    answer.immediateCnt = all - answer.tryCnt;
    Agree(caller, answer, AlchemyDeals::Finish(caller.Team(), sent.slotIdx, answer.tryCnt, answer.immediateCnt, costs));
});

const Answers<GameRequest::GetAlchemyReward> collect([](Caller& caller, const auto& sent, auto& answer) {
    DemandDifferent(sent.units);
    answer.units = Empty;
    MersenneTwister random(NewSeed());
    for (const auto& unit : sent.units) {
        const int32_t done = caller.Team().GetAlchemyRewardCount(unit->slotIdx, caller.Now());
        if (done < 1) throw Refusal("Inn_NotPossible");
        // This is the live record, not a copy, so everything needed from it has to be worked out
        // before the deal at the end of the loop.
        const AlchemySchema& kettle = *caller.Team().FindAlchemySchema(unit->slotIdx);
        // Brews bought early took no time, so they don't count here: 7 done with 5 of them bought
        // leaves 2. A negative count is treated as none.
        const int32_t inTime = done - std::max(0, kettle.immediateCnt);
        const auto told = std::make_shared<GameRequest::GetAlchemyReward::ResponseUnit>();
        told->reqUnit = unit;
        told->rewards = AlchemyDeals::GetRewards(caller.Team(), unit->slotIdx, caller.Now(), random);
        told->gotchaRewardsList = DrawGotchas(told->rewards);
        told->tryCnt = kettle.tryCnt - inTime;
        // Moves the start on by the finished brews only, so the time already spent on the next one
        // isn't lost. With 10 brews, 4 done in time, a start of 1000 and 50 per brew, 6 remain and
        // the new start is 1200. An empty kettle gets 0.
        told->lastCraftStartTime = told->tryCnt > 0 ? kettle.lastCraftStartTime + inTime * AlchemyDeals::RecipeOf(&kettle)->craftTime : 0;
        Agree(caller, *told, AlchemyDeals::Collect(caller.Team(), unit->slotIdx, told->tryCnt, told->lastCraftStartTime));
        answer.units.push_back(told);
    }
});

}  // namespace
}  // namespace game
