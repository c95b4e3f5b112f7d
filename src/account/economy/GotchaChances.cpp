/*
 * Turns the weights in a draw's rows into sorted rows of percent. Each of the three queries feeds
 * weights into its own Sums, under a type whose meaning depends on the query, and Percent divides
 * them by their total at the end, so the weights need not add up to 100. OfTiers walks the table
 * twice, because the share of one group depends on the sum over its whole rarity group.
 */
#include "account/economy/GotchaChances.h"

#include <algorithm>
#include <set>

#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"

namespace game {
namespace {

const ItemData* DataOf(const RewardGenData& unit) { return unit.item ? RowOf::Item(unit.item->itemType) : nullptr; }

// Passes over a group that is empty or starts with a null unit, as OfTiers asks units[0] for the
// tier. Later units may still be null, so visitors check them.
template <class Visit>
void ForEachGroup(const GotchaUnitTableData& table, Visit visit) {
    for (const auto& pack : table.groupPacks)
        for (const auto& group : pack->groups)
            if (!group->units.empty() && group->units[0]) visit(*pack, *group);
}

class Sums {
public:
    void Add(int32_t type, double chance) {
        const auto row = std::ranges::find(sums, type, &Sum::type);
        (row == sums.end() ? *sums.insert(row, Sum{type}) : *row).chance += chance;
        all += chance;
    }
    void Set(int32_t type, double chance) {
        std::erase_if(sums, [type](const Sum& sum) { return sum.type == type; });
        Add(type, chance);
    }
    GotchaChances::Rows Percent() const {
        GotchaChances::Rows rows = Empty;
        // Weights 1 and 3 give 25 and 75. With a total of 0 the rows stay, at 0 percent.
        for (const Sum& sum : sums) rows.push_back({sum.type, all > 0 ? float(sum.chance / all * 100) : 0});
        // Rarities from the highest, then money, then all else.
        const auto rank = [](int32_t type) { return type < GotchaChances::Money ? type : -type; };
        // Types 1, 3, 20 and 30 rank as 1, 3, -20 and -30, which puts them in the order 3, 1, 20,
        // 30.
        std::ranges::sort(rows, [&rank](const auto& a, const auto& b) { return rank(a.type) > rank(b.type); });
        return rows;
    }

private:
    struct Sum {
        int32_t type;
        double chance = 0;
    };
    std::vector<Sum> sums;
    double all = 0;
};

}  // namespace

int32_t GotchaChances::TierOf(const RewardGenData& unit) {
    if (unit.point) return Money;
    if (!unit.item) return 0;
    return ItemTypeUtil::IsEquipment(unit.item->itemType) ? unit.item->GetMinRarity(false) : OtherThings;
}
GotchaChances::Rows GotchaChances::OfTiers(const GotchaUnitTableData& table) {
    // A table may say how often each rarity comes. Then its groups only share that.
    Dict<int32_t, double> groupsOf;
    ForEachGroup(table, [&](const auto& pack, const auto& group) { groupsOf[pack.rarityGroup] += std::max(0, group.chance); });
    Sums sums;
    Dict<int32_t, int32_t> counts;
    std::set<int32_t> points;
    bool hasCards = false;
    ForEachGroup(table, [&](const auto& pack, const auto& group) {
        const double all = groupsOf[pack.rarityGroup];
        // If a rarity group has chance 5 and its groups have 30 and 70, the share is 5 / 100 and
        // they add 1.5 and 3.5. Without group chances the groups' own chances go in unscaled.
        const double share = table.groupChances.empty() || all <= 0 ? 1 : double(table.groupChances.ValueOf(pack.rarityGroup)) / all;
        // The first unit alone decides where the whole group's chance goes; the loop below looks
        // at each unit for the counts. Tier 0 stays out of the total too.
        if (const int32_t tier = GotchaChances::TierOf(*group.units[0])) sums.Add(tier, std::max(0, group.chance) * share);
        for (const auto& unit : group.units) {
            if (!unit) continue;
            if (unit->point) points.insert(unit->type);
            const ItemData* item = DataOf(*unit);
            if (!item) continue;
            if (ItemTypeUtil::IsActorCard(item->itemType)) hasCards = true;
            else ++counts[ItemTypeUtil::IsEquipment(item->itemType) ? unit->item->GetMinRarity(false) : OtherThings];
        }
    });
    if (hasCards) ++counts[OtherThings];  // all heroes' cards are one kind
    if (!points.empty()) counts[Money] = int32_t(points.size());
    Rows rows = sums.Percent();
    for (Row& row : rows) row.count = counts.ValueOf(row.type);
    return rows;
}

GotchaChances::Rows GotchaChances::OfPotentials(const GotchaUnitTableData& table) {
    const RewardGenData* first = nullptr;
    ForEachGroup(table, [&first](const auto&, const auto& group) {
        for (const auto& unit : group.units)
            if (!first && unit && DataOf(*unit) && ItemTypeUtil::IsEquipment(unit->item->itemType)) first = unit.get();
    });
    const ItemBalanceData& items = ItemRows();
    const ItemPotentialTableData* potentials = first ? items.FindPotentialTableData(first->item->potentialTableType) : nullptr;
    if (!potentials) return Empty;
    // Not null here: potentials needs a first, and first is only taken where DataOf found a row.
    const ItemData& item = *DataOf(*first);
    Sums sums;
    // An x of 499 is asked as 0.5. Ranges with the same rank add up in one row, and an entry
    // without a range doesn't enter the total.
    for (const ItemPotentialTableChanceData* entry : potentials->GetChanceDatasByKindTypeAndRarity(item.kindType, item.minRarity))
        if (entry->range) sums.Add(items.CalcItemBuffOpPotentialRank(float(entry->range->x + 1) / 1000), entry->chance);
    return sums.Percent();
}

GotchaChances::Rows GotchaChances::OfBonuses(const SpecialGotchaBonusGroupData* group) {
    Sums sums;
    if (group)
        for (const auto& bonus : group->bonusDatas) sums.Set(bonus->count, bonus->chance);
    return sums.Percent();
}

}  // namespace game
