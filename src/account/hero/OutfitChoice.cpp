/*
 * Picks the best things for a hero out of a bag and what he wears in one preset, and turns that
 * into pieces to take off and put on. Candidates are filtered first, then ordered: runes, stones
 * and pets by a plain sort, gear by a comparison that weighs armor sets as well. Gear is chosen
 * rarity band by rarity band, runes within a cost limit. ToBest compares the pick with the slots
 * and leaves the hero as he is; where a change must prove itself, it is tried on a clone.
 */
#include "account/hero/OutfitChoice.h"

#include <algorithm>
#include <tuple>

#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/HeroRecords.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "engine/base/Dict.h"

namespace game {
namespace {

using Items = OutfitChoice::Items;
using Slot = EquipSlotType;

// Without a data row the kind is the enum's zero value.
ItemKindType KindOf(const ItemSchema& item) {
    const ItemData* data = item.CachedItemData();
    return data ? ItemKindType(data->kindType) : ItemKindType{};
}
// A kind that fits several slots is known by its first one only; whoever places such a thing must
// ask CanEquipToSlotOfKindType for the others.
Slot SlotOf(const ItemSchema& item) { return Global::GetFirstEquipSlotType(KindOf(item)); }
bool Holds(std::span<const Slot> slots, Slot slot) { return std::ranges::find(slots, slot) != slots.end(); }

constexpr Slot Gear[] = {Slot::NormalWeapon, Slot::ExcWeapon, Slot::BodyArmor, Slot::HeadArmor,
                         Slot::SubArmor,     Slot::Accessory, Slot::Treasure,  Slot::Talisman};
constexpr Slot Runes[] = {Slot::RuneMain, Slot::RuneSub1, Slot::RuneSub2, Slot::RuneSub3};
constexpr Slot ElStones[] = {Slot::ElStoneMain, Slot::ElStoneSub1, Slot::ElStoneSub2, Slot::ElStoneSub3,
                             Slot::ElStoneSub4, Slot::ElStoneSub5, Slot::ElStoneSub6, Slot::ElStoneSub7};
constexpr Slot Pets[] = {Slot::Pet};

/// Of the bag what he may wear and what serves him; and what he wears. `provesWorn`: that too must serve him.
Items CandidatesFor(const ActorSchema& hero, const Items& spare, int32_t presetIdx, std::span<const Slot> slots, bool provesWorn) {
    Items candidates = Empty;
    // The slot is tested for worn things as well, since a preset's list holds all kinds together.
    const auto add = [&](const Ptr<ItemSchema>& item, bool proves) {
        if (!item || !Holds(slots, SlotOf(*item)) || candidates.Contains(item)) return;
        if (!proves || (ItemSchemaUtil::CanEquip(*item, hero) && OutfitChoice::SuitsDamage(*item, hero))) candidates.push_back(item);
    };
    for (const auto& item : spare) add(item, true);
    // With `provesWorn` false, what he wears stays a candidate even if it wouldn't pass as part of
    // the bag.
    for (const auto& item : hero.GetPresetEquips(presetIdx)) add(item, provesWorn);
    return candidates;
}

/// Runes, lamp glass and pets: what goes with the hero, then the rarer.
void SortByWorth(Items& items, const ActorSchema& hero, bool byPotential) {
    const RaceData* race = hero.CachedRaceData();
    const int32_t tag = race ? race->itemMatchingTag : 0;
    const auto worth = [&](const Ptr<ItemSchema>& item) {
        const ItemData* data = item->CachedItemData();
        // Each bit of the hero's tag must be in the item's: 5 is matched by 7 (7 & 5 is 5), but
        // not by 4. A tag of 0 matches any item that has data.
        const bool matches = data && (tag & data->matchingTag) == tag;
        // Keys are compared from left to right, so a match outweighs rarity and rarity outweighs
        // level. The id comes last to keep the order the same each time where all else is equal.
        return std::tuple(matches, item->rarity, item->level, byPotential ? ItemSchemaUtil::GetItemPotentialAvgRate(*item) : 0.0f,
                          item->_id.View());
    };
    std::ranges::sort(items, [&](const auto& a, const auto& b) { return worth(a) > worth(b); });
}

/// For each place the first that fits.
Items Fill(const Items& sorted, std::span<const Slot> slots) {
    // Slots are served in their order, and a thing goes on once only; a slot that nothing fits is
    // left out, so the result may be shorter than the slots.
    Items best = Empty;
    for (const Slot slot : slots)
        for (const auto& item : sorted)
            if (Global::CanEquipToSlotOfKindType(KindOf(*item), slot) && !best.Contains(item)) {
                best.push_back(item);
                break;
            }
    return best;
}

// ---- gear: a set is worth more than its pieces ----

struct SetWorth {
    // The fields are compared in the order they stand in, so moving one changes the choice.
    // Average rarity comes before the number of pieces: 5 with one piece beats 4.5 with three.
    float rarity = 0;
    int32_t pieces = 0;
    float level = 0, awkLevel = 0, potential = 0;
    auto operator<=>(const SetWorth&) const = default;
};
using Sets = Dict<int32_t, SetWorth>;

class GearOrder {
public:
    explicit GearOrder(const ActorSchema& hero) : race(hero.race) {}
    /// `sets`: null compares the pieces alone.
    bool IsBetter(const ItemSchema& a, const ItemSchema& b, const Sets* sets) const {
        // Sets speak only between two pieces of armor; equal worth, as between two pieces of the
        // same set, falls through to the pieces themselves.
        if (sets && IsArmor(a) && IsArmor(b)) {
            const SetWorth ofA = WorthOf(a, *sets), ofB = WorthOf(b, *sets);
            if (ofA != ofB) return ofA > ofB;
        }
        return Alone(a) > Alone(b);
    }
    void Sort(Items& items, const Sets* sets) const {
        std::ranges::sort(items, [&](const auto& a, const auto& b) { return IsBetter(*a, *b, sets); });
    }
    /// What the sets among these are worth. Of each type the best counts.
    Sets Measure(Items items) const {
        // With the best in front, the first of a type is the one to count, and later ones are
        // skipped. The list is a copy, so the caller's order stays.
        Sort(items, nullptr);
        Sets sets;
        List<int32_t> counted = Empty;
        for (const auto& item : items) {
            const ItemSetBonusData* set = ItemRows().FindSetBonusData(item->setBonus);
            if (!set || counted.Contains(item->type)) continue;
            counted.push_back(item->type);
            SetWorth& worth = sets[item->setBonus];
            // A set counts one piece more than it has bonuses, at most: with two bonuses, a fourth
            // piece still counts as three.
            worth.pieces = std::min(worth.pieces + 1, int32_t(set->buffOps.size()) + 1);
            const float n = float(worth.pieces);
            const SetWorth own = Own(*item);
            // A running average: rarities 5, 4 and 3 give 5, then (1 * 5 + 4) / 2 = 4.5, then (2 *
            // 4.5 + 3) / 3 = 4. The first piece has n = 1, so the zero it starts from drops out.
            const auto mix = [n](float& average, float value) { average = ((n - 1) * average + value) / n; };
            mix(worth.rarity, own.rarity), mix(worth.level, own.level), mix(worth.awkLevel, own.awkLevel),
                mix(worth.potential, own.potential);
        }
        return sets;
    }

private:
    static bool IsArmor(const ItemSchema& item) {
        const ItemKindType kind = KindOf(item);
        return kind == ItemKindType::HeadArmor || kind == ItemKindType::BodyArmor || kind == ItemKindType::SubArmor;
    }
    static SetWorth Own(const ItemSchema& item) {
        return {float(item.rarity), 1, float(item.level), float(item.awkLevel), ItemSchemaUtil::GetItemPotentialAvgRate(item)};
    }
    static SetWorth WorthOf(const ItemSchema& item, const Sets& sets) {
        const SetWorth* set = sets.Find(item.setBonus);
        // Armor without a measured set is weighed as a set of one piece, so that both sides can be
        // compared.
        return set ? *set : Own(item);
    }
    std::tuple<bool, int32_t, int32_t, int32_t, float, std::string_view> Alone(const ItemSchema& item) const {
        // Being meant for the hero's race comes before rarity here. The id is a view into the
        // item, so the tuple must not outlive it.
        return {item.heroes.Contains(race),
                item.rarity,
                item.awkLevel,
                item.level,
                ItemSchemaUtil::GetItemPotentialAvgRate(item),
                item._id.View()};
    }
    int32_t race;
};

Items BestOfBand(const ActorSchema& hero, const Items& pool, std::span<const Slot> slots) {
    const GearOrder order(hero);
    // One list for each entry of `slots`, at the same index.
    std::vector<Items> bySlot(slots.size(), Items(Empty));
    for (const auto& item : pool)
        if (const auto at = std::ranges::find(slots, SlotOf(*item)); at != slots.end()) bySlot[size_t(at - slots.begin())].push_back(item);
    // The first guess is generous: a set is measured with all its pieces in the pool, even those
    // that will lose their slot.
    Sets sets = order.Measure(pool);
    const auto pick = [&] {
        Items best = Empty;
        for (Items& items : bySlot) {
            if (items.empty()) continue;
            // Only the first matters.
            best.push_back(*std::ranges::min_element(items, [&](const auto& a, const auto& b) { return order.IsBetter(*a, *b, &sets); }));
        }
        return best;
    };
    Items picks = pick();
    // Picks and worths depend on each other and might swing to and fro without end, so the rounds
    // are limited.
    constexpr int Rounds = 100;
    for (int i = 0; i < Rounds; ++i) {  // pieces of a set that isn't complete lose their worth, until nothing changes
        // Only sets that still have a piece among the picks are measured anew; the others keep
        // their last worth. If a set was measured with three pieces but only two were picked, it
        // goes into the next round with two.
        for (const auto& [set, worth] : order.Measure(picks)) sets[set] = worth;
        Items next = pick();
        if (next == picks) break;
        picks = std::move(next);
    }
    return picks;
}

// ---- runes: a budget ----

/// The greatest bounds for the rarity of each rune that the budget allows, compared one by one from the first, with which anything fits.
bool FindRunes(const Items& sorted, int32_t budget, List<int32_t>& bounds, Items& best) {
    // All bounds are set, so runes are now sought for them. Each bound takes the first open slot
    // for which a rune within it is left, and the first such rune in the sorted list; a bound of 0
    // stands for no rune.
    if (bounds.size() == std::size(Runes)) {
        bool taken[std::size(Runes)] = {};
        for (const int32_t bound : bounds) {
            for (size_t slot = 0; bound > 0 && slot < std::size(Runes); ++slot) {
                if (taken[slot]) continue;
                const auto fits = std::ranges::find_if(sorted, [&](const auto& rune) {
                    return rune->rarity <= bound && Global::CanEquipToSlotOfKindType(KindOf(*rune), Runes[slot]) && !best.Contains(rune);
                });
                if (fits == sorted.end()) continue;
                best.push_back(*fits);
                taken[slot] = true;
                break;
            }
        }
        // On failure `best` is still empty, so the next try needs no clearing.
        return !best.empty();
    }
    // Say rarities 1, 2 and 3 cost 1, 3 and 6, and the budget is 10. The first bound is 3 and
    // leaves 4, the second is 2 and leaves 1, the third is 1 and leaves 0, the last is 0.
    for (int32_t rarity = ItemRows().GetMaxRarity(); rarity >= 0; --rarity) {
        const int32_t cost = rarity == 0 ? 0 : ItemRows().GetRuneCostByRarity(rarity);
        if (cost > budget) continue;
        bounds.push_back(rarity);
        if (FindRunes(sorted, budget - cost, bounds, best)) return true;
        // Taken back before the next lower rarity is tried; on success the bounds stay as found.
        bounds.pop_back();
    }
    return false;
}

const ActorRuneCostLevelData* RuneLimitOf(const ActorSchema& hero) {
    const RaceData* race = hero.CachedRaceData();
    return race ? ActorRows().FindActorRuneCostLevelData(race->roleType, hero.runeCostLv) : nullptr;
}
/// Runes that were upgraded while he wore them stay on.
bool CarriesTooMuch(const ActorSchema& hero, int32_t presetIdx) {
    // Without a limit row nothing is too much, and carrying exactly the limit is allowed.
    const ActorRuneCostLevelData* row = RuneLimitOf(hero);
    return row && ActorSchemaUtil::CalcCurRuneCost(hero, presetIdx) > row->maxRuneCost;
}
bool MakesStronger(const OutfitChoice::Change& change, const ActorSchema& hero, int32_t presetIdx) {
    // The change is tried on a clone, with copies of the new pieces. What comes off goes first, so
    // that its slots are free. Equal power isn't stronger.
    const Ptr<ActorSchema> dressed = hero.Clone();
    for (const auto& piece : change.off) ActorSchemaUtil::RemoveEquipItemFromActor(*dressed, *piece.item, nullptr, presetIdx);
    for (const auto& piece : change.on)
        ActorSchemaUtil::SetEquipItemToActor(*dressed, piece.slot, std::make_shared<ItemSchema>(*piece.item), nullptr, presetIdx);
    constexpr int32_t All = 15;
    return ActorSchemaUtil::CalcBattlePower(*dressed, presetIdx, All) > ActorSchemaUtil::CalcBattlePower(hero, presetIdx, All);
}

}  // namespace

std::span<const EquipSlotType> OutfitChoice::Slots(const String& kind) {
    if (kind == "Rune") return Runes;
    if (kind == "ElStone") return ElStones;
    if (kind == "Pet") return Pets;
    // Any other word means gear, just as in Best.
    return Gear;
}

bool OutfitChoice::SuitsDamage(const ItemSchema& item, const ActorSchema& hero) {
    const RaceData* race = hero.CachedRaceData();
    if (!race) return true;
    using enum ActorAbilityType;
    // One attack option of the wrong sort is enough to refuse an item, whatever else it has.
    // Options that aren't found don't count against it, and a hero whose damage is neither
    // physical nor magic refuses nothing.
    return std::ranges::none_of(item.ops, [&](int32_t value) {
        const auto* options = ItemSchemaUtil::GetItemOpDatas(item.type, item.heroBonus, item.setBonus, ItemSchemaUtil::GetItemOpCat(value));
        const Ptr<ItemBuffOpData> option = options ? options->ValueAt(ItemSchemaUtil::GetItemOpIdx(value)) : nullptr;
        if (!option) return false;
        const auto type = ActorAbilityType(option->abilityType);
        if (race->damageType == int32_t(DamageType::Physical)) return type == MagAtk || type == MagAtkRate;
        return race->damageType == int32_t(DamageType::Magic) && (type == PhyAtk || type == PhyAtkRate);
    });
}

Items OutfitChoice::BestGear(const ActorSchema& hero, const Items& spare, int32_t presetIdx) {
    const Items candidates = CandidatesFor(hero, spare, presetIdx, Gear, false);
    Items best = Empty;
    std::vector<Slot> open(std::begin(Gear), std::end(Gear));
    const struct {
        // Rarity 4 and above compete together, so a good set may beat a rarer piece there. Lower
        // bands only fill what is left, and rarity 0 is never picked.
        int32_t lowest, highest;
    } bands[] = {{4, ItemRows().GetMaxRarity()}, {3, 3}, {2, 2}, {1, 1}};
    for (const auto& band : bands) {
        Items pool = Empty;
        for (const auto& item : candidates)
            if (item->rarity >= band.lowest && item->rarity <= band.highest && Holds(open, SlotOf(*item))) pool.push_back(item);
        for (const auto& item : BestOfBand(hero, pool, open)) best.push_back(item);
        // Slots that are filled close for the bands below: once a weapon of rarity 4 is found, one
        // of rarity 3 isn't looked at for that slot.
        std::erase_if(open, [&](Slot slot) { return std::ranges::any_of(best, [&](const auto& item) { return SlotOf(*item) == slot; }); });
    }
    return best;
}

Items OutfitChoice::BestRunes(const ActorSchema& hero, const Items& spare, int32_t presetIdx) {
    const ActorRuneCostLevelData* row = RuneLimitOf(hero);
    Items candidates = CandidatesFor(hero, spare, presetIdx, Runes, true), best = Empty;
    if (!row || candidates.empty()) return best;
    // FindRunes and the filling up below both take the first that fits, so the order must be set
    // before them.
    SortByWorth(candidates, hero, true);
    List<int32_t> bounds = Empty;
    FindRunes(candidates, row->maxRuneCost, bounds, best);

    // Bounds are often higher than what was found for them: what he can carry besides goes on, too.
    int32_t spareCost = row->maxRuneCost;
    std::vector<Slot> open(std::begin(Runes), std::end(Runes));
    // Cost and slot are booked only if both are there; a refusal changes nothing.
    const auto take = [&](const ItemSchema& rune) {
        const int32_t cost = ItemRows().GetRuneCostByRarity(rune.rarity);
        const auto place = std::ranges::find_if(open, [&](Slot slot) { return Global::CanEquipToSlotOfKindType(KindOf(rune), slot); });
        if (cost > spareCost || place == open.end()) return false;
        spareCost -= cost;
        open.erase(place);
        return true;
    };
    // What was found is booked first. With the costs 1, 3 and 6 for rarities 1 to 3 and a limit of
    // 10, runes of rarity 2, 2 and 1 use 7, so another of rarity 2 may fill the fourth slot.
    for (const auto& rune : best) take(*rune);
    for (const auto& rune : candidates)
        if (!best.Contains(rune) && take(*rune)) best.push_back(rune);
    return best;
}

Items OutfitChoice::BestElStones(const ActorSchema& hero, const Items& spare, int32_t presetIdx) {
    Items candidates = CandidatesFor(hero, spare, presetIdx, ElStones, true);
    // Stones have no cost limit, and potential plays no part in their order.
    SortByWorth(candidates, hero, false);
    return Fill(candidates, ElStones);
}

Items OutfitChoice::BestPet(const ActorSchema& hero, const Items& spare, int32_t presetIdx) {
    Items candidates = CandidatesFor(hero, spare, presetIdx, Pets, false);
    // This holds for the pet he has with him, too: below rarity 1 it is no candidate.
    std::erase_if(candidates, [](const auto& pet) { return pet->rarity < 1; });
    SortByWorth(candidates, hero, false);
    return Fill(candidates, Pets);
}

Items OutfitChoice::Best(const String& kind, const ActorSchema& hero, const Items& spare, int32_t presetIdx) {
    const auto choose = kind == "Rune" ? BestRunes : kind == "ElStone" ? BestElStones : kind == "Pet" ? BestPet : BestGear;
    return choose(hero, spare, presetIdx);
}

OutfitChoice::Change OutfitChoice::ToBest(const String& kind, const ActorSchema& hero, const Items& spare, int32_t presetIdx) {
    const bool mustFindRoom = kind == "Rune" || kind == "ElStone";  // other things just take each other's place
    const Items best = Best(kind, hero, spare, presetIdx);
    Change change{Empty, Empty};
    std::vector<Slot> open;
    for (const Slot slot : Slots(kind)) {
        // What is worn and among the best keeps its slot. With A and B worn and A and C best, only
        // B's slot opens, and C goes there if it fits.
        const Ptr<ItemSchema> worn = hero.GetEquipItemSchemaAtSlot(int32_t(slot), presetIdx);
        if (worn && best.Contains(worn)) continue;
        open.push_back(slot);
        // Gear and pets that are not among the best aren't listed to come off, so one without a
        // successor stays on.
        if (worn && mustFindRoom) change.off.push_back({worn, int32_t(slot)});
    }
    for (const auto& item : best) {
        if (hero.GetEquipItemById(item->_id, presetIdx)) continue;
        const auto place = std::ranges::find_if(open, [&](Slot slot) { return Global::CanEquipToSlotOfKindType(KindOf(*item), slot); });
        // Without an open slot that fits, the piece is left out of the change.
        if (place == open.end()) continue;
        change.on.push_back({item, int32_t(*place)});
        open.erase(place);
    }
    // What comes off couldn't go back.
    if (kind == "Rune" && CarriesTooMuch(hero, presetIdx) && !MakesStronger(change, hero, presetIdx)) return {Empty, Empty};
    return change;
}

}  // namespace game
