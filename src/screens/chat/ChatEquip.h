#pragma once

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

struct ItemSchema;

/// A thing as a line of chat carries it: each reader's client says in his language what it is.
struct ChatEquip {
    /// "equip;equip-id=...;item-params=...;item-rank=...;user-style"
    static List<String> ExtrasOf(const ItemSchema& item);
    /// Null when the extras describe no thing.
    static String GetExposeEquipNotificationMessage(const List<String>& extras, const String& teamName);
    /// Asks the server for it, as it is now, and shows it.
    static void Look(const String& itemId);
};

}  // namespace game
