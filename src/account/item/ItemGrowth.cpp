/*
 * Changes an item's own numbers as it grows: level, rarity, awakening, potentials and options.
 * Potentials and options each keep a record with a durability that attempts wear down and a charge
 * fills again. Changing options takes two steps, since OfferOps puts the new ones aside and
 * ConfirmOps takes or drops them.
 */
#include "account/item/ItemGrowth.h"

#include <algorithm>

#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/ForgeRecords.h"

namespace game {
namespace {

// The record is made on first use, so an item that was never worked on carries none.
template <class T>
T& Own(Ptr<T>& record) {
    if (!record) record = std::make_shared<T>();
    return *record;
}

template <class State, class Rules>
void Spend(State& state, const Rules& rules) {
    // -1 means untouched and counts as full. With a maximum of 10 and a need of 3, -1 becomes 7,
    // and 2 becomes 0.
    const int32_t left = state.dur == -1 ? rules.maxDurability : state.dur;
    state.dur = std::max(0, left - rules.reqDurability);  // -1 would be as good as new
}
template <class State, class Rules>
void Charge(State& state, const Rules& rules) {
    // Fills up to the maximum whatever was left, and counts the charge.
    state.dur = rules.maxDurability;
    ++state.chargeCnt;
}

}  // namespace

int32_t ItemGrowth::Enchant(ItemSchema& item, const List<Ptr<ItemSchema>>& materials, int32_t randSeed) {
    const int32_t before = item.level;
    const auto grown = ItemRows().CalcNewItemLevelAndExp(item.type, item.grade, item.rarity, item.level, item.exp,
                                                         ItemRows().CalcEnchantTotalMaterialExpAmount(item.type, materials));
    item.level = grown.level;
    item.exp = grown.exp;
    // The seed comes from the caller, so the same item and seed expand to the same options.
    MersenneTwister random(randSeed);
    ItemSchemaUtil::ExpandAllOps(random, 0, item.type, item.rarity, item.heroBonus, item.ops);
    return item.level - before;
}
int32_t ItemGrowth::GetLevelCap(const ItemSchema& item) {
    // The comparison adds 1 while the grade can still rise: a maximum of 20 gives 21 then, and 20
    // at the highest grade.
    return item.CachedMaxLevel() + (item.grade < ItemRows().GetMaxGradeByRarity(item.rarity));
}
void ItemGrowth::Upgrade(ItemSchema& item) {
    ++item.rarity;
    item.level = 1;
    item.exp = 0;
}

// ---- awakening ----

bool ItemGrowth::IsAwakeningFree(const ItemSchema& item) { return item.awkMileage >= ItemRows().itemAwakeningData->maxAwkMileage; }

// Success raises the level and empties the mileage. A failure adds mileage by the material's own
// awakening level, up to the maximum: 90 plus 20 stays at 100 if that is the limit.
void ItemGrowth::Awaken(ItemSchema& item, const ItemSchema* material, bool success) {
    const ItemAwakeningData& rules = *ItemRows().itemAwakeningData;
    const ItemAwakeningItemData* row = rules.FindItemData(item.type);
    const ItemAwakeningLevelData* level = row ? row->FindLevelData(item.awkLevel) : nullptr;
    if (success) {
        ++item.awkLevel;
        item.awkMileage = 0;
    } else if (material && level) {
        item.awkMileage = std::min(rules.maxAwkMileage, item.awkMileage + level->GetIncMileage(material->awkLevel));
    }
}

// ---- potentials ----

bool ItemGrowth::EnchantPotential(ItemSchema& item, int32_t targetIdx, int32_t enchantedOp) {
    // `targetIdx` must be a valid place in `ops`; -1 has no meaning here.
    int32_t& op = item.ops[size_t(targetIdx)];
    // Getting the same option back is how a failure shows. Only that wears the durability down.
    if (op == enchantedOp) {
        Spend(Own(item.potenEnc), *ItemRows().itemPotentialEnchantData);
        return false;
    }
    op = enchantedOp;
    return true;
}
void ItemGrowth::ChargePotentialDurability(ItemSchema& item) { Charge(Own(item.potenEnc), *ItemRows().itemPotentialEnchantData); }

// ---- changed options ----

bool ItemGrowth::HasFullOpChangeMileage(const ItemSchema& item) {
    // An item without a record has no mileage, so it isn't full.
    return item.opChange && item.opChange->mileage >= ItemRows().itemOpChangeData->maxMileage;
}

void ItemGrowth::OfferOps(ItemSchema& item, const List<int32_t>& changedOps, int32_t targetIdx, bool useMileage) {
    ItemOpChangeSchema& changes = Own(item.opChange);
    changes.changedOps = changedOps;
    // An offer is paid for in one way only, with the whole mileage or with durability.
    if (useMileage) changes.mileage = 0;
    else Spend(changes, *ItemRows().itemOpChangeData);
    if (targetIdx == -1) return;
    changes.lastTargetIdx = targetIdx;
    changes.useMileage = useMileage;
}

// Needs an offer from OfferOps first, because accepting copies whatever `changedOps` holds.
// Refusing earns mileage up to the maximum, except when the offer was itself marked as paid with
// mileage.
void ItemGrowth::ConfirmOps(ItemSchema& item, bool changeToNewOp) {
    ItemOpChangeSchema& changes = Own(item.opChange);
    const ItemOpChangeData& rules = *ItemRows().itemOpChangeData;
    if (changeToNewOp) {
        item.ops = changes.changedOps;
        // The place that was changed is remembered as the fixed one; -1 means none was chosen, and
        // the old value stays.
        if (changes.lastTargetIdx != -1) changes.fixedIdx = changes.lastTargetIdx;
    } else if (!changes.useMileage) {
        changes.mileage = std::min(rules.maxMileage, changes.mileage + rules.failureMileage);
    }
    changes.changedOps = nullptr;
    changes.useMileage = false;
}
void ItemGrowth::ChargeOpDurability(ItemSchema& item) { Charge(Own(item.opChange), *ItemRows().itemOpChangeData); }

}  // namespace game
