/*
 * Computes what growth does to items and alchemy runs: experience, gold, new levels, rewards for
 * taking apart, and slot bonuses. Enchanting starts from the row that FindEnchantRarityData picks
 * by rarity and type. Materials are valued piece by piece, and the row's experience table turns
 * the sum into a level and a remainder. Alchemy adds up the bonuses of the heroes in its slots and
 * caps the sum. The methods are const and leave the schemas they read unchanged; an absent row
 * leads to a neutral result such as 0, null or an unweighted price.
 */
#include "core/Numbers.h"
#include "data/ExpRecords.h"
#include "data/ForgeRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/Rows.h"
#include "data/TeamRecords.h"

// Enchanting, upgrading and alchemy. The server decides; the client shows these numbers before it asks and applies them after the answer.

namespace game {
namespace {

struct EnchantFamily {
    // May be null; CalcEnchantGoldCost then uses a weight of 1.
    const ItemEnchantCostData* costs;
    // Refers into the ItemBalanceData given to FamilyOf, so an EnchantFamily must not outlive it.
    const List<int32_t>& minGrades;
};
// Equipment is the fallback: a type that is no rune, pet or ElStone, even an unknown one, gets the
// equipment costs and grades.
EnchantFamily FamilyOf(const ItemBalanceData& data, int32_t itemType) {
    if (ItemTypeUtil::IsRune(itemType)) return {data.runeEnchantCostData.get(), data.runeEnchantMatMinGradeDatas};
    if (ItemTypeUtil::IsPet(itemType)) return {data.petEnchantCostData.get(), data.petEnchantMatMinGradeDatas};
    if (ItemTypeUtil::IsElStone(itemType)) return {data.elStoneEnchantCostData.get(), data.elStoneEnchantMatMinGradeDatas};
    return {data.equipEnchantCostData.get(), data.equipEnchantMatMinGradeDatas};
}

}  // namespace

// The grade is accepted but plays no part; rarity and type pick the table. The result is 0 when
// there is no row or no table.
int32_t ItemBalanceData::CalcRequiredEnchantExpAmount(int32_t itemType, int32_t, int32_t rarity, int32_t level) const {
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    return row && row->expTable ? row->expTable->CalcMaxExp(level) : 0;
}

int32_t ItemBalanceData::CalcEnchantMaterialExpAmount(int32_t itemType, int32_t, int32_t rarity, int32_t level) const {
    if (ItemTypeUtil::IsEnchantStone(itemType)) {
        const ItemData* data = FindItemData(itemType);
        // Stones are valued by the maxRarity of their template, not by the rarity passed in. A
        // stone without a row here falls through to the general calculation below.
        const EnchantStoneExpData* stone = data ? FindRow(enchantStoneExpDatas, &EnchantStoneExpData::rarity, data->maxRarity) : nullptr;
        if (stone) return stone->exp;
    }
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    if (!row) return 0;
    // What went into its own levels, counted from level 1 whatever the table's first level is.
    const ExpTableData* table = row->expTable.get();
    int64_t gathered = 0;
    if (table && level > 1) gathered = int64_t(table->CalcTotalExp(level)) - (table->isZeroBased ? table->CalcMaxExp(0) : 0);
    // The weight applies to gathered experience alone, not to initialMatExp. With an initial 100,
    // 250 gathered and a weight of 0.5, the piece gives 100 + 125 = 225.
    const float weight = ItemTypeUtil::IsElStone(itemType) ? elStoneMatExpWeight
                         : ItemTypeUtil::IsPet(itemType)   ? petMatExpWeight
                                                           : matExpWeight;
    return Saturated(int64_t(row->initialMatExp) + FloatUtil::ToInt(float(Saturated(gathered)) * weight));
}

// The first parameter, the type of the enchanted item, does not affect the sum. Null entries are
// skipped, and the product with count is formed in 64 bits so that large stacks don't overflow
// before the sum is narrowed.
int32_t ItemBalanceData::CalcEnchantTotalMaterialExpAmount(int32_t, const List<Ptr<ItemSchema>>& matItems) const {
    int64_t sum = 0;
    for (const Ptr<ItemSchema>& item : matItems)
        if (item) sum += int64_t(CalcEnchantMaterialExpAmount(item->type, item->grade, item->rarity, item->level)) * item->count;
    return Saturated(sum);
}

int32_t ItemBalanceData::CalcEnchantGoldCost(int32_t itemType, int32_t expAmount, int32_t rarity) const {
    const ItemEnchantCostData* costs = FamilyOf(*this, itemType).costs;
    // Rarities start at 1 and the list at 0, hence the subtraction. A rarity without an entry
    // costs one gold per point: 200 experience costs 200, or 300 at a weight of 1.5.
    return FloatUtil::ToInt(float(expAmount) * (costs ? costs->goldWeightPerRarity.ValueAt(int64_t(rarity) - 1, 1.0f) : 1.0f));
}

// `type`, `rarity`, `level` and `exp` describe the item being enchanted, while itemList holds the
// materials. Each material's experience comes from its own type and rarity, but its gold from
// those of the target.
int32_t ItemBalanceData::CalcEnchantCostResult(const List<Ptr<ItemSchema>>& itemList, int32_t type, int32_t rarity, int32_t level,
                                               int32_t exp) const {
    int64_t gold = 0, incExp = 0;
    for (const Ptr<ItemSchema>& item : itemList) {
        if (!item) continue;
        const int32_t one = CalcEnchantMaterialExpAmount(item->type, item->grade, item->rarity, item->level);
        // The price is turned into whole gold per piece and only then multiplied by count. Pricing
        // the summed experience instead could give a slightly different total.
        gold += int64_t(CalcEnchantGoldCost(type, one, rarity)) * item->count;
        incExp += int64_t(one) * item->count;
    }
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, type);
    // Without a table the leftover can't be known, so the full price stands.
    if (!row || !row->expTable) return Saturated(gold);
    const ExpTableData::Result result = row->expTable->CalcNewLevelAndExp(level, row->enchantMaxLevel, exp, Saturated(incExp));
    // Takes back the gold for experience that found no level. If 1000 points at a weight of 2 cost
    // 2000 and 300 of them remain at the highest level, 600 is taken off and 1400 is left.
    if (result.level == row->enchantMaxLevel) gold -= CalcEnchantGoldCost(type, result.remainExp, rarity);
    return Saturated(gold);
}

// Entry 0 belongs to grade 1. A grade outside the list gets the default of ValueAt.
int32_t ItemBalanceData::FindEnchantMatMinGrade(int32_t itemType, int32_t grade) const {
    return FamilyOf(*this, itemType).minGrades.ValueAt(int64_t(grade) - 1);
}

ItemBalanceData::LevelAndExp ItemBalanceData::CalcEnchantNewLevelAndExp(int32_t itemType, int32_t, int32_t rarity, int32_t curLevel,
                                                                        int32_t maxLevel, int32_t curExp, int32_t incExp) const {
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    // Zeros mean that there is no table, not a new state of the item, so they must not be stored.
    // CalcNewItemLevelAndExp tests the same condition first and keeps the old values.
    if (!row || !row->expTable) return {0, 0};
    const ExpTableData::Result result = row->expTable->CalcNewLevelAndExp(curLevel, maxLevel, curExp, incExp);
    return {result.level, result.exp};
}

ItemBalanceData::LevelAndExp ItemBalanceData::CalcNewItemLevelAndExp(int32_t itemType, int32_t grade, int32_t rarity, int32_t oldLevel,
                                                                     int32_t oldExp, int32_t incExp) const {
    const ItemEnchantRarityData* row = FindEnchantRarityData(rarity, itemType);
    if (!row || !row->expTable) return {oldLevel, oldExp};  // not 0: callers store what they get
    // With an enchantMaxLevel of 10, an item below its top grade may reach 11, while one at its
    // top grade stops at 10.
    const int32_t cap = grade < GetMaxGradeByRarity(rarity) ? row->enchantMaxLevel + 1 : row->enchantMaxLevel;
    const LevelAndExp result = CalcEnchantNewLevelAndExp(itemType, 0, rarity, oldLevel, cap, oldExp, incExp);
    // At the cap the remaining experience is dropped, so no item stands there with a part of a
    // further level.
    return result.level >= cap ? LevelAndExp{cap, 0} : result;
}

bool ItemBalanceData::IsMaxEnchant(int32_t, int32_t rarity, int32_t maxLevel, int32_t beforeGrade, int32_t afterGrade,
                                   int32_t afterLevel) const {
    // A rise in grade is enough by itself, whatever the level afterwards. Without one, the item
    // must stand exactly at maxLevel and at the top grade of its rarity.
    return beforeGrade < afterGrade || (afterLevel == maxLevel && afterGrade == GetMaxGradeByRarity(rarity));
}
// Passing the item twice rules out a rise in grade, so only level and top grade decide.
bool ItemBalanceData::IsMaxEnchant(const ItemSchema& source) const { return IsMaxEnchant(source, source); }
bool ItemBalanceData::IsMaxEnchant(const ItemSchema& source, const ItemSchema& compare) const {
    // The lower grade counts as the earlier state, and the lower level decides when grades are
    // equal. Grade comes first because an item at grade 3, level 1 is further on than one at grade
    // 2, level 10.
    const bool sourceFirst = source.grade != compare.grade ? source.grade < compare.grade : source.level <= compare.level;
    const ItemSchema &before = sourceFirst ? source : compare, &after = sourceFirst ? compare : source;
    return IsMaxEnchant(before.type, before.rarity, FindEnchantMaxLevel(before.rarity, before.type), before.grade, after.grade,
                        after.level);
}

ItemBalanceData::CanUpgradeItemResult ItemBalanceData::CanUpgradeItem(int32_t itemType, int32_t itemRarity, int32_t itemLevel) const {
    const ItemUpgradeData* upgrade = FindItemUpgradeData(itemType, itemRarity);
    if (!upgrade) return CanUpgradeItemResult::NoData;
    // Reaching matItemLevel exactly is enough.
    return itemLevel < upgrade->matItemLevel ? CanUpgradeItemResult::NotEnoughLevel : CanUpgradeItemResult::Ok;
}
bool ItemBalanceData::CanEnchantItem(int32_t itemType) const {
    const ItemData* data = FindItemData(itemType);
    // A type without a template can't be enchanted either.
    return data && !data->IsNotEnchantable();
}

const ItemDisassembleData* ItemBalanceData::FindItemDisassembleData(int32_t type) const { return FindRow(itemDisassembleMap, type); }
const List<Ptr<RewardGenData>>* ItemDisassembleData::FindRewardGens(int32_t rarity) const {
    const ItemDisassembleRewardData* row = FindRow(rewardDatas, &ItemDisassembleRewardData::reqRarity, rarity);
    // Null means that this rarity has no row; a row with nothing in it gives an empty list
    // instead. The pointer leads into the row, so it is valid only while the row lives.
    return row ? &row->rewardGens : nullptr;
}
const Dict<int32_t, List<Ptr<RewardGenData>>>* ItemDisassembleCommonData::FindRuneExtraRewardGensMap(int32_t rarity) const {
    const ItemDisassembleRuneExtraRewardData* row = FindRow(runeExtraRewardDatas, &ItemDisassembleRuneExtraRewardData::reqRarity, rarity);
    return row ? &row->runeExtraRewardGensByRoleType : nullptr;
}
const List<Ptr<GameResourceData>>& ItemBalanceData::GetItemDisassembleCosts() const {
    // The method returns a reference, so the empty list has to outlive the call.
    static const List<Ptr<GameResourceData>> none;
    return itemDisassembleCommonData ? itemDisassembleCommonData->costs : none;
}

// ---- alchemy ----

const AlchemyData* ItemBalanceData::FindAlchemyData(GameResourceType gameResourceType, int32_t itemType) const {
    const bool anyItem = gameResourceType != GameResourceType::Item;  // points of a kind are all alike
    for (const Ptr<AlchemyData>& row : alchemyDatas)
        if (row->gameResourceType == int32_t(gameResourceType) && (anyItem || row->itemType == itemType)) return row.get();
    return nullptr;
}

int32_t ItemBalanceData::FindAlchemyAmountBonus(int32_t grade, int32_t awkLevel) const {
    // From awakening level 1 on, the grade no longer matters: the same list is searched by
    // awkLevel instead.
    const AlchemyAmountBonusData* row = awkLevel < 1 ? FindRow(alchemyAmountBonusDatas, &AlchemyAmountBonusData::grade, grade)
                                                     : FindRow(alchemyAmountBonusDatas, &AlchemyAmountBonusData::awkLevel, awkLevel);
    return row ? row->increaseRate : 0;
}

int32_t ItemBalanceData::CapAlchemyBonus(const AlchemySchema& schema, int64_t bonus) const {
    const AlchemyData* data = FindAlchemyData(GameResourceType(schema.gameResourceType), schema.itemType);
    // Without a row for this product there is no cap. With a maxAmountBonusRate of 100, a sum of
    // 130 becomes 100.
    return Saturated(data ? std::min<int64_t>(bonus, data->maxAmountBonusRate) : bonus);
}
int32_t ItemBalanceData::GetAlchemyTotalAmountBonus(const AlchemySchema& schema) const {
    int64_t sum = 0;
    for (const Ptr<AlchemyActorSlotSchema>& slot : schema.slots)
        if (slot) sum += FindAlchemyAmountBonus(slot->grade, slot->awkLevel);
    return CapAlchemyBonus(schema, sum);
}
int32_t ItemBalanceData::GetAlchemyTotalAmountBonus(const AlchemySchema& schema, const TeamSchema& teamSchema) const {
    int64_t sum = 0;
    for (const Ptr<AlchemyActorSlotSchema>& slot : schema.slots) {
        // Heroes are matched by race. A slot whose hero isn't in the team adds nothing, even if
        // the slot recorded a grade.
        const ActorSchema* actor = slot ? FindRow(teamSchema.actors, &ActorSchema::race, slot->race) : nullptr;
        if (actor) sum += FindAlchemyAmountBonus(actor->grade, actor->awkLevel);
    }
    return CapAlchemyBonus(schema, sum);
}

int64_t ItemBalanceData::GetAlchemyImmediateCostCount(int64_t remainedTime) const {
    const int64_t unit = alchemyImmediateData ? alchemyImmediateData->remainedTime : 0;
    // Rounds up, so a started unit is charged in full: with a unit of 60000, 60000 left gives 1
    // and 90000 gives 2. The first test also keeps a unit of 0 from being divided by.
    return unit <= 0 || remainedTime <= 0 ? 0 : remainedTime / unit + (remainedTime % unit != 0);
}

int32_t ItemBalanceData::GetUnlockedAlchemySlotCount(int32_t level) const {
    // The first range that holds the level decides, so ranges should not overlap. A level outside
    // all of them gives 0 slots.
    for (const Ptr<AlchemySlotData>& row : alchemySlotDatas)
        if (row->levelRange && row->levelRange->IsInRange(level)) return row->count;
    return 0;
}
// slotIdx counts from 0, so index 2 needs a row with a count of at least 3. The lower end of the
// first such range is returned, which is the earliest level only if the rows ascend; 0 means that
// no row opens the slot.
int32_t ItemBalanceData::GetUnlockedAlchemySlotLevel(int32_t slotIdx) const {
    for (const Ptr<AlchemySlotData>& row : alchemySlotDatas)
        if (row->levelRange && row->count > slotIdx) return row->levelRange->x;
    return 0;
}

}  // namespace game
