/*
 * Turns the packed option values of an item into options with amounts, lists the options that an
 * item type could have, and finds the levels from which they work. Built options point at their
 * template row, and the unlock checks and TryGetMatchedOpVal later find them again by that
 * address. For set items, GetSortedSetRaritiesForCompare gives the rarities in the order in which
 * BuildBuffOps reads them.
 */
#include <algorithm>
#include <array>

#include "account/hero/AbilityUtility.h"
#include "account/item/ItemSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/Rows.h"
#include "engine/base/Math.h"

// What options are worth, for whom they work, and from when on.

namespace game {

using Util = ItemSchemaUtil;
using Category = ItemBuffOpCategoryType;
using Options = List<ItemBuffOpResultData>;
using Templates = List<Ptr<ItemBuffOpData>>;

// ---- one option's amount. Single precision, in this order: battles and other players' games get the same ----

float ItemBuffOpData::AdjustValue(int32_t abilityType, float value) {
    // Scaling by ten before the conversion and back after it keeps one decimal: 12.3 goes through
    // as 123.
    return AbilityUtility::IsNeedToShowDecimalPoint(abilityType) ? float(exact::ToInt(value * 10)) / 10 : float(exact::ToInt(value));
}

// The top amount is the base scaled by rarity, level and step; the lowest is its `minWeight`
// share, and the seed picks a point between them. Without a step or rarity row the bare base comes
// back, neither rolled nor passed through AdjustValue.
float ItemBuffOpData::GetAmount(int32_t itemType, int32_t rarity, int32_t level, int32_t seed) const {
    const ItemBuffStepData* step = ItemRows().FindBuffStepData(buffStepType);
    const ItemRarityStepData* rarityStep = ItemRows().FindRarityStepData(itemType, rarity);
    if (!step || !rarityStep) return amountBase;
    const float top = rarityStep->weight * ((ItemRows().GetTotalAbilityWeightByLevel(level) + 1) * amountBase) * step->weight;
    const float lowest = AdjustValue(abilityType, top * minWeight), highest = AdjustValue(abilityType, top);
    if (seed == int32_t(ItemOpSeed::Max)) return highest;
    if (seed == int32_t(ItemOpSeed::Min)) return lowest;
    // One unit more, so that every step up to the highest is equally likely. Rounding must not let it through.
    const float unit = AbilityUtility::IsNeedToShowDecimalPoint(abilityType) ? 0.1f : 1.0f;
    // From 10 to 20 in whole units there are 11 values, so a rate of 0.5 gives 10 + 11 * 0.5 =
    // 15.5 before AdjustValue. A rate of 1 would give 21, which the limit below brings back to 20.
    const float rolled = lowest + ((highest - lowest) + unit) * Util::ConvertSeedToRate(seed);
    return std::max(lowest, std::min(highest, AdjustValue(abilityType, rolled)));
}

// ---- the options of an item ----

namespace {

ItemBuffOpResultData Built(const ItemBuffOpData& op, Category category, float amount) {
    ItemBuffOpResultData built;
    // A pointer to the row, not a copy: the result mustn't outlive the balance data, and Holds
    // compares this address.
    built.orgOp = &op;
    built.abilityType = op.abilityType;
    built.amount = amount;
    built.categoryType = category;
    return built;
}

int32_t SetSeed() { return Util::MakeItemOpSeeds(ItemRows().itemSetBonusPotential); }
// Set options ignore the item's level and rolls. They count as fully enchanted for the rarity,
// with one potential for all, so feeding a piece doesn't change them. The item type serves only to
// find that maximum level; the rarity step is looked up under type 0.
float SetAmount(const ItemBuffOpData& op, int32_t itemType, int32_t rarity) {
    return op.GetAmount(0, rarity, ItemRows().FindEnchantMaxLevel(rarity, itemType), SetSeed());
}

const ItemAwakeningItemData* FindAwakening(int32_t itemType) {
    return ItemRows().itemAwakeningData ? ItemRows().itemAwakeningData->FindItemData(itemType) : nullptr;
}

}  // namespace

// Gives null for an unknown item, but an empty list for a known one without options. Values whose
// row can't be found are skipped, so positions in the result needn't match those in `ops`.
Options Util::BuildBuffOps(const ItemSchema& schema, const List<int32_t>& sortedSetRarities) {
    const ItemData* data = ItemRows().FindItemData(schema.type);
    if (!data) return nullptr;
    const bool isRune = ItemKindTypeUtil::IsRune(ItemKindType(data->kindType));
    const ItemElStoneBonusData* elStone = ItemRows().FindItemElStoneBonusData(schema.type);
    Options built = Empty;
    for (const int32_t opVal : schema.ops) {
        const auto category = Category(GetItemOpCat(opVal));
        if (isRune && category != Category::Default) continue;
        // GetItemOpDatas has no list for el stone bonuses, so those come from the row found above.
        const Templates* templates = category != Category::ElStoneBonus
                                         ? GetItemOpDatas(schema.type, schema.heroBonus, schema.setBonus, int32_t(category))
                                     : elStone ? &elStone->buffOps
                                               : nullptr;
        const int32_t idx = GetItemOpIdx(opVal);
        const ItemBuffOpData* op = templates ? RowAt(*templates, idx) : nullptr;
        if (!op) continue;
        if (category == Category::SetBonus) {
            // The rarities run from high to low; option 0 reads the second entry, option 1 the
            // third. With 5, 4, 3 the first set option is worth rarity 4: the lower of the two
            // best pieces, not the rarity of this item.
            const int32_t rarity = ValueNear(sortedSetRarities, idx + 1, schema.rarity);
            built.push_back(Built(*op, category, SetAmount(*op, schema.type, rarity)));
            built.back().setBuffRarity = rarity;
            continue;
        }
        // El stones and pets take a potential common to their kind, whatever seed the value holds.
        const int32_t seed = ItemTypeUtil::IsElStone(schema.type) ? MakeItemOpSeeds(ItemRows().itemElStonePotential)
                             : ItemTypeUtil::IsPet(schema.type)   ? MakeItemOpSeeds(ItemRows().itemPetPotential)
                                                                  : GetItemOpSeed(opVal);
        built.push_back(Built(*op, category, op->GetAmount(schema.type, schema.rarity, schema.level, seed)));
        if (isRune || category == Category::HeroBonus) built.back().reqHeroRaceTypes = schema.heroes;
    }
    // Added whatever awakening level the item has; IsUnlockedBuffOp tells which of them work
    // already.
    for (ItemBuffOpResultData& option : BuildAwkBuffOps(schema.type)) built.push_back(std::move(option));
    return built;
}

// Awakening options have neither roll nor growth: the base amount is taken as it stands, without
// AdjustValue.
Options Util::BuildAwkBuffOps(int32_t itemType) {
    Options built = Empty;
    if (const ItemAwakeningItemData* awakening = FindAwakening(itemType))
        for (const auto& level : awakening->awkLevelDatas)
            for (const auto& op : level->buffOps)
                if (op) built.push_back(Built(*op, Category::AwkBonus, op->amountBase));
    return built;
}

// Amounts are worked out as though the pieces that count all had this rarity. An unknown set gives
// null.
Options Util::BuildSetBuffOps(int32_t itemType, int32_t rarity, int32_t setBonusType) {
    const ItemSetBonusData* set = ItemRows().FindSetBonusData(setBonusType);
    if (!set) return nullptr;
    Options built = Empty;
    for (const auto& op : set->buffOps)
        if (op) built.push_back(Built(*op, Category::SetBonus, SetAmount(*op, itemType, rarity)));
    return built;
}

// ---- what an item could have ----

namespace {

// The amount in craft previews, which are given no rarity, level or seed to work one out.
constexpr float Unresolved = -1;

/// Options that exclude each other stand together; those without a group aren't shown. Only the first `count` groups that have any.
template <class Amount>
List<Options> Layers(const Templates& templates, Category category, int32_t count, Amount amountOf) {
    // Indexed by group id, so the layers come out in ascending order of group whatever the order
    // of the rows. The range check below keeps other ids from reaching past the array.
    std::array<Options, size_t(ItemBuffOpGroupID::Max)> groups;
    for (const auto& op : templates)
        if (op && op->groupId >= 0 && op->groupId < int32_t(groups.size()))
            groups[size_t(op->groupId)].push_back(Built(*op, category, amountOf(*op)));
    List<Options> layers = Empty;
    // With groups 0, 2 and 5 filled and a count of 2, the layers are 0 and 2; empty groups don't
    // use up the count.
    for (Options& group : groups)
        if (!group.empty() && std::ssize(layers) < count) layers.push_back(std::move(group));
    return layers;
}

// A layer with one option leaves nothing to chance and goes to the main options; one with several
// stays together as alternatives. Hero bonus layers aren't split that way.
template <class Amount>
ItemOptionPreview Preview(const ItemData& data, int32_t maxNumOps, int32_t heroBonusType, int32_t maxHeroBonusNumOps, Amount amountOf) {
    ItemOptionPreview preview;
    for (Options& layer : Layers(data.buffOps, Category::Default, maxNumOps, amountOf)) {
        if (layer.size() == 1) preview.mainBuffOps.push_back(std::move(layer[0]));
        else preview.subBuffOpsList.push_back(std::move(layer));
    }
    if (const ItemHeroBonusData* bonus = ItemRows().FindHeroBonusData(heroBonusType))
        preview.heroBonusBuffOpsList = Layers(bonus->buffOps, Category::HeroBonus, maxHeroBonusNumOps, amountOf);
    preview.awkBuffOps = Util::BuildAwkBuffOps(data.itemType);
    return preview;
}

}  // namespace

std::optional<ItemOptionPreview> Util::BuildCraftBuffOps(int32_t itemType, int32_t maxNumOps, int32_t heroBonusType,
                                                         int32_t maxHeroBonusNumOps) {
    const ItemData* data = ItemRows().FindItemData(itemType);
    if (!data) return std::nullopt;
    return Preview(*data, maxNumOps, heroBonusType, maxHeroBonusNumOps, [](const ItemBuffOpData&) { return Unresolved; });
}

std::optional<ItemOptionPreview> Util::BuildCollectionBuffOps(int32_t itemType, int32_t maxNumOps, int32_t heroBonusType,
                                                              int32_t maxHeroBonusNumOps, int32_t level, int32_t opSeed) {
    const ItemData* data = ItemRows().FindItemData(itemType);
    if (!data) return std::nullopt;
    const auto amountOf = [&](const ItemBuffOpData& op) { return op.GetAmount(itemType, data->minRarity, level, opSeed); };
    ItemOptionPreview preview = Preview(*data, maxNumOps, heroBonusType, maxHeroBonusNumOps, amountOf);
    if (const ItemElStoneBonusData* bonus = ItemRows().FindItemElStoneBonusData(itemType)) {
        // The number of layers follows the highest rarity, while `amountOf` still works with the
        // lowest.
        const int32_t count = ItemRows().FindElStoneBonusBuffOpCount(itemType, data->maxRarity);
        for (Options& layer : Layers(bonus->buffOps, Category::ElStoneBonus, count, amountOf))
            for (ItemBuffOpResultData& option : layer) preview.elStoneBuffOps.push_back(std::move(option));
    }
    return preview;
}

// ---- from when on ----

static bool Holds(const Templates& templates, const ItemBuffOpData* op) {
    // By address: a row with equal contents from another list doesn't count.
    return std::any_of(templates.begin(), templates.end(), [op](const auto& one) { return one.get() == op; });
}

// 0 means from the start, -1 that the option isn't one of this item's. Only default options of
// enchantable items other than runes can wait for a level.
int32_t Util::GetBuffOpUnlockLevel(const ItemBuffOpResultData& option, int32_t itemType, int32_t itemRarity) {
    const ItemData* data = option.categoryType == Category::Default ? ItemRows().FindItemData(itemType) : nullptr;
    if (!data || ItemKindTypeUtil::IsRune(ItemKindType(data->kindType)) || data->IsNotEnchantable()) return 0;
    if (!option.orgOp || !Holds(data->buffOps, option.orgOp)) return -1;
    const ItemEnchantRarityData* row = ItemRows().FindEnchantRarityData(itemRarity, itemType);
    if (!row || option.orgOp->groupId < row->initialNumBuffOp) return 0;
    // The group id serves as the option's position: with 2 initial options, group 3 reads entry 1
    // of the level list.
    return ValueNear(ItemRows().itemExtraBuffOpCountAtLevels, int64_t(option.orgOp->groupId) - row->initialNumBuffOp);
}

// The table counts awakening levels from 0, so an option in its level 0 opens when the item
// reaches 1. Other categories get 0, and an option found in no level gets -1.
int32_t Util::GetBuffOpUnlockAwkLevel(const ItemBuffOpResultData& option, int32_t itemType) {
    const ItemAwakeningItemData* awakening = option.categoryType == Category::AwkBonus ? FindAwakening(itemType) : nullptr;
    if (!awakening) return 0;
    for (const auto& level : awakening->awkLevelDatas)
        if (Holds(level->buffOps, option.orgOp)) return level->awkLevel + 1;
    return -1;
}

bool Util::IsUnlockedBuffOp(const ItemBuffOpResultData& option, int32_t itemType, int32_t itemRarity, int32_t itemLevel,
                            int32_t itemAwkLevel) {
    const int32_t level = GetBuffOpUnlockLevel(option, itemType, itemRarity), awkLevel = GetBuffOpUnlockAwkLevel(option, itemType);
    // The -1 must be tested by itself: an item's level is above it, so the comparison alone would
    // let the option through.
    return level != -1 && itemLevel >= level && awkLevel != -1 && itemAwkLevel >= awkLevel;
}

// Rates the item as if it already sat in `targetSlot`: its own rarity counts once, and the piece
// that it would replace is left out. An item without a known set yields just its own rarity.
List<int32_t> Util::GetSortedSetRaritiesForCompare(const ActorSchema& actor, const ItemSchema& item, int32_t presetIdx,
                                                   int32_t targetSlot) {
    List<int32_t> rarities{item.rarity};
    if (ItemRows().FindSetBonusData(item.setBonus))
        for (const auto& other : actor.GetPresetEquips(presetIdx))
            if (other && ItemTypeUtil::IsEquipment(other->type) && other->_id != item._id && other->setBonus == item.setBonus &&
                GetEquippedSlotType(*other, presetIdx, true) != targetSlot)
                rarities.push_back(other->rarity);
    std::sort(rarities.rbegin(), rarities.rend());
    return rarities;
}

// Finds the packed value behind a built option by category and row address; the first match wins.
// `opVal` is -1 whenever the answer is false, as it is for el stone and awakening options, for
// which GetItemOpDatas has no list.
bool ItemBuffOpResultData::TryGetMatchedOpVal(const ItemSchema& item, int32_t& opVal) const {
    opVal = -1;
    const Templates* templates = Util::GetItemOpDatas(item.type, item.heroBonus, item.setBonus, int32_t(categoryType));
    if (!templates || !orgOp) return false;
    for (const int32_t one : item.ops) {
        if (Util::GetItemOpCat(one) != int32_t(categoryType) || RowAt(*templates, Util::GetItemOpIdx(one)) != orgOp) continue;
        opVal = one;
        return true;
    }
    return false;
}

}  // namespace game
