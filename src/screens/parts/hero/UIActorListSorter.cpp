/*
 * Builds functions that order or filter lists of heroes, and one that orders weapons by the heroes
 * they belong to. The named sorters are key lists handed to By, whose result turns heroes into
 * rows of numbers through ValueOf and compares the rows key by key, smaller first. Context is
 * copied into the functions, while squad and team are looked up at each run, so a stored sorter
 * follows later changes to them. Sorting works in place; filtering returns a new list.
 */
#include "screens/parts/hero/UIActorListSorter.h"

#include <algorithm>

#include "account/hero/ActorDescTool.h"
#include "account/hero/FoodDataUtil.h"
#include "account/team/Session.h"
#include "data/AchievementRecords.h"
#include "data/BalanceManager.h"
#include "data/ItemRecords.h"
#include "data/RecordLists.h"
#include "data/TeamRecords.h"
#include "screens/parts/hero/HeroPower.h"

namespace game {
namespace {

using Key = UIActorListSorter::Key;
using Sorter = UIActorListSorter::Sorter;

bool AreChallengesDone(int32_t race) {
    const AchievementBalanceData* rules = BalanceManager::GetAchievementBalanceData();
    const auto* own = rules ? rules->GetCachedActorChallengeAchievementDataMap().Find(race) : nullptr;
    // all_of is true for an empty list, so without the emptiness check a race that has no
    // challenges would count as done. Missing rules or a missing entry give false as well.
    return own && !own->achievementDatas.empty() &&
           std::ranges::all_of(own->achievementDatas, [](const AchievementData* one) { return Team().IsCompletedAchievement(one->aid); });
}

/// Lower values come first in ascending order. Worked out once for each hero, since his power takes time.
int64_t ValueOf(const ActorSchema& hero, Key key, const SquadSchema* squad, int32_t presetIdx) {
    const RaceData* race = hero.CachedRaceData();
    switch (key) {
        case Key::Dummy:
            return !race || race->HasTag(int32_t(RaceTag::Dummy));
        case Key::Owned:
            return hero._id == NilId;
        case Key::InSquad:
            // Without a squad this is 0 for everybody, so the next key decides.
            return squad && !squad->FindSquadSlotByActorId(hero._id);
        case Key::Challenge:
            return AreChallengesDone(hero.race);
        case Key::Food:
            // Two questions in one number: awakened gives 0, or 1 if all amounts are full; not
            // awakened gives 2, or 3 if full.
            return (hero.awkLevel > 0 ? 0 : 2) + (FoodDataUtil::IsMaxAllAmounts(hero) ? 1 : 0);
        case Key::Grade:
            return hero.grade;
        case Key::Enchant:
            return hero.encLevel;
        case Key::Level:
            return hero.level;
        case Key::Awakening:
            return hero.awkLevel;
        case Key::Power:
            return HeroPower::Of(hero, presetIdx);
        case Key::CollectionOrder:
            // A hero without race data gets a very high order: last when ascending, and first when
            // descending unless an earlier key such as Dummy decides.
            return race ? race->collectionOrder : INT16_MAX;
        case Key::Race:
        case Key::RaceAscending:
            return hero.race;
        case Key::Name:
            break;
    }
    return 0;
}

}  // namespace

Sorter UIActorListSorter::By(List<Key> keys, const Context& ctx, bool isAscending) {
    // keys must not be empty, since keys[0] is read. Name works only in first place; further down
    // its value is 0 for everybody and decides nothing.
    return [keys = std::move(keys), ctx, isAscending](List<Ptr<ActorSchema>>& heroes) {
        const Ptr<SquadSchema> squad = Team().GetSquad(ctx.squadIdx);
        const bool byName = keys[0] == Key::Name;
        struct Entry {
            Ptr<ActorSchema> hero;
            String name;
            size_t at;
        };
        // One flat array holds the heroes' rows one after another, and Entry::at is where a row
        // starts. With 3 keys the second hero's row is 3 to 5. Sorting then moves the entries and
        // leaves the numbers where they are.
        std::vector<int64_t> values;
        values.reserve(heroes.size() * keys.size());
        std::vector<Entry> entries;
        entries.reserve(heroes.size());
        for (const auto& hero : heroes) {
            entries.push_back({hero, byName ? ActorDescTool::GetActorName(hero->race) : String(), values.size()});
            for (const Key key : keys) {
                const int64_t value = ValueOf(*hero, key, squad.get(), ctx.equipPresetIdx);
                // Levels 30 and 50 become -30 and -50 when descending, so the same less-than puts
                // 50 first. Keys up to RaceAscending keep their sign, so owned heroes lead in both
                // directions. A new key must therefore go on the right side of RaceAscending in
                // the enum.
                values.push_back(key > Key::RaceAscending && !isAscending ? -value : value);
            }
        }
        std::ranges::sort(entries, [&](const Entry& a, const Entry& b) {
            // Equal names must not return here: when descending, a before b and b before a would
            // both be true, which breaks the strict order that sort requires.
            if (byName && a.name != b.name) return (a.name < b.name) == isAscending;
            for (size_t i = 0; i < keys.size(); ++i)
                if (values[a.at + i] != values[b.at + i]) return values[a.at + i] < values[b.at + i];
            // ranges::sort doesn't promise to keep equal elements in order. at grows with the
            // input position, so this tie-break does.
            return a.at < b.at;
        });
        // The entries hold their own pointers, so overwriting the list loses no hero.
        for (size_t i = 0; i < heroes.size(); ++i) heroes[i] = std::move(entries[i].hero);
    };
}

// Name is the sole key, so dummies and heroes not owned are mixed in with the rest.
Sorter UIActorListSorter::NameSorter(const Context& ctx, bool isAscending) { return By({Key::Name}, ctx, isAscending); }
Sorter UIActorListSorter::BattlePowerSorter(const Context& ctx, bool isAscending) {
    return By({Key::Dummy, Key::Owned, Key::InSquad, Key::Power, Key::Awakening, Key::Grade, Key::Level, Key::RaceAscending}, ctx,
              isAscending);
}
Sorter UIActorListSorter::LevelSorter(const Context& ctx, bool isAscending) {
    return By({Key::Dummy, Key::Owned, Key::InSquad, Key::Level, Key::Power, Key::Awakening, Key::Grade, Key::RaceAscending}, ctx,
              isAscending);
}
Sorter UIActorListSorter::GradeSorter(const Context& ctx, bool isAscending) {
    return By({Key::Dummy, Key::Owned, Key::InSquad, Key::Awakening, Key::Grade, Key::Enchant, Key::Power, Key::Level, Key::RaceAscending},
              ctx, isAscending);
}
Sorter UIActorListSorter::CollectionSorter(const Context& ctx, bool isAscending) {
    return By({Key::Dummy, Key::Owned, Key::CollectionOrder, Key::RaceAscending}, ctx, isAscending);
}
Sorter UIActorListSorter::OnlyCollectionRaceSorter(const Context& ctx, bool isAscending) {
    return By({Key::CollectionOrder, Key::RaceAscending}, ctx, isAscending);
}
Sorter UIActorListSorter::FoodSorter(const Context& ctx, bool isAscending) {
    // Food stands before Dummy and Owned, so an awakened hero who can still eat leads whether he
    // is owned or not.
    return By({Key::Food, Key::Dummy, Key::Owned, Key::InSquad, Key::Awakening, Key::Grade, Key::Enchant, Key::Power, Key::Level,
               Key::RaceAscending},
              ctx, isAscending);
}
Sorter UIActorListSorter::ActorEquipSorter(const Context& ctx, bool isAscending) {
    return By({Key::Dummy, Key::Owned, Key::Awakening, Key::Grade, Key::Enchant, Key::Power, Key::Level, Key::RaceAscending}, ctx,
              isAscending);
}
Sorter UIActorListSorter::ChallengeAchievementSorter(const Context& ctx) {
    return By({Key::Owned, Key::Challenge, Key::Awakening, Key::Grade, Key::Enchant, Key::Level, Key::RaceAscending}, ctx, false);
}
// Race follows the direction, unlike RaceAscending, so the fixed false puts higher race numbers
// first within each group.
Sorter UIActorListSorter::TeamViewSorter(const Context& ctx) { return By({Key::Owned, Key::Race}, ctx, false); }

Func<void(List<Ptr<ItemSchema>>&)> UIActorListSorter::ExclusiveWeaponSorter(const Context& ctx, bool isAscending) {
    const Sorter sort = By({Key::Dummy, Key::Owned, Key::InSquad, Key::Awakening, Key::Grade, Key::Enchant, Key::Level, Key::RaceAscending},
                           ctx, isAscending);
    return [sort, isAscending](List<Ptr<ItemSchema>>& weapons) {
        const auto wearerOf = [](const ItemSchema& weapon) {
            return weapon.CachedItemData() ? weapon.CachedItemData()->exclusiveRaceType : 0;
        };
        List<Ptr<ActorSchema>> heroes = Empty;
        for (const auto& weapon : weapons) {
            const int32_t race = wearerOf(*weapon);
            if (FindRecord(heroes, &ActorSchema::race, race)) continue;
            const Ptr<ActorSchema> own = Team().FindActorByRaceType(race);
            // A blank hero stands in for one the player lacks. He needs the race set afterwards,
            // because weapons are matched to heroes by race below.
            heroes.push_back(own ? own : std::make_shared<ActorSchema>());
            heroes.back()->race = race;
        }
        sort(heroes);
        // Hero position decides first, then rarity: when descending, rarities 5 and 3 become -5
        // and -3, so 5 leads. Each weapon's race was added above, so the search finds it, and
        // stable_sort keeps equal weapons in their input order.
        std::ranges::stable_sort(weapons, {}, [&](const Ptr<ItemSchema>& weapon) {
            const auto place = std::ranges::find(heroes, wearerOf(*weapon), [](const Ptr<ActorSchema>& hero) { return hero->race; });
            const int32_t rarity = weapon->CachedItemData() ? weapon->CachedItemData()->minRarity : 0;
            return std::pair(place - heroes.begin(), isAscending ? rarity : -rarity);
        });
    };
}

// ---- which heroes ----

bool UIActorListFilter::Passes(const ActorSchema& actor, const Context& ctx) {
    const RaceData* race = actor.CachedRaceData();
    if (!race) return false;
    // Membership in one of the listed squads is enough. An empty list is not the same as -1:
    // none_of is true for it, so nobody passes.
    if (!ctx.squadIdx.Contains(-1) && std::ranges::none_of(ctx.squadIdx, [&](int32_t idx) {
        const Ptr<SquadSchema> squad = Team().GetSquad(idx);
        return squad && squad->FindSquadSlotByActorId(actor._id);
    }))
        return false;
    using enum RaceContentsFilter;
    // These bits exclude: one set in both filter and race rejects the hero. That must come before
    // the test below, where the same shared bit would count as a match.
    for (const auto excluded : {NoCollection, NoTraining, NoAwakening})
        if (ctx.raceContentsFilter & race->contentsFilter & int32_t(excluded)) return false;
    // One shared bit is enough for contents and for role, so a race with roleType 0 fails even
    // against the default mask. A race list that is empty but not null lets nobody through.
    return ctx.raceContentsFilter & race->contentsFilter && ctx.roleType & race->roleType &&
           (ctx.raceTypesFilter.IsNull() || ctx.raceTypesFilter.Contains(actor.race));
}

UIActorListFilter::Filter UIActorListFilter::MakeFilter(const Context& ctx) {
    // Null heroes are dropped and the others keep their order.
    return [ctx](const List<Ptr<ActorSchema>>& heroes) {
        List<Ptr<ActorSchema>> passed = Empty;
        for (const auto& hero : heroes)
            if (hero && Passes(*hero, ctx)) passed.push_back(hero);
        return passed;
    };
}

}  // namespace game
