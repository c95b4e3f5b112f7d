/*
 * Judges whether an item can be worn, changed, awakened, enchanted or mixed, and works out what
 * such a step yields. The checks read the rule rows and answer with a bool, a TraitLimit or a
 * result code. The drawing methods take the caller's generator and hand back a new list, value or
 * item, leaving the lists they were given as they were. They do not ask again about durability,
 * rarity or pending offers, so the matching check has to come first. Check and draw reach their
 * rows through the same finders further down, which turn an option into a potential and then into
 * a rank.
 */
#include <algorithm>

#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "account/item/TraitLimits.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/Rows.h"

// What may be done with an item, and what comes of it.

namespace game {

using Util = ItemSchemaUtil;
using Category = ItemBuffOpCategoryType;

// ---- wearing ----

static bool SuitsDamage(const ItemData& weapon, const RaceData& race) {
    // A weapon bound to one race is settled by that alone; its damage type is not looked at for
    // anyone.
    if (weapon.exclusiveRaceType != 0) return weapon.exclusiveRaceType == race.type;
    // One option that raises the other kind of attack is enough to refuse: a race with Physical
    // damage fails on a MagAtk option. Options of other abilities don't matter, and an empty entry
    // is read as -1 instead of being dereferenced.
    return std::none_of(weapon.buffOps.begin(), weapon.buffOps.end(), [&race](const auto& op) {
        const auto type = op ? ActorAbilityType(op->abilityType) : ActorAbilityType(-1);
        return (type == ActorAbilityType::MagAtk && race.damageType != int32_t(DamageType::Magic)) ||
               (type == ActorAbilityType::PhyAtk && race.damageType != int32_t(DamageType::Physical));
    });
}

// Anything that is not equipment gets no data here and so ends in the same refusal as an item or
// actor whose row is missing.
bool Util::CanEquip(const ItemSchema& schema, const ActorSchema& actor) {
    const RaceData* race = actor.CachedRaceData();
    const ItemData* data = ItemTypeUtil::IsEquipment(schema.type) ? schema.CachedItemData() : nullptr;
    if (!race || !data) return false;
    // The requirement is a mask in which 0 demands nothing and one shared bit is enough: a mask of
    // 6 admits roles 2 and 4 but not 1. The position below is tested the same way.
    if (data->reqRoleType != 0 && !(data->reqRoleType & race->roleType)) return false;
    if (data->reqPositionType != 0 && !(data->reqPositionType & race->GetAdjustedPositionType())) return false;
    const auto kind = ItemKindType(data->kindType);
    // Weapons leave here, so the hero list at the end has no say over them.
    if (ItemKindTypeUtil::IsWeapon(kind)) return SuitsDamage(*data, *race);
    if (!ItemKindTypeUtil::IsRune(kind) && !ItemKindTypeUtil::IsTalisman(kind) && !ItemKindTypeUtil::IsElStone(kind)) return true;
    // Only runes, talismans and ElStones get this far. One without heroes fits any actor, one with
    // heroes only those listed.
    return schema.heroes.empty() || schema.heroes.Contains(actor.race);
}

// Leaves every item with a single slot entry under index 0, holding the place it had in the chosen
// preset. The items are shared records and are changed in place, so their entries for other
// presets are gone afterwards.
void Util::ConvertItemPresetsToDefault(const List<Ptr<ItemSchema>>& items, int32_t presetIdx) {
    for (const auto& item : items) {
        if (!item) continue;
        int32_t place = GetEquippedSlotType(*item, presetIdx, true);
        // An item without a place in the chosen preset falls back on index 0. If that gives None
        // too, None is what gets stored.
        if (place == int32_t(EquipSlotType::None)) place = GetEquippedSlotType(*item, 0, false);
        item->slots = {std::make_shared<ItemSlotSchema>(ItemSlotSchema{0, place})};
    }
}

// ---- changing options ----

namespace {

/// -1 stands for an item that was never changed.
int32_t DurabilityLeft(int32_t stored, int32_t most) { return stored == -1 ? most : stored; }

// An item without a change record reads as one with default values, which spares the callers a
// null check. The default is static because a reference to it leaves the function.
const ItemOpChangeSchema& ChangesOf(const ItemSchema& item) {
    static const ItemOpChangeSchema none;
    return item.opChange ? *item.opChange : none;
}

// Leans on the order of the categories: HeroBonus and those before it pass, later ones don't. A
// category inserted before HeroBonus would become changeable.
bool IsMainOrHeroBonus(int32_t op) { return Util::GetItemOpCat(op) <= int32_t(Category::HeroBonus); }

// Tells wear that can still be charged away from wear that can't. With at most 3 charges, 2 used
// gives Worn and 3 used gives WornOut.
TraitLimit Worn(int32_t charged, int32_t most) { return charged < most ? TraitLimit::Worn : TraitLimit::WornOut; }

// The limits shared by normal and special changes, tested from the most final to the least: an
// unsuitable option, then an offer still open, then wear. The first that applies is reported.
TraitLimit OfAnyChange(const ItemOpChangeData& rules, const ItemSchema& item, int32_t changeIdx) {
    const int32_t* op = item.ops.At(changeIdx);
    const ItemOpChangeSchema& changes = ChangesOf(item);
    if (!op || !IsMainOrHeroBonus(*op)) return TraitLimit::Never;
    // An offer stays in changedOps until it is settled, and no second one may be made over it.
    if (!changes.changedOps.IsNull()) return TraitLimit::Pending;
    // Full mileage lets the change through whatever the durability. Otherwise, with a maximum of
    // 100 and 10 required, a stored -1 counts as 100 and passes, while 5 is reported as worn.
    const bool isFree = changes.mileage >= rules.maxMileage;
    return isFree || DurabilityLeft(changes.dur, rules.maxDurability) >= rules.reqDurability
               ? TraitLimit::None
               : Worn(changes.chargeCnt, rules.maxDurabilityChargeCnt);
}

}  // namespace

// Unlike a special change, this one pays no heed to fixedIdx. The item type must have an entry in
// the normal cost table, even where runes add costs by role.
bool Util::CanChangeItemOpNormal(const ItemSchema& item, int32_t changeIdx) {
    const ItemOpChangeData* rules = ItemRows().itemOpChangeData.get();
    return rules && rules->normalOpChangeCostsByItemTypes.Contains(item.type) && OfAnyChange(*rules, item, changeIdx) == TraitLimit::None;
}
bool Util::CanChangeItemOpSpecial(const ItemSchema& item, int32_t changeIdx) {
    return TraitLimits::OfChange(item, changeIdx) == TraitLimit::None;
}
// Adds to the shared limits the rule that a special change, once fixed, stays with its option
// group. Fixed is therefore reported before an open offer or wear.
TraitLimit TraitLimits::OfChange(const ItemSchema& item, int32_t changeIdx) {
    const ItemOpChangeData* rules = ItemRows().itemOpChangeData.get();
    const int32_t* op = item.ops.At(changeIdx);
    if (!rules || !op || !rules->specialOpChangeCostsByItemTypes.Contains(item.type)) return TraitLimit::Never;
    const ItemOpChangeSchema& changes = ChangesOf(item);
    // -1 means nothing is fixed yet. After that the target must be in the same group as the option
    // changed last, and if lastTargetIdx points at no option, every target is refused.
    if (changes.fixedIdx != -1) {
        const int32_t* last = item.ops.At(changes.lastTargetIdx);
        if (!last || !Util::IsSameGroupBuffOp(item.type, item.heroBonus, item.setBonus, *op, *last)) return TraitLimit::Fixed;
    }
    return OfAnyChange(*rules, item, changeIdx);
}

// Collects the template indexes the target may turn into: same category, same groupId as the
// present option, and not held by another option of the item. An empty list means there is nothing
// to change, be it for a bad index, a missing template or no alternative.
List<int32_t> Util::GetOpChangeCandidateIdxs(int32_t itemType, int32_t heroBonus, const List<int32_t>& ops, int32_t targetIdx) {
    List<int32_t> candidates = Empty;
    const int32_t* target = ops.At(targetIdx);
    const auto* templates = target && IsMainOrHeroBonus(*target) ? GetItemOpDatas(itemType, heroBonus, 0, GetItemOpCat(*target)) : nullptr;
    const ItemBuffOpData* old = templates ? RowAt(*templates, GetItemOpIdx(*target)) : nullptr;
    if (!old) return candidates;
    // The target is left out by its whole value, so its own index does not count as taken and
    // remains a candidate.
    const auto isTaken = [&](int32_t idx) {
        return std::any_of(ops.begin(), ops.end(), [&](int32_t op) {
            return op != *target && GetItemOpCat(op) == GetItemOpCat(*target) && GetItemOpIdx(op) == idx;
        });
    };
    for (int32_t idx = 0; idx < int32_t(templates->size()); ++idx) {
        const ItemBuffOpData* op = RowAt(*templates, idx);
        if (op && op->groupId == old->groupId && !isTaken(idx)) candidates.push_back(idx);
    }
    // The present option alone is no change. For a target with index 2, the candidates {2} become
    // empty, but {2, 5} stay as they are, so index 2 can be drawn again with a new potential.
    if (candidates.size() == 1 && candidates[0] == GetItemOpIdx(*target)) candidates.clear();
    return candidates;
}

// Draws the new index first and its seed second; swapping the two would give other results from
// the same generator state. Without candidates the options come back unchanged and nothing is
// drawn.
List<int32_t> Util::ChangeOps(MersenneTwister& random, int32_t itemType, int32_t itemRarity, int32_t heroBonus, const List<int32_t>& ops,
                              int32_t targetIdx) {
    constexpr int32_t ChangeOpTable = 202;
    const List<int32_t> candidates = GetOpChangeCandidateIdxs(itemType, heroBonus, ops, targetIdx);
    if (candidates.empty()) return ops;
    const int32_t idx = candidates[size_t(random.Next(0, int32_t(candidates.size()) - 1))];
    const Tuple2 range = ItemRows().GetPotentialRange(itemType, itemRarity, ChangeOpTable);
    // Both ends are raised to at least 0, so a missing range still gives the draw a usable span.
    const auto seedOf = [](int32_t potential) { return MakeItemOpSeeds(std::max(0, potential)); };  // -1: the table has none
    List<int32_t> changed(ops.begin(), ops.end());
    // A reference into the copy, so the assignment below changes the returned list and not the
    // caller's. The category is kept; index and seed are replaced.
    int32_t& op = changed[size_t(targetIdx)];
    op = MakeOpVal(GetItemOpCat(op), idx, random.Next(seedOf(range.x), seedOf(range.y)));
    return changed;
}

// ---- awakening and potentials ----

bool Util::CanAwakening(int32_t itemType, int32_t awkLevel) {
    // Level rows are keyed by the level an item leaves, not the one it reaches. With maxAwkLevel
    // 5, an item at 4 needs a row for 4, and one at 5 is refused before any lookup.
    const ItemAwakeningData* rules = ItemRows().itemAwakeningData.get();
    const ItemAwakeningItemData* item = rules && awkLevel < rules->maxAwkLevel ? rules->FindItemData(itemType) : nullptr;
    return item && item->FindLevelData(awkLevel);
}

bool Util::CanEnchantItemPotential(const ItemSchema& item, int32_t targetIdx) {
    return TraitLimits::OfPotential(item, targetIdx) == TraitLimit::None;
}
// Gives the first reason why an option's potential can't be raised. Wear that can't be charged
// away comes first, while wear that can is held back to the end, so that lacking rarity or
// awakening is reported before it.
TraitLimit TraitLimits::OfPotential(const ItemSchema& item, int32_t targetIdx) {
    const ItemPotentialEnchantData* rules = ItemRows().itemPotentialEnchantData.get();
    const ItemPotentialEnchantItemData* row =
        rules && !ItemTypeUtil::HasFixedPotential(item.type) ? rules->FindItemData(item.type) : nullptr;
    const int32_t* op = item.ops.At(targetIdx);
    if (!row || !op || !IsMainOrHeroBonus(*op)) return TraitLimit::Never;
    // An item without a potenEnc record counts as never enchanted: full durability and no charges
    // used.
    const bool isWhole = DurabilityLeft(item.potenEnc ? item.potenEnc->dur : -1, rules->maxDurability) >= rules->reqDurability;
    const TraitLimit wear = isWhole ? TraitLimit::None : Worn(item.potenEnc ? item.potenEnc->chargeCnt : 0, rules->maxDurabilityChargeCnt);
    if (wear == TraitLimit::WornOut) return wear;
    const ItemPotentialEnchantRankData* rank = row->FindRankDataByOpSeed(*op);
    // No rank covers the option's potential, which is taken to mean that there is no higher step.
    if (!rank) return TraitLimit::Best;
    if (item.rarity < rank->reqRarity) return TraitLimit::Rarity;
    return item.awkLevel < rank->reqAwkLevel ? TraitLimit::Awakening : wear;
}

// Returns the option with its raised seed, or -1 where no row, no chance table or no usable draw
// is found. The item itself is not touched; storing the value is up to the caller.
int32_t Util::EnchantItemPotential(int32_t itemType, const List<int32_t>& ops, const List<int32_t>& matOps, int32_t targetIdx,
                                   MersenneTwister& random) {
    const ItemPotentialEnchantData* rules = ItemRows().itemPotentialEnchantData.get();
    const ItemPotentialEnchantItemData* row = rules && !ItemTypeUtil::HasFixedPotential(itemType) ? rules->FindItemData(itemType) : nullptr;
    const int32_t* op = ops.At(targetIdx);
    const ItemPotentialEnchantRankData* rank = row && op ? row->FindRankDataByOpSeed(*op) : nullptr;
    // The average potential of the material's options picks the chance table, while the target's
    // own potential picks the rank.
    const auto* table = rank ? rank->FindChanceTable(GetItemPotentialValue(GetItemPotentialAvgRate(matOps))) : nullptr;
    if (!table) return -1;
    List<int32_t> chances = Empty;
    // Empty entries go in with chance 0 and are not skipped, because the drawn index must still
    // point at the same place in the table.
    for (const auto& chance : *table) chances.push_back(chance ? chance->chance : 0);
    const ItemPotentialEnchantChanceData* drawn = RowAt(*table, GotchaSelector::SelectIndex(random, chances));
    if (!drawn || !drawn->incRange) return -1;
    const int32_t more = MakeItemOpSeeds(random.Next(drawn->incRange->x, drawn->incRange->y));
    // The seed is held to 65535, the most 16 bits can carry: 65000 raised by 1000 gives 65535.
    // Category and index stay those of the old option.
    return SetItemOpSeed(*op, std::min(65535, GetItemOpSeed(*op) + more));
}

const ItemAwakeningItemData* ItemAwakeningData::FindItemData(int32_t itemType) const {
    return FindRow(itemDatas, &ItemAwakeningItemData::itemType, itemType);
}
const ItemAwakeningLevelData* ItemAwakeningItemData::FindLevelData(int32_t awkLevel) const {
    return FindRow(awkLevelDatas, &ItemAwakeningLevelData::awkLevel, awkLevel);
}
int32_t ItemAwakeningLevelData::GetChance(int32_t matItemAwkLevel) const { return ValueNear(chanceByMatAwkLevels, matItemAwkLevel); }
int32_t ItemAwakeningLevelData::GetIncMileage(int32_t matItemAwkLevel) const { return ValueNear(mileageByMatAwkLevels, matItemAwkLevel); }
bool ItemAwakeningLevelData::GetAwkLevelUpResultRandomly(int32_t matItemAwkLevel, MersenneTwister& random) const {
    // Chances are counted in thousandths. With 250, the draws 1 to 250 succeed, one in four; 0
    // never succeeds and 1000 always does.
    return random.Next(1, 1000) <= GetChance(matItemAwkLevel);
}

// Writes through the caller's four references, or leaves all of them alone when CanGrow refuses
// the present awakening level.
void ItemActorGrowTicketData::GrowActor(int32_t& grade, int32_t& encLevel, int32_t& encExp, int32_t& awkLevel) const {
    if (!CanGrow(awkLevel)) return;
    awkLevel = growAwkLevel;
    grade = ActorBalanceData::GetActorMaxGrade();
    // The highest enchant level depends on the grade, so the grade has to be set before this.
    encLevel = ActorRows().GetActorMaxEnchantLevel(grade);
    encExp = 0;
}

const ItemPotentialEnchantItemData* ItemPotentialEnchantData::FindItemData(int32_t itemType) const {
    return FindRow(itemDatas, &ItemPotentialEnchantItemData::itemType, itemType);
}

static bool Covers(const Ptr<Tuple2>& range, int32_t potential) { return range && range->IsInRange(potential); }

const ItemPotentialEnchantRankData* ItemPotentialEnchantItemData::FindRankDataByOpSeed(int32_t seed) const {
    return FindRankDataByOpRate(Util::ConvertSeedToRate(seed));
}
// Ranges are compared as whole potential values, so the rate is converted first. Should two ranges
// overlap, the earlier rank wins. Null means that no range covers the value.
const ItemPotentialEnchantRankData* ItemPotentialEnchantItemData::FindRankDataByOpRate(float rate) const {
    const int32_t potential = Util::GetItemPotentialValue(rate);
    for (const auto& rank : rankDatas)
        if (rank && Covers(rank->potenRange, potential)) return rank.get();
    return nullptr;
}
// Reads only the first rank, as its counterpart reads only the last, so both lean on rankDatas
// being sorted by rising potential. 0 stands for no ranks or no range.
int32_t ItemPotentialEnchantItemData::GetMinEnchantablePotential() const {
    const ItemPotentialEnchantRankData* first = RowAt(rankDatas, 0);
    return first && first->potenRange ? first->potenRange->x : 0;
}
int32_t ItemPotentialEnchantItemData::GetMaxEnchantablePotential() const {
    const ItemPotentialEnchantRankData* last = RowAt(rankDatas, std::ssize(rankDatas) - 1);
    return last && last->potenRange ? last->potenRange->y : 0;
}

// A material beyond either end of the table uses the nearest row: with rows for 1-10 and 11-20, a
// potential of 25 takes the second and 0 the first. A gap between rows gives null. The pointer
// leads into this record and is good only as long as the record lives.
const List<Ptr<ItemPotentialEnchantChanceData>>* ItemPotentialEnchantRankData::FindChanceTable(int32_t matPoten) const {
    for (const auto& row : chanceByMaterialTable)
        if (row && Covers(row->potenRange, matPoten)) return &row->chanceTable;
    const auto *first = RowAt(chanceByMaterialTable, 0), *last = RowAt(chanceByMaterialTable, std::ssize(chanceByMaterialTable) - 1);
    if (first && first->potenRange && matPoten < first->potenRange->x) return &first->chanceTable;
    if (last && last->potenRange && matPoten > last->potenRange->y) return &last->chanceTable;
    return nullptr;
}
// Spans the increases of all successful entries: 0-0, 2-4 and 5-9 give 2 to 9. If none counts, the
// starting values come back with x above y, which callers must be ready for.
Tuple2 ItemPotentialEnchantRankData::GetPotenIncRangeMinMaxWhenSuccess(int32_t matPoten) const {
    Tuple2 span{INT32_MAX, INT32_MIN};
    if (const auto* table = FindChanceTable(matPoten))
        for (const auto& chance : *table) {
            if (!chance || !chance->incRange || chance->incRange->x == 0 || chance->incRange->y == 0) continue;
            span.x = std::min(span.x, chance->incRange->x);
            span.y = std::max(span.y, chance->incRange->y);
        }
    return span;
}
// Adds up the raw chances of the entries that can raise the potential; only an entry of 0 to 0
// counts as failure. The sum is not divided by the table's total.
int32_t ItemPotentialEnchantRankData::GetSuccessChance(int32_t matPoten) const {
    int32_t sum = 0;
    if (const auto* table = FindChanceTable(matPoten))
        for (const auto& chance : *table)
            if (chance && chance->incRange && (chance->incRange->x != 0 || chance->incRange->y != 0)) sum += chance->chance;
    return sum;
}

// ---- mixing ----

const ItemMixRarityData* ItemMixData::FindMixRarityData(int32_t matRarity) const {
    return FindRow(rarityDatas, &ItemMixRarityData::matRarity, matRarity);
}

// Compares every material with the first, then checks number and level against the row for that
// kind and rarity. The entries themselves must not be null, as only their data is tested.
CanMixItemResultType Util::CanMixItem(const List<Ptr<ItemSchema>>& materials) {
    using enum CanMixItemResultType;
    if (materials.empty()) return IncorrectMaterialNum;
    const ItemData* first = materials[0]->CachedItemData();
    for (const auto& material : materials) {
        const ItemData* data = material->CachedItemData();
        if (!data || !first) return Err;
        if (data->kindType != first->kindType || material->rarity != materials[0]->rarity) return NotSameKindMaterials;
    }
    const ItemMixData* mix = ItemRows().FindItemMixData(ItemKindType(first->kindType));
    const ItemMixRarityData* row = mix ? mix->FindMixRarityData(materials[0]->rarity) : nullptr;
    if (!row) return Err;
    // The number must match exactly; surplus materials are refused as well as missing ones.
    if (std::ssize(materials) != row->reqMatNum) return IncorrectMaterialNum;
    const bool isGrownUp =
        std::all_of(materials.begin(), materials.end(), [](const auto& one) { return one->level >= one->CachedMaxLevel(); });
    // The level matters only where the row asks for MaxLevel; otherwise materials of any level
    // will do.
    return row->materialLevelCondType == int32_t(MaterialLevelCondType::MaxLevel) && !isGrownUp ? IncorrecMaterialLevel : OK;
}

// Draws the type, then the level where needed, then whatever the new item rolls, all from one
// generator, so this order is part of the result. Null means that no type was drawn.
Ptr<ItemSchema> Util::MixItems(const ItemMixRarityData& row, const List<int32_t>& matLevels, MersenneTwister& random) {
    const Tuple2* drawn = GotchaSelector::SelectTuple(random, row.resultItemTypeAndChances);
    if (!drawn) return nullptr;
    int32_t level = 1;
    if (row.resultItemLevelType == int32_t(ResultItemLevelType::MinMaxLevelOfMats) && !matLevels.empty()) {
        // Materials at levels 10, 20 and 30 give any level from 10 to 30, both ends included.
        // Without this rule, or without levels, the item starts at 1.
        const auto [lowest, highest] = std::minmax_element(matLevels.begin(), matLevels.end());
        level = random.Next(*lowest, *highest);
    }
    const bool isBetter = row.resultItemRarityType == int32_t(ResultItemRarityType::Upgrade);
    // isBetter adds as 0 or 1: rarity 3 becomes 4 on an upgrade and stays 3 otherwise.
    return CreateDefaultEquipment({.itemType = drawn->x, .rarity = row.matRarity + isBetter, .level = level}, random);
}

// Entries of the first list win over those with the same _id in the second. The search runs over
// the growing result, so repeats within the second list are dropped too.
List<Ptr<ItemSchema>> Util::MergeItemSchemas(const List<Ptr<ItemSchema>>& sources, const List<Ptr<ItemSchema>>& itemSchemas) {
    List<Ptr<ItemSchema>> merged(sources.begin(), sources.end());
    for (const auto& item : itemSchemas)
        if (item && !FindRecord(merged, &ItemSchema::_id, item->_id)) merged.push_back(item);
    return merged;
}

}  // namespace game
