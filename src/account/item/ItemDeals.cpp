/*
 * Carries out dealings with items: the operations change the team or the item at once and return a
 * Deal naming the action, with the resources and achievement counts for the caller to settle.
 * Used-up items leave the bag here, but gold and other listed costs do not. Where a price depends
 * on the item's state it is taken before the item grows. Rows and materials are mostly
 * dereferenced without a test, so the matching checks must have passed first.
 */
#include "account/item/ItemDeals.h"

#include "account/item/ItemGrowth.h"
#include "account/progress/AchievementEvents.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"

namespace game {
/// The id by value: that of the record that goes would go with it.
void ItemDeals::UseUp(TeamSchema& team, const String& itemId, int32_t count) {
    const String id = itemId;
    const Ptr<ItemSchema> item = team.FindItemById(id);
    if (!item) return;
    // Taking 2 from a stack of 5 leaves 3, and taking 5 removes the record. An id the team doesn't
    // have is passed over.
    item->count -= count;
    if (item->count < 1) team.RemoveItemById(id);
}

// ---- the bag ----

int32_t ItemDeals::PriceOf(const ItemSchema& item) {
    // Equipment is priced by its own rarity, other things by the lowest rarity of their row;
    // without a row the item's own is used again.
    const ItemData* data = item.CachedItemData();
    return ItemRows().FindSellPrice(item.type, ItemTypeUtil::IsEquipment(item.type) || !data ? item.rarity : data->minRarity);
}
// count applies to each item and not to the list: two items at 10 and 20 with a count of 3 bring
// 90. The sum is kept in 64 bits, and Sell saturates it.
int64_t ItemDeals::PriceOf(const Items& items, int32_t count) {
    int64_t price = 0;
    for (const auto& item : items) price += int64_t(PriceOf(*item)) * count;
    return price;
}
Deal ItemDeals::Sell(TeamSchema& team, const Items& items, int32_t count) {
    Deal deal{AnalyticsActionType::SellItem,
              {GameResourceDataUtil::MakePointReward(GameResourceType::Gold, Saturated(PriceOf(items, count)))}};
    for (const auto& item : items) UseUp(team, item->_id, count);
    return deal;
}

// A bag without a record has not been extended yet.
int32_t ItemDeals::GetBagExtendCnt(const TeamSchema& team, int32_t bagId) {
    const Ptr<BagExtendSchema> bag = FindRecord(team.bagExtendCnts, &BagExtendSchema::bagId, bagId);
    return bag ? bag->cnt : 0;
}
// The price is looked up by the extensions already made, so the first one uses entry 0. Both the
// limit and a price are needed, as ExtendBag dereferences the price.
bool ItemDeals::CanExtendBag(const TeamSchema& team, int32_t bagId) {
    const int32_t extended = GetBagExtendCnt(team, bagId);
    return extended < ItemRows().GetMaxBagExtendCnt(bagId) && ItemRows().GetBagExtendCost(extended);
}
Deal ItemDeals::ExtendBag(TeamSchema& team, int32_t bagId) {
    const int32_t extended = GetBagExtendCnt(team, bagId);
    // With 2 extensions made, 3 is stored while the price below is still that of entry 2, the step
    // just taken.
    PutRecord(team.bagExtendCnts, &BagExtendSchema::bagId, std::make_shared<BagExtendSchema>(BagExtendSchema{bagId, extended + 1}));
    return {AnalyticsActionType::ExtendBagSize, *ItemRows().GetBagExtendCost(extended)};
}

// ---- one thing grows ----

GameResources ItemDeals::GetEnchantCosts(const ItemSchema& item, const Items& materials) {
    return {GameResourceDataUtil::MakePointCost(GameResourceType::Gold,
                                                ItemRows().CalcEnchantCostResult(materials, item.type, item.rarity, item.level, item.exp))};
}
Deal ItemDeals::Enchant(TeamSchema& team, ItemSchema& item, const Items& materials, int32_t randSeed) {
    // The price depends on level and exp, which the enchanting is about to change, so it is fixed
    // first.
    Deal deal{AnalyticsActionType::EnchantItem, GetEnchantCosts(item, materials)};
    const int32_t gained = ItemGrowth::Enchant(item, materials, randSeed);
    deal.counts = {AchievementProgressUpdater::CreateEquipEnchantCount(gained)};
    // Materials go last, since both the price and the enchanting read them. Each goes with its
    // whole stack.
    for (const auto& material : materials) UseUp(team, material->_id, material->count);
    return deal;
}

// The row is found by the present type and rarity and must exist. Costs are listed before the item
// grows, so they are those of the step being taken.
Deal ItemDeals::Upgrade(ItemSchema& item) {
    const ItemUpgradeData& row = *ItemRows().FindItemUpgradeData(item.type, item.rarity);
    Deal deal{AnalyticsActionType::UpgradeItem,
              row.MakeCosts(item.type, item.rarity, item.heroes),
              {AchievementProgressUpdater::CreateEquipUpgradeCount()}};
    ItemGrowth::Upgrade(item);
    return deal;
}

Deal ItemDeals::Awaken(TeamSchema& team, ItemSchema& item, const Ptr<ItemSchema>& material, bool success) {
    Deal deal{AnalyticsActionType::LevelUpItemAwakeningLevel};
    // A free awakening costs nothing and uses up no material, so material may be null on this path
    // only.
    if (ItemGrowth::IsAwakeningFree(item)) {
        ItemGrowth::Awaken(item, nullptr, success);
        return deal;
    }
    // The row is keyed by the level being left. Looked up after the awakening, it could be that of
    // the next level.
    deal.costs = ItemRows().itemAwakeningData->FindItemData(item.type)->FindLevelData(item.awkLevel)->costs;
    ItemGrowth::Awaken(item, material.get(), success);
    // The material is spent whether the awakening succeeded or not.
    UseUp(team, material->_id);
    return deal;
}

Deal ItemDeals::EnchantPotential(TeamSchema& team, ItemSchema& item, const Ptr<ItemSchema>& material, int32_t targetIdx,
                                 int32_t enchantedOp) {
    // The rank comes from the option as it stands, so it must be found before the enchanted value
    // is stored; a raised potential may fall into another rank with other costs.
    const ItemPotentialEnchantRankData& row =
        *ItemRows().itemPotentialEnchantData->FindItemData(item.type)->FindRankDataByOpSeed(item.ops[size_t(targetIdx)]);
    Deal deal{AnalyticsActionType::EnchantItemPotential, row.costs};
    ItemGrowth::EnchantPotential(item, targetIdx, enchantedOp);
    // The material goes only where the rank asks for the same item; otherwise the listed costs are
    // the whole price.
    if (row.reqSameItemCost && material) UseUp(team, material->_id);
    return deal;
}
Deal ItemDeals::OfferOps(ItemSchema& item, const List<int32_t>& changedOps, int32_t targetIdx) {
    const ItemOpChangeData& rules = *ItemRows().itemOpChangeData;
    // -1 as the target means a normal change of the options; any other index is a special change
    // of that one. Only the special kind can be free, through full mileage, and this is read
    // before the offer is recorded.
    const bool isOfOne = targetIdx != -1, isFree = isOfOne && ItemGrowth::HasFullOpChangeMileage(item);
    Deal deal{isOfOne ? AnalyticsActionType::TryItemOpChangeSpecial : AnalyticsActionType::TryItemOpChangeNormal};
    if (!isFree) deal.costs = isOfOne ? rules.GetSpecialCosts(item.type, item.heroes) : rules.GetNormalCosts(item.type, item.heroes);
    ItemGrowth::OfferOps(item, changedOps, targetIdx, isFree);
    return deal;
}
Deal ItemDeals::ChargePotentialDurability(ItemSchema& item) {
    ItemGrowth::ChargePotentialDurability(item);
    return {AnalyticsActionType::ChargeItemPotenEncDur, ItemRows().itemPotentialEnchantData->durabilityChargeCosts};
}
Deal ItemDeals::ChargeOpDurability(ItemSchema& item) {
    ItemGrowth::ChargeOpDurability(item);
    return {AnalyticsActionType::ChargeItemOpDur, ItemRows().itemOpChangeData->durabilityChargeCosts};
}

// ---- things come of things ----

bool ItemDeals::IsMainPiece(const ItemSchema& item, const ItemCraftData& recipe) {
    // Type and all three minimums must hold, and meeting a minimum exactly is enough. Craft does
    // not ask this itself.
    return recipe.customItemCostTypes.Contains(item.type) && item.rarity >= recipe.customItemCostRarity &&
           item.level >= recipe.customItemCostLevel && item.awkLevel >= recipe.customItemCostAwkLevel;
}

// The custom item is only listed among the costs, not used up here, and the crafted items are not
// part of this deal. What changes in the team is the craft record.
Deal ItemDeals::Craft(TeamSchema& team, const ItemCraftData& recipe, int32_t itemType, const ItemCraftData::Choice& choice,
                      const Ptr<ItemSchema>& customItemCost, int32_t count, int64_t now) {
    const auto type = ItemCraftType(recipe.craftType);
    Deal deal{type == ItemCraftType::Alchemy ? AnalyticsActionType::CraftAlchemy
              : type == ItemCraftType::Meal  ? AnalyticsActionType::CraftMeal
                                             : AnalyticsActionType::CraftEquipment,
              recipe.GetCosts(choice, customItemCost, count), AchievementEvents::OfCraft(type, itemType, count)};
    // Recipes without a limit keep no record.
    if (recipe.maxCraftCount == -1) return deal;
    const auto record = std::make_shared<ItemCraftSchema>();  // by the recipe's own type, under which it is counted
    *record = {team._id, recipe.targetItemType, recipe.CalcCraftCount(team, now) + count, now};
    PutRecord(team.crafts, &ItemCraftSchema::itemType, record);
    return deal;
}

// Kind and rarity of the first material stand for all, which CanMixItem makes sure of. One piece
// of each material is used up; the new item comes from Util::MixItems.
Deal ItemDeals::Mix(TeamSchema& team, const Items& materials) {
    const ItemData& data = *materials[0]->CachedItemData();
    Deal deal{AnalyticsActionType::MixItem,
              ItemRows().FindItemMixData(ItemKindType(data.kindType))->FindMixRarityData(materials[0]->rarity)->costs};
    for (const auto& material : materials) UseUp(team, material->_id);
    return deal;
}

Deal ItemDeals::Disassemble(TeamSchema& team, const Items& items) {
    // Counts list entries, not stack sizes: one piece is taken from each, and 4 entries multiply
    // the costs by 4.
    const int32_t count = int32_t(items.size());
    for (const auto& item : items) UseUp(team, item->_id);
    return {AnalyticsActionType::DisassembleItems,
            GameResourceDataUtil::GetMultipliedResources(ItemRows().GetItemDisassembleCosts(), count),
            {AchievementProgressUpdater::CreateTotalItemDisassembleCount(count)}};
}

}  // namespace game
