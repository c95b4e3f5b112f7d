#pragma once

#include "screens/parts/hero/ActorFilterContext.h"

namespace game {

struct ActorSchema;

/// The orders in which lists show heroes, and which heroes they show. A hero without an id stands for one whom the player doesn't have.
struct UIActorListSorter {
    using Sorter = Func<void(List<Ptr<ActorSchema>>&)>;
    struct Context {
        int32_t squadIdx = 0;        // whose members come first
        int32_t equipPresetIdx = 0;  // in which gear their power counts
    };

    /// What heroes are compared by. An order names several, of which the first difference decides.
    enum class Key : uint8_t {
        // whatever the direction
        Dummy,      // last
        Owned,      // first
        InSquad,    // first
        Challenge,  // those with all challenges done last
        Food,       // who is awake first, then who can still gain by eating
        RaceAscending,
        // in the sorter's direction
        Name,
        Grade,
        Enchant,
        Level,
        Awakening,
        Power,
        CollectionOrder,
        Race
    };
    static Sorter By(List<Key> keys, const Context& ctx, bool isAscending);

    static Sorter NameSorter(const Context& ctx, bool isAscending);
    static Sorter BattlePowerSorter(const Context& ctx, bool isAscending);
    static Sorter LevelSorter(const Context& ctx, bool isAscending);
    static Sorter GradeSorter(const Context& ctx, bool isAscending);
    static Sorter CollectionSorter(const Context& ctx, bool isAscending);
    static Sorter OnlyCollectionRaceSorter(const Context& ctx, bool isAscending);
    static Sorter FoodSorter(const Context& ctx, bool isAscending);
    static Sorter ActorEquipSorter(const Context& ctx, bool isAscending);
    static Sorter ChallengeAchievementSorter(const Context& ctx);
    static Sorter TeamViewSorter(const Context& ctx);
    /// Heroes' own weapons, in the order of the player's heroes: those of nobody he has come last.
    static Func<void(List<Ptr<ItemSchema>>&)> ExclusiveWeaponSorter(const Context& ctx, bool isAscending);
};

struct UIActorListFilter {
    using Filter = Func<List<Ptr<ActorSchema>>(const List<Ptr<ActorSchema>>&)>;
    struct Context {
        List<int32_t> squadIdx = {-1};  // whose members pass; -1: everybody
        int32_t raceContentsFilter = int32_t(RaceContentsFilter::AllBattle);
        int32_t roleType = INT32_MAX;
        List<int32_t> raceTypesFilter;  // null: every race
    };
    static bool Passes(const ActorSchema& actor, const Context& ctx);
    static Filter MakeFilter(const Context& ctx);
};

}  // namespace game
