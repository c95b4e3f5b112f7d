/*
 * Puts together the price of option changes, upgrades and crafts, tests whether a team may use a
 * recipe, and makes what the recipe yields. Nothing is taken from or given to a team here: the
 * methods return lists for the caller to settle. Costs start from rule rows, and wildcard hero
 * cards are turned into those of a given hero on the way. Drawn and highest rewards share one
 * builder and differ in the amount they pass to it.
 */
#include <algorithm>

#include "account/economy/GameResourceDataUtil.h"
#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/progress/AchievementContSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/AchievementRecords.h"
#include "data/ArenaRecords.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/PlanSchemaUtil.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"
#include "engine/record/Copy.h"

// What upgrades, changed options and crafts cost, and what recipes give.

namespace game {
namespace {

const RaceData* FindRace(int32_t race) { return race != 0 ? RowOf::Race(race) : nullptr; }

// Null adds nothing, so the result of a failed map lookup can be passed straight in.
void Append(GameResources& costs, const GameResources* more) {
    if (more) costs.insert(costs.end(), more->begin(), more->end());
}

/// The same cost, or where it is any hero's card, that of this hero; null when there is no hero.
Ptr<GameResourceData> ForHero(const Ptr<GameResourceData>& cost, int32_t race) {
    if (!cost || !cost->item || cost->item->type != ItemTypeUtil::ActorCard_Wildcard) return cost;
    if (race == 0) return nullptr;
    // The cost belongs to the shared rule rows, so the hero's card type is written into a clone.
    // Writing it into the row would change the price for everyone.
    const Ptr<GameResourceData> named = Clone(*cost);
    named->item->type = ItemTypeUtil::ToActorCardType(race);
    return named;
}

using CostMap = Dict<int32_t, List<Ptr<GameResourceData>>>;
// Runes pay the costs of their type plus those of each hero's role. Two heroes of one role add
// that role's costs twice; a race of 0 or without a row adds nothing.
GameResources OpChangeCosts(const CostMap& byItem, const CostMap& byRuneRole, int32_t itemType, const List<int32_t>& raceTypes) {
    GameResources costs = Empty;
    Append(costs, byItem.Find(itemType));
    if (ItemTypeUtil::IsRune(itemType))
        for (const int32_t race : raceTypes)
            if (const RaceData* data = FindRace(race)) Append(costs, byRuneRole.Find(data->roleType));
    return costs;
}

}  // namespace

GameResources ItemOpChangeData::GetSpecialCosts(int32_t itemType, const List<int32_t>& raceTypes) const {
    return OpChangeCosts(specialOpChangeCostsByItemTypes, specialOpChangeCostsByRuneRoleTypes, itemType, raceTypes);
}
GameResources ItemOpChangeData::GetNormalCosts(int32_t itemType, const List<int32_t>& raceTypes) const {
    return OpChangeCosts(normalOpChangeCostsByItemTypes, normalOpChangeCostsByRuneRoleTypes, itemType, raceTypes);
}

// An unknown item type gives null and not an empty list, so that it can't pass for a free upgrade.
GameResources ItemUpgradeData::MakeCosts(int32_t itemType, int32_t itemRarity, const List<int32_t>& heroes) const {
    const ItemData* data = RowOf::Item(itemType);
    if (!data) return nullptr;
    GameResources costs = Empty;
    const int32_t firstHero = heroes.ValueAt(0);
    // Only main runes have an owner here, the first of their heroes, whose role and the item's
    // rarity pick the extra costs.
    const RaceData* owner =
        ItemTypeUtil::IsRune(itemType) && data->kindType == int32_t(ItemKindType::RuneMain) ? FindRace(firstHero) : nullptr;
    const ItemUpgradeCommonData* common = ItemRows().itemUpgradeCommonData.get();
    if (owner && common)
        if (const auto* extra = FindRow(common->runeExtraCostDatas, &RuneUpgradeExtraCostData::matItemRarity, itemRarity))
            Append(costs, extra->runeExtraCostsByRoleType.Find(owner->roleType));
    // The race an item is bound to goes before its first hero when a wildcard card is named. With
    // neither, ForHero gives null and that cost is left out.
    for (const auto& cost : baseCosts)
        if (auto named = ForHero(cost, data->exclusiveRaceType != 0 ? data->exclusiveRaceType : firstHero))
            costs.push_back(std::move(named));
    return costs;
}

// ---- recipes ----

bool ItemCraftCondData::IsSatisfied(const TeamSchema& team) const {
    switch (ItemCraftCondType(condType)) {
        case ItemCraftCondType::Achievement: {
            const AchievementData* data = RowOf::Achievement(aid);
            const int64_t value = data ? team.FindAchievementValueById(aid) : 0;
            // An achievement that only waits to be completed counts as much as a completed one. An
            // aid without a row fails.
            return data && (AchievementContSchemaUtil::IsCompleted(value) || AchievementContSchemaUtil::IsWaitComplete(value, *data));
        }
        case ItemCraftCondType::TeamLevel:
            return team.level >= level;
        case ItemCraftCondType::HuntLevel:
            // A team without a raid record has no hunter level and fails, whatever level is asked.
            return team.raid && team.raid->hunterLv >= level;
        case ItemCraftCondType::CookLevel:
            return team.cookLevel >= level;
        case ItemCraftCondType::AlchemyLevel:
            return team.alcLevel >= level;
        case ItemCraftCondType::TeamActionPoint:
            break;  // there is no such thing any more
    }
    // Reached by TeamActionPoint and by types not listed above, so a recipe with such a condition
    // can't be crafted.
    return false;
}
// Empty entries count as met, and a recipe without conditions is open to every team.
bool ItemCraftData::IsAllConditionsSatisfied(const TeamSchema& team) const {
    return std::all_of(condDatas.begin(), condDatas.end(), [&team](const auto& cond) { return !cond || cond->IsSatisfied(team); });
}

// Counts the crafts that weigh against the limit. A recipe without a limit (-1) gives 0 whatever
// was made.
int32_t ItemCraftData::CalcCraftCount(const TeamSchema& team, int64_t curServerTick) const {
    const Ptr<ItemCraftSchema> record = maxCraftCount != -1 ? team.FindCraftSchema(targetItemType) : nullptr;
    if (!record) return 0;
    if (!craftCountResetPlan) return record->cnt;
    const auto periodOf = [this](int64_t time) { return PlanSchemaUtil::GetPeriodStart(craftCountResetPlan, time); };
    // The reset happens on reading, and the stored record is left alone. With a daily plan, 3
    // crafts made yesterday count as 0 today; a record of the present period keeps its count.
    return periodOf(record->lastCraftTime) < periodOf(curServerTick) ? 0 : record->cnt;
}

// Lists the costs of one craft and multiplies them by count at the end, so each entry added here
// must be for a single craft.
GameResources ItemCraftData::GetCosts(const Choice& choice, const Ptr<ItemSchema>& customItemCost, int32_t count) const {
    GameResources costs = Empty;
    if (!customItemCostTypes.empty()) {
        // A recipe that wants a custom item gets this entry even when none was chosen yet; it then
        // carries just the tag.
        Ptr<GameResourceData> custom = std::make_shared<GameResourceData>();
        if (customItemCost) {
            // The multiplication at the end supplies the number. Were the stack's own count kept,
            // 20 pieces and 3 crafts would cost 60 instead of 3. The clone keeps the player's
            // record as it is.
            const Ptr<ItemSchema> one = Clone(*customItemCost);
            one->count = 1;
            custom = GameResourceDataUtil::MakeItemCost(one);
        }
        custom->tag = int32_t(GameResourceTag::CustomItemCost);
        costs.push_back(custom);
    }
    if (choice.heroBonusType != 0) Append(costs, &itemHeroBonusSelectCost);
    // The race is not 0 here, so ForHero names the card and does not drop it.
    if (choice.raceType != 0)
        for (const auto& cost : itemRaceTypeSelectCost) costs.push_back(ForHero(cost, choice.raceType));
    Append(costs, &basicCosts);
    return GameResourceDataUtil::GetMultipliedResources(costs, count);
}

// count is the number of crafts, amount the number of pieces they yield. Equipment becomes one
// reward per piece, each rolled on its own; other items become a single reward with the whole
// amount.
GameResources ItemCraftData::MakeRewards(int32_t itemType, const Choice& choice, int32_t count, int32_t amount, int32_t potentialTableType,
                                         MersenneTwister& random) const {
    const ItemData* data = RowOf::Item(itemType);
    if (!data) return nullptr;
    GameResources rewards = Empty;
    if (ItemTypeUtil::IsEquipment(itemType)) {
        // param keeps a pointer to this list, so the list has to live as long as the loop below.
        const List<int32_t> heroes{choice.raceType};
        const EquipmentParam param{.itemType = itemType,
                                   .rarity = data->minRarity,
                                   .level = 1,
                                   .fixedHeroBonusType = choice.heroBonusType,
                                   .fixedHeroes = choice.raceType != 0 ? &heroes : nullptr,
                                   .potentialTableType = potentialTableType};
        for (int32_t i = 0; i < amount; ++i)
            if (const Ptr<ItemSchema> item = ItemSchemaUtil::CreateDefaultEquipment(param, random))
                rewards.push_back(GameResourceDataUtil::MakeItemReward(item));
    } else {
        rewards.push_back(GameResourceDataUtil::MakeMaterialReward(itemType, amount));
    }
    const auto craft = ItemCraftType(craftType);
    // Experience follows the crafts and not the yield: 3 crafts at 10 give 30 however many pieces
    // come out. The product is formed in 64 bits and then saturated.
    if (craft == ItemCraftType::Meal || craft == ItemCraftType::Alchemy)
        rewards.push_back(GameResourceDataUtil::MakePointReward(
            craft == ItemCraftType::Meal ? GameResourceType::CookExp : GameResourceType::AlcExp, Saturated(int64_t(count) * craftExp)));
    return rewards;
}

namespace {
enum PotentialTable : int32_t { Craft = 201, CraftHigh = 203 };
}

// Null means that the chosen type is neither the target nor selectable, or has no row.
GameResources ItemCraftData::GetRewards(int32_t selectedItemType, const Choice& choice, int32_t count, int32_t customItemCostRank,
                                        MersenneTwister& random) const {
    if (selectedItemType != targetItemType && !selectableItemTypes.Contains(selectedItemType)) return nullptr;
    if (!RowOf::Item(selectedItemType)) return nullptr;
    int64_t amount = 0;
    // Every craft draws its own amount: 3 crafts with a range of 1 to 2 yield 3 to 6. Without a
    // range nothing is drawn and the amount stays 0.
    for (int32_t i = 0; amountRange && i < count; ++i) amount += random.Next(amountRange->x, amountRange->y);
    // A custom item of rank 5 or more moves the rolls to the high table.
    return MakeRewards(selectedItemType, choice, count, Saturated(amount), customItemCostRank < 5 ? Craft : CraftHigh, random);
}
// Takes the upper end of the range for every craft. The local generator leaves the caller's
// untouched, so showing this list does not shift a later draw; equipment in it is only a sample of
// possible rolls.
GameResources ItemCraftData::GetMaxRewards(const Choice& choice, int32_t count) const {
    MersenneTwister random;
    return MakeRewards(targetItemType, choice, count, amountRange ? Saturated(int64_t(count) * amountRange->y) : 0, Craft, random);
}

}  // namespace game
