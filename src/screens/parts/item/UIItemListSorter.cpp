/*
 * Builds sorters, functions that reorder a list of things in place by a sequence of keys. The
 * named sorters differ mainly in their key order and go through By, some of them by way of WithNew
 * or HeroView, which drop keys first. When a sorter runs, ValueOf turns each key of each thing
 * into an integer, descending keys are negated, and the rows of integers are compared from left to
 * right. Earlier keys therefore outweigh later ones, and full ties keep the order they came in.
 */
#include "screens/parts/item/UIItemListSorter.h"

#include <algorithm>
#include <cmath>

#include "account/item/ItemDescTool.h"
#include "account/item/ItemSchemaUtil.h"
#include "data/HeroRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/RowOf.h"
#include "engine/render/Renderer.h"
#include "text/StringUtil.h"

namespace game {
namespace {

using Key = UIItemListSorter::Key;
using Context = UIItemListSorter::Context;
using Sorter = UIItemListSorter::Sorter;

/// Kinds that aren't listed stand with the first.
template <class T>
int64_t PlaceIn(const List<T>& order, int32_t value) {
    // Runs from the back, so the last place wins if a value is listed twice. The test comes before
    // the decrement, which ends the unsigned count at 0 and lets an empty order fall through.
    for (size_t i = order.size(); i-- > 0;)
        if (int32_t(order[i]) == value) return int64_t(i);
    return 0;
}

int64_t RoleOfCard(int32_t itemType) {
    const RaceData* race = RowOf::Race(ItemTypeUtil::ActorCardTypeToRaceType(itemType));
    // Roles stand in the order 2, 4, 8, 1, so role 4 gives 1 and role 1 gives 3. A card without a
    // race row gives -1 and comes before them all in ascending order.
    return race ? PlaceIn(List<int32_t>{2, 4, 8, 1}, race->roleType) : -1;
}

// Sorting the names and searching them must use this same comparison, or lower_bound in ValueOf
// would give wrong places.
constexpr auto IsBefore = [](const String& a, const String& b) { return StringUtil::CompareNames(a, b) < 0; };
/// From A to Z. A name counts by its place among them.
std::vector<String> NamesOf(const List<Ptr<ItemSchema>>& items) {
    std::vector<String> names;
    for (const auto& item : items) names.push_back(ItemDescTool::GetItemName(item->type));
    std::ranges::sort(names, IsBefore);
    return names;
}

/// Lower values come first in ascending order. Computed once for each thing, since names and potentials take time.
int64_t ValueOf(const ItemSchema& item, Key key, const Context& ctx, const std::vector<String>& names) {
    const ItemData* data = item.CachedItemData();
    switch (key) {
        case Key::New:
            // Negated so that a new thing gives 0 and an old one 1, which puts new things first.
            return !UIItemListSorter::IsNewItem(item);
        case Key::Equipped:
            // A worn thing gives 1 and so comes after those that are free.
            return item.IsEquipped();
        case Key::Grade:
        case Key::GradeDescending:
            // Equipment is graded thing by thing; other things take the grade of their row when
            // there is one.
            return ItemTypeUtil::IsEquipment(item.type) || !data ? item.grade : data->grade;
        case Key::Level:
            return item.level;
        case Key::AwkLevel:
            return item.awkLevel;
        case Key::Rarity:
            return item.rarity;
        case Key::ItemType:
        case Key::ItemTypeAscending:
            return item.type;
        case Key::Amount:
            return item.count;
        case Key::KindType:
            return data ? PlaceIn(ctx.kindTypeSorters, data->kindType) : 0;
        case Key::ShapeType:
            return data ? PlaceIn(ctx.shapeTypeSorters, data->shapeType) : 0;
        case Key::ActorCardRole:
            // Things that aren't cards share -1, so this key leaves their order to the next one.
            return ItemTypeUtil::IsActorCard(item.type) ? RoleOfCard(item.type) : -1;
        case Key::Exclusive:
            return ItemTypeUtil::IsExcWeapon(item.type);
        case Key::Potential:
            // Keeps three decimals of the rate as an integer: 0.1234 becomes 123, so smaller
            // differences count as a tie.
            return std::llrint(double(ItemSchemaUtil::GetItemPotentialAvgRate(item) * 1000));
        case Key::MainOption:
            return UIItemListSorter::MainOptionOf(item);
        case Key::Name:
            // Finds the first place of the name, so equal names get equal values: with A, A, B the
            // values are 0, 0 and 2, and later keys can decide between the two A.
            return std::ranges::lower_bound(names, ItemDescTool::GetItemName(item.type), IsBefore) - names.begin();
    }
    return 0;
}

List<Key> WithNew(bool compareIsNew, List<Key> keys) {
    if (!compareIsNew) std::erase(keys, Key::New);
    return keys;
}
Sorter HeroView(List<Key> keys, const Context* ctx, ViewType viewType, bool isAscending, bool compareIsNew) {
    // In this view worn things aren't set apart, so they mix with the rest by the remaining keys.
    if (viewType == ViewType::HeroView) std::erase(keys, Key::Equipped);
    return UIItemListSorter::By(WithNew(compareIsNew, std::move(keys)), ctx, isAscending);
}

}  // namespace

Sorter UIItemListSorter::By(List<Key> keys, const Context* context, bool isAscending) {
    // The context is copied into the sorter, which may then outlive the caller's pointer. Without
    // a context the order lists are those of a default Context.
    return [keys = std::move(keys), ctx = context ? *context : Context(), isAscending](List<Ptr<ItemSchema>>& items) {
        struct Entry {
            Ptr<ItemSchema> item;
            size_t at;
        };
        // All values lie in one flat array, width of them for each thing, and Entry::at is where a
        // thing's row begins. With 3 keys the third thing starts at 6.
        const size_t width = keys.size();
        // Names are collected and sorted only when a key asks for them.
        const std::vector<String> names = keys.Contains(Key::Name) ? NamesOf(items) : std::vector<String>();
        std::vector<int64_t> values;
        values.reserve(items.size() * width);
        std::vector<Entry> entries;
        entries.reserve(items.size());
        // The list must hold no null entries, as each one is dereferenced for its values.
        for (const auto& item : items) {
            entries.push_back({item, values.size()});
            for (const Key key : keys) {
                const bool isFixed = key == Key::New || key == Key::Equipped || key == Key::ItemTypeAscending;
                // GradeDescending turns in both directions, the fixed keys in neither, and the
                // rest only when descending. Rarities 5 and 3 become -5 and -3, so 5 comes first.
                const bool turns = key == Key::GradeDescending || (!isFixed && !isAscending);
                const int64_t value = ValueOf(*item, key, ctx, names);
                values.push_back(turns ? -value : value);
            }
        }
        // Finds the first key in which two rows differ and lets it decide. If there is none, the
        // smaller at wins, which keeps the incoming order although the sort itself isn't stable.
        std::ranges::sort(entries, [&](const Entry& a, const Entry& b) {
            const auto [first, second] =
                std::mismatch(values.begin() + ptrdiff_t(a.at), values.begin() + ptrdiff_t(a.at + width), values.begin() + ptrdiff_t(b.at));
            const bool isEqual = first == values.begin() + ptrdiff_t(a.at + width);
            return isEqual ? a.at < b.at : *first < *second;
        });
        for (size_t i = 0; i < items.size(); ++i) items[i] = std::move(entries[i].item);
    };
}

// Equipped leads and is fixed, so worn things stay at the end in both directions.
Sorter UIItemListSorter::LevelSorter(const Context* ctx, bool isAscending, bool compareIsNew) {
    return By(
        WithNew(compareIsNew, {Key::Equipped, Key::New, Key::Level, Key::Grade, Key::Exclusive, Key::Rarity, Key::Name, Key::Potential}),
        ctx, isAscending);
}
Sorter UIItemListSorter::RaritySorter(const Context* ctx, bool isAscending, bool compareIsNew) {
    return By(
        WithNew(compareIsNew, {Key::Equipped, Key::New, Key::Rarity, Key::Exclusive, Key::Grade, Key::Level, Key::Name, Key::Potential}),
        ctx, isAscending);
}
Sorter UIItemListSorter::NameSorter(const Context* ctx, bool isAscending, bool compareIsNew) {
    return By(
        WithNew(compareIsNew, {Key::Equipped, Key::New, Key::Name, Key::Grade, Key::Exclusive, Key::Rarity, Key::Level, Key::Potential}),
        ctx, isAscending);
}
Sorter UIItemListSorter::AmountSorter(const Context* ctx, bool isAscending) {
    return By({Key::Equipped, Key::Amount, Key::ItemTypeAscending}, ctx, isAscending);
}
// Within a kind, cards are ordered by role, and higher grades come first whichever direction is
// chosen.
Sorter UIItemListSorter::ItemKindTypeSorter(const Context* ctx, bool isAscending) {
    return By({Key::Equipped, Key::KindType, Key::ActorCardRole, Key::GradeDescending, Key::ItemTypeAscending}, ctx, isAscending);
}
Sorter UIItemListSorter::PetEquipBasicSorter(const Context* ctx, bool isAscending, bool compareIsNew) {
    return By(WithNew(compareIsNew,
                      {Key::New, Key::Rarity, Key::Exclusive, Key::ShapeType, Key::ItemType, Key::AwkLevel, Key::Level, Key::Potential}),
              ctx, isAscending);
}
Sorter UIItemListSorter::PetEquipLevelSorter(const Context* ctx, bool isAscending, bool compareIsNew) {
    return By(WithNew(compareIsNew,
                      {Key::New, Key::Rarity, Key::Level, Key::Exclusive, Key::ShapeType, Key::ItemType, Key::AwkLevel, Key::Potential}),
              ctx, isAscending);
}
Sorter UIItemListSorter::HeroViewEquipBasicSorter(const Context* ctx, ViewType viewType, bool isAscending, bool compareIsNew) {
    return HeroView(
        {Key::New, Key::Equipped, Key::Rarity, Key::Exclusive, Key::ShapeType, Key::ItemType, Key::AwkLevel, Key::Level, Key::Potential},
        ctx, viewType, isAscending, compareIsNew);
}
Sorter UIItemListSorter::HeroViewEquipLevelSorter(const Context* ctx, ViewType viewType, bool isAscending, bool compareIsNew) {
    return HeroView(
        {Key::New, Key::Equipped, Key::Rarity, Key::Level, Key::Exclusive, Key::ShapeType, Key::ItemType, Key::AwkLevel, Key::Potential},
        ctx, viewType, isAscending, compareIsNew);
}
Sorter UIItemListSorter::HeroViewEquipPotentialSorter(const Context* ctx, ViewType viewType, bool isAscending, bool compareIsNew) {
    return HeroView(
        {Key::New, Key::Equipped, Key::Rarity, Key::Potential, Key::Exclusive, Key::ShapeType, Key::ItemType, Key::AwkLevel, Key::Level},
        ctx, viewType, isAscending, compareIsNew);
}

// Ascending by all keys, so the unworn things with the lowest rarity and levels come first and
// worn ones last.
Sorter UIItemListSorter::SpareFirst() {
    return By({Key::Equipped, Key::Rarity, Key::AwkLevel, Key::Level, Key::MainOption, Key::Potential}, nullptr, true);
}
int64_t UIItemListSorter::MainOptionOf(const ItemSchema& item) {
    const auto options = ItemSchemaUtil::BuildBuffOps(item);
    const auto main = std::ranges::find_if(options, [](const ItemBuffOpResultData& option) {
        return option.categoryType == ItemBuffOpCategoryType::Default && option.orgOp &&
               option.orgOp->groupId == int32_t(ItemBuffOpGroupID::Primary);
    });
    // Keeps one decimal of the amount: 12.34 becomes 123. A thing without a primary option gives
    // 0.
    return main == options.end() ? 0 : std::llrint(double(main->amount) * 10);
}

bool UIItemListSorter::IsNewItem(const ItemSchema& schema) {
    // Things other than equipment and gotcha tickets always count as new, so the New key never
    // splits them; for those two, the thing's own mark decides.
    return schema.IsNew() || (!ItemTypeUtil::IsEquipment(schema.type) && !ItemTypeUtil::IsGotchaTicket(schema.type));
}

}  // namespace game
