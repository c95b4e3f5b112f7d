/*
 * Turns ranks, seasons, guild wars and arena games into rewards: the balance data choose the
 * reward rows, and RewardMaker rolls them. Methods that take a seed start their own generator, so
 * the same seed and data give the same rewards. Those that take a generator move the caller's on.
 * Where rows for higher ranks and for ranks both apply, they share one generator, and their order
 * is part of the result.
 */
#include "account/economy/RewardMaker.h"
#include "core/MersenneTwister.h"
#include "data/ArenaRecords.h"
#include "data/GuildRecords.h"
#include "data/MissionRecords.h"
#include "data/PvpRecords.h"
#include "engine/record/Copy.h"

// What ranks, seasons and games are rewarded with. Screens draw with the servers' seeds to show it, or with any to see whether it fits.

namespace game {
namespace {

void Draw(const List<Ptr<RewardGenData>>& gens, MersenneTwister& random, GameResources& rewards) {
    RewardMaker::MakeGameResourcesFromRewardGenDatas(gens, nullptr, random, rewards);
}
// Without a row for this rank nothing is rolled, and the next draw goes on from the same point of
// the generator.
void DrawForRank(const List<Ptr<RankRewardData>>& rows, int32_t rank, int32_t total, MersenneTwister& random, GameResources& rewards) {
    if (const RankRewardData* row = RankRewardData::Find(rows, rank, total)) Draw(row->rewardGens, random, rewards);
}
GameResources NullIfEmpty(GameResources rewards) { return rewards.empty() ? GameResources() : std::move(rewards); }

}  // namespace

GameResources StageBalanceData::MakeFlagPvpRewards(int32_t randSeed, int32_t type, int32_t tier, int32_t rank, int32_t total,
                                                   int32_t assignedBp) const {
    const FlagPvpData* league = FindFlagPvpData(type);
    if (!league) return nullptr;
    GameResources rewards = Empty;
    for (const Ptr<FlagPvpTierRewardData>& row : league->tierRewardDatas) {
        if (row->tier != tier) continue;
        // Seeded for each matching tier row, so the rewards don't depend on how many rows of other
        // tiers come before it.
        MersenneTwister random(randSeed);
        DrawForRank(row->higherRankRewardDatas, rank, total, random, rewards);
        DrawForRank(row->rankRewardDatas, rank, total, random, rewards);
    }
    for (const Ptr<FlagPvpBattlePowerData>& floor : league->battlePowerDatas) {
        // The first entry in list order whose criterion lies above assignedBp applies, and only
        // that one. With criteria 1000 and 2000, a value of 1000 passes over the first and takes
        // the second. Honor of 50 with a minimum of 80 then becomes 80; higher honor and other
        // rewards stay as they are.
        if (!floor || floor->criteriaBp <= assignedBp) continue;
        for (const Ptr<GameResourceData>& reward : rewards)
            if (reward && reward->type == int32_t(GameResourceType::Honor)) reward->point = std::max(reward->point, floor->minimumHonor);
        break;
    }
    return NullIfEmpty(std::move(rewards));
}

GameResources StageBalanceData::MakeSurvivalPvpRewards(int32_t randSeed, int32_t rank, int32_t total) const {
    if (!survivalPvpData) return nullptr;
    MersenneTwister random(randSeed);
    GameResources rewards = Empty;
    DrawForRank(survivalPvpData->higherRankRewardDatas, rank, total, random, rewards);
    DrawForRank(survivalPvpData->rankRewardDatas, rank, total, random, rewards);
    return NullIfEmpty(std::move(rewards));
}
GameResources StageBalanceData::MakeSurvivalPvpBonusRewards(int32_t idx, MersenneTwister& random) const {
    const SurvivalPvpBonusData* bonus = GetSurvivalPvpBonusData(idx);
    return bonus ? RewardMaker::MakeGameResourcesFromRewardGenDatas(bonus->rewardGenDatas, nullptr, random) : nullptr;
}
// Rolls the bonus, then describes the result as reward rows again. For each item won, the rows
// with its type are cloned and their range narrowed to what was rolled: 5 won becomes 5 to 5. The
// clone keeps the balance data's own ranges intact. Rewards other than items are left out.
List<Ptr<RewardGenData>> StageBalanceData::MakeSurvivalPvpBonusRewardGens(int32_t idx, MersenneTwister& random) const {
    constexpr int32_t item = int32_t(GameResourceType::Item);
    const GameResources rewards = MakeSurvivalPvpBonusRewards(idx, random);
    if (rewards.IsNull()) return nullptr;
    List<Ptr<RewardGenData>> gens = Empty;
    for (const Ptr<GameResourceData>& reward : rewards) {
        if (!reward || reward->type != item || !reward->item) continue;
        // The bonus needs no null check here: had idx been unknown, the rewards would have been
        // null and the method left above.
        for (const Ptr<RewardGenData>& gen : GetSurvivalPvpBonusData(idx)->rewardGenDatas) {
            if (gen->type != item || !gen->item || gen->item->itemType != reward->item->type) continue;
            gens.push_back(Clone(*gen));
            gens.back()->item->numMin = gens.back()->item->numMax = reward->item->count;
        }
    }
    return gens;
}

GameResources GuildWarBalanceData::MakeOffenseRewards(int32_t randSeed) const {
    MersenneTwister random(randSeed);
    return RewardMaker::MakeGameResourcesFromRewardGenDatas(offenseRewardGens, nullptr, random);
}
GameResources GuildWarBalanceData::MakeOccupyRewards(int32_t randSeed, int32_t type, int32_t rank, int32_t total) const {
    const List<Ptr<RewardGenData>> gens = GetOccupyRewardGens(type, rank, total);
    // No rows for this type and rank means null, before a generator is even seeded.
    if (gens.IsNull()) return nullptr;
    MersenneTwister random(randSeed);
    return RewardMaker::MakeGameResourcesFromRewardGenDatas(gens, nullptr, random);
}

// Kind of game, the three flags and the score choose the rows; raceTypes only goes on to
// RewardMaker, and the seed fixes the rolls.
GameResources ArenaBalanceData::MakeClearRewards(int32_t gameType, int32_t randSeed, const List<int32_t>* raceTypes, bool isHelper,
                                                 bool isShared, bool isGuildMember, int32_t gameScore) const {
    MersenneTwister random(randSeed);
    return RewardMaker::MakeGameResourcesFromRewardGenDatas(GetClearRewardGens(gameType, isHelper, isShared, isGuildMember, gameScore),
                                                            raceTypes, random);
}
Ptr<GameResourceData> ArenaBalanceData::CreateReviveCost(int32_t gameType) const {
    const int32_t crystal = GetReviveCrystal(gameType);
    // A negative price means there is no cost to offer, hence null. A price of 0 still gives a
    // cost, of 0 crystals.
    return crystal < 0 ? nullptr : GameResourceDataUtil::MakePointCost(GameResourceType::Crystal, crystal);
}

}  // namespace game
