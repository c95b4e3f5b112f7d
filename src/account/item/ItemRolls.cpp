/*
 * Creates equipment with random options. CreateDefaultEquipment fixes rarity, grade and levels
 * first, since the numbers of options depend on the rarity; then MakeItemOps picks options with a
 * seed of 0, and AssignOpSeeds gives them their strength at the end. ExpandAllOps runs the same
 * two steps over options that exist already. Randomness comes from the caller's generator, so the
 * order of the draws is part of the result. The small helpers read packed option values and turn
 * rolls into percentages and skill levels.
 */
#include <algorithm>
#include <cmath>
#include <cstdio>

#include "account/economy/DistributedTables.h"
#include "account/economy/GotchaSelector.h"
#include "account/economy/RewardSources.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "core/Numbers.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "data/Rows.h"

// The options of new equipment: which, how strong, and for which heroes.

namespace game {

using Util = ItemSchemaUtil;
using Category = ItemBuffOpCategoryType;
using Templates = List<Ptr<ItemBuffOpData>>;

// ---- options and their strength ----

const Templates* Util::GetItemOpDatas(int32_t itemType, int32_t heroBonus, int32_t setBonus, int32_t opCat) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    if (!items) return nullptr;
    // Points into the balance row, so the caller gets no copy; a missing row gives null rather
    // than an empty list.
    const auto listOf = [](const auto* row) { return row ? &row->buffOps : nullptr; };
    switch (Category(opCat)) {
        case Category::Default:
            return listOf(items->FindItemData(itemType));
        case Category::HeroBonus:
            return listOf(items->FindHeroBonusData(heroBonus));
        case Category::SetBonus:
            return listOf(items->FindSetBonusData(setBonus));
        default:
            return nullptr;
    }
}
int32_t Util::GetItemOpGroupId(int32_t itemType, int32_t heroBonus, int32_t setBonus, int32_t opCat, int32_t opIdx) {
    const Templates* list = GetItemOpDatas(itemType, heroBonus, setBonus, opCat);
    const ItemBuffOpData* op = list ? RowAt(*list, opIdx) : nullptr;  // an item made by other data may point beyond it
    return op ? op->groupId : int32_t(ItemBuffOpGroupID::Invalid);
}
// Group ids are compared only within one category, because each category has its own list of rows.
bool Util::IsSameGroupBuffOp(int32_t itemType, int32_t heroBonus, int32_t setBonus, int32_t opA, int32_t opB) {
    const int32_t cat = GetItemOpCat(opA);
    return cat == GetItemOpCat(opB) && GetItemOpGroupId(itemType, heroBonus, setBonus, cat, GetItemOpIdx(opA)) ==
                                           GetItemOpGroupId(itemType, heroBonus, setBonus, cat, GetItemOpIdx(opB));
}

// Gives tenths of a percent. A rate of 0.1235 becomes the text 12.35, then 123.5, then 124. Going
// through text drops the digits in which single precision is off, which could otherwise push a
// half to the wrong side.
int32_t Util::GetItemPotentialValue(float rate) {
    // Seven digits first, then one behind the point, halves up: as players have always seen it.
    char digits[32];
    std::snprintf(digits, sizeof digits, "%.7g", double(rate * 100));
    return int32_t(std::lround(std::strtod(digits, nullptr) * 10));
}
// A value of 873 reads 87.3 and 1000 reads 100.0, so the decimal shows even when it is 0.
String Util::BuildItemBuffOpPotentialStr(float rate) {
    const int32_t value = GetItemPotentialValue(rate);
    return std::to_string(value / 10) + "." + std::to_string(value % 10);
}
float Util::GetItemPotentialAvgRate(const List<int32_t>& ops) {
    float sum = 0;
    int count = 0;
    for (const int32_t op : ops) {
        // AssignOpSeeds gives set options no roll, and their 0 would pull the mean down.
        if (GetItemOpCat(op) == int32_t(Category::SetBonus)) continue;
        sum += ConvertSeedToRate(op);
        ++count;
    }
    return count > 0 ? sum / float(count) : 0;
}

// Linear from x at rate 0 to y at rate 1: for 1 to 5, a rate of 0.5 gives 1 + 0.5 * 4 = 3.
// Clamping the rate keeps the level within the range.
static int32_t LevelIn(const Tuple2& range, float rate) {
    return FloatUtil::ToInt(float(range.x) + std::clamp(rate, 0.0f, 1.0f) * float(range.y - range.x));
}
int32_t Util::CalcRuneSkillLevel(int32_t rarity, float potenRate) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    return items ? LevelIn(items->GetRuneSkillLevelRangeByRarity(rarity), potenRate) : 0;
}
int32_t Util::CalcTalismanSkillLevel(int32_t rarity, float potenRate) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    return items ? LevelIn(items->GetTalismanSkillLevelRangeByRarity(rarity), potenRate) : 0;
}

namespace {

template <class T>
T TakeAt(List<T>& list, int32_t index) {
    // Copied out first, since the erase moves the later elements down. The index must lie within
    // the list.
    const T taken = list[size_t(index)];
    list.erase(list.begin() + index);
    return taken;
}
// Both ends of Next are included, hence the -1. The list must not be empty.
int32_t Draw(MersenneTwister& random, const List<int32_t>& from) { return random.Next(0, int32_t(from.size()) - 1); }

// ---- which options: one of each layer from the lowest on, then free ones ----

List<int32_t> GetSelectCandidateBuffOpIdxs(const List<int32_t>& picked, const Templates& ops) {
    constexpr int32_t Free = int32_t(ItemBuffOpGroupID::None);
    int32_t highest = Free;
    for (const int32_t idx : picked)
        if (const ItemBuffOpData* op = RowAt(ops, idx)) highest = std::max(highest, op->groupId);
    int32_t group = INT32_MAX;
    // The next layer is the lowest group above those picked, and gaps don't matter: after group 0
    // comes 2 if no row has 1. Once no layer is left, the free options follow.
    for (const auto& op : ops)
        if (op && op->groupId > highest) group = std::min(group, op->groupId);
    if (group == INT32_MAX) group = Free;

    List<int32_t> candidates = Empty;
    // Collects positions in `ops`, since these go into the option value. The check against
    // `picked` matters for free options; a new layer lies above everything picked.
    for (int32_t i = 0; i < int32_t(ops.size()); ++i)
        if (ops[size_t(i)] && ops[size_t(i)]->groupId == group && !picked.Contains(i)) candidates.push_back(i);
    return candidates;
}

// Appends up to `count` options to `ops`. `picked` is a copy that grows with each pick, so the
// caller's list stays as it was. A count of 0 or less adds nothing.
void MakeItemOps(MersenneTwister& random, Category category, int32_t count, List<int32_t> picked, const Templates& templates,
                 List<int32_t>& ops) {
    while (count > 0) {
        List<int32_t> candidates = GetSelectCandidateBuffOpIdxs(picked, templates);
        // The rows can run out before the count is reached; the item then has fewer options.
        if (candidates.empty()) return;
        const bool free = templates[size_t(candidates[0])]->groupId == int32_t(ItemBuffOpGroupID::None);
        // A layer gives one option before the next is looked up, while free options keep coming
        // from the same list. With layers 0 and 1, three free rows and a count of 4, the item gets
        // one from each layer and two free ones.
        do {
            const int32_t idx = TakeAt(candidates, Draw(random, candidates));
            // Seed 0 marks the option as not rolled yet, which is what AssignOpSeeds looks for.
            ops.push_back(Util::MakeOpVal(category, idx, 0));
            picked.push_back(idx);
            --count;
        } while (free && count > 0 && !candidates.empty());
    }
}

// ---- for which heroes ----

bool Suits(int32_t race, int32_t matchingTag) {
    const RaceData* data = RowOf::Race(race);
    return data && Global::CheckType(matchingTag, data->itemMatchingTag);
}
/// The wished ones first, in any order.
List<int32_t> SelectHeroes(MersenneTwister& random, List<int32_t> pool, int32_t count, const List<int32_t>* wished) {
    // Null, not an empty list; CreateDefaultEquipment replaces it before it returns the item.
    if (pool.empty() || count <= 0) return nullptr;
    List<int32_t> selected = Empty, first = Empty;
    if (wished)
        for (const int32_t race : *wished)
            if (const auto found = std::find(pool.begin(), pool.end(), race); found != pool.end()) {
                // Wished heroes leave the pool so that none is drawn from it a second time. A wish
                // outside the pool is dropped.
                first.push_back(race);
                pool.erase(found);
            }
    // `count` runs on across both lists: with 3 to choose and 2 valid wishes, both are taken and
    // one more is drawn. If there are more wishes than places, the draw decides among them.
    for (List<int32_t>* from : {&first, &pool})
        for (; count > 0 && !from->empty(); --count) selected.push_back(TakeAt(*from, Draw(random, *from)));
    return selected;
}

List<int32_t> HeroBonuses(const ItemBalanceData& items, const ItemData& item, int32_t grade, int32_t rarity, int32_t wishedBonus,
                          const List<int32_t>* wishedHeroes) {
    List<int32_t> candidates = Empty;
    for (const int32_t type : item.heroBonusTypes) {
        // A wish of 0 stands for no wish and rules out none of the item's types.
        const ItemHeroBonusData* bonus = wishedBonus == 0 || wishedBonus == type ? items.FindHeroBonusData(type) : nullptr;
        if (!bonus || grade < bonus->reqGrade || rarity < bonus->reqRarity) continue;
        if (!Global::CheckType(bonus->matchingTag, item.matchingTag)) continue;
        const List<int32_t> heroes = Util::FilterHeroesWithMatchingTag(bonus->reqHeroRaceTypes, item.matchingTag);
        if (heroes.empty()) continue;
        // One wished hero is enough, but it must suit the bonus's own tag as well as the item's,
        // by which `heroes` is filtered.
        if (wishedHeroes && !wishedHeroes->empty() && std::none_of(wishedHeroes->begin(), wishedHeroes->end(), [&](int32_t race) {
            return Suits(race, bonus->matchingTag) && heroes.Contains(race);
        }))
            continue;
        candidates.push_back(type);
    }
    return candidates;
}

// ---- how strong ----

const ItemPotentialTableChanceData* PickChanceData(const ItemPotentialTableData& table, MersenneTwister& random, const ItemData& item,
                                                   int32_t rarity, DistributedTables* tables) {
    const auto rows = table.GetChanceDatasByKindTypeAndRarity(item.kindType, rarity);
    if (rows.empty()) return nullptr;
    List<int32_t> chances = Empty;
    // One chance per row, in the same order, so that the drawn index fits `rows`.
    for (const auto* row : rows) chances.push_back(row->chance);
    int32_t index;
    if (tables) {
        // Types that IsExcWeapon accepts share one group whatever their rarity; the others are
        // grouped by rarity.
        const int32_t group = ItemTypeUtil::IsExcWeapon(item.itemType) ? 99 : rarity;
        index = tables->GetDistributedPartition(DistributedTables::GetGroupDatabaseName(table.type, "_poten_", group, chances), chances,
                                                1.0f, random);
    } else {
        index = GotchaSelector::SelectIndex(random, chances);
    }
    const auto* row = rows.At(index);
    return row ? *row : nullptr;
}

/// Gives every option without a roll its own. Together they have the mean that was drawn, or that the older ones have.
void AssignOpSeeds(MersenneTwister& random, const ItemBalanceData& items, const ItemData& item, int32_t tableType, int32_t rarity,
                   List<int32_t>& ops, DistributedTables* tables) {
    if (ItemTypeUtil::HasFixedPotential(item.itemType)) return;
    // Pointers into `ops`, valid only as long as nothing is added to it.
    List<int32_t*> rolled = Empty;
    int64_t sum = 0, known = 0;
    for (int32_t& op : ops) {
        if (Util::GetItemOpCat(op) == int32_t(Category::SetBonus)) continue;
        rolled.push_back(&op);
        sum += Util::GetItemOpSeed(op);
        known += Util::GetItemOpSeed(op) != 0;
    }
    if (rolled.empty()) return;

    // Seeds count in 65536ths, means and spreads in thousandths: 32768 becomes 500.
    const auto thousandths = [](int64_t seed) { return int32_t(seed * 1000 / 65536); };
    int32_t mean = 0, spread = 0;
    if (known > 0) {
        // Older rolls set the mean, the spread stays 0, and no table is drawn from.
        mean = thousandths(sum / known);
    } else {
        const ItemPotentialTableData* table = items.FindPotentialTableData(tableType);
        // A table type without a table of its own falls back to type 0.
        if (!table) table = items.FindPotentialTableData(0);
        const auto* row = table ? PickChanceData(*table, random, item, rarity, tables) : nullptr;
        if (row && row->range) {
            mean = random.Next(std::max(items.itemPotentialMin, row->range->x), std::min(items.itemPotentialMax, row->range->y));
            spread = row->variance;
            // The spread gives way at a limit. Between 0 and 1000, a mean of 950 with a variance
            // of 100 would reach 1050, so the spread shrinks to 50.
            if (mean - spread < items.itemPotentialMin) spread = mean - items.itemPotentialMin;
            else if (mean + spread > items.itemPotentialMax) spread = items.itemPotentialMax - mean;
        }
    }

    // The sum of the offsets from the mean so far, to which older rolls add theirs too.
    int32_t drift = 0;
    for (int32_t k = 0; k < int32_t(rolled.size()); ++k) {
        int32_t& op = *rolled[size_t(k)];
        int32_t offset = thousandths(Util::GetItemOpSeed(op)) - mean;
        if (Util::GetItemOpSeed(op) == 0) {
            const int32_t left = int32_t(rolled.size()) - k;
            // The options after this one can make up for at most (left - 1) * spread, so the
            // offset is held to what they can still balance. With three new options and a spread
            // of 50, a first offset of 40 leaves -50 to 10 for the second; if that is -30, the
            // last must be -10, and the sum is 0.
            offset = random.Next(std::max(-spread, (1 - left) * spread - drift), std::min(spread, (left - 1) * spread - drift));
            op = Util::SetItemOpSeed(op, Util::MakeItemOpSeeds(mean + offset));
        }
        drift += offset;
    }
}

}  // namespace

// Keeps the order of the source and drops races that have no row. Without a match the list is
// empty, not null.
List<int32_t> Util::FilterHeroesWithMatchingTag(const List<int32_t>& sourceHeroTypes, int32_t matchingTag) {
    List<int32_t> suited = Empty;
    for (const int32_t race : sourceHeroTypes)
        if (Suits(race, matchingTag)) suited.push_back(race);
    return suited;
}

List<int32_t> Util::FindBonusHeroes(int32_t itemType) {
    const ItemBalanceData& items = ItemRows();
    const ItemData* data = items.FindItemData(itemType);
    List<int32_t> heroes = Empty;
    if (!data) return heroes;
    // The item's own heroes are taken as they stand; only those of its bonuses are filtered by tag
    // and checked against the list.
    for (const auto* own : {&data->talismanReqHeroTypes, &data->runeReqHeroTypes, &data->elStoneReqHeroTypes})
        heroes.insert(heroes.end(), own->begin(), own->end());
    for (const int32_t type : data->heroBonusTypes)
        if (const ItemHeroBonusData* bonus = items.FindHeroBonusData(type))
            for (const int32_t race : FilterHeroesWithMatchingTag(bonus->reqHeroRaceTypes, data->matchingTag))
                if (!heroes.Contains(race)) heroes.push_back(race);
    return heroes;
}
// Gives the first bonus in the item's order that names the race. 0 means none, which HeroBonuses
// in turn reads as no wish. The tags, grade and rarity that HeroBonuses asks for aren't checked
// here.
int32_t Util::FindHeroBonusFor(int32_t itemType, int32_t race) {
    const ItemBalanceData& items = ItemRows();
    const ItemData* data = items.FindItemData(itemType);
    for (const int32_t type : data ? data->heroBonusTypes : List<int32_t>(Empty))
        if (const ItemHeroBonusData* bonus = items.FindHeroBonusData(type); bonus && bonus->reqHeroRaceTypes.Contains(race)) return type;
    return 0;
}

// ---- a new item ----

Ptr<ItemSchema> Util::CreateDefaultEquipment(const EquipmentParam& param, MersenneTwister& random, DistributedTables* tables) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const ItemData* data = RowOf::Item(param.itemType);
    if (!data || !ItemTypeUtil::IsEquipment(param.itemType)) return nullptr;
    // From here on the clamped rarity counts, not the one asked for: it bounds grade and level and
    // sets the numbers of options.
    const int32_t rarity = std::min(std::max(param.rarity, data->minRarity), data->maxRarity);
    const Tuple2* grades = items->FindItemGradeRange(rarity);
    if (!grades) return nullptr;

    const auto item = std::make_shared<ItemSchema>();
    item->_id = Global::CreateObjectId();
    item->type = param.itemType;
    item->rarity = rarity;
    item->grade = std::min(std::max(param.grade, grades->x), grades->y);
    item->level = std::min(std::max(param.level, 1), items->FindEnchantMaxLevel(rarity, param.itemType));
    item->awkLevel = std::min(std::max(param.awkLevel, 0), items->itemAwakeningData ? items->itemAwakeningData->maxAwkLevel : 0);
    item->count = 1;

    int32_t heroNum = 1;
    // For 1 to 3 heroes the remainder is 0 to 2, added to 1. The inner max keeps the divisor at 1
    // or more when y is below x; the outer one gives at least one hero.
    if (const Tuple2* nums = param.heroNums) heroNum = std::max(1, nums->x + random.Next() % (std::max(nums->x, nums->y) - nums->x + 1));

    MakeItemOps(random, Category::Default, items->GetBuffOpCount(data->itemType, rarity), Empty, data->buffOps, item->ops);
    const ItemKindType kind = ItemKindType(data->kindType);
    // These kinds name their heroes in the item data and get neither a hero bonus nor a set.
    if (ItemKindTypeUtil::IsRune(kind) || ItemKindTypeUtil::IsTalisman(kind) || ItemKindTypeUtil::IsElStone(kind)) {
        const ItemElStoneBonusData* bonus =
            ItemTypeUtil::IsElStone(data->itemType) ? items->FindItemElStoneBonusData(data->itemType) : nullptr;
        if (bonus)
            MakeItemOps(random, Category::ElStoneBonus, items->FindElStoneBonusBuffOpCount(data->itemType, rarity), Empty, bonus->buffOps,
                        item->ops);
        const List<int32_t>& heroes = ItemKindTypeUtil::IsRune(kind)       ? data->runeReqHeroTypes
                                      : ItemKindTypeUtil::IsTalisman(kind) ? data->talismanReqHeroTypes
                                                                           : data->elStoneReqHeroTypes;
        item->heroes = SelectHeroes(random, Util::FilterHeroesWithMatchingTag(heroes, data->matchingTag), heroNum, param.fixedHeroes);
    } else {
        // Wishes are followed as far as anything fits them: the heroes outlast the bonus.
        List<int32_t> bonuses = HeroBonuses(*items, *data, item->grade, rarity, param.fixedHeroBonusType, param.fixedHeroes);
        // First the wished bonus is given up, then the wished heroes instead, then both.
        // `fixedHeroes` still goes to SelectHeroes below, so wished heroes who are in the chosen
        // bonus's pool keep their precedence.
        if (bonuses.empty()) bonuses = HeroBonuses(*items, *data, item->grade, rarity, 0, param.fixedHeroes);
        if (bonuses.empty()) bonuses = HeroBonuses(*items, *data, item->grade, rarity, param.fixedHeroBonusType, nullptr);
        if (bonuses.empty()) bonuses = HeroBonuses(*items, *data, item->grade, rarity, 0, nullptr);
        if (!bonuses.empty()) {
            item->heroBonus = bonuses[size_t(Draw(random, bonuses))];
            // HeroBonuses lists only types whose row it found, so the row exists here.
            const ItemHeroBonusData& bonus = *items->FindHeroBonusData(item->heroBonus);
            item->heroes = SelectHeroes(random, Util::FilterHeroesWithMatchingTag(bonus.reqHeroRaceTypes, data->matchingTag), heroNum,
                                        param.fixedHeroes);
            MakeItemOps(random, Category::HeroBonus, items->FindHeroBonusBuffOpCount(data->itemType, rarity), Empty, bonus.buffOps,
                        item->ops);
        }
        List<int32_t> sets = Empty;
        // Types without a row are left out before the draw, because the lookup after it relies on
        // one.
        for (const int32_t type : data->setBonusTypes)
            if (items->FindSetBonusData(type)) sets.push_back(type);
        if (!sets.empty()) {
            item->setBonus = sets[size_t(Draw(random, sets))];
            const size_t count = items->FindSetBonusData(item->setBonus)->buffOps.size();
            // Set options aren't drawn: each row goes onto the item by its position, from which
            // BuildBuffOps works out the rarity that counts.
            for (size_t i = 0; i < count; ++i) item->ops.push_back(MakeOpVal(Category::SetBonus, int32_t(i), 0));
        }
    }
    if (item->heroes.IsNull()) item->heroes = Empty;
    // Only now that all options are there: the rolled ones share one mean, and any added later
    // would stay at seed 0.
    AssignOpSeeds(random, *items, *data, param.potentialTableType, rarity, item->ops, tables);
    if (tables) tables->Save();
    return item;
}

// Fills up what the options lack for the rarity. Those already there keep their place and any roll
// they have; new ones go behind them. An unknown type gives false and leaves `ops` untouched.
bool Util::ExpandAllOps(MersenneTwister& random, int32_t potentialTableType, int32_t itemType, int32_t itemRarity,
                        int32_t itemHeroBonusType, List<int32_t>& ops) {
    const ItemBalanceData* items = BalanceManager::GetItemBalanceData();
    const ItemData* data = RowOf::Item(itemType);
    if (!data) return false;
    const auto picksOf = [&ops](Category category) {
        List<int32_t> picks = Empty;
        for (const int32_t op : ops)
            if (GetItemOpCat(op) == int32_t(category)) picks.push_back(GetItemOpIdx(op));
        return picks;
    };
    const List<int32_t> main = picksOf(Category::Default), hero = picksOf(Category::HeroBonus);
    // With 4 options due and 2 there, 2 are added. The old indexes go along so that no layer or
    // free option is picked twice.
    MakeItemOps(random, Category::Default, items->GetBuffOpCount(itemType, itemRarity) - int32_t(main.size()), main, data->buffOps, ops);
    if (const ItemHeroBonusData* bonus = itemHeroBonusType > 0 ? items->FindHeroBonusData(itemHeroBonusType) : nullptr)
        MakeItemOps(random, Category::HeroBonus, items->FindHeroBonusBuffOpCount(itemType, itemRarity) - int32_t(hero.size()), hero,
                    bonus->buffOps, ops);
    // Without distributed tables, a chance row is drawn by SelectIndex, and only if no option has
    // a roll yet.
    AssignOpSeeds(random, *items, *data, potentialTableType, itemRarity, ops, nullptr);
    return true;
}

}  // namespace game
