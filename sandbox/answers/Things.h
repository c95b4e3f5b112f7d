#pragma once

#include <algorithm>

#include "data/ItemTypeUtil.h"
#include "data/RecordLists.h"
#include "data/RewardRecords.h"
#include "data/TeamRecords.h"
#include "sandbox/Sandbox.h"

namespace game {

/// One of the team's things, worn or not. Refuses what it doesn't have.
inline Ptr<ItemSchema> ItemOf(Caller& caller, const String& id) {
    const Ptr<ItemSchema> item = caller.Team().FindItemById(id);
    if (!item) throw Refusal("Item_Gone");
    return item;
}
/// Types for the collection that the team has used up: it had them once. Separated by commas.
constexpr const char* OnceOwned = "once owned";
inline std::string TypesOnceOwned(Caller& caller) {
    return "," + std::string(caller.GetAccounts().Posted(OnceOwned).ValueOf(caller.Team()._id).View());
}
/// One that may be used up: neither locked nor worn.
inline Ptr<ItemSchema> SpareItemOf(Caller& caller, const String& id) {
    const Ptr<ItemSchema> item = ItemOf(caller, id);
    if (item->locked) throw Refusal("Item_Locked");
    if (item->IsEquipped()) throw Refusal("Item_Worn");
    if (ItemTypeUtil::IsCollectable(item->type)) {
        const std::string known = TypesOnceOwned(caller), type = std::to_string(item->type) + ",";
        if (known.find("," + type) == known.npos) caller.GetAccounts().Post(OnceOwned, caller.Team()._id, known.substr(1) + type);
    }
    return item;
}
/// The same for several, each of which may be named only once.
inline List<Ptr<ItemSchema>> SpareItemsOf(Caller& caller, const List<String>& ids) {
    List<Ptr<ItemSchema>> items = Empty;
    for (const String& id : ids) {
        items.push_back(SpareItemOf(caller, id));
        if (std::count(ids.begin(), ids.end(), id) > 1) throw Refusal("Item_NotPossible");
    }
    if (items.empty()) throw Refusal("Item_Gone");
    return items;
}

}  // namespace game
