#pragma once

#include "data/ItemRecords.h"
#include "engine/base/Func.h"
#include "ui/ViewType.h"

namespace game {

/// The orders in which lists show things.
struct UIItemListSorter {
    /// Which kinds and shapes come first. Each sorter keeps its own.
    struct Context {
        List<ItemKindType> kindTypeSorters;
        List<ItemShapeType> shapeTypeSorters;
    };
    using Sorter = Func<void(List<Ptr<ItemSchema>>&)>;

    /// What things are compared by. An order names several, of which the first difference decides.
    enum class Key : uint8_t {
        New,       // new ones first, whatever the direction
        Equipped,  // worn ones last, whatever the direction
        Grade,
        Level,
        AwkLevel,
        Rarity,
        ItemType,
        Amount,
        KindType,
        ShapeType,
        ActorCardRole,
        Exclusive,
        Potential,
        MainOption,  // what its first trait gives
        Name,
        GradeDescending,    // whatever the direction
        ItemTypeAscending,  // whatever the direction
    };
    static Sorter By(List<Key> keys, const Context* ctx, bool isAscending);

    static Sorter LevelSorter(const Context* ctx, bool isAscending, bool compareIsNew);
    static Sorter RaritySorter(const Context* ctx, bool isAscending, bool compareIsNew);
    static Sorter NameSorter(const Context* ctx, bool isAscending, bool compareIsNew);
    static Sorter AmountSorter(const Context* ctx, bool isAscending);
    static Sorter ItemKindTypeSorter(const Context* ctx, bool isAscending);
    static Sorter PetEquipBasicSorter(const Context* ctx, bool isAscending, bool compareIsNew);
    static Sorter PetEquipLevelSorter(const Context* ctx, bool isAscending, bool compareIsNew);
    // In the hero view what others wear isn't put last. Runes are sorted as gear is.
    static Sorter HeroViewEquipBasicSorter(const Context* ctx, ViewType viewType, bool isAscending, bool compareIsNew);
    static Sorter HeroViewEquipLevelSorter(const Context* ctx, ViewType viewType, bool isAscending, bool compareIsNew);
    static Sorter HeroViewEquipPotentialSorter(const Context* ctx, ViewType viewType, bool isAscending, bool compareIsNew);

    /// Of things of one kind, the one that is missed least comes first.
    static Sorter SpareFirst();
    /// What its first trait gives, in tenths, as exact as screens show it; 0 where there is none.
    static int64_t MainOptionOf(const ItemSchema& item);

    /// Stacks count as new until somebody has looked at them; equipment since the list of its kind was last seen.
    static bool IsNewItem(const ItemSchema& schema);
};

}  // namespace game
