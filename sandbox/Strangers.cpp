/*
 * Gives ids and equipment to companies that nobody plays. Dress takes the item types from a
 * wardrobe that is worked out once for each race, makes each item with the caller's random
 * numbers, and derives its id from the hero's.
 */
#include "sandbox/Strangers.h"

#include <algorithm>
#include <cstdio>
#include <utility>
#include <vector>

#include "account/economy/RewardSources.h"
#include "account/hero/ActorSchemaUtil.h"
#include "account/item/ItemSchemaUtil.h"
#include "core/MersenneTwister.h"
#include "data/BalanceManager.h"
#include "data/Global.h"
#include "data/ItemRecords.h"
#include "data/ItemTypeUtil.h"
#include "data/OwnWeapon.h"

namespace game {
namespace {

/// The simplest thing that suits a hero of that race for each place, with the place: one knows strangers by what they hold. Looked for
/// once: there are thousands.
const std::vector<std::pair<int32_t, int32_t>>& WardrobeOf(const ActorSchema& hero) {
    // Each thread has its own, so no lock is needed. The key is the race alone: the first hero of
    // a race who comes decides for the later ones.
    thread_local Dict<int32_t, std::vector<std::pair<int32_t, int32_t>>> all;
    if (const auto* known = all.Find(hero.race)) return *known;
    // Entered before the search, so a race that nothing suits keeps an empty list and isn't
    // searched for again.
    auto& found = all[hero.race];
    for (const auto& [type, data] : ItemRows().itemDataMap) {
        const auto kind = data ? ItemKindType(data->kindType) : ItemKindType();
        if (!ItemTypeUtil::IsEquipment(type) || Global::GetEquipSlotTypes(kind).empty()) continue;
        if (ItemKindTypeUtil::IsNormalWeapon(kind) && !OwnWeapon::HasShapeOf(*data, hero.race)) continue;
        const int32_t slot = int32_t(Global::GetFirstEquipSlotType(kind));
        ItemSchema wanted;
        wanted.type = type;
        // The first type that fits takes the slot, so the order of the item map decides between
        // several.
        const bool isTaken = std::ranges::any_of(found, [slot](const auto& thing) { return thing.first == slot; });
        if (!isTaken && ItemSchemaUtil::CanEquip(wanted, hero)) found.emplace_back(slot, type);
    }
    return found;
}

}  // namespace

// Kind 1 and number 255 give 00000001, 00000000 and 000000ff in a row: 24 digits, and one char
// more for the end.
String Strangers::Id(int32_t kind, int32_t number) {
    char id[25];
    std::snprintf(id, sizeof id, "%08x00000000%08x", uint32_t(kind), uint32_t(number));
    return id;
}
void Strangers::Dress(ActorSchema& hero, int32_t rarity, int32_t level, MersenneTwister& random) {
    for (const auto& [slot, type] : WardrobeOf(hero)) {
        const Ptr<ItemSchema> item = ItemSchemaUtil::CreateDefaultEquipment({.itemType = type, .rarity = rarity, .level = level}, random);
        if (!item) continue;
        item->_id = hero._id;  // unique together with its place
        char last[9];
        // Goes into the middle eight digits, which Id leaves zero. Slot 0 becomes 00000001, so
        // even the first item's id differs from its hero's.
        std::snprintf(last, sizeof last, "%08x", uint32_t(slot) + 1);
        item->_id = String(std::string(hero._id.View().substr(0, 8)) + last + std::string(hero._id.View().substr(16)));
        item->teamId = hero.teamId;
        ActorSchemaUtil::SetEquipItemToActor(hero, slot, item, nullptr, 0);
    }
}

}  // namespace game
