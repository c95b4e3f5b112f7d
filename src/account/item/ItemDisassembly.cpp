/*
 * Works out what items give when they are taken apart, and what it costs to finish alchemy at
 * once. Each item is looked up in the balance data and its rewards are drawn with the caller's
 * random generator; wildcards are turned into cards of a hero before the whole is merged.
 */
#include "account/economy/RewardMaker.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Rows.h"

namespace game {
namespace {

// Race 0 stands for no hero, so a rune without one has no owner and earns no extra rewards.
const RaceData* OwnerOf(const ItemSchema& rune) {
    const ActorBalanceData* actors = BalanceManager::GetActorBalanceData();
    const int32_t race = rune.heroes.ValueAt(0);
    return actors && race != 0 ? actors->FindRaceData(race) : nullptr;
}

/// A wildcard becomes a card of the hero that the item belongs to. False: it belongs to nobody.
bool NameWildcard(GameResourceData& reward, const ItemSchema& source, const ItemData& data) {
    // Anything that isn't a wildcard passes unchanged and counts as named.
    if (reward.type != int32_t(GameResourceType::Item) || !reward.item || reward.item->type != ItemTypeUtil::ActorCard_Wildcard)
        return true;
    // A hero fixed by the item's data goes before the one noted on the piece itself.
    const int32_t race = data.exclusiveRaceType != 0 ? data.exclusiveRaceType : source.heroes.ValueAt(0);
    if (race == 0) return false;
    reward.item->type = ItemTypeUtil::ToActorCardType(race);
    return true;
}

}  // namespace

// The draws share one generator, so the order of items, and of extra before ordinary rewards,
// decides what a given seed brings.
GameResources ItemBalanceData::DisassembleItems(const List<Ptr<ItemSchema>>& items, MersenneTwister& random) const {
    GameResources rewards = Empty;
    const auto draw = [&](const List<Ptr<RewardGenData>>& gens) {
        return RewardMaker::MakeGameResourcesFromAllRewardGenDatas(gens, {}, random);
    };
    for (const Ptr<ItemSchema>& item : items) {
        const ItemDisassembleData* row = item ? FindItemDisassembleData(item->type) : nullptr;
        const ItemData* data = item ? FindItemData(item->type) : nullptr;
        // One unknown item cancels the whole result, including rewards already drawn for earlier
        // items.
        if (!row || !data) return nullptr;
        const RaceData* owner = data->kindType == int32_t(ItemKindType::RuneMain) ? OwnerOf(*item) : nullptr;
        if (owner && itemDisassembleCommonData)
            if (const auto* byRole = itemDisassembleCommonData->FindRuneExtraRewardGensMap(item->rarity))
                if (const List<Ptr<RewardGenData>>* extra = byRole->Find(owner->roleType))
                    for (const Ptr<GameResourceData>& reward : draw(*extra)) rewards.push_back(reward);
        if (const List<Ptr<RewardGenData>>* gens = row->FindRewardGens(item->rarity))
            for (const Ptr<GameResourceData>& reward : draw(*gens))
                if (reward && NameWildcard(*reward, *item, *data)) rewards.push_back(reward);
    }
    return rewards.empty() ? GameResources() : GameResourceDataUtil::MergeGameResources(rewards);
}

GameResources ItemBalanceData::GetAlchemyImmediateCosts(int64_t remainedTime) const {
    // The count is squeezed into 32 bits. Zero leaves before `alchemyImmediateData` is read.
    const int32_t times = Saturated(GetAlchemyImmediateCostCount(remainedTime));
    if (times == 0) return Empty;
    return GameResourceDataUtil::GetMultipliedResources(GameResourceDataUtil::MergeGameResources(alchemyImmediateData->costs), times);
}

}  // namespace game
