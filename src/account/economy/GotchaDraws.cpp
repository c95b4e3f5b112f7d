/*
 * Draws the units of one gotcha and decides what a hero can wear. Select rolls for the guarantee
 * table first, then for the normal one, and sends both down one of two ways: with
 * DistributedTables, rarity and group are evened out over earlier draws; without them, units are
 * weighed one by one. Wishes for heroes filter a copy of the gotcha through CanWear, while wishes
 * for items work only in the distributed way. One generator runs through it all, so the order and
 * number of rolls must stay the same wherever a seed is shared.
 */
#include <algorithm>

#include "account/economy/DistributedTables.h"
#include "account/economy/GotchaSelector.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/GotchaRecords.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RewardRecords.h"
#include "data/RowOf.h"
#include "data/Rows.h"
#include "engine/record/Copy.h"

// Whole draws of a gotcha.

namespace game {
namespace {

using Units = List<Ptr<RewardGenData>>;
using Picks = List<Ptr<GotchaItemPickUnitSchema>>;

constexpr int32_t PickedTag = 50;  // shown as wished for

struct GroupPlace {
    const GotchaUnitGroup* group;
    size_t pack;
};

// A null unit gets weight 0 instead of being skipped, so that an index into chances is also the
// index into group.units.
Ptr<RewardGenData> DrawUnit(MersenneTwister& random, const GotchaUnitGroup& group) {
    List<int32_t> chances = Empty;
    for (const auto& unit : group.units) chances.push_back(unit ? unit->chance : 0);
    const Ptr<RewardGenData>* unit = group.units.At(GotchaSelector::SelectIndex(random, chances));
    return unit ? *unit : nullptr;
}

/// Every unit by itself. Packs that have given enough wait until nothing else is left.
void SelectFromTableNormal(MersenneTwister& random, const GotchaUnitTableData& table, int32_t count, Units& drawn) {
    if (!table.groupChances.empty()) return;
    // The two lists grow in step, one entry for each group across the packs, so a drawn index
    // finds the weight, the group and its pack.
    List<GroupPlace> places = Empty;
    List<int32_t> all = Empty;
    for (size_t pack = 0; pack < table.groupPacks.size(); ++pack)
        if (table.groupPacks[pack])
            for (const auto& group : table.groupPacks[pack]->groups) {
                places.push_back({group.get(), pack});
                all.push_back(std::max(0, group->chance));
            }
    const auto any = [](const List<int32_t>& chances) {
        return std::any_of(chances.begin(), chances.end(), [](int32_t c) { return c > 0; });
    };
    if (!any(all) || !table.groupChances.empty()) return;
    List<int32_t> chances = all, taken = List<int32_t>::Sized(table.groupPacks.size());
    for (int32_t i = 0; i < count; ++i) {
        // Once the capped packs are full the weights come back, but taken goes on counting. With
        // caps of 2 and 1, three draws fill both packs; from then on each sits out again after a
        // single unit. An uncapped pack with weight keeps this from happening.
        if (!any(chances)) chances = all;
        const GroupPlace& place = places[size_t(GotchaSelector::SelectIndex(random, chances))];
        if (Ptr<RewardGenData> unit = DrawUnit(random, *place.group)) drawn.push_back(std::move(unit));
        const int32_t most = table.groupPacks[place.pack]->maxCount;
        // A cap of -1 never closes a pack. The draw counts even when the group gave no unit.
        if (++taken[place.pack] < most || most == -1) continue;
        for (size_t g = 0; g < places.size(); ++g)
            if (places[g].pack == place.pack) chances[g] = 0;
    }
}

// Units in the tables belong to the game data, so the tag and the hero go on a clone; otherwise
// they would stick to later draws. A hero of 0 leaves the item's hero fields as they were.
Ptr<RewardGenData> Picked(const RewardGenData& unit, int32_t hero) {
    const Ptr<RewardGenData> copy = Clone(unit);
    copy->tag = PickedTag;
    if (hero > 0 && copy->item) {
        copy->item->heroNums = std::make_shared<Tuple2>(Tuple2{1, 1});
        copy->item->fixedHeroes = {hero};
    }
    return copy;
}

/// First how rare, then of which group, each evened out over the draws before; the unit by itself.
void SelectFromTableDistributed(MersenneTwister& random, const GotchaData& gotcha, std::string_view tableName,
                                const GotchaUnitTableData& table, int32_t count, const Picks* picks, DistributedTables& tables,
                                Units& drawn) {
    struct Rarity {
        int32_t id;
        List<GroupPlace> groups = Empty;
        List<int32_t> chances = Empty;
    };
    std::vector<Rarity> rarities;
    for (size_t pack = 0; pack < table.groupPacks.size(); ++pack) {
        const auto& data = table.groupPacks[pack];
        if (!data) continue;
        auto rarity = std::find_if(rarities.begin(), rarities.end(), [&](const Rarity& one) { return one.id == data->rarityGroup; });
        // The insert can move the vector's storage, so the iterator it returns has to replace the
        // old one.
        if (rarity == rarities.end()) rarity = rarities.insert(rarity, Rarity{data->rarityGroup});
        for (const auto& group : data->groups) {
            rarity->groups.push_back({group.get(), pack});
            rarity->chances.push_back(std::max(0, group->chance));
        }
    }
    List<int32_t> weights = Empty;
    for (const Rarity& rarity : rarities) {
        int64_t sum = 0;
        for (const int32_t chance : rarity.chances) sum += chance;
        // Without weights for whole rarities, groups of 30 and 70 give their rarity 100. The sum
        // is kept in 64 bits and capped at INT32_MAX, so large weights can't turn negative.
        weights.push_back(table.groupChances.empty() ? int32_t(std::min<int64_t>(sum, INT32_MAX)) : table.groupChances.ValueOf(rarity.id));
    }
    const std::string rarityTable = DistributedTables::GetRarityDatabaseName(gotcha.gotchaId, tableName, weights);
    List<int32_t> taken = List<int32_t>::Sized(table.groupPacks.size());
    const auto hasRoom = [&](size_t pack) {
        return table.groupPacks[pack]->maxCount == -1 || taken[pack] < table.groupPacks[pack]->maxCount;
    };
    // True while a rarity with weight still has a weighted group in a pack with room. The loop
    // below relies on it: its retries don't lower count, so with full packs they would go round
    // forever.
    const auto canGive = [&] {
        for (size_t r = 0; r < rarities.size(); ++r)
            for (size_t g = 0; weights[r] > 0 && g < rarities[r].groups.size(); ++g)
                if (rarities[r].chances[g] > 0 && hasRoom(rarities[r].groups[g].pack)) return true;
        return false;
    };

    while (count > 0 && canGive()) {
        const int32_t drawnRarity = tables.GetDistributedPartition(rarityTable, weights, table.distributionFactor, random);
        const Rarity& rarity = rarities[size_t(drawnRarity)];

        const GotchaItemPickUnitSchema* pick = nullptr;
        const GroupPlace* place = nullptr;
        Ptr<RewardGenData> unit;
        if (picks && gotcha.canItemPick && gotcha.itemPickableRarities.Contains(rarity.id)) {
            List<const GotchaItemPickUnitSchema*> fitting = Empty;
            for (const auto& one : *picks)
                if (one && one->rarity == rarity.id) fitting.push_back(one.get());
            // Each fitting wish adds to the chance: with 20 per item and three fitting wishes,
            // remainders 0 to 59 hit. The roll is taken even when no wish fits, which keeps the
            // generator's sequence independent of that.
            if (random.Next() % 100 < gotcha.itemPickChancePerItem * int32_t(fitting.size()))
                pick = fitting[size_t(random.Next()) % fitting.size()];
            // The first unit in data order with the wished type and a rarity range around the wish
            // is taken, whatever its own chance. Its group is then settled too, so the group
            // partition below is not drawn.
            for (size_t g = 0; pick && !unit && g < rarity.groups.size(); ++g)
                for (const auto& one : rarity.groups[g].group->units)
                    if (!unit && one && one->item && one->item->itemType == pick->itemType &&
                        one->item->GetMinRarity(false) <= pick->rarity && pick->rarity <= one->item->GetMaxRarity(false)) {
                        unit = one;
                        place = &rarity.groups[g];
                    }
        }
        if (!place) {
            const std::string name = DistributedTables::GetGroupDatabaseName(gotcha.gotchaId, tableName, rarity.id, rarity.chances);
            const int32_t group = tables.GetDistributedPartition(name, rarity.chances, table.distributionFactor, random);
            if (group < 0) continue;
            place = &rarity.groups[size_t(group)];
        }
        // A full pack costs nothing from count; the next turn starts again with a new rarity.
        if (!hasRoom(place->pack)) continue;
        // Booked before the unit is drawn, so a group that yields none still uses up one draw and
        // one place in its pack.
        ++taken[place->pack];
        --count;
        if (!unit) unit = DrawUnit(random, *place->group);
        if (!unit) continue;

        // An item of a wished type that came up by ordinary luck is marked as well, with the hero
        // of the first wish for that type.
        if (!pick && picks && unit->item) {
            const auto wished =
                std::find_if(picks->begin(), picks->end(), [&](const auto& one) { return one && one->itemType == unit->item->itemType; });
            if (wished != picks->end()) pick = wished->get();
        }
        drawn.push_back(pick ? Picked(*unit, pick->hero) : unit);
    }
}

// Works in place, so it must be given a copy. Equipment that stays is bound to the race; units
// without an item and items of other kinds stay untouched. Emptied groups go before emptied packs,
// because a pack can only be seen to be empty once its groups are gone.
void FilterGotchaUnitTableByRaceData(GotchaUnitTableData& table, const RaceData& race) {
    for (const auto& pack : table.groupPacks) {
        for (const auto& group : pack->groups)
            std::erase_if(group->units, [&](const Ptr<RewardGenData>& unit) {
                if (!unit || !unit->item || !ItemTypeUtil::IsEquipment(unit->item->itemType)) return false;
                const ItemData* data = RowOf::Item(unit->item->itemType);
                unit->item->fixedHeroes = {race.type};
                return !data || !GotchaSelector::CanWear(race, *data);
            });
        std::erase_if(pack->groups, [](const auto& group) { return !group || group->units.empty(); });
    }
    std::erase_if(table.groupPacks, [](const auto& pack) { return !pack || pack->groups.empty(); });
}

}  // namespace

// ---- what a hero can wear ----

bool GotchaSelector::CanWear(const RaceData& race, const ItemData& item) {
    const ItemBalanceData& items = ItemRows();
    if (!Global::CheckType(item.matchingTag, race.itemMatchingTag)) return false;
    // Requirements are bit masks and 0 asks for nothing. A mask of 6 accepts a role of 2, since
    // they share a bit, and refuses a role of 1.
    if (item.reqRoleType != 0 && !(item.reqRoleType & race.roleType)) return false;
    if (item.reqPositionType != 0 && !(item.reqPositionType & race.GetAdjustedPositionType())) return false;
    if (!item.heroBonusTypes.empty() && std::none_of(item.heroBonusTypes.begin(), item.heroBonusTypes.end(), [&](int32_t type) {
        const ItemHeroBonusData* bonus = items.FindHeroBonusData(type);
        return bonus && bonus->reqHeroRaceTypes.Contains(race.type);
    }))
        return false;
    // For an exclusive weapon the race alone settles the answer, and the lists by kind below are
    // not looked at.
    if (ItemTypeUtil::IsExcWeapon(item.itemType)) return ItemTypeUtil::ExcWeaponTypeToRaceType(item.itemType) == race.type;
    switch (ItemKindType(item.kindType)) {
        case ItemKindType::Talisman:
            return item.talismanReqHeroTypes.Contains(race.type);
        case ItemKindType::RuneMain:
            return item.runeReqHeroTypes.Contains(race.type);
        case ItemKindType::ElStoneMain:
            return item.elStoneReqHeroTypes.Contains(race.type);
        default:
            return true;
    }
}

// Null, for race 0 or an unknown race, tells Select to draw from the full gotcha. The filters
// erase and rewrite in place, which is why they run on a clone.
Ptr<GotchaData> GotchaSelector::MakeFilteredGotchaDataByRaceType(const GotchaData& gotcha, int32_t raceType) {
    const RaceData* race = raceType != 0 ? RowOf::Race(raceType) : nullptr;
    if (!race) return nullptr;
    const Ptr<GotchaData> filtered = Clone(gotcha);
    if (filtered->table) FilterGotchaUnitTableByRaceData(*filtered->table, *race);
    if (filtered->guaranteeTable) FilterGotchaUnitTableByRaceData(*filtered->guaranteeTable, *race);
    return filtered;
}

List<Ptr<RewardGenData>> GotchaSelector::Select(MersenneTwister& random, const GotchaData& gotcha, const Wishes& wishes,
                                                DistributedTables* tables) {
    Units drawn = Empty;
    // The pointers count here, not the contents: even an empty hero list next to item wishes gives
    // nothing.
    if (wishes.itemPickUnits && wishes.heroCandidates) return drawn;
    const auto draw = [&](const GotchaData& from, const char* name, const GotchaUnitTableData& table, int32_t count) {
        if (tables) SelectFromTableDistributed(random, from, name, table, count, wishes.itemPickUnits, *tables, drawn);
        else SelectFromTableNormal(random, table, count, drawn);
    };
    const bool forHeroes = wishes.heroCandidates && !wishes.heroCandidates->empty();

    int32_t guaranteed = 0;
    if (gotcha.guaranteeTable && !forHeroes) {
        // Each chance in the list rolls for itself, so several units can be guaranteed at once. A
        // chance of 50 succeeds on rolls 1 to 50.
        for (const int32_t chance : gotcha.guaranteeChances) guaranteed += random.Next(1, 1000) <= chance;
        if (guaranteed > 0) draw(gotcha, "guarantee", *gotcha.guaranteeTable, guaranteed);
    }
    if (gotcha.table && gotcha.countRange) {
        // Guaranteed units are part of the count: 10 with 1 guaranteed leaves 9 for the normal
        // table. Zero or less draws nothing more.
        const int32_t count = random.Next(gotcha.countRange->x, gotcha.countRange->y) - guaranteed;
        if (!forHeroes) draw(gotcha, "normal", *gotcha.table, count);
        Dict<int32_t, Ptr<GotchaData>> filtered;
        // Each turn draws a hero and then one unit for that hero. As it is a separate call for a
        // single unit, the packs' caps start afresh each time.
        for (int32_t i = 0; forHeroes && i < count; ++i) {
            const int32_t race = (*wishes.heroCandidates)[size_t(random.Next()) % wishes.heroCandidates->size()];
            // Filtering clones the whole gotcha, so the result is kept for each race, a null one
            // included.
            if (!filtered.Find(race)) filtered.Add(race, MakeFilteredGotchaDataByRaceType(gotcha, race));
            const Ptr<GotchaData>& own = *filtered.Find(race);
            draw(own ? *own : gotcha, "normal", own ? *own->table : *gotcha.table, 1);
        }
    }
    // Saved once, after the draws from both tables have moved the partitions on.
    if (tables) tables->Save();
    return drawn;
}
List<Ptr<RewardGenData>> GotchaSelector::Select(MersenneTwister& random, int32_t gotchaId, const Wishes& wishes,
                                                DistributedTables* tables) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    return gotcha ? Select(random, *gotcha, wishes, tables) : Units(Empty);
}

// The indexes are places in the unfiltered data. Nothing is rolled, and the unit is the data's
// own.
Ptr<RewardGenData> GotchaSelector::SelectSpecifiedOne(int32_t gotchaId, int32_t packIdx, int32_t groupIdx, int32_t unitIdx) {
    const GotchaData* gotcha = RowOf::Gotcha(gotchaId);
    const GotchaUnitGroupPackData* pack = gotcha && gotcha->table ? RowAt(gotcha->table->groupPacks, packIdx) : nullptr;
    const GotchaUnitGroup* group = pack ? RowAt(pack->groups, groupIdx) : nullptr;
    const Ptr<RewardGenData>* unit = group ? group->units.At(unitIdx) : nullptr;
    return unit ? *unit : nullptr;
}

}  // namespace game
