/*
 * Answers which item types belong to the equipment collection, and to which part of it. The tabs'
 * item types are merged per category, then per group of categories, where a category's group
 * follows from the start of its name key. Both levels are built through a cached member's Get and
 * kept sorted, because the lookups are binary searches. The ItemBalanceData queries go through
 * Index() to one group and ask it, while the list getters hand out references into that same
 * index.
 */
#include <algorithm>

#include "data/ItemRecords.h"

namespace game {
namespace {

// Categories stay in the order they were added, while itemTypes is searchable only after Index()
// has sorted it. The pointers are borrowed from the collection, which must outlive the group.
struct Group {
    List<const EquipCollectionCategoryData*> categories = Empty;
    List<int32_t> itemTypes = Empty;

    void Add(const EquipCollectionCategoryData& category) {
        categories.push_back(&category);
        const List<int32_t>& types = category.CategoryItemTypes();
        // Each category's list is sorted, but the joined one need not be: {1, 5} followed by {3}
        // gives {1, 5, 3}. Hence the sort in Index() once all are in.
        itemTypes.insert(itemTypes.end(), types.begin(), types.end());
    }
    bool Contains(int32_t itemType) const { return std::binary_search(itemTypes.begin(), itemTypes.end(), itemType); }
    // The category is a position within this group, not within the whole collection. With the keys
    // Equip_A, Rune_A, Rune_B, position 1 is Rune_A in the group of all and Rune_B in the rune
    // group.
    bool Contains(int32_t category, int32_t itemType) const {
        const EquipCollectionCategoryData* const* found = categories.At(category);
        // A position without a category is no error; nothing belongs to it.
        if (!found) return false;
        const List<int32_t>& types = (*found)->CategoryItemTypes();
        return std::binary_search(types.begin(), types.end(), itemType);
    }
    String FirstKey() const { return categories.empty() ? String(Empty) : categories[0]->categoryNameKey; }
};

// Setting bit 32 folds ASCII case: 'E' (69) and 'e' (101) both become 101. That is exact as long
// as the prefix consists of letters. The length test must come first, since the comparison reads
// as many characters of the text as the prefix has.
bool BeginsWith(const String& text, std::string_view prefix) {
    return text.size() >= prefix.size() &&
           std::equal(prefix.begin(), prefix.end(), text.begin(), [](char a, char b) { return (a | 32) == (b | 32); });
}

}  // namespace

struct EquipCollectionIndex {
    Group all, equip, rune, elStone, pet;
};

const EquipCollectionIndex& EquipCollectionData::Index() const {
    return index.Get([this] {
        EquipCollectionIndex made;
        for (const Ptr<EquipCollectionCategoryData>& category : categories) {
            // Every category lands here, even one whose key has none of the four prefixes. No key
            // can begin with two of them, so a category joins at most one of the other groups.
            made.all.Add(*category);
            if (category->IsEquipCategory()) made.equip.Add(*category);
            if (category->IsRuneCategory()) made.rune.Add(*category);
            if (category->IsElStoneCategory()) made.elStone.Add(*category);
            if (category->IsPetCategory()) made.pet.Add(*category);
        }
        // These point into the local index and are done with before it is returned. Item types
        // found in several tabs stay in the lists more than once, which does no harm to a binary
        // search.
        for (Group* group : {&made.all, &made.equip, &made.rune, &made.elStone, &made.pet})
            std::sort(group->itemTypes.begin(), group->itemTypes.end());
        return made;
    });
}

const List<const EquipCollectionCategoryData*>& EquipCollectionData::EquipCategories() const { return Index().equip.categories; }
const List<const EquipCollectionCategoryData*>& EquipCollectionData::RuneCategories() const { return Index().rune.categories; }
const List<const EquipCollectionCategoryData*>& EquipCollectionData::ElStoneCategories() const { return Index().elStone.categories; }
const List<const EquipCollectionCategoryData*>& EquipCollectionData::PetCategories() const { return Index().pet.categories; }
const List<int32_t>& EquipCollectionData::CompoundItemTypes() const { return Index().all.itemTypes; }
const List<int32_t>& EquipCollectionData::EquipItemTypes() const { return Index().equip.itemTypes; }
const List<int32_t>& EquipCollectionData::RuneItemTypes() const { return Index().rune.itemTypes; }
const List<int32_t>& EquipCollectionData::ElStoneItemTypes() const { return Index().elStone.itemTypes; }
const List<int32_t>& EquipCollectionData::PetItemTypes() const { return Index().pet.itemTypes; }
// Only the item types are sorted, so this is the first matching category in the order of the data;
// without one the key is empty.
String EquipCollectionData::EquipStartupCategoryNameKey() const { return Index().equip.FirstKey(); }
String EquipCollectionData::RuneStartupCategoryNameKey() const { return Index().rune.FirstKey(); }
String EquipCollectionData::ElStoneStartupCategoryNameKey() const { return Index().elStone.FirstKey(); }
String EquipCollectionData::PetStartupCategoryNameKey() const { return Index().pet.FirstKey(); }

bool EquipCollectionCategoryData::IsEquipCategory() const { return BeginsWith(categoryNameKey, "Equip"); }
bool EquipCollectionCategoryData::IsRuneCategory() const { return BeginsWith(categoryNameKey, "Rune"); }
bool EquipCollectionCategoryData::IsElStoneCategory() const { return BeginsWith(categoryNameKey, "ElStone"); }
bool EquipCollectionCategoryData::IsPetCategory() const { return BeginsWith(categoryNameKey, "Pet"); }

const List<int32_t>& EquipCollectionCategoryData::CategoryItemTypes() const {
    return itemTypes.Get([this] {
        List<int32_t> types = Empty;
        for (const Ptr<EquipCollectionTabData>& tab : tabs) types.insert(types.end(), tab->tabItemTypes.begin(), tab->tabItemTypes.end());
        // Contains searches this list directly when asked about a single category, so it has to be
        // sorted here as well.
        std::sort(types.begin(), types.end());
        return types;
    });
}

// When several groups hold the item type, the first in the list wins. The tab keeps ownership of
// the result.
const EquipCollectionEquipGroupData* EquipCollectionTabData::FindGroup(int32_t itemType) const {
    for (const Ptr<EquipCollectionEquipGroupData>& group : groups)
        if (group->itemTypes.Contains(itemType)) return group.get();
    return nullptr;
}

// Without a collection nothing belongs to it.
bool ItemBalanceData::IsCompoundCollectionItem(int32_t itemType) const {
    return equipCollectionData && equipCollectionData->Index().all.Contains(itemType);
}
bool ItemBalanceData::IsEquipCollectionItem(int32_t itemType) const {
    return equipCollectionData && equipCollectionData->Index().equip.Contains(itemType);
}
bool ItemBalanceData::IsRuneCollectionItem(int32_t itemType) const {
    return equipCollectionData && equipCollectionData->Index().rune.Contains(itemType);
}
bool ItemBalanceData::IsCompoundCollectionItemInCategory(int32_t categoryIndex, int32_t itemType) const {
    return equipCollectionData && equipCollectionData->Index().all.Contains(categoryIndex, itemType);
}
// The index counts equip categories only, as EquipCategories() lists them; a position from the
// full list may name another category.
bool ItemBalanceData::IsEquipCollectionItemInCategory(int32_t categoryIndex, int32_t itemType) const {
    return equipCollectionData && equipCollectionData->Index().equip.Contains(categoryIndex, itemType);
}
bool ItemBalanceData::IsRuneCollectionItemInCategory(int32_t categoryIndex, int32_t itemType) const {
    return equipCollectionData && equipCollectionData->Index().rune.Contains(categoryIndex, itemType);
}

}  // namespace game
