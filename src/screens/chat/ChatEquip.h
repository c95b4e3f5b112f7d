#pragma once

#include <optional>

#include "core/Game.h"
#include "engine/base/List.h"

namespace game {

/// Things that others show in the chat.
struct ChatEquip {
    /// What can be read of a ShownItem. Nothing for what this client doesn't know.
    struct Described {
        int32_t type, rarity;
        String name, rank;
    };
    static std::optional<Described> Read(const List<String>& extras, std::string_view key = "item-params");
    /// Asks the server for it, as it is now, and shows it.
    static void Look(const String& itemId);
};

}  // namespace game
