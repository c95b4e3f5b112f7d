/*
 * Keeps the rules for a company's alchemy kettles: what a slot is doing, what a recipe costs and
 * yields, and who stirs. Methods beginning with To only look, and return the key of an obstacle or
 * null; their counterparts then write the change and rely on that check having passed. A kettle
 * gets a recipe, then heroes in its seats, then Start, and Collect resets it after the rewards are
 * drawn. How many batches are ready is asked anew for each `now`. Start, Finish and Collect change
 * the kettle and hand back a Deal.
 */
#include "account/inn/AlchemyDeals.h"

#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"

namespace game {
namespace {

using Deals = AlchemyDeals;

// Batches that take their time and those finished at once count together. A negative count is
// taken as none, so -1 and 3 make 3.
int32_t AllBatches(const AlchemySchema& kettle) { return std::max(0, kettle.tryCnt) + std::max(0, kettle.immediateCnt); }

List<int32_t> RacesAt(const AlchemySchema& kettle) {
    List<int32_t> races = Empty;
    for (const auto& place : kettle.slots) races.push_back(place->race);
    return races;
}

}  // namespace

// Null for a slot without a kettle as well as for a recipe without data. A recipe found therefore
// proves that the kettle exists, and callers use it without a second test.
const AlchemyData* Deals::RecipeOf(const AlchemySchema* kettle) {
    return kettle ? ItemRows().FindAlchemyData(GameResourceType(kettle->gameResourceType), kettle->itemType) : nullptr;
}
bool Deals::IsBrewing(const TeamSchema& team, int32_t slotIdx, int64_t now) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    // A kettle whose batches are all ready isn't brewing, even if nobody has collected them yet.
    return kettle && team.GetAlchemyRewardCount(slotIdx, now) != AllBatches(*kettle);
}

KettleState Deals::StateOf(const TeamSchema& team, int32_t slotIdx, int64_t now) {
    using Phase = KettleState::Phase;
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    const AlchemyData* recipe = RecipeOf(kettle.get());
    if (slotIdx >= ItemRows().GetUnlockedAlchemySlotCount(team.alcLevel)) return {.phase = Phase::Locked};
    if (!recipe) return {.phase = Phase::Empty};
    KettleState state;
    state.ready = team.GetAlchemyRewardCount(slotIdx, now);
    if (state.ready == AllBatches(*kettle)) {
        state.phase = state.ready > 0 ? Phase::Done : Phase::Idle;
        return state;
    }
    state.phase = Phase::Boiling;
    // Begun at 1000, with 3 batches of 60 and 1 ready at 1070, the second ends at 1120: batchLeft
    // is 50, left is 1180 - 1070 = 110, and share is 1 - 50 / 60, about 0.17. A time that has
    // passed gives 0.
    const auto endOf = [&](int32_t batch) { return std::max<int64_t>(0, kettle->lastCraftStartTime + batch * recipe->craftTime - now); };
    // Batches finished at once don't count towards the time since the start, so they are taken off
    // first: 3 ready, 2 of them immediate, means that the second timed batch is boiling.
    state.batchLeft = endOf(state.ready - std::max(0, kettle->immediateCnt) + 1);
    state.left = endOf(kettle->tryCnt);
    state.share = recipe->craftTime > 0 ? float(1 - double(state.batchLeft) / double(recipe->craftTime)) : 1;
    return state;
}

const ItemCraftCondData* Deals::WhyLocked(const AlchemyData& recipe, const TeamSchema& team) {
    // Only the first condition that fails is returned, so after it is met another may show up.
    const auto missing = std::ranges::find_if(recipe.condDatas, [&](const auto& condition) { return !condition->IsSatisfied(team); });
    return missing == recipe.condDatas.end() ? nullptr : missing->get();
}
int32_t Deals::CountFree(const AlchemyData& recipe, const TeamSchema& team) {
    return recipe.maxSlotCount - int32_t(team.FindAlchemySchemaList(recipe.gameResourceType, recipe.itemType).size());
}

int32_t Deals::GetAmount(const AlchemyData& recipe, int32_t rate) {
    if (!recipe.amountRange) return 0;
    const int64_t least = recipe.amountRange->x, most = recipe.amountRange->y;
    // Whole numbers, rounded down: a range of 10 to 15 at rate 50 gives 10 + 250 / 100 = 12. Rates
    // above 100 add nothing more.
    return int32_t(least + (most - least) * std::min(rate, 100) / 100);
}
int32_t Deals::GetBonus(const TeamSchema& team, int32_t slotIdx, int64_t now) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    if (!kettle) return 0;
    // While it brews only the kettle is asked, whose seats hold grade and awkLevel as Start noted
    // them; otherwise the company is passed along as well.
    return IsBrewing(team, slotIdx, now) ? ItemRows().GetAlchemyTotalAmountBonus(*kettle)
                                         : ItemRows().GetAlchemyTotalAmountBonus(*kettle, team);
}

GameResources Deals::GetCosts(const AlchemyData& recipe, int32_t tryCnt) {
    return tryCnt < 1 ? GameResources(Empty) : GameResourceDataUtil::GetMultipliedResources(recipe.costs, tryCnt);
}

List<Ptr<RewardGenData>> Deals::GetProducts(const AlchemyData& recipe, int32_t rate) {
    List<Ptr<RewardGenData>> gens = recipe.rewardGens;
    if (!gens.empty() && recipe.amountRange) {
        const int32_t amount = GetAmount(recipe, rate);
        // The list is a copy, but its entries are still the recipe's own, so the first is cloned
        // before its amount is written. Minimum and maximum become the same number, which leaves
        // nothing to chance here; the other products keep their ranges.
        const Ptr<RewardGenData> product = Clone(gens[0]);
        if (GameResourceDataUtil::IsPointType(recipe.gameResourceType) && product->point)
            product->point->min = product->point->max = amount;
        else if (product->type == int32_t(GameResourceType::Item) && product->item) product->item->numMin = product->item->numMax = amount;
        gens[0] = product;
    }
    return gens;
}

GameResources Deals::GetRewards(const AlchemyData& recipe, int32_t rate, int32_t count, const List<int32_t>& raceTypes,
                                MersenneTwister& random) {
    const List<Ptr<RewardGenData>> gens = GetProducts(recipe, rate);
    GameResources rewards = Empty;
    // Each batch is drawn separately and brings its own craftExp: 3 batches mean three draws and
    // three entries of AlcExp.
    for (int32_t i = 0; i < count; ++i) {
        const GameResources batch = RewardMaker::MakeGameResourcesFromAllRewardGenDatas(gens, &raceTypes, random, false, Empty);
        rewards.insert(rewards.end(), batch.begin(), batch.end());
        rewards.push_back(GameResourceDataUtil::MakePointReward(GameResourceType::AlcExp, recipe.craftExp));
    }
    return rewards;
}
GameResources Deals::GetRewards(const TeamSchema& team, int32_t slotIdx, int64_t now, MersenneTwister& random) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    const AlchemyData* recipe = RecipeOf(kettle.get());
    if (!recipe) return Empty;
    return GetRewards(*recipe, ItemRows().GetAlchemyTotalAmountBonus(*kettle, team), team.GetAlchemyRewardCount(slotIdx, now),
                      RacesAt(*kettle), random);
}

// ---- recipe ----

Deals::Obstacle Deals::ToChangeRecipe(const TeamSchema& team, int32_t slotIdx, int32_t type, int32_t itemType, int64_t now) {
    if (slotIdx < 0 || slotIdx >= ItemRows().GetUnlockedAlchemySlotCount(team.alcLevel)) return "code.changealchemyrecipesequence.1";
    if (const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx)) {
        if (team.GetAlchemyRewardCount(slotIdx, now) > 0) return "code.changealchemyrecipesequence.2";
        if (AllBatches(*kettle) != 0) return "code.changealchemyrecipesequence.3";
        // A kettle with itemType -1 matches whatever item of its type is asked for, so that isn't
        // taken as a change.
        if (kettle->gameResourceType == type && (kettle->itemType == -1 || kettle->itemType == itemType))
            return "code.changealchemyrecipesequence.4";
    }
    const AlchemyData* recipe = ItemRows().FindAlchemyData(GameResourceType(type), itemType);
    if (!recipe || WhyLocked(*recipe, team)) return "code.unlockcraftinnitemrecipesequence.3";
    return CountFree(*recipe, team) > 0 ? nullptr : "code.changealchemyrecipesequence.5";
}
void Deals::ChangeRecipe(TeamSchema& team, int32_t slotIdx, int32_t type, int32_t itemType) {
    // The record is replaced, not altered, so nobody from the old recipe keeps a seat. Removing it
    // first leaves one kettle for the slot.
    RemoveRecipe(team, slotIdx);
    const auto kettle = std::make_shared<AlchemySchema>();
    kettle->teamId = team._id;
    kettle->slotIdx = slotIdx;
    kettle->gameResourceType = type;
    kettle->itemType = itemType;
    team.alchemies.push_back(kettle);
}

Deals::Obstacle Deals::ToRemoveRecipe(const TeamSchema& team, int32_t slotIdx, int64_t now) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    if (!kettle) return "code.removealchemyrecipesequence.1";
    if (team.GetAlchemyRewardCount(slotIdx, now) > 0) return "code.removealchemyrecipesequence.2";
    return AllBatches(*kettle) != 0 ? "code.removealchemyrecipesequence.3" : nullptr;
}
void Deals::RemoveRecipe(TeamSchema& team, int32_t slotIdx) { RemoveRecord(team.alchemies, &AlchemySchema::slotIdx, slotIdx); }

// ---- who stirs ----

Deals::Obstacle Deals::ToChangeActor(const TeamSchema& team, int32_t slotIdx, int32_t actorSlotIdx, const String& actorId, int64_t now) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    const AlchemyData* recipe = RecipeOf(kettle.get());
    const bool hasPlace =
        recipe && std::ranges::any_of(recipe->slots, [actorSlotIdx](const auto& place) { return place->x == actorSlotIdx; });
    if (!hasPlace) return "code.startalchemysequence.2";
    if (actorId.empty() || actorId == NilId) return nullptr;
    const Ptr<ActorSchema> hero = team.FindActor(actorId);
    if (!hero) return "code.startalchemysequence.2";
    const int32_t worksAt = team.GetAssignedAlchemySlotIdx(hero->race);
    // A hero who has a seat already may move, unless the kettle he sits at is brewing.
    return worksAt != -1 && IsBrewing(team, worksAt, now) ? "code.changealchemyactorslotsequence.1" : nullptr;
}
void Deals::ChangeActor(TeamSchema& team, int32_t slotIdx, int32_t actorSlotIdx, const String& actorId) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    // The seat is cleared, then the hero leaves the kettle he sat at, which may be this one, and
    // only then is he seated. That keeps one hero to a seat and one seat to a hero; seated any
    // earlier, he would be removed again.
    RemoveRecord(kettle->slots, &AlchemyActorSlotSchema::idx, actorSlotIdx);
    const Ptr<ActorSchema> hero = actorId.empty() ? nullptr : team.FindActor(actorId);
    if (!hero) return;
    if (const auto old = team.FindAlchemySchema(team.GetAssignedAlchemySlotIdx(hero->race)))
        RemoveRecord(old->slots, &AlchemyActorSlotSchema::race, hero->race);
    kettle->slots.push_back(std::make_shared<AlchemyActorSlotSchema>(
        AlchemyActorSlotSchema{.idx = actorSlotIdx, .race = hero->race, .grade = hero->grade, .awkLevel = hero->awkLevel}));
}

List<Deals::Seat> Deals::ChooseActors(const TeamSchema& team, int32_t slotIdx) {
    const AlchemyData* recipe = RecipeOf(team.FindAlchemySchema(slotIdx).get());
    if (!recipe) return Empty;
    struct Candidate {
        int32_t bonus, race, awkLevel;
        const String* id;
    };
    std::vector<Candidate> candidates;
    // Heroes at other kettles are left out, even if those are idle; the ones already here can be
    // chosen again.
    for (const auto& hero : team.actors)
        if (const int32_t worksAt = team.GetAssignedAlchemySlotIdx(hero->race); worksAt == -1 || worksAt == slotIdx)
            candidates.push_back({ItemRows().FindAlchemyAmountBonus(hero->grade, hero->awkLevel), hero->race, hero->awkLevel, &hero->_id});
    if (candidates.empty()) return Empty;
    std::ranges::sort(candidates,
                      [](const Candidate& a, const Candidate& b) { return a.bonus != b.bonus ? a.bonus > b.bonus : a.race < b.race; });
    // The strongest first isn't always best: one who fills half of what counts may leave no room for two others. So it is tried without
    // the most awake ones, too.
    constexpr int32_t AnyLevel = 1 << 30;
    int32_t best = -1;
    std::vector<const String*> chosen;
    // Take a limit of 100, two seats, one hero of bonus 60 at awkLevel 3 and two of 50 at 2. The
    // first round takes 60 and has no room for a 50; the round below 3 takes 50 + 50 = 100 and
    // wins.
    for (const int32_t below : {AnyLevel, 3, 2, 1}) {
        int32_t sum = 0;
        std::vector<const String*> ids;
        for (const Candidate& hero : candidates) {
            // Whoever would go over the limit is passed by without ending the round, since a
            // weaker one may still fit.
            if (hero.awkLevel >= below || ids.size() >= recipe->slots.size() || sum + hero.bonus > recipe->maxAmountBonusRate) continue;
            sum += hero.bonus;
            ids.push_back(hero.id);
        }
        // On a tie the earlier round stays. As best starts at -1, the first round is kept even
        // with a sum of 0.
        if (sum <= best) continue;
        best = sum;
        chosen = std::move(ids);
    }
    List<Seat> seats = Empty;
    // Seats left over get NilId, which ToChangeActor accepts as a wish to clear them.
    for (size_t i = 0; i < recipe->slots.size(); ++i)
        seats.push_back({recipe->slots[i]->x, i < chosen.size() ? *chosen[i] : String(NilId)});
    return seats;
}

// ---- brewing ----

Deals::Obstacle Deals::ToStart(const TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int64_t now) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    const AlchemyData* recipe = RecipeOf(kettle.get());
    if (!recipe || kettle->slots.empty() || tryCnt < 1) return "code.startalchemysequence.2";
    if (team.GetAlchemyRewardCount(slotIdx, now) > 0) return "code.changealchemyrecipesequence.2";
    if (AllBatches(*kettle) != 0) return "code.changealchemyrecipesequence.3";
    // A card for any hero becomes one of those who stir: all of them have to be there.
    const bool isFull = kettle->slots.size() >= recipe->slots.size();
    return recipe->itemType == ItemTypeUtil::ActorCard_Wildcard && !isFull ? "code.startalchemysequence.1" : nullptr;
}
Deal Deals::Start(TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int64_t startTime) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    kettle->lastCraftStartTime = startTime;
    kettle->tryCnt = tryCnt;
    // Grade and awkLevel were noted when the hero sat down; they are taken anew here, so growth
    // since then counts for this brew.
    for (const auto& place : kettle->slots)
        if (const Ptr<ActorSchema> hero = team.FindActorByRaceType(place->race)) {
            place->grade = hero->grade;
            place->awkLevel = hero->awkLevel;
        }
    return {AnalyticsActionType::StartAlchemy, GetCosts(*RecipeOf(kettle.get()), tryCnt)};
}

GameResources Deals::GetImmediateCosts(const TeamSchema& team, int32_t slotIdx, int64_t now) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    const AlchemyData* recipe = RecipeOf(kettle.get());
    // The price follows the time left for all timed batches together, not just the one boiling: 3
    // of 60 begun at 1000 have 110 left at 1070. Without a recipe or time left, there is nothing
    // to pay.
    const int64_t left = recipe ? kettle->lastCraftStartTime + recipe->craftTime * kettle->tryCnt - now : 0;
    return left > 0 ? ItemRows().GetAlchemyImmediateCosts(left) : GameResources(Empty);
}
Deal Deals::Finish(TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int32_t immediateCnt, const GameResources& costs) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    // Both counts come from the caller, and AllBatches adds them: 1 and 2 still make 3 batches.
    // The start time stays as it was.
    kettle->tryCnt = tryCnt;
    kettle->immediateCnt = immediateCnt;
    return {AnalyticsActionType::ImmediateAlchemy, costs};
}

Deal Deals::Collect(TeamSchema& team, int32_t slotIdx, int32_t tryCnt, int64_t startTime) {
    const Ptr<AlchemySchema> kettle = team.FindAlchemySchema(slotIdx);
    // GetRewards has to run before this, because it counts ready batches from the kettle that is
    // overwritten here.
    kettle->tryCnt = tryCnt;
    kettle->lastCraftStartTime = startTime;
    kettle->immediateCnt = 0;
    Deal deal{AnalyticsActionType::GetAlchemyReward};
    // Counts one for the collection, however many batches it held.
    deal.counts = {AchievementProgressUpdater::CreateTotalAlchemyCount(1)};
    deal.showsHeroes = true;
    return deal;
}

}  // namespace game
